#pragma once

#include "assets/loading/loadmanager.h"
#include "platform/room/view.h"
#include "platform/values/lists.h"

namespace motion {
class Animator;
}

class RoomnetNetAssetIDExtensions {
public:
    /// Pack and asset of "battle/moves|HeroSlash"; an asset that came with the program is named alone.
    static std::vector<std::string> ToRUMQAssetID(std::string_view text) { return values::SplitAll(text, '|'); }
};

/// What every part of a room battle asks: who decides here, what the room's keys say, and whether all are ready.
class M_Utility {
public:
    /// The battle is fought in a room, also in one against robots on this machine alone.
    static inline bool isNetGame = false;

    // The room's master decides battles: the battle server, or the player in a room of one's own.
    static bool IsServer();
    static bool IsServer(bool& isServer) { return isServer = IsServer(); }
    /// Returns whether this machine runs the rules of the battle.
    static bool isNotNetGameOrIsServer() { return !isNetGame || IsServer(); }
    static bool isNetGameAndServer() { return isNetGame && IsServer(); }
    static bool isNetGameAndNotServer() { return isNetGame && !IsServer(); }
    /// A player whom the master steers: a robot offline, or a resident of the local world.
    static bool IsRobot(const Ptr<room::Player>& player);
    /// This process is the battle server, which has no player.
    static bool IsOwnServer();
    static bool IsNoOwnServer() { return !IsOwnServer(); }

    static bool isMine(const Ref<RoomView>& view) { return view && view->IsMine(); }
    static bool isNetGameAndMine(const Ref<RoomView>& view) { return isNetGame && isMine(view); }
    static bool isNetGameAndNotMine(const Ref<RoomView>& view) { return isNetGame && !isMine(view); }

    /// 1 when such a call runs here at once, -1 when it doesn't. On the master, 0 stands for one that comes back later.
    static int32_t IsIncludeSelf(const room::To& targets);
    static int32_t IsIncludeSelf(room::To::Whom whom) { return IsIncludeSelf(room::To(whom)); }
    static bool IsIncludeSelf(int32_t playerID);
    static bool isReadyToConnect();
    /// Members hear each other in group 0 only.
    static bool IsInIgnoreGroup(uint8_t group) { return group != 0; }

    static Ref<RoomView> FindRoomnetView(int32_t viewId);
    /// Of the object or the nearest one around it; -1 without one.
    static int32_t GetRoomnetViewID(const Ref<Transform>& tr);
    /// Without such a view, it has no parent afterwards.
    static void NetSetParent(const Ref<Transform>& tr, int32_t viewId, bool worldPositionStays);
    static void SetRoomnetViewId(RoomView& view, int32_t viewId) { view.Id(viewId); }
    static void SetRoomnetViewObjeActive(int32_t viewId, bool active);
    static int32_t AllocateSceneOrOwnerViewID();

    // Keys of the room and its players. One of another type than was asked for is reported and reads as the default; one
    // that holds nothing reads as an empty text or list.
    template <class T>
    static T GetNetPlayerProperties(const Ptr<room::Player>& player, const std::string& key, const T& defaultValue = T())
    {
        return player ? Read(player->keys, key, defaultValue) : defaultValue;
    }
    template <class T> static T GetNetPlayerProperties(const std::string& key, const T& defaultValue = T())
    {
        return GetNetPlayerProperties(Me(), key, defaultValue);
    }
    template <class T> static T GetNetRoomProperties(const std::string& key, const T& defaultValue = T())
    {
        return Read(RoomKeys(), key, defaultValue);
    }
    static void SetNetPlayerProperties(const Ptr<room::Player>& player, const room::Keys& keys);
    static void SetNetPlayerProperties(const room::Keys& keys) { SetNetPlayerProperties(Me(), keys); }
    static void SetNetRoomProperties(const room::Keys& keys);

    /// Sets a flag of this player and waits until all players have set theirs. The master passes over those who are away or
    /// take longer than `waitTime` seconds, and sets their flags for them. A battle server sets its own flag last, and all others go on by
    /// that, as a player may take a flag back. `value1` is the value that is set; a player is ready as soon as the flag exists and isn't
    /// `value2`.
    static Routine WaitWhileRoomnetPlayer(std::string key, bool value1, bool value2, float waitTime);
    /// Waits until the master has set that flag; the master sets it here. When the room or its master is lost meanwhile, or
    /// after a minute, `failed` becomes true instead.
    static Routine WaitWhileMasterServer(std::string key, bool value1, bool value2, Ptr<bool> failed);
    /// Plays a state and waits until it is over and nothing else fades in.
    static Routine WaitWhileAnimationEnd(Ref<motion::Animator> animator, int32_t layer, std::string state, float time);

    /// For states that are sent only when they changed: numbers, places and directions may differ a little.
    static bool AlmostEquals(const room::List& lastData, const room::List& currentContent);
    static bool AlmostEquals(const room::Value& one, const room::Value& two);

    /// What the last call's handler here returned. Reading it once clears it.
    static Any GetRPCResult();

    /// The asset that such a text names; null while its pack is not loaded, or when it names no pack.
    template <class T>
    static Ptr<T> GetAssetBundle(std::string_view path)
    {
        const auto parts = RoomnetNetAssetIDExtensions::ToRUMQAssetID(path);
        return parts.size() < 2 ? Ptr<T>() : LoadManager::GetBundleAsset<T>(parts[0], parts[1]);
    }

private:
    static Ptr<room::Player> Me();
    /// Empty without a room.
    static const room::Keys& RoomKeys();
    static void ReportWrongType(const std::string& key);

    template <class T>
    static T Read(const room::Keys& keys, const std::string& key, const T& defaultValue)
    {
        const room::Value* value = keys.Find(key);
        if (value && value->IsNothing() && !std::is_arithmetic_v<T>)
            return T();
        if (value && !value->Is<T>())
            ReportWrongType(key);
        return value ? value->As(defaultValue) : defaultValue;
    }
};
