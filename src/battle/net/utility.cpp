#include "battle/net/utility.h"

#include "core/constutility.h"
#include "core/log.h"
#include "core/theworld.h"
#include "platform/motion/animator.h"
#include "platform/room/rooms.h"

namespace {

/// How often this machine, as the room's master, has waited for a member in vain. Several such waits come before a battle.
struct Lateness {
    /// Returns for how many seconds it waits for the member now: 10 at most after a wait in vain, until the member has been in time
    /// once, and always after two.
    float Patience(float waitTime) const
    {
        const bool holdsUp = times > 1 || (times == 1 && !hasAnswered);
        return holdsUp ? std::min(10.f, waitTime) : waitTime;
    }

    int32_t times = 0;
    bool hasAnswered = false; // true: the member has set a flag since then
};
std::map<std::pair<std::string, int32_t>, Lateness> latenesses; // by the room's name and the member's number

const bool registered = OnFreshStart([] {
    M_Utility::isNetGame = false;
    latenesses.clear();
});

Rooms& TheRooms() { return TheWorld().Get<Rooms>(); }

/// Returns whether the player has the flag, with another value than `unset`.
bool IsSet(const room::Player& player, const std::string& key, bool unset)
{
    const room::Value* value = player.keys.Find(key);
    return value && *value != room::Value(unset);
}

/// Returns whether the player has the flag, or is a robot, who needs none.
bool IsReady(const Ptr<room::Player>& player, const std::string& key, bool notReady)
{
    // offline, the loading screen simulates the progress of robots
    const bool seemsToLoad = TheRooms().IsOffline() && key == ConstUtility::NETPLAYERISINITREADY;
    return IsSet(*player, key, notReady) || (M_Utility::IsRobot(player) && !seemsToLoad);
}

}

bool M_Utility::IsServer() { return TheRooms().IsMaster(); }
bool M_Utility::IsOwnServer() { return IsServer() && Me()->user == room::BattleServerUser; }
bool M_Utility::IsLedByServer()
{
    return TheRooms().IsOffline() || (TheRooms().Master() && TheRooms().Master()->user == room::BattleServerUser);
}
bool M_Utility::IsRobot(const Ptr<room::Player>& player)
{
    return GetNetPlayerProperties(player, ConstUtility::NETPLAYERISCOMPUTER, false);
}
bool M_Utility::isReadyToConnect() { return TheRooms().CanConnect(); }

int32_t M_Utility::IsIncludeSelf(const room::To& targets)
{
    switch (targets.whom) {
    case To::All: return 1;
    case To::Master:
    case To::AllViaServer: return IsServer() ? 0 : -1;
    case To::One: return IsIncludeSelf(targets.member) ? 1 : -1;
    default: return -1;
    }
}

bool M_Utility::IsIncludeSelf(int32_t playerID) { return playerID == Me()->number; }

Ref<RoomView> M_Utility::FindRoomnetView(int32_t viewId) { return TheRooms().FindView(viewId); }

int32_t M_Utility::GetRoomnetViewID(const Ref<Transform>& tr)
{
    const Ref<RoomView> view = tr ? RoomView::Of(*tr->object) : nullptr;
    return view ? view->Id() : -1;
}

void M_Utility::NetSetParent(const Ref<Transform>& tr, int32_t viewId, bool worldPositionStays)
{
    if (!tr)
        return;
    const Ref<RoomView> parent = FindRoomnetView(viewId);
    tr->Parent(parent ? parent->object : nullptr, worldPositionStays ? Placement::KeepWorld : Placement::KeepLocal);
}

void M_Utility::SetRoomnetViewObjeActive(int32_t viewId, bool active)
{
    if (const Ref<RoomView> view = FindRoomnetView(viewId))
        view->object->Active(active);
}

int32_t M_Utility::AllocateSceneOrOwnerViewID() { return TheRooms().NewViewId(); }

void M_Utility::SetNetPlayerProperties(const Ptr<room::Player>& player, const room::Keys& keys)
{
    if (!player)
        return spdlog::error("玩家不在线，设置参数失败！ (the player isn't online, so nothing can be set)");
    TheRooms().SetPlayer(player, keys);
}

void M_Utility::SetNetRoomProperties(const room::Keys& keys) { TheRooms().SetRoom(keys); }

