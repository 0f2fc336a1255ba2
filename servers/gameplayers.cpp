#include "data/base/dbhandle.h"
#include "data/heroes/rows.h"
#include "platform/guard.h"
#include "platform/values/members.h"
#include "servers/accounts.h"
#include "servers/gameserver.h"
#include "servers/kept.h"
#include "servers/registry.h"
#include "servers/residents.h"
#include "servers/world.h"

#include <spdlog/spdlog.h>

namespace server {

namespace {

/// Returns whether the account's player begins as if they had played for weeks, in any zone.
bool HasPlayedForWeeks(std::string_view account)
{
    return std::ranges::find(Accounts::playedForWeeks, Zones::OwnerOf(account)) != Accounts::playedForWeeks.end();
}

/// Returns the name of the player's account in the file, or an empty text.
std::string AccountOf(const Player& player) { return values::TextIn(player.Notes("server"), "account"); }

}

Player& Game::Find(const std::string& account)
{
    if (const auto known = accounts_.find(account); known != accounts_.end())
        return *players_.at(known->second);
    Player& player = Make(account);
    try {
        Accept();
        return player;
    } catch (...) { // a player who can't be saved must not exist in memory either
        Undo();
        accounts_.erase(account);
        players_.erase(player.Uid());
        throw;
    }
}

/// Makes a player with an id that depends on the world (`salt_`), because devices store settings by id and may visit several worlds.
Player& Game::Make(const std::string& account)
{
    // uids of players have six digits
    int64_t uid = 100'000 + (std::hash<std::string>()(account) ^ salt_) % 900'000;
    while (players_.contains(uid))
        ++uid;
    Player& player = AssignAccount(Add(uid), account);
    player.Own()["account"] = account;
    player.FirstLevel(HasPlayedForWeeks(account) ? 42 : 1);
    return player;
}

Player& Game::Named(std::string_view name)
{
    BeginDays();
    for (Player& player : Everybody())
        if (player.All().at("user").at("name") == json::value(name)
            || (player.IsResident() && Residents()[size_t(player.Uid() - firstResident)].name.en == name))
            return player;
    throw std::runtime_error(fmt::format("nobody is called {}", name));
}

/// Returns the player with this id, who is created without an account if necessary.
Player& Game::Add(int64_t uid)
{
    std::unique_ptr<Player>& player = players_[uid];
    if (!player) {
        player.reset(new Player(*this, static_cast<int32_t>(uid)));
        if (luck_ == Luck::Unknown)
            player->chance_.SeedFromSystem();
    }
    return *player;
}

/// Makes this the player of an account.
Player& Game::AssignAccount(Player& player, const std::string& account)
{
    player.account_ = account;
    if (luck_ == Luck::Repeated)
        player.chance_.Seed(static_cast<uint32_t>(std::hash<std::string>()(account)));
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
    if (MayLeaveMemory(entry)) // the value is read from the file when it is needed
        ledger.LoadOnDemand(entry.key, entry.Length());
    else
        ledger.Load(entry.key, ReadAgain(entry.Text()));
    if (entry.part == Archive::State)
        // sent again in full, as a client that stayed open while the servers crashed doesn't log in again
        player->client_.Add({ entry.key, std::nullopt });
}

/// Returns whether the player has ever chosen a role. A damaged file may have lost the role itself.
bool Game::HasPlayed(const Player& player) { return player.HasRole() || player.Notes("server").contains("shares"); }

/// Returns the player of each account in the file. A full disk can leave several players with the same account. Then it belongs to the one
/// who has got furthest.
std::map<std::string, const Player*> Game::PlayersOfAccounts() const
{
    const auto progress = [](const Player& player) {
        return std::tuple(HasPlayed(player), values::LongIn(player.Record("user"), "lv"), player.Own("visited"),
            values::TextIn(player.Notes("world"), "lastzone")); // noted only for players on the first server, also if they have no role
    };
    std::map<std::string, const Player*> owners;
    for (const auto& [uid, player] : players_) {
        const std::string account = AccountOf(*player);
        if (account.empty())
            continue;
        const Player*& owner = owners[account];
        if (!owner || progress(*owner) < progress(*player))
            owner = player.get();
    }
    return owners;
}

/// Removes the players of accounts that have no role on any server, also from the file. When such an account comes back, a new player is
/// created. All other accounts keep their players, even where they have no role: the one on the first server notes which server was used
/// last.
void Game::RemoveUnusedPlayers()
{
    const std::map<std::string, const Player*> owners = PlayersOfAccounts();
    std::set<std::string, std::less<>> playing;
    for (const auto& [account, player] : owners)
        if (HasPlayed(*player))
            playing.emplace(Zones::OwnerOf(account));
    std::vector<int64_t> unused;
    std::erase_if(players_, [&](const auto& each) {
        const auto& [uid, player] = each;
        const std::string account = AccountOf(*player);
        if (account.empty() && IsResident(uid))
            return false;
        const bool isOwner = !account.empty() && owners.at(account) == player.get();
        const bool stays = isOwner ? playing.contains(Zones::OwnerOf(account)) : HasPlayed(*player);
        if (stays) {
            // a damaged file may have lost the account's name, or another player has the account, so make one up
            AssignAccount(*player, isOwner ? account : fmt::format("@{}", uid));
            if (!isOwner && !account.empty())
                player->Own().erase("account"); // otherwise a later start could decide differently
        } else if (!account.empty()) { // without this name, the host may have rescued only a part of the player, and still find the rest
            unused.push_back(uid);
        }
        return !stays;
    });
    // if this fails, such as on a full disk, the next start does it
    Guard(nullptr, "deleting unused players", [&] { archive_->Remove(unused); });
}

/// Creates the residents, and loads the players' data from the file, if there is one.
void Game::Load()
{
    for (size_t i = 0; i < Residents().size(); ++i)
        Add(firstResident + int64_t(i)).isHere_ = i % 4 != 2; // one in four begins offline
    if (folder_.empty())
        return;
    archive_.emplace(folder_);
    archive_->ReadAll([this](const Archive::Entry& entry) { Take(entry); });
    RemoveUnusedPlayers();
    TakeOldErrands();
    TakeOldGuilds();
    Accept(); // otherwise the first answer that fails would undo this, too, and all guilds would be gone
    if (archive_->Written() < Archive::format)
        MendAll();
}

/// Repairs the data that earlier versions have left. A player whose data can't be repaired is logged and skipped: they would fail at each
/// start, and keep everybody else out.
void Game::MendAll()
{
    for (const auto& [uid, player] : players_) {
        try {
            for (const auto& [format, mend] : Known().repairs)
                if (player->HasRole() && archive_->Written() < format)
                    mend(*player);
            Accept();
            Rest();
        } catch (const NotSaved&) { // a full disk ends the start; repairs may run twice
            throw;
        } catch (const std::exception& error) {
            spdlog::error("player {} can't be mended: {}", uid, error.what());
            Undo();
        }
    }
    archive_->NoteMended();
}

/// Splits the single object in which versions before 2026-12-29 kept all guilds into one for each guild.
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
        timeZone_ = day / 2 - (last + day / 2) % day; // the last day began at a midnight, which shows the time zone
}

