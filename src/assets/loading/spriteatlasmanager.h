#pragma once

#include "core/managers.h"

namespace M::Common {

/// The names of pictures that are loaded together: `<Data name="R_Seals" class="SpriteAtlas" pack="built-in"
/// sprites="seal/fire,seal/water"/>`
struct SpriteAtlas {
    std::vector<std::string> sprites;
};

/// Loads sprite atlases by their tags. The prefix of a tag says where the atlas is: "R_" in the program, "B_" in a pack of its own, and
/// "BR_" in both, so that it is available even before the first update.
class SpriteAtlasManager : public BaseISingleton<SpriteAtlasManager> {
public:
    static constexpr int Order = -31999;
    /// Called with null if there is no such atlas.
    using OnAtlas = std::function<void(Ptr<SpriteAtlas>)>;

    static void CreateSpriteAtlasManager() { CreateInstance(true); }

    /// Requests an atlas. If it is only in a pack, the callback comes after the asset update. For tags without a known prefix, the callback
    /// is never called.
    void RequestAtlas(const std::string& tag, OnAtlas callback);
    /// Unloads an atlas. Existing pointers to it stay valid.
    void UnloadSpriteAtlas(const std::string& tag, bool isResources = false);
    /// Returns the name of the pack that contains the atlas.
    static std::string PackOf(std::string tag);

private:
    Routine IEBundelRequestAtlas(std::string tag, OnAtlas callback);
};

}
