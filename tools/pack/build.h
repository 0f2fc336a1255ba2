#pragma once

#include <filesystem>
#include <string>

/// Builds everything that players download, and what comes with the program, from the content below src/ (see
/// builder.h for what lies where). Where nothing has changed it ends at once. All mistakes in the content are told
/// together, each with file and line.
void BuildPacks(const std::filesystem::path& out, const std::string& platform = "Linux");
