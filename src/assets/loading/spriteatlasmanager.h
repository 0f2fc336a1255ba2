#pragma once

#include "core/managers.h"

namespace M::Common {

/// Pictures that come and go together, by the names that widgets use:
/// `<Data name="R_Seals" class="SpriteAtlas" pack="built-in" sprites="seal/fire,seal/water"/>`
struct SpriteAtlas {
    std::vector<std::string> sprites;
};

/// Gets atlases by their tags. A tag's beginning says where it is: "R_" comes with the program, "B_" in a pack of its
/// own, and "BR_" in both, so that it can be had before the first update.
class SpriteAtlasManager : public BaseISingleton<SpriteAtlasManager> {
public:
    static constexpr int Order = -31999;
    /// Called with null when there is no such atlas.
    using OnAtlas = std::function<void(Ptr<SpriteAtlas>)>;

    static void CreateSpriteAtlasManager() { CreateInstance(true); }

    /// Waits for the update if the atlas can only come from a pack. Other tags are never answered.
    void RequestAtlas(const std::string& tag, OnAtlas callback);
    /// Whoever holds the atlas keeps it.
    void UnloadSpriteAtlas(const std::string& tag, bool isResources = false);
    /// The pack that brings it, which holds the atlas under its tag.
    static std::string PackOf(std::string tag);

private:
    Routine IEBundelRequestAtlas(std::string tag, OnAtlas callback);
};

}
