#pragma once

#include "engine/scene/Routine.h"
#include "game/catalogue/CardProgress.h"
#include "game/player/Slot.h"
#include "game/player/cardRecord.h"
#include "game/rules/CharacterConfic.h"

namespace tess {

class PlayerScript;

// Applies the effects of worn cards to an avatar.
class CardsReader : public LevelRange {
public:
    // The configuration of an avatar in its team, from its character and the local player's cards; bots wear their first
    // card alone. It also fills the avatar's card slots and its reserve of bullets.
    static CharacterConfic GetCardsInSlots(PlayerScript& avatar);

    // For the menu: the values that the cards of one of the player's characters add in a team.
    static CharacterConfic GetCardsInSlotsInCharMenu(int character, int team);

    // Runs one effect of a card until it is over; the same effect can't be started twice. The caller starts the routine.
    static Routine ActiveSkill(const CardsParamObj::Effects* effect, Slot slot, Ref<PlayerScript> avatar);

    // Some cards leave poison where the own avatar has died.
    static void AddPoisonZone(PlayerScript& avatar);

    // Applies the cards of a copy, as far as other clients need their values.
    static void applyWorn(PlayerScript& avatar, const std::vector<WornCard>& cards);
    static std::vector<WornCard> wornCards(int character, bool firstOnly);
    static int cardCount();
};

}
