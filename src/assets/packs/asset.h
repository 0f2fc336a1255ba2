#pragma once

#include "platform/gameobject.h"

/// Base of assets from a pack. An asset exists as long as there is a pointer to it, even after its pack was unloaded. Settings are assets
/// as well, but they can have any class with DESCRIBE instead of this base.
struct Asset {
    virtual ~Asset() = default;
    std::string name;
};

struct TextAsset : Asset {
    std::string text; // text or binary data
};

/// A picture. Widgets show it with `icon->src = sprite->src`.
struct Sprite : Asset {
    std::string src;
};
using Texture = Sprite;

struct AudioClip : Asset {
    std::string src;
};

/// A scene object that can be created many times: a screen, a cell, an effect.
struct Template : Asset {
    Ref<GameObject> Make(World& world, Ref<GameObject> parent = {}, Born born = Born::Active) const;
    Ref<GameObject> Make(Component& parent) const { return Make(parent.world, parent.object); }
    template <class T> Ref<T> Make(Component& parent) const { return Make(parent)->template Find<T>(); }
};

/// Stands for a settings record in the result of LoadAll. To read the record, load it with its class, which `type` names.
struct DataAsset : Asset {
    std::string type;
};
