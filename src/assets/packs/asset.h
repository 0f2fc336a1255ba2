#pragma once

#include "platform/gameobject.h"

/// Something out of an asset pack. It lives as long as anybody holds it, also after its pack was let go.
/// Settings records are assets too, but need no base: any described class does.
struct Asset {
    virtual ~Asset() = default;
    std::string name;
};

struct TextAsset : Asset {
    std::string text; // or any other bytes
};

/// A picture goes by its name; widgets show it with `icon->src = sprite->src`.
struct Sprite : Asset {
    std::string src;
};
using Texture = Sprite;

struct AudioClip : Asset {
    std::string src;
};

/// A scene object that can be made as often as needed: a screen, a cell, an effect.
struct Template : Asset {
    Ref<GameObject> Make(World& world, Ref<GameObject> parent = {}, Born born = Born::Active) const;
    Ref<GameObject> Make(Component& parent) const { return Make(parent.world, parent.object); }
    template <class T> Ref<T> Make(Component& parent) const { return Make(parent)->template Find<T>(); }
};

/// What asking for all assets of a pack gives for a settings record; read it by its class.
struct DataAsset : Asset {
    std::string type;
};
