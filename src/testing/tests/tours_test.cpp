#include "testing/tour.h"

#include "platform/guard.h"
#include "platform/text/library.h"

#include <gtest/gtest.h>

namespace {

/// Plays a tour. There is one such test for each file that ends in ".tour", in any folder, and for each document that contains tours.
class TourTest : public testing::Test {
public:
    explicit TourTest(std::filesystem::path file)
        : file_(std::move(file))
    {
    }
    void TestBody() override
    {
        std::vector<std::string> steps;
        try {
            Tour::Play(file_, { .said = [&](const std::string& step) { steps.push_back(step); } });
        } catch (const std::exception& error) {
            FAIL() << error.what();
        }
    }

private:
    std::filesystem::path file_;
};

void Register(const std::filesystem::path& file, const std::string& name)
{
    testing::RegisterTest(
        "Tour", name.c_str(), nullptr, nullptr, file.c_str(), 0, [file]() -> testing::Test* { return new TourTest(file); });
}

bool RegisterTours()
{
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src"))
        if (entry.path().extension() == ".tour")
            Register(entry.path(), entry.path().stem());
    for (const auto& entry : std::filesystem::directory_iterator("docs"))
        if (entry.path().extension() == ".md" && text::ReadFile(entry.path()).find("\n```tour\n") != std::string::npos)
            Register(entry.path(), entry.path().filename());
    return true;
}

const bool areKnown = RegisterTours();

}