Routine M_Utility::WaitWhileRoomnetPlayer(std::string key, bool ready, bool notReady, float waitTime)
{
    const bool isBattle = IsLedByServer();
    if (!IsOwnServer()) // a battle server sets its flag at the end, as a signal to all others
        SetNetPlayerProperties({ { key, ready } });
    if (isBattle && !IsServer()) {
        co_await Until([key, notReady] {
            const Ptr<room::Player> master = TheRooms().Master();
            return !master || !IsLedByServer() || IsSet(*master, key, notReady);
        });
        co_return;
    }
    const double since = TheRooms().Time();
    const std::string room = TheRooms().IsInRoom() ? TheRooms().Current()->name : "";
    std::erase_if(latenesses, [&room](const auto& known) { return known.first.first != room; });
    std::set<int32_t> done; // members who have been ready once, or on whom this machine has given up
    const auto isAwaited = [&](const Ptr<room::Player>& player) {
        if (player->isMe || done.contains(player->number))
            return false;
        Lateness& late = latenesses[{ room, player->number }];
        if (IsReady(player, key, notReady)) {
            late.hasAnswered = true;
            done.insert(player->number);
            return false;
        }
        const bool isLate = TheRooms().Time() - since > (IsServer() ? late.Patience(waitTime) : waitTime);
        if (isLate && IsServer())
            late = { late.times + 1 };
        if (isLate || player->isAway) {
            spdlog::info("no longer waiting for player {} ({})", player->number, player->name);
            done.insert(player->number);
            if (IsServer())
                SetNetPlayerProperties(player, { { key, ready } });
        }
        return true;
    };
    // Looks at all in each frame, and not at one after the other: meanwhile, somebody may take back the flag, or be away and return.
    while ((!isBattle || IsLedByServer()) && std::ranges::count_if(std::vector(TheRooms().Members()), isAwaited) > 0)
        co_await NextFrame();
    if (IsOwnServer())
        SetNetPlayerProperties({ { key, ready } });
}

Routine M_Utility::WaitWhileMasterServer(std::string key, bool ready, bool notReady, Ptr<bool> failed)
{
    constexpr double Longest = 60;
    if (IsServer())
        SetNetPlayerProperties({ { key, ready } });
    const Ptr<room::Player> master = TheRooms().Master();
    const double start = TheRooms().Time();
    while (IsLedByServer() && master && master == TheRooms().Master() && TheRooms().Time() - start < Longest) {
        if (IsSet(*master, key, notReady))
            co_return;
        co_await NextFrame();
    }
    *failed = true;
}

Routine M_Utility::WaitWhileAnimationEnd(Ref<motion::Animator> animator, int32_t layer, std::string state, float time)
{
    if (!animator)
        co_return;
    animator->object->Active(true);
    animator->Play(state, time);
    while (animator && (animator->Turns(layer) < 1 || animator->Fading(layer)))
        co_await NextFrame();
}

bool M_Utility::AlmostEquals(const room::List& lastData, const room::List& currentContent)
{
    return std::ranges::equal(currentContent, lastData, [](const auto& one, const auto& two) { return AlmostEquals(one, two); });
}

bool M_Utility::AlmostEquals(const room::Value& one, const room::Value& two)
{
    constexpr float Close = 0.000099f, OneDegree = 0.0174533f;
    if (one == two)
        return true;
    if (one.Holds() != two.Holds())
        return false;
    switch (one.Holds()) {
    case room::Kind::Float: return std::abs(one.To<float>() - two.To<float>()) < Close;
    case room::Kind::Vector: {
        const glm::vec3 way = one.To<glm::vec3>() - two.To<glm::vec3>();
        return glm::dot(way, way) < Close;
    }
    case room::Kind::Rotation: {
        const float turn = std::abs(glm::dot(one.To<glm::quat>(), two.To<glm::quat>()));
        return 2 * std::acos(std::min(turn, 1.f)) < OneDegree;
    }
    default: return false;
    }
}

Any M_Utility::GetRPCResult() { return std::exchange(TheRooms().lastResult, {}); }

Ptr<room::Player> M_Utility::Me() { return TheRooms().Me(); }

const room::Keys& M_Utility::RoomKeys()
{
    static const room::Keys none;
    const room::Room* room = TheRooms().Current();
    return room ? room->keys : none;
}

/// Logs that a key contains a value of the wrong type, but only once for each key. Some keys are read in each frame: a player who writes
/// nonsense into one could fill a battle server's disk.
void M_Utility::ReportWrongType(const std::string& key)
{
    static std::set<std::string> reported;
    if (reported.insert(key).second)
        spdlog::error("the key {} holds another type than was asked for", key);
}
