#pragma once

#include <filesystem>
#include <string>

/// Builds all packs that players download, and those that are installed with the program, from the content below src/ (see builder.h for
/// the folders). If nothing has changed, it does nothing. All errors in the content are reported together, each with file and line.
void BuildPacks(const std::filesystem::path& out, const std::string& platform = "Linux");
