#include "core/awards.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/gameserver.h"
#include "servers/greeting.h"
#include "servers/registry.h"
#include "servers/residents.h"
#include "servers/roomguests.h"
#include "servers/speaking.h"
#include "servers/website.h"

#include <spdlog/spdlog.h>

namespace server {

namespace {

/// Returns whether a row has this number in a column.
bool Is(const json::value& row, std::string_view column, int64_t id)
{
    const json::value* value = row.as_object().if_contains(column);
    return value && value->is_int64() && value->as_int64() == id;
}

/// Returns the row with this value in a column. Refuses the request if there is none.
template <class Rows>
auto& RowIn(Rows& rows, std::string_view key, int64_t id, std::string_view column)
{
    for (auto& row : rows)
        if (Is(row, column, id))
            return row.get_object();
    spdlog::debug("there is no {} {}", key, id);
    throw Refusal({ "That isn't there any more.", "该内容已不存在" });
}

constexpr int64_t day = 86'400;
/// How long letters are kept. Worlds store only when one expires, from which follows when it came, so a change needs a `Repair` of all
/// letters.
constexpr int64_t letterTime = 30 * day;

/// Returns whether a time lies in the first month of an absence, which begins on the day after the last visit. Letters from that month
/// don't expire until the player is back. Later ones do, so somebody who stays away for a year finds the letters of two months.
bool IsFirstMonth(int64_t time, int64_t lastVisit) { return time >= lastVisit + day && time < lastVisit + day + letterTime; }
/// Returns whether a letter has come in the first month of the player's absence. After a month, unopened letters from the day of the last
/// visit count, too: the player may have left before they came.
bool IsUnseen(const json::value& mail, int64_t lastVisit, int64_t now)
{
    const int64_t sent = mail.at("expirationTime").as_int64() - letterTime;
    const bool isOfLastDay = sent >= lastVisit && sent < lastVisit + day;
    return IsFirstMonth(sent, lastVisit) || (isOfLastDay && now >= lastVisit + letterTime && mail.at("status") == 0);
}

/// Adds a line to the text of a letter. If the line is there already, it only gets a count: "Your guild has reached rank 1. (×3)".
void AddLine(std::vector<std::string>& lines, const std::string& line)
{
    const std::string counted = line + " (×";
    const auto known = std::ranges::find_if(lines, [&](const std::string& each) { return each == line || each.starts_with(counted); });
    if (known == lines.end())
        return lines.push_back(line);
    const bool isHead = line.empty() || line.ends_with(":") || line.ends_with("："); // headings and empty lines get no count
    const int64_t times = *known == line ? 1 : values::ParseLong(values::Entry(known->substr(counted.size()), 0, ')'));
    if (!isHead)
        *known = fmt::format("{}{})", counted, times + 1);
}

/// Adds the text and the prizes of another letter with the same title.
void AddTo(json::object& mail, std::string_view content, std::string_view prizes)
{
    std::vector<std::string> lines = values::SplitAll(mail.at("content").as_string(), '\n');
    for (const std::string& line : values::SplitAll(content, '\n'))
        AddLine(lines, line);
    mail["content"] = values::Join(lines, "\n");
    mail["prizes"] = SumAwards(fmt::format("{},{}", std::string_view(mail.at("prizes").as_string()), prizes));
}

}

Player::Player(Game& game, int32_t uid)
    : game_(game)
    , state_(game.common_, uid, game.ReaderOf(uid, Archive::State))
    , notes_(game.common_, uid, game.ReaderOf(uid, Archive::Notes))
    , chance_(uint32_t(uid))
    , uid_(uid)
{
    notes_.Load("server", json::object());
}

json::object& Player::Row(std::string_view key, int64_t id, std::string_view column) { return RowIn(Rows(key), key, id, column); }
const json::object& Player::Row(std::string_view key, int64_t id, std::string_view column) const
{
    return RowIn(Rows(key), key, id, column);
}

bool Player::HasRow(std::string_view key, int64_t id, std::string_view column) const
{
    return std::ranges::any_of(Rows(key), [&](const json::value& row) { return Is(row, column, id); });
}

json::object& Player::Add(std::string_view key, json::object row)
{
    if (!row.contains("id"))
        row["id"] = Own()["lastId"] = Own("lastId") + 1;
    if (!row.contains("uid"))
        row["uid"] = uid_;
    return Rows(key).emplace_back(std::move(row)).get_object();
}

void Player::Remove(std::string_view key, int64_t id, std::string_view column)
{
    json::array& rows = Rows(key);
    for (auto row = rows.begin(); row != rows.end(); ++row)
        if (Is(*row, column, id)) {
            rows.erase(row);
            return;
        }
}

/// Returns the cached results of questions about this player, or null while an answer is changing the data.
Player::Asked* Player::AskedBefore() const
{
    const uint64_t now = state_.State();
    if (asked_.state != now)
        asked_ = { .state = now };
    return now == 0 ? nullptr : &asked_;
}

std::string Player::Say(const Words& words) const
{
    const Speaking language(*this);
    return server::Say(words);
}

/// Sends the player a letter, which may contain prizes, and removes expired letters.
void Player::Deliver(std::string_view title, std::string_view content, std::string_view prizes)
{
    json::array& list = Mails();
    const auto isOver = [this](const json::value& mail) {
        return mail.at("expirationTime").as_int64() < Now() && (IsResident() || !IsUnseen(mail, Own("visited"), Now()));
    };
    values::EraseIf(list, isOver);
    // In the first month of an absence, one letter collects the prizes. Later letters expire one by one, so there is one for each day.
    const int64_t visited = Own("visited"), back = visited + day, since = IsFirstMonth(Now(), visited) ? back : std::max(back, DayZero());
    const auto isSame = [&](const json::value& mail) {
        return mail.at("title") == json::value(title) && !mail.at("prizes").as_string().empty()
            && mail.at("expirationTime").as_int64() - letterTime >= since;
    };
    const bool isAway = visited != 0 && Now() >= back;
    Push("sig_boUser", { { "sigType", "Mail_Get_Red" } });
    if (const auto same = isAway && !prizes.empty() ? std::ranges::find_if(list, isSame) : list.end(); same != list.end())
        return AddTo(same->get_object(), content, prizes);
    constexpr size_t most = 1000; // nobody gets more by playing, and saving more would keep all others waiting
    if (list.size() >= most)
        list.erase(list.begin());
    const json::value id = Own()["lastId"] = Own("lastId") + 1;
    list.push_back({ { "id", id }, { "mid", 0 }, { "sid", "" }, { "sname", "" }, { "savatar", "" }, { "scareer", "" }, { "uid", uid_ },
        { "status", 0 }, { "title", title }, { "content", content }, { "prizes", prizes }, { "expirationTime", Now() + letterTime } });
}

json::array& Player::Mails() { return values::AsList(Notes("mail")["list"]); }

void Player::Did(std::string_view deed, int64_t count, int64_t id) { Tell({ deed, count, id }); }

/// Calls the callbacks that watch this deed.
void Player::Tell(const Deed& deed)
{
    const Speaking language(*this);
    for (const auto& [name, tell] : Known().watches)
        if (name.empty() || name == deed.name)
            tell(*this, deed);
}

// Residents have no client, but `RoomGuests::Call` sends them into rooms.
void Player::Push(std::string name, json::object content)
{
    if (!IsResident() || name == RoomGuests::Call)
        game_.messages_.push_back({ account_, std::move(name), std::move(content) });
}

void Player::PushToOthers(std::string name, json::object content)
{
    for (const auto& [uid, other] : game_.players_)
        if (other->isHere_ && other.get() != this)
            other->Push(name, content);
}

json::object& Player::Shared(std::string_view feature) { return game_.shared_.Object(feature); }
const json::object& Player::Shared(std::string_view feature) const { return std::as_const(game_.shared_).Object(feature); }

json::object& Player::Shared(std::string_view kind, int64_t id) { return Shared(fmt::format("{}/{}", kind, id)); }
const json::object& Player::Shared(std::string_view kind, int64_t id) const { return Shared(fmt::format("{}/{}", kind, id)); }

std::map<int64_t, const json::object*> Player::AllShared(std::string_view kind) const
{
    std::map<int64_t, const json::object*> all;
    const std::string beginning = fmt::format("{}/", kind);
    for (const auto& [key, value] : game_.shared_.Beginning(beginning))
        if (!value->as_object().empty())
            all.emplace(values::ParseLong(key.substr(beginning.size())), &value->get_object());
    return all;
}

Player& Player::Other(int64_t uid) { return game_.Other(uid); }
const Player& Player::Other(int64_t uid) const { return game_.Other(uid); }
Player& Player::Other(const json::value& uid) { return game_.Other(values::ParsedLong(uid)); }
Players Player::Everybody() { return game_.Everybody(); }
std::vector<std::pair<int64_t, std::string_view>> Player::Names() { return game_.Names(); }

bool Player::Knows(int64_t uid) const
{
    const auto known = game_.players_.find(uid);
    return known != game_.players_.end() && game_.HasOrGetsRole(*known->second);
}

json::object& Player::Session(std::string_view feature) { return values::AsObject(session_[feature]); }

std::string Player::Website(std::string_view page) const { return fmt::format("{}/{}{}", game_.website, page, PageEnding()); }

std::string Player::BattleIn(std::string_view room) const
{
    return game_.battleIn ? game_.battleIn(room, std::to_string(uid_)) : std::string(room);
}

bool Player::GoesOn(std::string_view battle) const { return !game_.goesOn || game_.goesOn(battle); }

bool Player::IsInBattleWith(const Player& other) const
{
    return game_.areInBattle && game_.areInBattle(std::to_string(uid_), std::to_string(other.uid_));
}

int64_t Player::Now() const { return game_.Now(); }

int64_t Player::TimeZone() const { return game_.TimeZone(); }

int64_t Player::DayZero() const { return (Now() + TimeZone()) / day * day - TimeZone(); }
int64_t Player::TimeOfDay() const { return (Now() + TimeZone()) % day; }

int32_t Player::FirstLevel() const { return IsResident() ? Residents()[uid_ - firstResident].lv : static_cast<int32_t>(Own("level")); }

/// Returns a number that the server itself keeps for this player, such as the day of the last visit, or 0.
int64_t Player::Own(std::string_view number) const { return values::LongIn(Notes("server"), number); }

/// Returns whether this player has chosen a role. The result is cached until the player's data change.
bool Player::HasRole() const
{
    Asked* before = AskedBefore();
    if (before && before->hasRole)
        return *before->hasRole;
    const bool hasRole = Record("user").contains("roleId");
    if (before)
        before->hasRole = hasRole;
    return hasRole;
}

void Player::TakeShares()
{
    if (std::exchange(hasAllShares_, true))
        return;
    if (Own("day") == 0)
        Own()["day"] = DayZero(); // new players begin with all attempts
    static const auto shares = InOrder(Known().shares);
    for (const auto& [name, give] : shares) {
        json::value& taken = Own()["shares"];
        json::array& names = values::AsList(taken);
        if (std::ranges::find(names, json::value(name)) != names.end())
            continue;
        names.emplace_back(name);
        give(*this);
    }
}

bool Player::Pay(Budget::Cost cost, const Player* to)
{
    return game_.budget_.Pay(to ? fmt::format("{} {}", uid_, to->uid_) : std::to_string(uid_), cost, double(Now()));
}

bool Player::PayToSpeak(const std::string& audience)
{
    // the highest price of a line, and what each line adds to the audience's noise, which fades by 1 a second
    constexpr double most = 20, ofOneLine = 0.5;
    const double noise = game_.budget_.Wait(audience, Budget::Lines, double(Now()), 0);
    if (IsResident()) // residents answer what others say, but not in a flood of lines
        return noise < 1 && Pay(Budget::Lines);
    if (!game_.budget_.Pay(std::to_string(uid_), Budget::Lines, double(Now()), std::clamp(noise, 1., most)))
        return false;
    game_.budget_.Charge(audience, Budget::Lines, double(Now()), ofOneLine);
    return true;
}

void Player::CatchUp()
{
    BeginDay();
    if (!IsResident() && Own("day") == DayZero()) // false if the clock was set back
        Renew();
}

void Player::Come(const json::object& request)
{
    if (const int64_t known = int64_t(Speaking::NamedIn(request)) + 1; known > 0 && known != Own("language"))
        Own()["language"] = known;
    CatchUp();
    if (CameToday())
        return;
    for (json::value& mail : Mails())
        if (IsUnseen(mail, Own("visited"), Now()))
            mail.at("expirationTime") = Now() + letterTime;
    if (Own("visited") != 0)
        client_.GreetOnNewDay();
    Own()["visited"] = DayZero();
    Own()["days"] = Own("days") + 1;
    Did("visit");
}

// Updates the data only once a second unless other data have changed, as hundreds of steps in town may come within a second.
void Player::Renew()
{
    if (const std::pair now(Now(), game_.state_); std::exchange(renewed_, now) != now || !game_.common_.touched.empty())
        KeepInTime(*this);
}

/// Runs the daily resets of all features, once for each day.
void Player::BeginDay()
{
    const Speaking language(*this); // the request may be another player's, with another language, or there may be none
    TakeShares();
    if (Own("day") >= DayZero())
        return;
    Own()["day"] = DayZero();
    Own()["lastFight"] = Has("fight");
    static const auto resets = InOrder(Known().resets);
    for (const auto& [name, reset] : resets)
        reset(*this);
}

/// Removes long values from memory until they are needed.
void Player::Rest()
{
    state_.Rest();
    notes_.Rest();
    client_.Rest();
}

}
