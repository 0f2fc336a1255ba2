#pragma once

#include "platform/gameobject.h"

/// Light around the player's figure in town when the account has risen a level. It goes by itself.
class TipLevelUp {
public:
    /// Without a parent, around the player's figure. If it still plays, it begins anew.
    static void Show(Ref<GameObject> parent = {});
};
