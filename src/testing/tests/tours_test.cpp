#include "testing/tour.h"

#include "platform/guard.h"

#include <gtest/gtest.h>

namespace {

/// One test for each file that ends in ".tour", wherever it stands.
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

bool RegisterTours()
{
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src"))
        if (entry.path().extension() == ".tour")
            testing::RegisterTest("Tour", entry.path().stem().c_str(), nullptr, nullptr, entry.path().c_str(), 0,
                [file = entry.path()]() -> testing::Test* { return new TourTest(file); });
    return true;
}

const bool areKnown = RegisterTours();

}
