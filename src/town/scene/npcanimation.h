#pragma once

#include "platform/gameobject.h"

namespace motion {
class Animator;
}

/// Shows an object in town and plays its animation. The scene's template binds the functions to events.
class NpcAnimation : public Component {
public:
    void startAction();
    /// Called at the end of the animation: hides the object again.
    void playComplete();

    Ref<GameObject> parentObj; // visible only while the animation is played; may be null
    Ref<motion::Animator> animation;
    std::string playName; // the name of the animator's state
};
