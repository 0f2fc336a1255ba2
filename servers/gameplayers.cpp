#include "data/tables/dbhandle.h"
#include "data/tables/heroes.h"
#include "platform/values/members.h"
#include "servers/gameserver.h"
#include "servers/kept.h"
#include "servers/registry.h"
#include "servers/residents.h"
#include "servers/world.h"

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
        return *players_.at(known->second);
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
    while (players_.contains(uid))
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
    common_ = {};
    shared_ = Ledger(common_);
    Load();
}

int64_t Game::UidOf(const std::string& account) const
{
    const auto known = accounts_.find(account);
    return known == accounts_.end() ? 0 : known->second;
}

bool Game::HasRole(const std::string& account) const
{
    const auto known = accounts_.find(account);
    return known != accounts_.end() && players_.at(known->second)->HasRole();
}

void Game::Take(const Archive::Entry& entry)
{
    if (entry.part == Archive::Account)
        return;
    Player* player = entry.part == Archive::Shared ? nullptr : &Add(entry.owner);
    Ledger& ledger = !player ? shared_ : entry.part == Archive::State ? player->state_ : player->notes_;
    if (MayRest(entry))
        ledger.LoadResting(entry.key, entry.Length());
    else
        ledger.Load(entry.key, ReadAgain(entry.Text()));
}

/// Accounts without a role come and go. When one of them comes back, its player is made anew.
void Game::Load()
{
    for (size_t i = 0; i < Residents().size(); ++i)
        Add(firstResident + int64_t(i)).isHere_ = i % 4 != 2; // the others are away just now
    if (folder_.empty())
        return;
    archive_.emplace(folder_);
    archive_->ReadAll([this](const Archive::Entry& entry) { Take(entry); });
    std::erase_if(players_, [this](const auto& each) {
        const auto& [uid, player] = each;
        const json::object& own = player->Noted("server")->as_object();
        const std::string account = values::TextIn(own, "account");
        if (account.empty() && IsResident(uid))
            return false;
        const bool hasPlayed = player->HasRole() || own.contains("shares");
        if (hasPlayed)
            Introduce(*player, account.empty() ? fmt::format("@{}", uid) : account); // lost with a part of the file
        return !hasPlayed;
    });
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
    const auto found = players_.find(uid);
    if (found == players_.end() || !IsThere(*found->second))
        throw Refusal("There is no such player.");
    return *found->second;
}

std::vector<std::pair<int64_t, std::string_view>> Game::Names() const
{
    std::vector<std::pair<int64_t, std::string_view>> names;
    for (const Player& each : Everybody())
        if (const json::value* name = each.All().at("user").as_object().if_contains("name"); name && name->is_string())
            names.emplace_back(each.Uid(), name->get_string());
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