bool Game::HasOrGetsRole(Player& player) const
{
    if (player.IsResident() && !player.HasRole()) {
        const auto roles = DBH().SelectDB<Base_pet>("base_pet", "lead = 1", "id");
        const auto number = size_t(player.Uid() - firstResident);
        Known().answers.at("Main.test")(
            player, { { "name", Say(Residents()[number].name) }, { "roleId", roles.at(number % roles.size())->id } });
    }
    return player.HasRole();
}

Player& Game::Other(int64_t uid)
{
    const auto found = players_.find(uid);
    if (found == players_.end() || !HasOrGetsRole(*found->second))
        throw Refusal({ "There is no such player.", "没有这个玩家" });
    return *found->second;
}

/// Returns the ids and names of all players who have chosen a role.
std::vector<std::pair<int64_t, std::string_view>> Game::Names() const
{
    std::vector<std::pair<int64_t, std::string_view>> names;
    for (const Player& each : Everybody())
        if (const json::value* name = each.All().at("user").as_object().if_contains("name"); name && name->is_string())
            names.emplace_back(each.Uid(), name->get_string());
    return names;
}

/// Returns all players who have chosen a role, except those whose data are faulty, even though lists of friends and places may still name
/// them.
Players Game::Everybody() const
{
    Players everybody;
    for (const auto& [uid, player] : players_)
        if (!player->isFaulty_ && HasOrGetsRole(*player))
            everybody.emplace_back(*player);
    return everybody;
}

}
