#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace tables {

/// All folders named "content" below a folder, in the order of their paths.
std::vector<std::filesystem::path> ContentFolders(const std::filesystem::path& below);

/// Writes simplified Chinese in traditional letters. Null in the client that players get: it makes no tables.
inline std::string (*traditional)(const std::string& simplified) = nullptr;

/// Makes the database of the game's tables from the `<table>.tsv` files of the content folders. Its columns are those
/// that the row classes describe. A text column may stand there once more for another language, such as
/// `name_lang_hans` beside `name`; languages without a text of their own get the nearest one, and traditional Chinese is made
/// from the simplified texts.
/// An unknown table or column, a value of the wrong kind and an id that comes twice throw, with file and line.
void Build(const std::vector<std::filesystem::path>& folders, const std::filesystem::path& file);

/// The `texts.tsv` files of the folders as one, with traditional Chinese besides, for text::Terms::Read. An id that comes twice throws.
std::string MergeTexts(const std::vector<std::filesystem::path>& folders);

/// Opens the tables and reads the texts as they stand in the source tree, for tests and for pictures of single
/// screens. They are made once in a run.
void UseSource(const std::filesystem::path& source = "src");

}
