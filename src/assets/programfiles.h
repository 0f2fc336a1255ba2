#pragma once

#include "platform/fwd.h"

#include <cstdint>
#include <filesystem>
#include <optional>

/// What comes with the program and is never changed: the built-in pack, and packs that need no download.
class ProgramFiles {
public:
    explicit ProgramFiles(World&);

    struct Place {
        std::string path;
        uint64_t offset = 0;
    };
    /// A pack inside the one file that the store delivers with the program: "assetpack/AssetBundles/town/ui/ui".
    std::optional<Place> Find(const std::string& asset);

    std::filesystem::path folder;
};
