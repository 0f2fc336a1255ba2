/*
 * Adds a word to the test tours that compares the red dots of a running game with those after a
 * restart and a new login. RedNow collects the red paths of the tree through AddRed, and then the
 * red keys of the other list, in one sorted set. CompareDots takes this set before and after the
 * login and throws if they differ. A difference means that a dot wasn't updated while the game
 * ran, or that the login builds it differently.
 */
#include "data/base/dataport.h"
#include "data/dots/redkeys.h"
#include "data/dots/redmessagev2.h"
#include "testing/run.h"

namespace tour {

namespace {

/// Adds the paths of all nodes that are red by themselves. The nodes below "chat" and "mail" are left out, as they exist only after the
/// player has opened these screens.
void AddRed(const RedMessage::Node_Red& node, std::set<std::string>& red)
{
    const std::string path = node.GetTotalName();
    const bool isWhole = node.Nodes().empty() || path == "root/chat" || path == "root/mail";
    // A node with children isn't reported itself, as its red children already are. Chat and mail
    // are reported as a single path instead, and their children are skipped.
    if (isWhole && DataPort::redV2->GetRed(path))
        red.insert(path);
    if (!isWhole)
        for (const auto& [name, child] : node.Nodes())
            AddRed(*child, red);
}

/// Returns the paths of everything that has a red dot now.
std::set<std::string> RedNow(Run& run)
{
    run.Settle();
    std::set<std::string> red;
    const auto root = DataPort::redV2->GetNodeRedFromRoot("root");
    if (!root)
        throw std::runtime_error("there are no dots before the town");
    AddRed(*root, red);
    for (const char* key : { "activity", "artifact", "card", "copyAct", "guild", "hero", "ladder", "menu", "mission", "role", "social" }) {
        // The keys must be checked anew before they are read, as not every change of a record
        // starts a check. NewsOf is null for a key without red dots.
        DataPort::redMessage->UpdateWithParts(key);
        for (const std::string_view part : RedMessage::PartsOf(key))
            if (const auto news = DataPort::redMessage->NewsOf(part); news && news->isRed)
                red.emplace(part);
    }
    return red;
}

void CompareDots(Run& run, const Args&)
{
    // The set holds copies of the paths and not nodes, so it outlives the restart.
    const std::set<std::string> before = RedNow(run);
    run.Do({ "restart" });
    run.Do({ "wait", "Account.Start", "60" });
    run.Do({ "click", "btnEnter" });
    run.Do({ "wait", "Main", "60" });
    run.Do({ "step", "2" });
    const std::set<std::string> now = RedNow(run);
    std::vector<std::string> differences;
    // Both ranges must be sorted for this, which std::set ensures.
    std::ranges::set_difference(before, now, std::back_inserter(differences));
    // Throws for the first path, if there is one. After the loop the list is therefore still empty
    // and can take the second difference.
    for (const std::string& path : differences)
        throw std::runtime_error(fmt::format("{} is red only before the login", path));
    std::ranges::set_difference(now, before, std::back_inserter(differences));
    if (!differences.empty())
        throw std::runtime_error(fmt::format("only after the login these are red: {}", fmt::join(differences, ", ")));
}

const Words words {
    { "dots", "all red dots are those that a new login shows, which comes then", CompareDots },
};

}

}
