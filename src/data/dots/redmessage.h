#pragma once

#include "data/base/port.h"
#include "data/dots/redmessagev2.h"
#include "data/dots/redtype.h"

#include <functional>
#include <map>
#include <optional>

namespace RedMessage {

/// Describes how the result of a key's check is stored.
struct KeyRule {
    /// The feature of the game that must be unlocked (an id in base_openfunc), or 0 for none. While it is locked, the key isn't checked and
    /// keeps its value.
    int32_t function = 0;
    /// The value that is stored when the key isn't red: 0, or -1 for some keys.
    int32_t off = 0;
    /// The keys for which the result is stored. By default, only the checked key itself.
    std::vector<std::string_view> stored = {};
    /// False if the result is only shown by red dots and not stored, so that the keys above ignore it.
    bool isKept = true;
};

/// Registers the check of a key. Each feature does this for its own keys: `static const bool registered = CheckKey("vip", {}, [] { return
/// DataPort::vip->CanReceiveAwards(); });` The check returns whether the key is red, or a value to store, or nothing to leave the key
/// unchanged. Throws if the key doesn't exist or has a check already.
bool CheckKey(std::string_view key, KeyRule rule, std::function<std::optional<int32_t>()> check);
/// Returns a list of the keys that have no check.
std::string KeysWithoutCheck();

/// Returns whether any key that contains this text is red. For example, "mission/" finds "mission/today", but also keys in other branches.
bool IsRedBelow(std::string_view text);
/// Returns whether the server's list of red dots contains this type. The second function is a check for CheckKey.
bool IsListed(RedType type);
template <RedType Type> bool IsListed() { return IsListed(Type); }

}

/// The older one of the two services for red dots. Its dots have keys such as "card/hero". A widget shows the state of a key with `<RedNode
/// noteName="card/hero"/>`. Code that changes something must call an update function for the affected keys, the innermost first.
class Port_RedMessage : public Port {
public:
    using RedType = RedMessage::RedType;

    /// Starts the service after a login. Before that, no key is checked.
    void init();
    /// Updates all red dots for a new day, including those that appear once a day until the player clicks them. Also called after each
    /// login.
    void BeginDay();
    void Destroy() override;

    /// Checks a key again, unless it is one of those that only UpdateAll checks. "all" stands for all keys.
    void UpdateMessageByName(std::string_view key);
    /// Updates all keys below this one, and then the key itself: "mission/today" before "mission".
    void UpdateWithParts(std::string_view key);
    void UpdateAll();
    /// Updates the keys of all activities.
    void UpdateActivityPanel();

    bool IsRed(std::string_view key) const { return Value(dicHasRed, key) == 1; }
    /// Returns whether the activity for new servers with this number needs a red dot.
    bool IsActivityNewRed(int32_t activity) const;
    /// Returns whether the entry of this type is set in the server's list of red dots.
    bool GetRedStatus(RedType type) const;

    // Marks for new content, which the checks read: 1 for new, 0 for nothing new, -1 if the player has seen it.
    int32_t Mark(std::string_view key) const { return Value(dicOneHasRed, key); }
    bool HasMark(std::string_view key) const { return dicOneHasRed.contains(key); }
    void SetMark(std::string_view key, int32_t value) { Set(dicOneHasRed, key, value); }

    // Numbers that this device stores for the player, by key and an addition such as the day. -1 if nothing is stored.
    int32_t ReadRedRecord(std::string_view key, std::string_view data = "") const;
    void SaveRedRecord(std::string_view key, int32_t value, std::string_view data = "") const;
    int32_t ReadToday(std::string_view key) const;
    void SaveToday(std::string_view key, int32_t value) const;
    /// Stores `value` for a key. Called with 0 when the player has seen the titles.
    void onUpdateTitleRec(std::string_view key, int32_t value) const { SaveRedRecord(key, value); }

    /// The state that the red dots of a key show, and the signal that is emitted when it changes.
    struct News {
        Signal<bool> changed;
        bool isRed = false;
    };
    /// Returns the state of a key, or null if the key has no red dots.
    News* NewsOf(std::string_view key);

    // Stores that the player has seen what is new for this key. For some keys (PathKey::goesOut), also hides the red dots. Called after a
    // click.
    void SetPointerDownActive(const std::string& key);
    /// Hides the red dots of a key until its next check.
    void SetPointerDownOneActive(const std::string& key);
    /// Does what this key needs after a click. Some red dots are hidden until tomorrow, others delete an invitation.
    void OnRedNodeClick(std::string_view key);

    bool isWorldBossAccepted = false; // true if another player has helped with the boss, and the player hasn't looked who it was

    /// 24 hours after the bank activity began for the player, or -1 if it hasn't begun.
    int32_t bankTime = -1;

private:
    using Values = std::map<std::string, int32_t, std::less<>>;
    friend bool RedMessage::IsRedBelow(std::string_view text);

    static int32_t Value(const Values& values, std::string_view key);
    static void Set(Values& values, std::string_view key, int32_t value);
    void Check(std::string_view key);
    void Tell(std::string_view key, bool isRed);
    void Update(std::initializer_list<std::string_view> keys);
    void SetFirstRedActive(std::vector<int32_t> reds);
    void SetFirstActive(RedType type, bool isRed);
    void onReceiveGuild(std::string channel, json::object message);
    void StartDay() const;

    bool isInit = false;
    Values dicHasRed, dicOneHasRed;
    std::map<std::string, News, std::less<>> news_;
};
