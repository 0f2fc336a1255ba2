#pragma once

#include "assets/packs/packfile.h"

#include "platform/fwd.h"

#include <filesystem>

/// Files that are installed with the program and never change: the built-in pack, and packs that need no download.
class ProgramFiles {
public:
    explicit ProgramFiles(World&);

    /// Returns the packs in the one large file that the app store delivers with the program. Their names are such as
    /// "assetpack/AssetBundles/town/ui/ui". Null if there is no such file.
    std::shared_ptr<const PackFile> Installed() const;
    std::string InstalledPath() const { return folder / "assetfiles"; }
    /// Returns the path of the pack with the texts and templates that the program needs before the first update.
    std::string BuiltIn() const { return folder / "built-in.pack"; }
    /// Returns the path of a pack, or of a list of packs, that was built together with this program. The file may not exist.
    std::filesystem::path Beside(std::string_view pack) const;

    std::filesystem::path folder;
    std::filesystem::path packs;
};
