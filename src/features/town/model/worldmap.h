#pragma once

#include "platform/component.h"

namespace motion {
class Animator;
}

/// The turning pages of the world map. The clip of a page calls stopAnimator at its end.
class WorldMap : public Component {
public:
    Ref<motion::Animator> ani;
    bool isPlay = false; // a page turns

    void stopAnimator();
    void closeUI();
};
