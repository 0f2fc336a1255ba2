#pragma once

#include "assets/loading/loadmanager.h"
#include "platform/values/lists.h"

class RoomnetNetAssetIDExtensions {
public:
    /// Pack and asset of "battle/moves|HeroSlash"; an asset that came with the program is named alone.
    static std::vector<std::string> ToRUMQAssetID(std::string_view text) { return values::SplitAll(text, '|'); }
};

class M_Utility {
public:
    /// The asset that such a text names; none while its pack is not loaded, or when it names no pack.
    template <class T>
    static Ptr<T> GetAssetBundle(std::string_view path)
    {
        const auto parts = RoomnetNetAssetIDExtensions::ToRUMQAssetID(path);
        return parts.size() < 2 ? Ptr<T>() : LoadManager::GetBundleAsset<T>(parts[0], parts[1]);
    }
};
