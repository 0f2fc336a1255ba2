#include "assets/packs/content.h"

#include "platform/text/library.h"
#include "platform/text/settings.h"
#include "platform/ui/templatefile.h"

#include <sstream>

DESCRIBE(PackPlan, lists, needs, any)

namespace {

text::Library<PackPlan> plans; // registers the keyword "pack" for the reader of content texts

/// Programs know a content text by its path at the time when they were built, and replace their own copy with the host's of that name. So a
/// text keeps the name that it had, wherever its file is now. Whoever moves one adds a line: the folder, and what it was called first.
constexpr std::pair<std::string_view, std::string_view> movedFolders[] { { "battle/input/", "battle/fighter/input/" },
    { "plot/", "features/plot/" }, { "town/", "features/town/" } };

std::string NameOfText(const std::string& path)
{
    for (const auto& [now, first] : movedFolders)
        if (path.starts_with(now))
            return std::string(first) + path.substr(now.size());
    return path;
}

/// Returns the kind of an asset by the ending of its file.
AssetKind KindOfFile(const std::filesystem::path& file)
{
    static const std::map<std::string, AssetKind> kinds { { ".png", AssetKind::Picture }, { ".jpg", AssetKind::Picture },
        { ".ogg", AssetKind::Sound }, { ".wav", AssetKind::Sound }, { ".mp3", AssetKind::Sound } };
    const auto found = kinds.find(file.extension().string());
    return found == kinds.end() ? AssetKind::Text : found->second;
}

/// Returns the kind of a template by the name of its XML element.
AssetKind KindOfTemplate(std::string_view element)
{
    return element == "Scene" ? AssetKind::Scene : element == "Data" ? AssetKind::Data : AssetKind::Template;
}

/// Returns the source text of one element. It begins with as many line breaks as there are lines before the element, so that line numbers
/// in errors are right.
std::string TextOf(const pugi::xml_node& element, const TemplateFile& file, std::string_view text)
{
    const std::string place = file.Place(element);
    const int line = std::stoi(place.substr(place.rfind(':') + 1));
    const size_t start = text.rfind('<', element.offset_debug());
    size_t end = text.size();
    if (const pugi::xml_node next = element.next_sibling(); next && next.type() == pugi::node_element)
        end = text.rfind('<', next.offset_debug());
    else if (element.parent().type() == pugi::node_element)
        end = text.rfind("</");
    return std::string(line - 1, '\n').append(text.substr(start, end - start));
}

/// Returns the text of a template file without what belongs to features that aren't in the source tree, such as
/// `<MissionMainList of="missions"/>`. In all other elements, only the attribute `of` is removed.
std::string WithFeaturesOf(const std::filesystem::path& source, std::string text)
{
    static constexpr std::string_view of = " of=\"";
    if (text.find(of) == text.npos)
        return text;
    pugi::xml_document xml;
    xml.load_string(text.c_str());
    const auto isMissing = [&source](const pugi::xml_node& element) {
        const pugi::xml_attribute feature = element.attribute("of");
        return feature && !std::filesystem::exists(source / "features" / feature.value());
    };
    if (xml.find_node(isMissing)) {
        while (const pugi::xml_node missing = xml.find_node(isMissing))
            missing.parent().remove_child(missing);
        std::ostringstream rest;
        xml.save(rest);
        text = rest.str();
    }
    for (size_t at = text.find(of); at != text.npos; at = text.find(of, at))
        text.erase(at, text.find('"', at + of.size()) + 1 - at);
    return text;
}

}

PackPlan::PackPlan(const text::Line& line)
{
    line.Word(1, "the pack's name");
    line.NothingBelow();
    line.Here([&] { text::Settings(Class::Of<PackPlan>(), line, 2).To(*this); });
}

Content::Content(const std::filesystem::path& source)
{
    std::vector<std::filesystem::path> files;
    for (auto entry = std::filesystem::recursive_directory_iterator(source); entry != end(entry); ++entry) {
        if (entry->is_directory() && entry->path() == source / "platform")
            entry.disable_recursion_pending(); // the samples in this folder aren't part of the game
        else if (entry->is_regular_file())
            files.push_back(entry->path());
    }
    std::ranges::sort(files); // the order of files depends on the machine
    for (const std::filesystem::path& file : files) {
        const std::string name = file.lexically_relative(source).generic_string();
        const size_t content = name.find("content/");
        if (file.parent_path().filename() == "ui" && file.extension() == ".xml" && file.stem() != "theme")
            AddTemplates(name, WithFeaturesOf(source, text::ReadFile(file)));
        else if (content != name.npos && file.extension() == ".txt")
            AddText(file, name);
        else if (content != name.npos && file.extension() != ".tsv" && file.parent_path().filename() != "content")
            AddFile(file, name.substr(content + 8)); // its path after "content/"
    }
}

void Content::Claim(const std::string& thing, const std::string& place)
{
    const auto [known, isNew] = places_.try_emplace(thing, place);
    if (!isNew)
        throw std::runtime_error(fmt::format("{}: there is {} already, at {}", place, thing, known->second));
}

/// Adds the templates in the text of an XML file, each to the pack that it names.
void Content::AddTemplates(const std::string& name, const std::string& text)
{
    const TemplateFile read(name, text);
    for (const pugi::xml_node& root : read.Roots()) {
        const std::string_view pack = read.PackOf(root);
        Claim(fmt::format("a template '{}'", root.attribute("name").value()), read.Place(root));
        packs[std::string(pack.empty() ? screens : pack)].assets.push_back({ Store(root.attribute("name").value()),
            KindOfTemplate(root.name()), Store(root.attribute("class").value()), Store(name), Store(TextOf(root, read, text)) });
    }
}

/// Adds a content text, and reads the settings of packs in it.
void Content::AddText(const std::filesystem::path& file, const std::string& path)
{
    const std::string_view text = Store(text::ReadFile(file)), name = Store(NameOfText(path));
    Claim(fmt::format("a content text '{}'", name), path);
    const StoredAsset asset { name, AssetKind::Content, {}, Store(path), text };
    packs[std::string(texts)].assets.push_back(asset);
    packs[std::string(builtIn)].assets.push_back(asset); // the start scene needs them as well
    for (const text::Line& line : text::ReadLines(text, path))
        if (line.words.at(0) == PackPlan::kind)
            packs[line.Word(1, "the pack's name")].plan = PackPlan(line);
}

/// Adds a picture, sound or other file to the pack that its folder names.
void Content::AddFile(const std::filesystem::path& file, const std::filesystem::path& place)
{
    const AssetKind kind = KindOfFile(file);
    const std::string pack = place.parent_path().generic_string();
    Claim(fmt::format("a {} '{}/{}'",
              kind == AssetKind::Picture     ? "picture"
                  : kind == AssetKind::Sound ? "sound"
                                             : "file",
              pack, place.stem().string()),
        file.string());
    packs[pack].assets.push_back({ Store(place.stem().string()), kind, {}, {}, Store(text::ReadFile(file)) });
}

void Content::Add(const std::string& pack, std::string name, AssetKind kind, std::string bytes)
{
    packs[pack].assets.push_back({ Store(std::move(name)), kind, {}, {}, Store(std::move(bytes)) });
}

std::string Content::Write(const std::string& pack) const
{
    const Pack& found = packs.at(pack);
    return PackFile::Write(found.assets, found.plan.any);
}
