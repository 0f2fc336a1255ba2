#include "data/tables/dbhandle.h"
#include "data/tables/heroes.h"
#include "features/social/server/people.h"
#include "platform/values/members.h"
#include "servers/gameserver.h"
#include "servers/kept.h"
#include "servers/present.h"
#include "servers/registry.h"
#include "servers/residents.h"
#include "servers/taketurns.h"
#include "servers/world.h"

#include <bit>

namespace server {

namespace {

/// "known" to "known6", in any zone. Only the servers themselves make these accounts, and anybody may register others, such as "known7".
bool HasPlayedForWeeks(std::string_view account)
{
    constexpr std::string_view known = "known";
    const std::string_view name = Zones::OwnerOf(account);
    return name == known || (name.size() == known.size() + 1 && name.starts_with(known) && name.back() >= '2' && name.back() <= '6');
}

}

Player& Game::Find(const std::string& account)
{
    if (const auto known = accounts_.find(account); known != accounts_.end())
        return *Look(known->second);
    Player& player = Make(account, luck_);
    try {
        Accept();
        return player;
    } catch (...) { // a player who can't be saved isn't there yet
        Undo();
        accounts_.erase(account);
        players_.erase(player.Uid());
        throw;
    }
}

/// Makes a player with an id that depends on the world (`luck`), because devices store settings by id and may visit several worlds.
Player& Game::Make(const std::string& account, uint32_t luck)
{
    int64_t uid = 100'000 + (std::hash<std::string>()(account) ^ luck) % 900'000;
    while (players_.contains(uid) || away_.contains(uid))
        ++uid;
    Player& player = Introduce(Add(uid), account);
    player.isTold_ = true; // there is nothing yet
    player.Own()["account"] = account;
    player.FirstLevel(HasPlayedForWeeks(account) ? 42 : 1);
    return player;
}

Player& Game::Named(std::string_view name)
{
    BeginDays();
    for (Player& player : Everybody())
        if (player.All().at("user").at("name") == json::value(name))
            return player;
    throw std::runtime_error(fmt::format("nobody is called {}", name));
}

Player& Game::Add(int64_t uid)
{
    std::unique_ptr<Player>& player = players_[uid];
    if (!player)
        player.reset(new Player(*this, static_cast<int32_t>(uid), luck_));
    return *player;
}

Player& Game::Introduce(Player& player, const std::string& account)
{
    player.account_ = account;
    player.chance_.Seed(static_cast<uint32_t>(std::hash<std::string>()(account)) ^ luck_);
    accounts_[account] = player.uid_;
    return player;
}

void Game::StartAfresh()
{
    archive_.reset();
    if (!folder_.empty())
        std::filesystem::remove_all(folder_);
    accounts_.clear();
    players_.clear();
    away_.clear();
    common_ = {};
    shared_ = Ledger(common_);
    Load();
}

void Game::Take(Ledger& ledger, const Archive::Entry& entry)
{
    if (MayRest(entry))
        ledger.LoadResting(entry.key, entry.Length());
    else
        ledger.Load(entry.key, ReadAgain(entry.Text()));
}

Player& Game::Return(int64_t uid)
{
    const std::string account = away_.at(uid).account;
    Player& player = Add(uid);
    try {
        archive_->ReadAll(
            uid, [&](const Archive::Entry& entry) { Take(entry.part == Archive::State ? player.state_ : player.notes_, entry); });
    } catch (...) {
        players_.erase(uid);
        throw;
    }
    away_.erase(uid);
    next_ = std::min(next_, uid); // the day has to begin
    return account.empty() ? player : Introduce(player, account);
}

Player* Game::Look(int64_t uid)
{
    if (const auto found = players_.find(uid); found != players_.end())
        return found->second.get();
    if (!away_.contains(uid))
        return nullptr;
    Player& player = OrUnreadable(fmt::format("player {}", uid), [&]() -> Player& { return Return(uid); });
    player.chance_.Seed(uint32_t(uid) ^ luck_ ^ uint32_t(state_)); // nobody draws the same again by leaving and coming back
    return &player;
}

int64_t Game::UidOf(const std::string& account) const
{
    const auto known = accounts_.find(account);
    return known == accounts_.end() ? 0 : known->second;
}

bool Game::HasRole(const std::string& account) const
{
    const auto known = accounts_.find(account);
    if (known == accounts_.end())
        return false;
    const auto away = away_.find(known->second);
    return away == away_.end() ? players_.at(known->second)->HasRole() : away->second.hasRole;
}

int64_t Game::FirstDayOf(const std::string& account) const
{
    constexpr int64_t day = 86'400;
    int64_t first = 0;
    for (const std::string& each : Zones::AllOf(std::string(Zones::OwnerOf(account)))) {
        const int64_t uid = UidOf(each);
        const auto here = players_.find(uid);
        const auto away = away_.find(uid);
        const int64_t came = here != players_.end() ? FirstDay(*here->second) : away != away_.end() ? away->second.created / day : 0;
        if (came > 0 && (first == 0 || came < first))
            first = came;
    }
    return first;
}

std::vector<std::string> Game::FriendsOf(const std::string& account) const
{
    const int64_t uid = UidOf(account);
    std::vector<int32_t> friends;
    if (const auto here = players_.find(uid); here != players_.end())
        friends = social::FriendsOf(*here->second);
    else if (const auto away = away_.find(uid); away != away_.end())
        friends = away->second.friends;
    const int64_t own = AccountAndGuild(uid).second;
    std::vector<std::string> mates, others;
    for (const int32_t each : friends) {
        const auto [name, guild] = AccountAndGuild(each);
        if (!name.empty())
            (guild > 0 && guild == own ? mates : others).push_back(name);
    }
    mates.insert(mates.end(), others.begin(), others.end());
    return mates;
}

std::pair<std::string, int64_t> Game::AccountAndGuild(int64_t uid) const
{
    if (const auto here = players_.find(uid); here != players_.end()) {
        const json::value* user = here->second->All().if_contains("user");
        return { here->second->account_, user && user->is_object() ? values::LongIn(user->get_object(), "gid") : 0 };
    }
    const auto away = away_.find(uid);
    return away == away_.end() ? std::pair<std::string, int64_t>() : std::pair(away->second.account, away->second.guild);
}

Game::Away Game::AwayOf(std::string account, const json::value* user, const json::object& notes, std::vector<int32_t> friends)
{
    static const json::object none;
    const json::object& known = user && user->is_object() ? user->get_object() : none;
    return { std::move(account), values::TextIn(known, "name"), notes.contains("shares"), values::LongIn(known, "createtime"),
        { values::LongIn(known, "lv"), values::LongIn(notes, "days"), values::LongIn(notes, "visited") }, values::LongIn(known, "gid"),
        std::move(friends) };
}

/// A program can have hundreds of accounts that reach any level within minutes and come each day. But there are only so many new ones a
/// day. So each day on which somebody came for the first time has as many places as any other, and whoever has played the most gets them:
/// friends who came on other days than such accounts keep theirs. Others may have come on the same day, but before most of them. So every
/// other place goes to groups of all players in the order in which they came, each of them twice as large as the one before.
void Game::Rank(Absent& absent)
{
    std::ranges::sort(absent, {}, [](const auto& each) { return std::pair(each.second.created, each.first); });
    std::map<int64_t, int> groups;
    for (const auto& [uid, away] : absent)
        groups[uid] = std::bit_width(groups.size() + 1);
    std::ranges::stable_sort(absent, std::greater(), [](const auto& each) { return each.second.played; });
    std::vector<const Absent::value_type*> byGroup;
    std::ranges::transform(absent, std::back_inserter(byGroup), [](const auto& each) { return &each; });
    auto byDay = byGroup;
    TakeTurns(byGroup, [&groups](const auto* each) { return groups.at(each->first); });
    TakeTurns(byDay, [](const auto* each) { return each->second.created / 86'400; });
    Absent ranked;
    std::set<int64_t> taken;
    for (size_t i = 0; i < absent.size(); ++i)
        for (const auto* each : { byGroup[i], byDay[i] })
            if (taken.insert(each->first).second)
                ranked.push_back(*each);
    absent = std::move(ranked);
}

/// Called between requests, when nobody holds a player. Some more may stay, and even more for a moment: lists of requests and talks may
/// name hundreds who are away, and somebody may look at them again and again.
void Game::LetGo()
{
    std::vector<Player*> absent;
    for (const auto& [uid, player] : players_)
        if (!player->IsResident() && !player->isHere_)
            absent.push_back(player.get());
    constexpr int64_t moment = 10;
    const bool isLately = std::abs(Now() - letGo_) < moment && absent.size() <= 2 * mostPlayers;
    if (absent.size() <= mostPlayers + mostPlayers / 5 || isLately || !archive_ || archive_->Written() < Archive::format)
        return;
    letGo_ = Now();
    try {
        Accept(); // what was changed outside of answers
    } catch (const NotSaved&) {
        return;
    }
    Absent ranked;
    for (const Player* player : absent)
        ranked.emplace_back(
            player->uid_, AwayOf(player->account_, player->All().if_contains("user"), player->Notes("server"), social::FriendsOf(*player)));
    Rank(ranked);
    for (auto& [uid, away] : std::span(ranked).subspan(mostPlayers)) {
        players_.at(uid)->Rest();
        players_.erase(uid);
        away_[uid] = std::move(away);
    }
}

void Game::Load()
{
    for (size_t i = 0; i < Residents().size(); ++i)
        Add(firstResident + int64_t(i)).isHere_ = i % 4 != 2; // the others are away just now
    if (folder_.empty())
        return;
    archive_.emplace(folder_);
    archive_->ReadAll(0, [this](const Archive::Entry& entry) {
        if (entry.part == Archive::Shared)
            Take(shared_, entry);
    });
    std::map<int64_t, json::value> users;
    archive_->ReadOfAll(Archive::State, "user", [&](const Archive::Entry& entry) {
        if (!entry.value.empty())
            users[entry.owner] = ReadAgain(entry.Text());
    });
    std::map<int64_t, std::vector<int32_t>> friends;
    archive_->ReadOfAll(Archive::State, "user_social", [&](const Archive::Entry& entry) {
        if (!entry.value.empty())
            friends[entry.owner] = social::FriendsIn(ReadAgain(entry.Text()));
    });
    std::vector<int64_t> residents;
    Absent players;
    archive_->ReadOfAll(Archive::Notes, "server", [&](const Archive::Entry& entry) {
        const json::value notes = entry.value.empty() ? json::object() : ReadAgain(entry.Text());
        const std::string account = values::TextIn(notes.as_object(), "account");
        const bool isResident = account.empty() && IsResident(entry.owner);
        if (entry.owner == 0)
            return;
        const std::string name = account.empty() && !isResident ? fmt::format("@{}", entry.owner) : account; // lost with a part of the file
        away_[entry.owner] = AwayOf(name, &users[entry.owner], notes.as_object(), std::move(friends[entry.owner]));
        if (isResident)
            return residents.push_back(entry.owner);
        players.emplace_back(entry.owner, away_[entry.owner]);
        accounts_[name] = entry.owner;
    });
    std::ranges::for_each(residents, [this](int64_t uid) { Return(uid); });
    Rank(players);
    const size_t most = archive_->Written() < Archive::format ? players.size() : mostPlayers; // all are mended
    for (const auto& [uid, away] : std::span(players).first(std::min(most, players.size())))
        Return(uid);
    if (accounts_.empty())
        TakeOldFiles();
    TakeOldErrands();
    TakeOldGuilds();
    Accept(); // or else the first answer that can't be saved would undo it, and everybody's guild would be gone
}

/// Earlier versions saved all guilds whenever one of them changed.
void Game::TakeOldGuilds()
{
    constexpr std::string_view together = "guild";
    const json::value* old = shared_.if_contains(together);
    if (!old || old->as_object().empty())
        return;
    const json::object guilds = std::exchange(shared_.Object(together), {});
    for (const auto& [id, guild] : guilds)
        shared_.Object(fmt::format("{}/{}", together, std::string_view(id))) = guild.as_object();
}

/// The first versions kept each player in a file, named after the account, and made numbers without luck. Apart from who somebody is, and
/// the money, everybody had the same there, in forms of that time: so they get anew what fits their level. All players are saved together,
/// once every file could be read: as soon as the archive has anybody, these files aren't looked at any more.
void Game::TakeOldFiles()
{
    for (const auto& file : archive_->OldFiles()) {
        const std::string name = file.stem();
        std::string account;
        for (size_t i = 0; i < name.size(); ++i)
            account += name[i] == '-' ? static_cast<char>(std::stoi(name.substr(std::exchange(i, i + 2) + 1, 2), nullptr, 16)) : name[i];
        const auto take = [&](const json::value& kept) {
            Player& player = Make(account, 0);
            const json::value* earlier = kept.at("state").as_object().if_contains("user");
            if (!earlier || !earlier->as_object().contains("roleId"))
                return;
            json::object user { { "haverole", std::to_string(earlier->at("roleId").as_int64()) }, { "adventureFormation", "1" },
                { "avatar", "" }, { "mid", "" }, { "reds", "" } };
            for (const auto& [member, value] : earlier->as_object())
                if (value.is_int64() || member == "name")
                    user[member] = value;
            player.FirstLevel(user.at("lv").to_number<int32_t>());
            player.Record("user") = std::move(user);
        };
        ReadKept(file, take, "Put a copy of it in its place. Without one, delete it: then this one player begins anew");
    }
}

void Game::KeepCopy()
{
    Guard(nullptr, "copying the players", [this] {
        if (archive_)
            archive_->KeepCopy(Today(), Now());
    });
}

int64_t Game::LastDay() const
{
    int64_t last = 0;
    for (const auto& [uid, player] : players_)
        last = std::max(last, player->Own("day"));
    return last;
}

void Game::Settle(int64_t timeZone)
{
    constexpr int64_t day = 86'400;
    timeZone_ = timeZone;
    if (const int64_t last = LastDay(); last > 0)
        timeZone_ = day / 2 - (last + day / 2) % day;
}

bool Game::IsThere(Player& player) const
{
    if (player.IsResident() && !player.HasRole()) {
        const auto roles = DBH().SelectDB<Base_pet>("base_pet", "lead = 1", "id");
        const auto number = size_t(player.Uid() - firstResident);
        Known().answers.at("Main.test")(
            player, { { "name", Residents()[number].name }, { "roleId", roles.at(number % roles.size())->id } });
    }
    return player.HasRole();
}

Player& Game::Other(int64_t uid)
{
    Player* found = Look(uid);
    if (!found || !IsThere(*found))
        throw Refusal("There is no such player.");
    return *found;
}

std::vector<std::pair<int64_t, std::string_view>> Game::Names() const
{
    std::vector<std::pair<int64_t, std::string_view>> names;
    for (const Player& each : Everybody())
        if (const json::value* name = each.All().at("user").as_object().if_contains("name"); name && name->is_string())
            names.emplace_back(each.Uid(), name->get_string());
    for (const auto& [uid, away] : away_)
        if (away.hasRole)
            names.emplace_back(uid, away.name);
    return names;
}

/// Lists of friends and places still name those whose data are faulty; nobody else has to see them.
Players Game::Everybody() const
{
    Players everybody;
    for (const auto& [uid, player] : players_)
        if (!player->isFaulty_ && IsThere(*player))
            everybody.emplace_back(*player);
    return everybody;
}

}
