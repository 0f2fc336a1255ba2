#include "tools/pack/build.h"

#include "tools/pack/builder.h"
#include "tools/pack/check.h"

#include "core/log.h"
#include "data/base/build.h"
#include "platform/digest/digest.h"
#include "platform/store/folder.h"
#include "platform/text/library.h"
#include "platform/ui/theme.h"
#include "platform/values/lists.h"

#include <chrono>

#include <unistd.h>

namespace {

/// Returns a text that changes whenever a content file or this program changes. It compares sizes and times without reading the files.
std::string StateOf(const std::filesystem::path& source)
{
    std::vector<std::string> lines;
    const auto add = [&](const std::filesystem::path& file) {
        lines.push_back(fmt::format("{} {} {}", file.string(), std::filesystem::file_size(file),
            std::filesystem::last_write_time(file).time_since_epoch().count()));
    };
    for (const auto& entry : std::filesystem::recursive_directory_iterator(source))
        if (entry.is_regular_file() && entry.path().extension() != ".cpp" && entry.path().extension() != ".h")
            add(entry.path());
    add("/proc/self/exe");
    std::ranges::sort(lines);
    return digest::Md5(values::Join(lines, "\n"));
}

/// Adds the database of tables and the texts in all languages to the packs.
void AddTables(Content& content)
{
    const auto folders = tables::ContentFolders("src");
    // It isn't in the packs' folder, as players get all that is there, also what is left after an error.
    const auto file = std::filesystem::temp_directory_path() / fmt::format("packed-tables-{}.db", getpid());
    tables::Build(folders, file);
    content.Add("db", "_db", AssetKind::Text, store::ReadAll(file));
    std::filesystem::remove(file);
    const std::string texts = tables::MergeTexts(folders);
    content.Add("lqzlanguages", "texts", AssetKind::Text, texts);
    content.Add(std::string(Content::builtIn), "texts", AssetKind::Text, texts); // needed before the first update
}

/// Copies the films. They aren't in any pack, because players download each one only when they want to see it.
void CopyFilms(const std::filesystem::path& to)
{
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src"))
        if (entry.path().extension() == ".mp4")
            std::filesystem::copy_file(entry.path(), to / entry.path().filename(), std::filesystem::copy_options::overwrite_existing);
}

}

void BuildPacks(const std::filesystem::path& out, const std::string& platform)
{
    const std::filesystem::path stamp = out / "state";
    const std::string state = StateOf("src") + platform;
    if (store::ReadAll(stamp) == state && std::filesystem::exists(out / "AssetBundles" / platform / "version.txt"))
        return;
    std::filesystem::create_directories(out);
    const auto start = std::chrono::steady_clock::now();
    Content content;
    const std::vector<text::File> themes = theme::Theme::FilesBelow("src");
    theme::Current().Load(themes);
    content.Add(std::string(Content::builtIn), "theme", AssetKind::Text, theme::Theme::Merge(themes));
    CheckContent(content);
    AddTables(content);
    PackBuilder builder(content, out, platform);
    builder.Write();
    CopyFilms(out / "AssetBundles" / platform);
    store::Replace(stamp, state);
    spdlog::info("{} packs, {} files new or changed, {:.1f} s", builder.packs, builder.written,
        std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
}
