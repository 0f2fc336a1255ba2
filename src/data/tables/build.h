#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace tables {

/// All folders named "content" below a folder, in the order of their paths.
std::vector<std::filesystem::path> ContentFolders(const std::filesystem::path& below);

/// Converts simplified Chinese to traditional. Null in the client for players, which never builds tables.
inline std::string (*traditional)(const std::string& simplified) = nullptr;

/// Makes the database of the game's tables from the `<table>.tsv` files of the content folders. Its columns are those
/// that the row classes describe. A text column may stand there once more for another language, such as
/// `name_lang_hans` beside `name`; languages without a text of their own get the nearest one, and traditional Chinese is made
/// from the simplified texts.
/// An unknown table or column, a value of the wrong kind and an id that comes twice throw, with file and line.
void Build(const std::vector<std::filesystem::path>& folders, const std::filesystem::path& file);

/// Merges the `texts.tsv` files of the folders for text::Terms::Read, and adds texts in traditional Chinese. Throws if an id occurs twice.
std::string MergeTexts(const std::vector<std::filesystem::path>& folders);

/// Builds the tables and texts from the source tree and opens them, for tests and for pictures of single screens. They are built only once
/// in a run.
void UseSource(const std::filesystem::path& source = "src");

}
