#include "data/dots/redlooks.h"

#include "core/prefs.h"
#include "data/base/dataport.h"
#include "data/dots/redmessagev2.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "game/singleton.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

#include <algorithm>

namespace RedMessage {

/// Returns the name of the preference that stores a text for a player. The `uid` -1 stands for the player who is logged in.
static std::string Key(std::string_view name, int32_t uid)
{
    if (const auto user = DataPort::user->GetUser(); uid == -1 && user)
        uid = user->uid;
    return fmt::format("{}{{{}}}", uid, name);
}

std::string RedMessageDataManager::GetFromLocal(std::string_view name, int32_t uid) { return Prefs().Get(Key(name, uid), ""); }

void RedMessageDataManager::Save2Local(std::string_view name, std::string_view data, int32_t uid)
{
    Prefs().Set(Key(name, uid), std::string(data));
}

void RedMessageDataManager::ClearData(std::string_view name, int32_t uid) { Prefs().Remove(Key(name, uid)); }

std::optional<int32_t> RedMessageDataManager::NumberFromLocal(std::string_view name)
{
    return values::FindNumber<int32_t>(GetFromLocal(name));
}

json::object RedMessageDataManager::ObjectFromLocal(std::string_view name)
{
    boost::system::error_code error;
    const json::value stored = json::parse(GetFromLocal(name), error);
    return !error && stored.is_object() ? stored.get_object() : json::object();
}

// If the stored day is later than tomorrow, it was stored while the server's clock was ahead, and is ignored.
bool IsDueToday(std::string_view name)
{
    const auto from = RedMessageDataManager::NumberFromLocal(name);
    return from && (Singleton::Instance()->dayZero >= *from || *from > Tomorrow());
}

int32_t Tomorrow() { return Singleton::Instance()->dayZero + 86400; }

void LookedToday(std::string_view name)
{
    RedMessageDataManager::Save2Local(name, std::to_string(Tomorrow()));
    DataPort::redV2->UpdateAll();
}

bool HasCome(const std::vector<int32_t>& timesOfDay, int32_t since, int32_t now)
{
    const int32_t today = Singleton::Instance()->dayZero;
    return std::ranges::any_of(timesOfDay, [&](int32_t time) {
        const int32_t latest = today + time <= now ? today + time : today + time - 86400;
        return latest > since;
    });
}

}
