#include "testing/tour.h"

#include "platform/text/library.h"
#include "platform/values/lists.h"
#include "testing/run.h"

void Tour::Play(const std::filesystem::path& file, const Settings& settings)
{
    const std::string text = text::ReadFile(file);
    const bool isDocument = file.extension() == ".md";
    bool isTour = !isDocument;
    int row = 0;
    tour::Run run(settings);
    for (size_t at = 0; at < text.size() && !run.isOver; at = std::min(text.find('\n', at), text.size()) + 1) {
        const std::string line = text.substr(at, text.find('\n', at) - at);
        ++row;
        if (isDocument && line.starts_with("```")) {
            isTour = line == "```tour";
            continue;
        }
        const auto words = isTour ? tour::ReadLine(line) : std::vector<std::string>();
        if (words.empty())
            continue;
        if (settings.said)
            settings.said(values::Join(words, " "));
        try {
            run.Do(words);
        } catch (const std::exception& error) {
            throw std::runtime_error(fmt::format("{}:{}: {}: {}", file.string(), row, fmt::join(words, " "), error.what()));
        }
    }
}

std::vector<std::filesystem::path> Tour::All()
{
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src"))
        if (entry.path().extension() == ".tour")
            files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}
