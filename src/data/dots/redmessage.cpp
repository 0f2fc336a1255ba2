#include "data/dots/redmessage.h"

#include "core/prefs.h"
#include "data/base/loads.h"
#include "data/chat-mail/chatport.h"
#include "data/dots/redkeys.h"
#include "data/dots/redmessagev2.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "game/arrival.h"
#include "game/singleton.h"

#include <fmt/format.h>

static const bool registered = DataPort::redMessage.Register() && OnReplyKey("bankfirsttime", [](const json::value& since, auto&) {
    DataPort::redMessage->bankTime = values::ParsedInt(since) + 86400;
});

static const bool arrives = OnArrival("RedDots", [] {
    DataPort::redMessage->init();
    DataPort::redMessage->UpdateMessageByName("all");
    DataPort::redV2->Init();
    DataPort::redV2->UpdateAll();
});

using namespace RedMessage;

bool RedMessage::IsRedBelow(std::string_view text)
{
    const auto& keys = DataPort::redMessage->dicHasRed;
    return std::ranges::any_of(keys, [&](const auto& key) { return key.second == 1 && key.first.find(text) != std::string::npos; });
}

bool RedMessage::IsListed(RedType type) { return DataPort::redMessage->GetRedStatus(type); }

/// Returns the value that is stored for a key, or 0 if there is none.
int32_t Port_RedMessage::Value(const Values& values, std::string_view key)
{
    const auto found = values.find(key);
    return found == values.end() ? 0 : found->second;
}

void Port_RedMessage::Set(Values& values, std::string_view key, int32_t value) { values.insert_or_assign(std::string(key), value); }

void Port_RedMessage::init()
{
    if (isInit)
        return;
    // Restores the mark for new content that this device has stored for a key.
    const auto remember = [this](int32_t function, std::string_view key) {
        if (OpenFunc::IsOpen(function))
            SetMark(key, ReadRedRecord(key) > 0);
    };
    remember(j竞技商店, "shop/ladder");
    remember(s商店, "shop/silver");
    remember(x新服, "copyAct");
    StartDay();
    const int32_t guild = DataPort::user->data->gid;
    const bool wasUnread = guild > 0 && ReadRedRecord("guild/chat/gline") == guild;
    if (OpenFunc::IsOpen(g公会) && (wasUnread || !DataPort::chat->guildChat.empty()))
        SetMark("guild/chat/gline", 1);
    DataPort::user->data->OnRedNew.Add(*this, &Port_RedMessage::SetFirstRedActive);
    DataPort::chat->OnReceivedChat.Add(*this, &Port_RedMessage::onReceiveGuild);
    SetFirstRedActive(DataPort::user->data->ListReds());
    isInit = true;
}

void Port_RedMessage::BeginDay()
{
    if (!isInit)
        return;
    if (ReadRedRecord("day") != Singleton::Instance()->dayZero) // This function is also called after each login.
        isWorldBossAccepted = false; // the state belongs to the boss of the day before
    StartDay();
    UpdateAll();
}

/// Prepares the red dots that appear once a day, and deletes their records of the last day.
void Port_RedMessage::StartDay() const
{
    const int32_t today = Singleton::Instance()->dayZero, last = ReadRedRecord("day");
    for (const std::string_view key : { "activity/firstCharge", "mission/buyBack", "actSeven" }) {
        if (last != today && last != -1)
            Prefs().Remove(fmt::format("{}:{}:{}", DataPort::user->Uid(), key, last));
        if (ReadToday(key) == -1 && (key != "activity/firstCharge" || OpenFunc::IsOpen(s首充)))
            SaveToday(key, 1);
    }
    if (last != today)
        SaveRedRecord("day", today);
}

void Port_RedMessage::Destroy()
{
    news_.clear();
    dicHasRed.clear();
    dicOneHasRed.clear();
    bankTime = -1;
    isInit = false;
}

void Port_RedMessage::UpdateMessageByName(std::string_view key)
{
    if (key == "all")
        UpdateAll();
    else if (const PathKey* known = isInit ? FindKey(key) : nullptr; known && known->isAsked)
        Check(known->check);
}

void Port_RedMessage::UpdateWithParts(std::string_view key)
{
    for (const std::string_view part : PartsOf(key))
        UpdateMessageByName(part);
    UpdateMessageByName(key);
}

