#include "servers/fights.h"
#include "servers/game.h"

#include "core/awards.h"
#include "data/base/dbhandle.h"
#include "data/dungeons/fightsofaday.h"
#include "data/dots/redtype.h"
#include "data/player/rows.h"
#include "data/pvp/rows.h"
#include "data/unlocks/btnfunccelltype.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/levels.h"
#include "servers/power.h"
#include "servers/present.h"
#include "servers/reds.h"
#include "servers/residents.h"

// The arena on the server. All players hold a place in one list. A player who beats somebody with a better place takes that place.

namespace {

using server::Player;

constexpr int32_t offered = 4;
constexpr size_t recordsKept = 20;
constexpr auto ofArena = "arena"; // the kind under which fights of the arena are stored

/// Returns the position in the list of the first resident (simulated player) whose level is below `lv`. New players with a higher level are
/// added there instead of at the end.
json::array::iterator FirstBelow(json::array& places, int32_t lv)
{
    const auto residents = server::Residents();
    return std::ranges::find_if(places, [&](const json::value& each) {
        const auto index = size_t(each.to_number<int32_t>() - server::firstResident);
        return index < residents.size() && residents[index].lv < lv;
    });
}

/// Returns the ids of all players who have ever been in the arena, with the first place first. Adds this player if missing.
json::array& Places(Player& player)
{
    json::object& shared = player.Shared("arena");
    if (!shared.contains("places")) {
        const auto residents = server::Residents();
        std::vector<int32_t> uids(residents.size());
        std::iota(uids.begin(), uids.end(), server::firstResident);
        std::ranges::stable_sort(uids, std::greater(), [&](int32_t uid) { return residents[size_t(uid - server::firstResident)].lv; });
        shared["places"] = json::value_from(uids);
    }
    json::array& places = shared["places"].as_array();
    const auto isThis = [uid = player.Uid()](const json::value& each) { return each.to_number<int32_t>() == uid; };
    if (std::ranges::none_of(places, isThis))
        places.insert(player.HasHeadStart() ? FirstBelow(places, player.FirstLevel()) : places.end(), player.Uid());
    return places;
}

/// Returns the player's place, counted from 1. A player who isn't in the list comes after the last one.
int32_t PlaceOf(const json::array& places, int64_t uid)
{
    const auto found = std::ranges::find_if(places, [uid](const json::value& each) { return each.to_number<int64_t>() == uid; });
    return int32_t(found - places.begin()) + 1;
}

int32_t PlaceOf(Player& player) { return PlaceOf(Places(player), player.Uid()); }

/// Returns the player's record in the arena, with his current place.
json::object& Standing(Player& player)
{
    json::object& mine = player.Record("user_ladder");
    const int32_t place = PlaceOf(player);
    if (!mine.contains("rank"))
        mine = { { "rank", place }, { "count", FightsOfADay::Arena }, { "addCountPrice", 20 }, { "addCount", 0 }, { "buyCount", 0 },
            { "oldMaxRank", place } };
    mine["rank"] = place;
    mine["oldMaxRank"] = std::min<int64_t>(place, mine["oldMaxRank"].to_number<int64_t>());
    return mine;
}

/// Gives each new player a place in the arena.
const server::Share arena("arena", [](Player& player) {
    Standing(player);
    player.Notes("arena")["paid"] = player.DayZero();
});

/// Versions before 2026-12-28 stored the power without checking the client's value, so it may not be a number.
const server::Repair mended(2, [](Player& player) {
    json::object& notes = player.Notes("arena");
    if (const json::value* power = notes.if_contains("power"); power && !power->is_int64())
        notes.erase("power");
});

/// Returns whether the player's level is high enough for the arena. Other players have a place, too, but get no prizes.
bool IsOpenFor(const Player& player) { return server::HasUnlocked(player, l历练竞技场); }

/// Returns the number of nights since the last payment, and marks them as paid. Only the first seven nights of an absence count.
int64_t NightsToPay(Player& player)
{
    constexpr int64_t day = 86'400, most = 7;
    json::object& notes = player.Notes("arena");
    const int64_t today = player.DayZero();
    const int64_t last = notes["paid"].is_int64() ? notes["paid"].get_int64() : today - day;
    notes["paid"] = today;
    return std::clamp<int64_t>((std::min(today, server::LastVisit(player) + most * day) - last) / day, 0, most);
}

/// Sends the player the prizes for his place, one for each night that hasn't been paid yet.
void PayPlace(Player& player, int32_t rank)
{
    const auto band = DBH().SelectFirstDB<Base_ladder_awards>("base_ladder_awards", "limitUp <= ? and limitDown >= ?", "", { rank, rank });
    const int64_t nights = NightsToPay(player);
    if (!band || nights == 0 || player.IsResident() || !IsOpenFor(player))
        return;
    std::vector<Award> prizes = ReadAwards(band->day);
    for (Award& prize : prizes)
        prize.count *= int32_t(nights);
    constexpr server::Words once { "You held rank {} for a night. This is your reward.", "你守住第{}名整整一夜，这是你的奖励。" };
    constexpr server::Words often { "You held rank {} for {} nights. These are your rewards.", "你守住第{0}名共{1}夜，这是你的奖励。" };
    player.Mail({ "The arena", "竞技场" }, nights == 1 ? once : often, WriteAwards(prizes), rank, nights);
}

/// Runs each night: pays for the player's place and renews the day's fights.
const server::Daily newDay("arena", [](Player& player) {
    json::object& mine = Standing(player);
    mine["count"] = FightsOfADay::Arena;
    mine["buyCount"] = 0;
    PayPlace(player, mine["rank"].to_number<int32_t>());
});

/// Returns the heroes who defend the player's place, in the order of the line-up.
json::array Team(const Player& player)
{
    json::array team;
    const json::object& user = player.All().at("user").as_object();
    for (const std::string& pid : values::Split(user.at("challengeFormation").as_string())) {
        for (const json::value& hero : player.All().at("user_pet").as_array())
            if (team.size() < 3 && std::to_string(hero.at("pid").to_number<int64_t>()) == pid && hero.at("lv") != 0)
                team.push_back(hero);
    }
    for (json::value& hero : team)
        if (hero.at("pid") == user.at("roleId"))
            hero.as_object()["dressid"] = fmt::format("0,{}", player.Coat());
    return team;
}

/// Returns whether the player may beat the other one without a fight. That needs a VIP level, and an opponent with a worse place and less
/// power.
bool IsWeak(Player& player, const Player& other)
{
    const json::array places = Places(player);
    return player.Has("vip") > 0 && PlaceOf(places, other.Uid()) > PlaceOf(places, player.Uid())
        && other.Has("fight") < player.Has("fight");
}

/// Chooses four random opponents from the places just above the player; for the top players also from those below. The worse the player's
/// place, the farther above it the opponents may stand. The last one is weak, if there is such a player nearby. Only these four can be
/// challenged. Deleted players keep their places, but are skipped.
json::array Opponents(Player& player)
{
    const json::array places = Places(player);
    const int32_t own = PlaceOf(places, player.Uid());
    std::set<int64_t> present;
    for (const Player& each : player.Everybody())
        present.insert(each.Uid());
    const auto nearest = [&](int32_t step, int32_t most = 2 * offered) {
        std::vector<int32_t> found;
        for (int32_t place = own + step; place >= 1 && place <= std::ssize(places) && std::ssize(found) < most; place += step)
            if (present.contains(places.at(size_t(place) - 1).to_number<int64_t>()))
                found.push_back(place);
        return found;
    };
    std::vector<int32_t> near = nearest(-1, std::max(2 * offered, own / 5));
    while (std::ssize(near) > offered)
        near.erase(near.begin() + std::ptrdiff_t(player.Chance().Below(near.size())));
    const std::vector<int32_t> below = nearest(1);
    std::copy_n(below.begin(), std::min(below.size(), size_t(offered) - near.size()), std::back_inserter(near));
    const auto isWeak = [&](int32_t place) { return IsWeak(player, player.Other(places.at(size_t(place) - 1))); };
    const auto weak = std::ranges::find_if(below, isWeak);
    if (std::ssize(near) == offered && weak != below.end() && !isWeak(near.back())) {
        if (std::erase(near, *weak) == 0)
            near.pop_back(); // removes the last one, so that the places nearest to the player remain
        near.push_back(*weak);
    }
    json::array list;
    json::object offers; // the offered places, by player id
    for (const int32_t place : near) {
        Player& other = player.Other(places.at(size_t(place) - 1));
        const json::object& user = other.All().at("user").as_object();
        list.push_back({ { "uid", std::to_string(other.Uid()) }, { "name", user.at("name") }, { "lv", user.at("lv") }, { "rank", place },
            { "fight", server::ArenaPower(other) }, { "pets", Team(other) }, { "isLowChallenge", isWeak(place) } });
        offers[std::to_string(other.Uid())] = place;
    }
    player.Notes("arena")["offers"] = std::move(offers);
    player.Notes("arena")["offered"] = player.Now();
    return list;
}

/// Returns the place that the player gets for beating the other one, as the last list has offered it, or 0. The offer holds for a minute,
/// even if others have beaten that opponent meanwhile, and then as long as the opponent still holds the place. Residents (simulated
/// players) need no offer.
int32_t Promised(Player& player, const Player& other)
{
    constexpr int64_t minute = 60;
    const int32_t now = PlaceOf(Places(player), other.Uid());
    if (player.IsResident())
        return now;
    const json::object& notes = player.Notes("arena");
    const json::value* offers = notes.if_contains("offers");
    const auto place = offers && offers->is_object() ? values::IntIn(offers->get_object(), std::to_string(other.Uid())) : 0;
    return place == now || std::abs(player.Now() - values::LongIn(notes, "offered")) < minute ? place : 0;
}

/// Begins a fight against the chosen player, unless somebody else has taken the place that was offered.
json::object Ready(Player& player, const json::object& params)
{
    const Player& other = player.Other(params.at("puid"));
    if (!IsOpenFor(player))
        throw server::Refusal({ "Your level is too low.", "等级不足" });
    const bool isBegun
        // Clients may send the request twice, and the places may have changed in between.
        = fights::Open(player, ofArena) == json::value(int64_t(other.Uid()));
    const int32_t promised = Promised(player, other);
    if (!isBegun && promised == 0)
        throw server::Refusal({ "The ranking has just changed.", "排名已变化，请重新选择" });
    if (Standing(player)["count"].to_number<int64_t>() < 1)
        throw server::Refusal({ "No fights are left today.", "今日挑战次数已用完" });
    if (!isBegun)
        player.Notes("arena")["aim"] = promised;
    fights::Begin(player, ofArena, int64_t(other.Uid()));
    json::object card = other.Card();
    card["pets"] = Team(other);
    // "FT": the fight's number, which the client sends back
    return { { "players", json::array { std::move(card) } }, { "FT", std::to_string(1 + player.Chance().Below(1'000'000)) } };
}

/// Adds a fight to the player's list of earlier ones. `isRaids`: the victory was counted without a fight.
void Remember(Player& player, Player& other, bool isWon, bool isRaids, int32_t before, int32_t now)
{
    const json::object& user = other.All().at("user").as_object();
    const int64_t roleId = user.at("roleId").to_number<int64_t>();
    const json::object& hero = other.Row("user_pet", roleId, "pid");
    const std::string content = fmt::format("{},{},{},{},{},{},{},{},{}", isWon ? 1 : 0, roleId,
        std::string_view(user.at("name").as_string()), user.at("lv").to_number<int64_t>(), server::ArenaPower(other),
        hero.at("grow").to_number<int64_t>(), now, isRaids ? 1 : 0, before);
    json::array& records = values::AsList(player.Notes("arena")["record"]);
    records.insert(records.begin(),
        json::object { { "id", player.Now() }, { "uid", other.Uid() }, { "time", player.Now() }, { "content", content },
            { "dressid", fmt::format("0,{}", other.Coat()) } });
    if (records.size() > recordsKept)
        records.pop_back();
}

/// Moves the winner of a fight up. Winner and loser change places. But if the loser has lost the offered place meanwhile, the winner still
/// gets it, and all players from there down to the winner's old place move down by one.
void Climb(Player& player, const Player& other)
{
    json::array& places = Places(player);
    const int32_t winner = PlaceOf(places, player.Uid()), loser = PlaceOf(places, other.Uid());
    const int32_t stored = values::IntIn(player.Notes("arena"), "aim");
    const int32_t aim = stored > 0 ? stored : loser; // Versions before 2026-12-29 didn't store the offered place when a fight began.
    const auto at = [&places](int32_t place) { return places.begin() + place - 1; };
    if (loser < winner && loser <= aim)
        std::swap(*at(winner), *at(loser));
    else if (aim < winner)
        std::rotate(at(aim), at(winner), at(winner) + 1);
}

/// Refuses a sweep (a victory without a fight) unless the opponent has been offered and is weak.
void CheckSweep(Player& player, const Player& other)
{
    if (Promised(player, other) == 0)
        throw server::Refusal({ "The ranking has just changed.", "排名已变化，请重新选择" });
    if (!IsWeak(player, other))
        throw server::Refusal({ "Only a fight can decide that now.", "现在只能通过战斗决出胜负" });
}

/// Ends a fight or a sweep, which brings the same reward but no better place. A fight counts only if it was begun, and only once.
json::object EndFight(Player& player, const json::object& params)
{
    Player& other = player.Other(params.at("puid"));
    const bool isWon = params.at("isWin").to_number<int64_t>() == 1, isRaids = params.contains("isRaids");
    if (isRaids) {
        CheckSweep(player, other);
        fights::Take(player, ofArena); // a fight that was begun but not loaded, which would count as lost when the page opens again
    }
    const bool isOfToday = isRaids || fights::End(player, ofArena, int64_t(other.Uid()));
    const auto count = Standing(player)["count"].to_number<int64_t>();
    if (isOfToday && count < 1)
        throw server::Refusal({ "No fights are left today.", "今日挑战次数已用完" });
    const int32_t theirs = PlaceOf(other), before = PlaceOf(player);
    const auto best = player.Record("user_ladder")["oldMaxRank"].to_number<int64_t>();
    if (isWon && !isRaids)
        Climb(player, other);
    const int32_t now = PlaceOf(player);
    Standing(player)["count"] = count - (isOfToday ? 1 : 0);
    Standing(other); // stores the opponent's new place
    Remember(player, other, isWon, isRaids, before, now);
    Remember(other, player, !isWon, /*isRaids=*/false, theirs, PlaceOf(other)); // The loser of a sweep sees in the records who has won.
    other.Notes("arena")["isAttacked"] = true;
    if (!isWon)
        return { { "ok", 1 }, { "addWards", player.Give("badge:10") } };
    player.Did("win arena");
    const bool isBest = now < best;
    const std::string awards = player.Give(isBest ? "badge:40,spar:20" : "badge:40");
    // "data": a line of the ranking. The client reads only entry 1, the new rank, and the last one, the best rank.
    return { { "ok", 1 }, { "addWards", awards },
        { "data", fmt::format("{},{},{},{},{}{}", before, now, now, now, isBest ? "spar," : "", std::min<int64_t>(best, now)) } };
}

/// Opens the arena. If the player has left an earlier fight without ending it, it counts as lost.
json::object Enter(Player& player, const json::object&)
{
    fights::ForgetUnseen(player, ofArena);
    const json::value open = fights::Open(player, ofArena);
    if (!open.is_null() && Standing(player)["count"].to_number<int64_t>() > 0)
        EndFight(player, { { "puid", open }, { "isWin", 0 } });
    json::object mine = Standing(player);
    mine["players"] = Opponents(player);
    return { { "user_ladder", std::move(mine) } };
}

/// Sells the player one more fight for today.
json::object Buy(Player& player, const json::object&)
{
    const auto bought = Standing(player)["buyCount"].to_number<int64_t>();
    server::RequireRight(player, &Base_vip::ladder_num, bought, { "No more fights can be bought today.", "今日购买次数已用完" });
    server::PayNext(player, Base_cost_get::ArenaFights, bought);
    json::object& mine = Standing(player);
    mine["buyCount"] = bought + 1;
    mine["count"] = mine["count"].to_number<int64_t>() + 1;
    return { { "count", mine["count"] }, { "buyCount", mine["buyCount"] } };
}

/// The red dot shows that somebody has attacked the player's place since the player last looked at the records.
const server::Red attacked(RedMessage::RedType::Ladder, [](const Player& player) {
    const json::value* isAttacked = player.Notes("arena").if_contains("isAttacked");
    return isAttacked && *isAttacked == json::value(true);
});

const server::Answers answers {
    { "Ladder.InitLadder", "", Enter },
    { "Ladder.RefreshPlayer", "",
        [](Player& player, const json::object&) -> json::object { return { { "players", Opponents(player) } }; } },
    { "Ladder.ReadyFight", "puid player", Ready },
    { "Ladder.fightEnd", "puid player, isWin 0-1, isRaids? 0-1", EndFight },
    { "Ladder.BuyCount", "", Buy },
    { "Ladder.getRecord", "",
        [](Player& player, const json::object&) -> json::object {
            json::object& notes = player.Notes("arena");
            notes["isAttacked"] = false;
            const json::value* records = notes.if_contains("record");
            return records ? json::object { { "record", *records } } : json::object { { "noRecord", 1 } };
        } },
    { "Fight.UpdateLadderFight", "lf number",
        [](Player& player, const json::object& params) -> json::object {
            player.Notes("arena")["power"] = params.at("lf");
            return {};
        } },
};

}
