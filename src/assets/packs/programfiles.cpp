#include "assets/packs/programfiles.h"

#include "assets/packs/assetbundlemanager.h"

#include <fmt/format.h>

// After an installation, the files are in the program's folder. After a build, they are beside that folder: build/content/app for
// build/daily/client.
ProgramFiles::ProgramFiles(World&)
{
    std::error_code none;
    const auto program = std::filesystem::read_symlink("/proc/self/exe", none).parent_path();
    const auto content = (std::filesystem::exists(program / "content", none) ? program : program.parent_path()) / "content";
    folder = content / "app";
    packs = content / "AssetBundles";
}

std::shared_ptr<const PackFile> ProgramFiles::Installed() const
{
    std::error_code none;
    return std::filesystem::exists(InstalledPath(), none) ? PackFile::Open(InstalledPath()) : nullptr;
}

std::filesystem::path ProgramFiles::Beside(std::string_view pack) const
{
    return packs / AssetBundleManager::GetPlatformName() / fmt::format("{}.pack", pack);
}
