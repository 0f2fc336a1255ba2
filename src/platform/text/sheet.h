#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace text {

/// A file of rows: the first line names the columns, tabs part the cells. Empty lines, and lines that begin with
/// "//", are left out. A row with too many cells throws; missing ones at its end are empty.
struct Sheet {
    struct Row {
        int line = 0;
        std::vector<std::string> cells;
    };

    static Sheet Read(const std::filesystem::path& file);
    static Sheet Parse(std::string_view text, std::string name);

    /// "rows.tsv:12: what is wrong there" as an error.
    [[noreturn]] void Throw(int line, std::string_view problem) const;

    std::string name;
    std::vector<std::string> columns;
    std::vector<Row> rows;
};

}
