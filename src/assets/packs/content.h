#pragma once

#include "assets/packs/packfile.h"

#include "platform/text/lines.h"

#include <deque>
#include <filesystem>
#include <map>

/// The settings of a pack, from a line in a content text: `pack icon/item any=true lists=sprites needs=common/ui`.
struct PackPlan {
    PackPlan() = default;
    explicit PackPlan(const text::Line& line);
    void Check() const { }

    /// Lists of packs that contain this one; at the start, the program loads the packs of some lists permanently.
    std::vector<std::string> lists;
    /// Packs that must be loaded with it.
    std::vector<std::string> needs;
    /// Whether the pack provides every picture and sound that is requested; the program generates those without a file.
    bool any = false;

    static constexpr std::string_view kind = "pack";
};

/// The content of all features as it stands in the source tree, sorted into packs.
///
/// ui/*.xml           templates; pack="..." at their root names their pack, and of="guild" the feature that an element belongs to
/// content/*.txt      content texts; they also come with the program, and a newer version replaces them
/// content/PACK/FILE  pictures, sounds and other files of that pack; the file's name without its ending is the asset's
class Content {
public:
    struct Pack {
        std::vector<StoredAsset> assets;
        PackPlan plan;
    };

    /// Reads the source tree. Throws for any error, with file and line.
    explicit Content(const std::filesystem::path& source = "src");

    /// Adds an asset that another tool has created, such as the table database.
    void Add(const std::string& pack, std::string name, AssetKind kind, std::string bytes);
    /// Returns the bytes of the pack's file.
    std::string Write(const std::string& pack) const;

    std::map<std::string, Pack> packs;

    static constexpr std::string_view screens = "town/ui/ui"; // the pack for templates that name none
    static constexpr std::string_view texts = "data/content";
    static constexpr std::string_view builtIn = "built-in"; // part of the program, so it is available before any update

private:
    std::string_view Store(std::string text) { return texts_.emplace_back(std::move(text)); }
    /// Throws if there is already another thing with this name, because one would hide the other.
    void Claim(const std::string& thing, const std::string& place);
    void AddTemplates(const std::string& name, const std::string& text);
    void AddText(const std::filesystem::path& file, const std::string& path);
    void AddFile(const std::filesystem::path& file, const std::filesystem::path& place);

    std::deque<std::string> texts_; // owns the bytes of the assets, which are string views
    // where each thing was defined; the key is its name
    std::map<std::string, std::string, decltype(&IsNameBefore)> places_ { IsNameBefore };
};
