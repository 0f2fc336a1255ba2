#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace text {

/// A table in a text file: the first line names the columns, cells are separated by tabs. Empty lines, and lines that begin with
/// "//", are ignored. A row with too many cells throws; missing cells at its end are empty.
struct Sheet {
    struct Row {
        int line = 0;
        std::vector<std::string> cells;
    };

    static Sheet Read(const std::filesystem::path& file);
    static Sheet Parse(std::string_view text, std::string name);

    /// Throws an error that begins with file and line, such as "rows.tsv:12: unknown column".
    [[noreturn]] void Throw(int line, std::string_view problem) const;

    std::string name;
    std::vector<std::string> columns;
    std::vector<Row> rows;
};

}
