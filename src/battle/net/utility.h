#pragma once

#include "assets/loading/loadmanager.h"
#include "platform/room/view.h"
#include "platform/values/lists.h"

namespace motion {
class Animator;
}

class RoomnetNetAssetIDExtensions {
public:
    /// Splits a name like "battle/moves|HeroSlash" into pack and asset. The name of an asset that came with the program has no pack.
    static std::vector<std::string> ToRUMQAssetID(std::string_view text) { return values::SplitAll(text, '|'); }
};

/// Functions that all parts of a room battle need: which machine decides, what the keys of the room and its players contain, and whether
/// all players are ready.
class M_Utility {
public:
    /// true: the battle is fought in a room, possibly offline against robots
    static inline bool isNetGame = false;

    // Returns whether this machine is the room's master, which decides battles. That is the battle server, or this player in an offline
    // room.
    static bool IsServer();
    static bool IsServer(bool& isServer) { return isServer = IsServer(); }
    /// Returns whether the room's master may decide a battle. Online, that must be a battle server.
    static bool IsLedByServer();
    /// Returns whether this machine runs the rules of the battle.
    static bool isNotNetGameOrIsServer() { return !isNetGame || IsServer(); }
    static bool isNetGameAndServer() { return isNetGame && IsServer(); }
    static bool isNetGameAndNotServer() { return isNetGame && !IsServer(); }
    /// Returns whether the room's master controls the player: a robot offline, or a resident of the local world.
    static bool IsRobot(const Ptr<room::Player>& player);
    /// Returns whether this process is the battle server, which has no player of its own.
    static bool IsOwnServer();
    static bool IsNoOwnServer() { return !IsOwnServer(); }

    static bool isMine(const Ref<RoomView>& view) { return view && view->IsMine(); }
    static bool isNetGameAndMine(const Ref<RoomView>& view) { return isNetGame && isMine(view); }
    static bool isNetGameAndNotMine(const Ref<RoomView>& view) { return isNetGame && !isMine(view); }

    /// Returns 1 if a call to `targets` runs on this machine at once, too, and otherwise -1. For `To::Master` and `To::AllViaServer`,
    /// returns 0 on the room's master and -1 on all other machines.
    static int32_t IsIncludeSelf(const room::To& targets);
    static int32_t IsIncludeSelf(room::To::Whom whom) { return IsIncludeSelf(room::To(whom)); }
    static bool IsIncludeSelf(int32_t playerID);
    static bool isReadyToConnect();
    /// Returns whether calls in this group are ignored: members only receive those of group 0.
    static bool IsInIgnoreGroup(uint8_t group) { return group != 0; }

    static Ref<RoomView> FindRoomnetView(int32_t viewId);
    /// Returns the id of the `RoomView` of the object or its nearest parent that has one; -1 if there is none.
    static int32_t GetRoomnetViewID(const Ref<Transform>& tr);
    /// Makes the object with that `RoomView` the parent. If there is none, the object has no parent afterwards.
    static void NetSetParent(const Ref<Transform>& tr, int32_t viewId, bool worldPositionStays);
    static void SetRoomnetViewId(RoomView& view, int32_t viewId) { view.Id(viewId); }
    static void SetRoomnetViewObjeActive(int32_t viewId, bool active);
    static int32_t AllocateSceneOrOwnerViewID();

    // These functions read and set the keys of the room and its players. If a key contains a value of another type, an error is logged and
    // the default returned. If it contains nothing, an empty text or list is returned.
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

    /// Sets a flag of this player and waits until all players in the room have set theirs. For those who are away or take longer than
    /// `waitTime` seconds, the room's master sets it. A battle server sets its own flag last, and the other machines wait only for that
    /// one, as a player can reset his. The flag gets the value `ready`; a player is ready as soon as it exists and isn't `notReady`.
    static Routine WaitWhileRoomnetPlayer(std::string key, bool ready, bool notReady, float waitTime);
    /// Waits until the room's master has set the flag `key`; on the master itself, sets it. The two values are used as in
    /// WaitWhileRoomnetPlayer. `failed` becomes true if the room or its master is lost meanwhile, or after a minute.
    static Routine WaitWhileMasterServer(std::string key, bool ready, bool notReady, Ptr<bool> failed);
    /// Plays an animation and waits until it is over and no other one is being faded in.
    static Routine WaitWhileAnimationEnd(Ref<motion::Animator> animator, int32_t layer, std::string state, float time);

    /// Returns whether the values are almost the same: numbers, positions and rotations may differ a little. States are sent only when they
    /// aren't.
    static bool AlmostEquals(const room::List& lastData, const room::List& currentContent);
    static bool AlmostEquals(const room::Value& one, const room::Value& two);

    /// Returns the result of the handler that the last call has run on this machine, and clears it.
    static Any GetRPCResult();

    /// Returns the asset with a name like "battle/moves|HeroSlash". Returns null if its pack isn't loaded, or if the name contains no pack.
    template <class T>
    static Ptr<T> GetAssetBundle(std::string_view path)
    {
        const auto parts = RoomnetNetAssetIDExtensions::ToRUMQAssetID(path);
        return parts.size() < 2 ? Ptr<T>() : LoadManager::GetBundleAsset<T>(parts[0], parts[1]);
    }

private:
    static Ptr<room::Player> Me();
    /// Returns the keys of the room. They are empty if this machine is in none.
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
