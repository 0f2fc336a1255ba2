#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace tables {

/// All folders named "content" below a folder, in the order of their paths.
std::vector<std::filesystem::path> ContentFolders(const std::filesystem::path& below);

/// Converts simplified Chinese to traditional. Null in the client for players, which never builds tables.
inline std::string (*traditional)(const std::string& simplified) = nullptr;

/// Builds the database of the game's tables from the `<table>.tsv` files in the content folders. Its columns are the members of the row
/// classes. A text column can have further columns for other languages, such as `name_lang_hans` for `name`. If a text is missing in a
/// language, the nearest one is used; traditional Chinese is converted from the simplified texts.
///
/// Throws for an unknown table or column, for a value of the wrong type, and if an id occurs twice. The message contains file and line.
void Build(const std::vector<std::filesystem::path>& folders, const std::filesystem::path& file);

/// Merges the `texts.tsv` files of the folders for text::Terms::Read, and adds texts in traditional Chinese. Throws if an id occurs twice.
std::string MergeTexts(const std::vector<std::filesystem::path>& folders);

/// Builds the tables and texts from the source tree and opens them, for tests and for pictures of single screens. They are built only once
/// in a run.
void UseSource(const std::filesystem::path& source = "src");

}
