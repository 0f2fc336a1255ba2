#pragma once

#include "platform/gameobject.h"

/// The layers of objects by name. `GameObject::layer` holds their number, masks a bit for each.
class LayerMask {
public:
    /// -1 when there is none.
    static int32_t NameToLayer(std::string_view name);
    /// An unknown name throws.
    static uint32_t GetMask(std::initializer_list<std::string_view> names);
};

class LayerMaskExtensions {
public:
    /// Returns the names of the layers up to the last one that has a name, with " " for unnamed ones.
    static std::vector<std::string> GetGetMaskNames();
};
