#pragma once

#include "platform/gameobject.h"

namespace motion {
class Animator;
}

/// Shows something in town and plays its animation. The template binds its operations to events of the scene.
class NpcAnimation : public Component {
public:
    void startAction();
    void playComplete();

    Ref<GameObject> parentObj; // shown only while it plays; may be null
    Ref<motion::Animator> animation;
    std::string playName; // the animator's state
};
