#include "programfiles.h"

#include "packfile.h"

/// build/release/client has them in build/content/app.
ProgramFiles::ProgramFiles(World&)
{
    std::error_code none;
    folder = std::filesystem::read_symlink("/proc/self/exe", none).parent_path().parent_path() / "content" / "app";
}

std::optional<ProgramFiles::Place> ProgramFiles::Find(const std::string& asset)
{
    const std::string path = folder / "assetfiles";
    std::error_code none;
    if (!std::filesystem::exists(path, none))
        return {};
    const auto file = PackFile::Open(path);
    const auto [found, end] = file->Named(asset);
    if (found == end)
        return {};
    return Place { path, uint64_t(found->bytes.data() - file->Bytes().data()) };
}
