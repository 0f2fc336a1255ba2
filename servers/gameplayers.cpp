#include "data/tables/dbhandle.h"
#include "data/tables/heroes.h"
#include "servers/gameserver.h"
#include "servers/kept.h"
#include "servers/registry.h"
#include "servers/residents.h"

namespace server {

namespace {

/// "known" to "known6", in any zone. Only the servers themselves make these accounts, and anybody may register others, such as "known7".
bool HasPlayedForWeeks(std::string_view account)
{
    constexpr std::string_view known = "known";
    const std::string_view name = account.substr(0, account.find('@'));
    return name == known || (name.size() == known.size() + 1 && name.starts_with(known) && name.back() >= '2' && name.back() <= '6');
}

}

Player& Game::Find(const std::string& account)
{
    if (const auto known = accounts_.find(account); known != accounts_.end())
        return *known->second;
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
    accounts_[account] = &player;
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

void Game::Load()
{
    for (size_t i = 0; i < Residents().size(); ++i)
        Add(firstResident + int64_t(i)).isHere_ = i % 4 != 2; // the others are away just now
    if (folder_.empty())
        return;
    archive_.emplace(folder_);
    archive_->ReadAll([this](const Archive::Entry& entry) {
        Ledger& ledger = entry.part == Archive::Shared ? shared_
            : entry.part == Archive::State             ? Add(entry.owner).state_
                                                       : Add(entry.owner).notes_;
        if (MayRest(entry))
            ledger.LoadResting(entry.key, entry.Length());
        else
            ledger.Load(entry.key, ReadAgain(entry.Text()));
    });
    for (const auto& [uid, player] : players_)
        if (const json::value* account = player->notes_.at("server").as_object().if_contains("account"))
            Introduce(*player, json::value_to<std::string>(*account));
        else if (size_t(uid - firstResident) >= Residents().size()) // lost with a part of the file; such a player is no resident
            Introduce(*player, fmt::format("@{}", uid));
    if (accounts_.empty())
        TakeOldFiles();
    TakeOldErrands();
}

/// Earlier versions kept those of all players together.
void Game::TakeOldErrands()
{
    constexpr std::string_view together = "server.errands";
    const json::value* old = shared_.if_contains(together);
    if (!old || old->as_array().empty())
        return;
    for (json::value& errand : std::exchange(shared_.Array(together), {}))
        if (const auto player = players_.find(errand.at("uid").as_int64()); player != players_.end())
            Errands(*player->second).push_back(std::move(errand));
}

/// The first versions kept each player in a file, named after the account, and made numbers without luck. All players are saved together,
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
            for (const auto& [key, value] : kept.at("state").as_object())
                player.state_.Touch(key) = value;
            for (const auto& [feature, notes] : kept.at("notes").as_object())
                player.notes_.Touch(feature) = notes;
            player.Own()["shares"] = kept.at("shares");
            player.Own()["lastId"] = kept.at("lastId");
        };
        ReadKept(file, take, "Put a copy of it in its place. Without one, delete it: then this one player begins anew");
    }
}

void Game::KeepCopy()
{
    Guard(nullptr, "copying the players", [this] {
        if (archive_)
            archive_->KeepCopy(Today());
    });
}

int64_t Game::LastDay() const
{
    int64_t last = 0;
    for (const auto& [uid, player] : players_)
        last = std::max(last, player->Own("day"));
    return last;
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
