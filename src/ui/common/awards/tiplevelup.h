#pragma once

#include "platform/gameobject.h"

/// A light effect around the player's figure in town when the player reaches a new level. It ends by itself.
class TipLevelUp {
public:
    /// Plays the effect around `parent` or, without one, around the player's figure. If it is still playing, it starts again.
    static void Show(Ref<GameObject> parent = {});
};
