#include "platform/text/sheet.h"

#include <fmt/format.h>

#include <fstream>
#include <sstream>
#include <stdexcept>

namespace text {

namespace {

std::vector<std::string> Cells(std::string_view line)
{
    std::vector<std::string> cells;
    for (size_t tab = 0; tab != line.npos; line.remove_prefix(std::min(tab + 1, line.size()))) {
        tab = line.find('\t');
        cells.emplace_back(line.substr(0, tab));
    }
    return cells;
}

}

Sheet Sheet::Read(const std::filesystem::path& file)
{
    std::ifstream in(file, std::ios::binary);
    if (!in)
        throw std::runtime_error(fmt::format("{}: cannot be read", file.string()));
    std::ostringstream text;
    text << in.rdbuf();
    return Parse(text.str(), file.string());
}

Sheet Sheet::Parse(std::string_view text, std::string name)
{
    Sheet sheet { std::move(name) };
    for (int number = 1; !text.empty(); ++number) {
        const size_t end = std::min(text.find('\n'), text.size());
        std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        line.remove_suffix(line.ends_with('\r'));
        if (line.empty() || line.starts_with("//"))
            continue;
        std::vector<std::string> cells = Cells(line);
        if (sheet.columns.empty()) {
            sheet.columns = std::move(cells);
            continue;
        }
        if (cells.size() > sheet.columns.size())
            sheet.Throw(number, fmt::format("{} cells for {} columns", cells.size(), sheet.columns.size()));
        cells.resize(sheet.columns.size());
        sheet.rows.push_back({ number, std::move(cells) });
    }
    return sheet;
}

void Sheet::Throw(int line, std::string_view problem) const { throw std::runtime_error(fmt::format("{}:{}: {}", name, line, problem)); }

}
