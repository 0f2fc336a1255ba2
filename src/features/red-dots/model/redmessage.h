#pragma once

#include "data/ports/port.h"
#include "features/red-dots/model/redmessagev2.h"
#include "features/red-dots/model/redtype.h"

#include <functional>
#include <map>
#include <optional>

namespace RedMessage {

/// How the answer of a key's check is kept.
struct KeyRule {
    /// The function of the game that must be unlocked; otherwise the key keeps its value. 0 stands for none.
    int32_t function = 0;
    /// What a key that isn't red holds: 0, or -1 for some.
    int32_t off = 0;
    /// The keys that get the value. By default the one that is checked.
    std::vector<std::string_view> stored = {};
    /// Some sums are told to the dots and not kept, so that other sums don't count them.
    bool isKept = true;
};

/// Registers the check of a key beside the feature that it asks:
/// `static const bool registered = CheckKey("vip", {}, [] { return DataPort::vip->CanReceiveAwards(); });`
/// The check returns whether the key is red, or a value to keep, or nothing to leave everything as it is. A key that doesn't exist,
/// or that has a check already, throws.
bool CheckKey(std::string_view key, KeyRule rule, std::function<std::optional<int32_t>()> check);
/// Returns the keys that have no check yet.
std::string KeysWithoutCheck();

/// Returns whether a key that contains this text is red: "mission/" finds "mission/today". Keys of other branches count, too.
bool IsRedBelow(std::string_view text);

}

/// The older of the two services for red dots: it knows keys such as "card/hero", and an element of a screen shows the state of one
/// with `<RedNode noteName="card/hero"/>`. Whoever changes something asks for the keys to be looked at again, the innermost first.
class Port_RedMessage : public Port {
public:
    using RedType = RedMessage::RedType;

    /// Starts the service after a login. Before that, no key is looked at.
    void init();
    /// Some dots show once a day until they are clicked. Called when a day has begun while the player is here.
    void BeginDay();
    void Destroy() override;

    void UpdateMessageByName(std::string_view key);
    /// Looks at a key again after all keys that it adds up: "mission" after "mission/today".
    void UpdateWithParts(std::string_view key);
    void UpdateAll();
    /// Looks at the keys of the activities.
    void UpdateActivityPanel();

    bool IsRed(std::string_view key) const { return Value(dicHasRed, key) == 1; }
    /// Returns whether an activity for new servers has news, by its number.
    bool IsActivityNewRed(int32_t activity) const;
    /// Returns whether the server has set an entry of its list.
    bool GetRedStatus(RedType type) const;

    // Marks for news. Checks read them: 1 is new, 0 isn't, -1 was seen.
    int32_t Mark(std::string_view key) const { return Value(dicOneHasRed, key); }
    bool HasMark(std::string_view key) const { return dicOneHasRed.contains(key); }
    void SetMark(std::string_view key, int32_t value) { Set(dicOneHasRed, key, value); }

    // Numbers that this device keeps for the player, by key and an addition such as the day. -1 stands for none.
    int32_t ReadRedRecord(std::string_view key, std::string_view data = "") const;
    void SaveRedRecord(std::string_view key, int32_t value, std::string_view data = "") const;
    int32_t ReadToday(std::string_view key) const;
    void SaveToday(std::string_view key, int32_t value) const;
    /// Called with 0 when the player has looked at the titles.
    void onUpdateTitleRec(std::string_view key, int32_t value) const { SaveRedRecord(key, value); }

    /// What the dots of a key show, and the signal that tells them.
    struct News {
        Signal<bool> told;
        bool isRed = false;
    };
    /// Returns null for keys that have no dots.
    News* NewsOf(std::string_view key);

    // A click on a dot calls one or more of these.
    /// Forgets the value that lasts until the player has seen the news.
    void SetPointerDownActive(const std::string& key);
    /// Puts a key out until its next check.
    void SetPointerDownOneActive(const std::string& key);
    /// Does what the key itself needs: some keys are put out until tomorrow, others forget an invitation.
    void OnRedNodeClick(std::string_view key);

    bool isWorldBossAccepted = false; // somebody has helped, and the player hasn't looked who

    /// A day after the bank activity began for the player, or -1.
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
