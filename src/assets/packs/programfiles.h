#pragma once

#include "assets/packs/packfile.h"

#include "platform/fwd.h"

#include <filesystem>

/// What comes with the program and is never changed: the built-in pack, and packs that need no download.
class ProgramFiles {
public:
    explicit ProgramFiles(World&);

    /// Packs inside the one file that the store delivers with the program, as "assetpack/AssetBundles/town/ui/ui";
    /// none when there is no such file.
    std::shared_ptr<const PackFile> Installed() const;
    std::string InstalledPath() const { return folder / "assetfiles"; }
    /// Where a program before the first update finds texts and templates.
    std::string BuiltIn() const { return folder / "built-in.pack"; }
    /// Where a pack or a list of this program's own version lies, as a content server offers it. There may be none.
    std::filesystem::path Beside(std::string_view pack) const;

    std::filesystem::path folder;
    std::filesystem::path packs;
};
