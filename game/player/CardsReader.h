#pragma once

#include "engine/scene/Routine.h"
#include "game/catalogue/CardProgress.h"
#include "game/player/Slot.h"
#include "game/player/cardRecord.h"
#include "game/rules/CharacterConfic.h"

namespace tess {

class PlayerScript;

// What cards make of an avatar.
class CardsReader : public LevelRange {
public:
    // The configuration of an avatar in its team, from its character and the local player's cards; bots wear their first
    // card alone. It also fills the avatar's card slots and its reserve of bullets.
    static CharacterConfic GetCardsInSlots(PlayerScript& avatar);

    // What the cards of one of the player's characters add to him in a team, for the menu.
    static CharacterConfic GetCardsInSlotsInCharMenu(int character, int team);

    // One effect of a card at work. It can't be started again until it is over; whoever starts it keeps it going.
    static Routine ActiveSkill(const CardsParamObj::Effects* effect, Slot slot, Ref<PlayerScript> avatar);

    // The own avatar has died: some cards leave poison there.
    static void AddPoisonZone(PlayerScript& avatar);

    // The same as far as others can know it: of an avatar whose cards are told.
    static void applyWorn(PlayerScript& avatar, const std::vector<WornCard>& cards);
    static std::vector<WornCard> wornCards(int character, bool firstOnly);
    static int cardCount();
};

}