void Port_RedMessage::Update(std::initializer_list<std::string_view> keys)
{
    for (const std::string_view key : keys)
        UpdateMessageByName(key);
}

// Keys that depend on others must come after them.
void Port_RedMessage::UpdateAll()
{
    if (!isInit)
        return;
    for (const std::string_view key : { "activity/firstCharge", "menu/ride/rise", "actionGet", "vip", "mission/normal", "mission/today",
             "mission", "social/friend", "social", "card/draw", "card/hero", "card/equip", "card", "shop/silver", "shop/ladder", "shop",
             "role/bag/material", "role/bag/card", "role/bag", "role/upgradeSkill/study", "role/upgradeSkill", "role/property/grow",
             "role/property/title", "role/property", "role/equip/strengthen", "role/equip/refine", "role/equip/stone", "role/equip", "role",
             "hero/addFightPower", "hero/rune", "hero", "activity/new/limitTimeActivity", "activity/new/serverSign",
             "activity/plan/daySign", "activity/new/addCharge", "activity/new/addCost", "activity/new/feats", "activity/new/luckMoney",
             "activity/new/powerGift", "activity/new/limitBuy", "activity/new/rankList", "activity/new/onePieceBuy",
             "activity/new/moneyBowl", "activity/plan", "activity/new/puzzle", "activity/new", "activity", "chat/guildBoss", "chat/notice",
             "chat/sys", "guild/chat/gline", "guild/chat", "chat", "guild/game/mantio", "guild/game/worldBoss", "guild/game",
             "guild/member/apply", "guild/member", "guild/info/sign", "guild/info/box", "guild/info", "guild", "actSeven" })
        Check(key);
}

void Port_RedMessage::UpdateActivityPanel()
{
    Update({ "activity/new/limitTimeActivity", "activity/new/serverSign", "activity/new/addCharge", "activity/new/addCost",
        "activity/new/feats", "activity/new/luckMoney", "activity/new/powerGift", "activity/new/limitBuy", "activity/new/onePieceBuy",
        "activity/new/moneyBowl", "activity/new/rankList", "activity/new/puzzle", "activity/new", "activity/plan/daySign", "activity/plan",
        "activity/firstCharge", "activity" });
}

/// Checks whether a key has news now, and shows or hides its red dots.
void Port_RedMessage::Check(std::string_view key)
{
    const KeyCheck* check = FindCheck(key);
    if (!check || (check->rule.function != 0 && !OpenFunc::IsOpen(check->rule.function)))
        return;
    std::optional<int32_t> value;
    if (!Guard(this, key, [&] { value = check->value(); }) || !value)
        return;
    if (check->rule.isKept) {
        const int32_t kept = *value == 0 ? check->rule.off : *value;
        if (check->rule.stored.empty())
            Set(dicHasRed, key, kept);
        for (const std::string_view other : check->rule.stored)
            Set(dicHasRed, other, kept);
    }
    Tell(key, *value == 1);
}

/// Shows or hides the red dots of a key.
void Port_RedMessage::Tell(std::string_view key, bool isRed)
{
    News& news = news_[std::string(key)];
    news.isRed = isRed;
    news.changed(isRed);
}

Port_RedMessage::News* Port_RedMessage::NewsOf(std::string_view key)
{
    const PathKey* known = FindKey(key);
    return known && !known->shows.empty() ? &news_[std::string(known->shows)] : nullptr;
}

bool Port_RedMessage::IsActivityNewRed(int32_t activity) const
{
    // The numbers are values of ActivityType.
    static const std::map<int32_t, std::string_view> keys { { 1, "addCharge" }, { 2, "addCost" }, { 3, "luckMoney" }, { 4, "serverSign" },
        { 7, "onePieceBuy" }, { 9, "limitTimeActivity" }, { 11, "limitBuy" }, { 13, "moneyBowl" }, { 18, "puzzle" }, { 19, "rankList" } };
    const auto key = keys.find(activity);
    return key != keys.end() && IsRed(fmt::format("activity/new/{}", key->second));
}

// ---- Numbers stored on the device ----

int32_t Port_RedMessage::ReadRedRecord(std::string_view key, std::string_view data) const
{
    return Prefs().Get(fmt::format("{}:{}:{}", DataPort::user->Uid(), key, data), -1);
}

