#pragma once

#include "platform/gameobject.h"

/// The layers of objects by name. `GameObject::layer` contains the number of a layer; a mask has one bit for each.
class LayerMask {
public:
    /// Returns the number of a layer, or -1 if there is none with that name.
    static int32_t NameToLayer(std::string_view name);
    /// Throws for an unknown name.
    static uint32_t GetMask(std::initializer_list<std::string_view> names);
};

class LayerMaskExtensions {
public:
    /// Returns the names of the layers up to the last one that has a name, with " " for unnamed ones.
    static std::vector<std::string> GetGetMaskNames();
};
