#pragma once

#include "platform/gameobject.h"

namespace motion {
class Animator;
}

/// Shows an object in town and plays its animation. A scene's template can bind the functions to events, but none does yet.
class NpcAnimation : public Component {
public:
    void startAction();
    /// Called at the end of the animation: hides the object again.
    void playComplete();

    Ref<GameObject> parentObj; // visible only while the animation is played; may be null
    Ref<motion::Animator> animation;
    std::string playName; // the name of the animator's state
};
