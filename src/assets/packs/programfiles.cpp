#include "assets/packs/programfiles.h"

#include "assets/packs/assetbundlemanager.h"

/// The files lie beside the program where players unpack them, and beside its folder where it was built: build/content/app for
/// build/daily/client.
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
