#pragma once

#include "assets/packs/packfile.h"

#include "platform/text/lines.h"

#include <deque>
#include <filesystem>
#include <map>

/// What a line of a content text says of a pack: `pack icon/item any=true lists=sprites needs=common/ui`.
struct PackPlan {
    PackPlan() = default;
    explicit PackPlan(const text::Line& line);
    void Check() const { }

    /// Bundle lists that name it; the start-up loads some of them for good.
    std::vector<std::string> lists;
    /// Packs that must be loaded with it.
    std::vector<std::string> needs;
    /// It has any picture and sound that is asked for; the program makes those without a file.
    bool any = false;

    static constexpr std::string_view kind = "pack";
};

/// The content of all features as it stands in the source tree, sorted into packs.
///
/// ui/*.xml           templates; pack="..." at their root names their pack
/// content/*.txt      content texts; they also come with the program, and a newer version replaces them
/// content/PACK/FILE  pictures, sounds and other files of that pack; the file's name without its ending is the asset's
class Content {
public:
    struct Pack {
        std::vector<StoredAsset> assets;
        PackPlan plan;
    };

    /// What is wrong throws and names file and line.
    explicit Content(const std::filesystem::path& source = "src");

    /// Adds what other tools made, such as the table database.
    void Add(const std::string& pack, std::string name, AssetKind kind, std::string bytes);
    std::string Write(const std::string& pack) const;

    std::map<std::string, Pack> packs;

    static constexpr std::string_view screens = "town/ui/ui"; // templates that name no pack
    static constexpr std::string_view texts = "data/content";
    static constexpr std::string_view builtIn = "built-in"; // comes with the program and is there before any update

private:
    std::string_view Store(std::string text) { return texts_.emplace_back(std::move(text)); }
    /// Of two things with one name, the second would hide the first.
    void Claim(const std::string& thing, const std::string& place);
    void AddTemplates(const std::filesystem::path& file, const std::string& name);
    void AddText(const std::filesystem::path& file, const std::string& name);
    void AddFile(const std::filesystem::path& file, const std::filesystem::path& place);

    std::deque<std::string> texts_; // what the assets are views of
    std::map<std::string, std::string, decltype(&IsNameBefore)> places_ { IsNameBefore }; // of all things, by their names
};
