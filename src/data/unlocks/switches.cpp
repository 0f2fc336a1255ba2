#include "data/unlocks/switches.h"

#include "data/base/rows.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/rows.h"
#include "platform/values/convert.h"
#include "platform/values/numbers.h"

#include <set>

DESCRIBE(Base_openFuncServer, typeID, isShow)

namespace {

std::map<int32_t, int32_t> switches;
std::set<int32_t> absent; // what has no screen
const bool known = OnFreshStart([] {
    switches.clear();
    absent.clear();
});

/// What has no screen of its own, and is of no use without that of another feature.
constexpr std::pair<int32_t, int32_t> parts[] { { g公会聊天, g公会 }, { g公会商店, g公会 }, { g公会个人研究, g公会 },
    { j竞技商店, l历练竞技场 }, { p排位赛商店, l历练荣耀战殿 } };

}

void SwitchOffWithoutScreen(const std::function<bool(const std::string&)>& exists)
{
    absent.clear();
    for (const auto& rule : Rows<Base_openFunc, "id">().All())
        if (!rule->viewName.empty() && !exists(rule->viewName))
            absent.insert(rule->typeID);
    for (const auto& [part, whole] : parts)
        if (absent.contains(whole))
            absent.insert(part);
}

void Base_openFuncServer::Load(const json::value& reply)
{
    switches.clear();
    for (const json::value& group : reply.is_array() ? reply.get_array() : json::array { reply }) {
        for (const auto& [typeID, isShow] : group.as_object())
            switches[values::ParseInt(typeID)] = values::ParsedInt(isShow);
    }
}

int32_t Base_openFuncServer::isOpenServer(int32_t typeID)
{
    const auto found = switches.find(typeID);
    return absent.contains(typeID) ? 0 : found == switches.end() ? -1 : found->second;
}
