#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/base/List.h"
#include "engine/scene/Component.h"

namespace tess {

class AnimatedNavLink;

// Chooses the animation for crossing a link by the link's slope and length. The table below lists the known links for the
// designers of the animations.
class LinksRoot : public Component {
    COMPONENT(LinksRoot, Component)

public:
    enum class Level { Non, Up, Down };
    struct distAnim {
        Asset<AnimationClip> anim;
        float dist = 0;    // the longest link in metres that the row is for
        static void describe(Describe<distAnim>& row);
    };
    struct AnglAnim {
        Level level = Level::Non;
        float angl = 0;    // the steepest link that the row is for, in degrees
        List<distAnim> animDist;
        static void describe(Describe<AnglAnim>& row);
    };
    List<AnglAnim> anims;
    List<Ref<AnimatedNavLink>> links;

    std::string GetAnimationName(float distance, float angle) const;    // empty when none fits
    void FiledLinks() const { FiledInfoLink(); }
    void SeeAnglAndDist() const { FiledInfoLink(); }

private:
    void FiledInfoLink() const;
};
EnumNames enumNames(LinksRoot::Level);

}
