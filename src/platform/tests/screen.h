#pragma once

#include "platform/text/library.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/world.h"

#include <gtest/gtest.h>

#include <filesystem>

/// Sample content, a stepped clock and no display. Exceptions are collected in `failures`.
class Screens : public testing::Test {
protected:
    Screens()
    {
        static const bool isLoaded = LoadContent();
        EXPECT_TRUE(isLoaded);
        text::Clear(); // earlier tests may have read other texts, and removed these
        text::ReadFolder(content);
        onFailure = [this](const Failure& failure) { failures.push_back(failure.object + " " + failure.operation + ": " + failure.cause); };
        world.Frame(0.01);
    }
    ~Screens() override
    {
        EXPECT_EQ(failures, std::vector<std::string>());
        onFailure = nullptr;
    }

    void Pass(double seconds)
    {
        for (double left = seconds; left > 1e-6; left -= 0.01)
            world.Frame(0.01);
    }

    std::vector<std::string> failures;
    World world;
    Ui& ui = *Ui::Make(world);

private:
    static bool LoadContent()
    {
        theme::Current().onlyFace = "wqy-microhei.ttc";
        theme::Current().Load(content + "/theme.xml");
        templates.LoadFolder(content);
        return true;
    }

    static inline const std::string content = "src/platform/sample";
};

inline std::string ErrorOf(const std::function<void()>& body)
{
    try {
        body();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "no error";
}
