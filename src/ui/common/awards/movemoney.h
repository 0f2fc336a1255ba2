#pragma once

#include "platform/component.h"

#include <functional>
#include <glm/vec2.hpp>

/// Moves a coin or a crystal across the screen, such as to a counter, and then destroys it. The parameters are distances from its place in
/// the layout.
class MoveGold : public Component {
public:
    void moveGetGold(float moveX, float moveY);
};

class MoveSpar : public Component {
public:
    void moveGetSpar(float moveX, float moveY);
    /// Moves the crystal from one place to another, where it stays.
    void moveTo(glm::vec2 start, glm::vec2 end, float time, float delayTimer, std::function<void()> callback);
};