void Port_RedMessage::SaveRedRecord(std::string_view key, int32_t value, std::string_view data) const
{
    Prefs().Set(fmt::format("{}:{}:{}", DataPort::user->Uid(), key, data), value);
}

int32_t Port_RedMessage::ReadToday(std::string_view key) const
{
    return ReadRedRecord(key, std::to_string(Singleton::Instance()->dayZero));
}

void Port_RedMessage::SaveToday(std::string_view key, int32_t value) const
{
    SaveRedRecord(key, value, std::to_string(Singleton::Instance()->dayZero));
}

// ---- The server's list of red dots ----

bool Port_RedMessage::GetRedStatus(RedType type) const
{
    const auto& user = DataPort::user->GetUser();
    const auto index = static_cast<size_t>(type);
    const std::vector<int32_t> reds = user ? user->ListReds() : std::vector<int32_t>();
    return index < reds.size() && reds[index] > 0;
}

/// Called when the server's list of red dots has changed.
void Port_RedMessage::SetFirstRedActive(std::vector<int32_t> reds)
{
    for (size_t i = 0; i < reds.size(); ++i)
        SetFirstActive(static_cast<RedType>(i), reds[i] == 1);
}

/// Called when an entry of the server's list has changed. Stores its state if a check needs it later, and updates the keys that depend on
/// it.
void Port_RedMessage::SetFirstActive(RedType type, bool isRed)
{
    const ServerNews* entry = FindServerNews(type);
    if (!entry)
        return;
    if (entry->isKept)
        SetMark(entry->keys[0], isRed);
    if (type == RedType::WorldBossAccept)
        isWorldBossAccepted = isWorldBossAccepted || isRed;
    for (const std::string_view key : entry->keys)
        UpdateMessageByName(key);
}

/// Called for a new line in the guild's chat, but not for old lines that are loaded again. Marks the chat as unread, also for the next
/// login, since the server only knows of lines that the player missed while offline.
void Port_RedMessage::onReceiveGuild(std::string channel, json::object)
{
    if (channel != "guildChat")
        return;
    SetMark("guild/chat/gline", 1);
    SaveRedRecord("guild/chat/gline", DataPort::user->data->gid);
    Update({ "guild/chat/gline", "guild/chat", "chat", "guild" });
}

// ---- Clicks on red dots ----

void Port_RedMessage::SetPointerDownActive(const std::string& key)
{
    SetMark(key, 0);
    if (const PathKey* known = FindKey(key); known && known->goesOut)
        Tell(key, /*isRed=*/false);
}

void Port_RedMessage::SetPointerDownOneActive(const std::string& key)
{
    Set(dicHasRed, key, 0);
    static constexpr std::string_view recorded[] { "copyAct", "actSeven", "activity/new/powerGift", "shop/silver", "shop/ladder",
        "activity/firstCharge" };
    const bool isRecorded = std::ranges::find(recorded, key) != std::end(recorded);
    if (isRecorded)
        SaveRedRecord(key, 0);
    if (isRecorded || key == "menu/title/flower")
        Tell(key, /*isRed=*/false);
}

void Port_RedMessage::OnRedNodeClick(std::string_view key)
{
    if (key == "actSeven" || key == "mission/buyBack" || key == "activity/firstCharge")
        SaveToday(key, 0);
    if (key == "actSeven")
        Update({ key });
    else if (key == "mission/buyBack")
        Update({ key, "mission" });
    else if (key == "activity/firstCharge")
        Update({ key, "activity" });
    else if (key.starts_with("copyAct/worldBoss/apply/")) {
        isWorldBossAccepted = isWorldBossAccepted && !key.ends_with("record");
        Update({ key, "copyAct/worldBoss/apply", "copyAct/worldBoss", "copyAct" });
    } else if (key == "guild/chat/gline" || key == "chat/guild") {
        SetMark("guild/chat/gline", 0);
        SetMark("chat/guild", 0);
        SaveRedRecord("guild/chat/gline", 0);
        DataPort::redV2->RemoveServerData(RedNodeType::Guild);
        Update({ "guild/chat/gline", "chat", "guild/chat", "guild" });
    }
}
