#include "assets/packs/programfiles.h"

/// The files lie beside the folder of the program: build/content/app for build/daily/client.
ProgramFiles::ProgramFiles(World&)
{
    std::error_code none;
    folder = std::filesystem::read_symlink("/proc/self/exe", none).parent_path().parent_path() / "content" / "app";
}

std::shared_ptr<const PackFile> ProgramFiles::Installed() const
{
    std::error_code none;
    return std::filesystem::exists(InstalledPath(), none) ? PackFile::Open(InstalledPath()) : nullptr;
}
