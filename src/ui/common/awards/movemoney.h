#pragma once

#include "platform/component.h"

#include <functional>
#include <glm/vec2.hpp>

/// Moves a coin or a crystal of a template across its screen: to a counter, where it ends.
class MoveGold : public Component {
public:
    void moveGetGold(float moveX, float moveY);
};

class MoveSpar : public Component {
public:
    void moveGetSpar(float moveX, float moveY);
    /// Flies from one place to another, and stays there.
    void moveTo(glm::vec2 start, glm::vec2 end, float time, float delayTimer, std::function<void()> callback);
};
