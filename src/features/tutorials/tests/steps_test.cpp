#include "features/tutorials/model/guidestep.h"
#include "features/tutorials/model/newbienoserver.h"

#include "data/tables/texts.h"
#include "platform/values/lists.h"
#include "testing/game.h"
#include "testing/ports.h"

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

struct GuideSteps : GameTest { };

/// If the target of a guide's step doesn't exist, the guide would wait for it forever.
TEST_F(GuideSteps, EveryTargetIsTheIdOfSomeElement)
{
    std::set<std::string> ids { "plan3", "openMask" }; // named by their lists
    const std::regex element("<[^>]+>"), name(R"re(\bname="([^"]+)")re"), id(R"re(\bid="([^"]+)")re"), view(R"re(\bview="([^"]+)")re");
    for (const auto& file : std::filesystem::recursive_directory_iterator("src")) {
        if (file.path().extension() != ".xml")
            continue;
        std::ifstream in(file.path());
        const std::string text { std::istreambuf_iterator<char>(in), {} };
        for (std::sregex_iterator each(text.begin(), text.end(), element); each != std::sregex_iterator(); ++each) {
            const std::string tag = each->str();
            std::smatch found;
            if (std::regex_search(tag, found, name) || std::regex_search(tag, found, id)) // an element with a name isn't found by its id
                ids.insert(found[1]);
            if (std::regex_search(tag, found, view))
                ids.insert(found[1]);
        }
    }
    std::ifstream in("src/features/tutorials/content/steps.txt");
    for (std::string line; std::getline(in, line);) {
        if (!line.starts_with("guide "))
            continue;
        const std::string guide = line.substr(6);
        for (const GuideStep& step : guides.Find(guide)->steps) {
            const std::string& target = step.target;
            if (target.empty() || target == "mission" || target == "free hero" || target == "skilled hero" || target.starts_with("card ")
                || target.starts_with("mode "))
                continue;
            for (const std::string& part : values::Split(std::regex_replace(target, std::regex("^\\w+ |\\|"), "/"), '/'))
                EXPECT_TRUE(ids.contains(part.substr(0, part.find('['))) || part.starts_with("stage")) << guide << ": " << target;
        }
    }
}

TEST_F(PortsTest, LessonsWithoutAServerEndWithTheLogin)
{
    Enter("beginner");
    DataPort::Reset();
    Load(R"({ "baseInit": { "newBieUnused": 0 }, "user": { "uid": 7, "teachID": 0 } })");
    EXPECT_TRUE(NewBieNoServer::IsOn()) << "each login decides anew";
    DataPort::Reset();
    EXPECT_FALSE(NewBieNoServer::IsOn());
}
