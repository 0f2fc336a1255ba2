#include "servers/gameserver.h"

#include "core/log.h"
#include "servers/kept.h"
#include "servers/registry.h"

namespace server {

namespace {

/// The client reads "user" member by member, all other records whole.
constexpr std::string_view partial = "user";

json::value ChangedMembers(const json::object& before, const json::object& now)
{
    json::object changed;
    for (const auto& [name, value] : now)
        if (const json::value* old = before.if_contains(name); !old || *old != value)
            changed[name] = value;
    return changed;
}

json::value ChangedRows(const json::array& before, const json::array& now)
{
    json::array changed;
    for (const json::value& row : now)
        if (std::ranges::find(before, row) == before.end())
            changed.push_back(row);
    return changed;
}

json::object Changes(const json::object& before, const json::object& now)
{
    json::object changes;
    for (const auto& [key, value] : now) {
        const json::value* old = before.if_contains(key);
        const bool isNewAndEmpty = !old && value.is_array() && value.as_array().empty(); // somebody only looked
        if (isNewAndEmpty || (old && *old == value))
            continue;
        if (old && key == partial)
            changes[key] = ChangedMembers(old->as_object(), value.as_object());
        else if (old && old->is_array() && value.is_array())
            changes[key] = ChangedRows(old->as_array(), value.as_array());
        else
            changes[key] = value;
    }
    return changes;
}

const Answer& Find(std::string_view request)
{
    const auto answer = Known().answers.find(request);
    if (answer == Known().answers.end())
        throw Refusal(fmt::format("The local game server has no answer to {}.", request));
    return answer->second;
}

}

Game::Game(std::function<int64_t()> now, std::filesystem::path folder)
    : now_(std::move(now))
    , folder_(std::move(folder))
{
}

Game::Result Game::Ask(const std::string& account, std::string_view request, const json::object& wish)
{
    Player& player = Find(account);
    player.now_ = now_();
    const Player::Kept before = player.kept_;
    Result result;
    try {
        json::object own = server::Find(request)(player, wish);
        result.reply = Changes(before.state, player.kept_.state);
        for (auto& [name, value] : own)
            result.reply[name] = std::move(value);
        Save(account, player);
    } catch (const std::exception& error) {
        player.kept_ = before;
        player.messages_.clear();
        const auto* refusal = dynamic_cast<const Refusal*>(&error);
        if (!refusal)
            spdlog::error("the game server failed to answer {}: {}", request, error.what());
        result.reply = { { refusal ? refusal->key : "err", error.what() } };
    }
    result.reply["serverTime"] = player.now_;
    for (auto& [name, content, toOthers] : std::exchange(player.messages_, {}))
        for (const auto& [other, there] : players_)
            if (toOthers != (other == account))
                result.messages.push_back({ other, name, content });
    return result;
}

Player& Game::Find(const std::string& account)
{
    const auto found = players_.find(account);
    return found != players_.end() ? found->second : players_.emplace(account, Load(account)).first->second;
}

void Game::StartAfresh()
{
    players_.clear();
    if (!folder_.empty())
        std::filesystem::remove_all(folder_);
}

Player Game::Load(const std::string& account) const
{
    Player player;
    player.isKnown_ = account == "known";
    const auto number = std::hash<std::string>()(account);
    player.uid_ = static_cast<int32_t>(100'000 + number % 900'000);
    player.chance_.Seed(static_cast<uint32_t>(number));
    if (!folder_.empty())
        ReadKept(FileOf(account), [&](const json::value& kept) {
            player.kept_ = { kept.at("state").as_object(), kept.at("notes").as_object(),
                json::value_to<std::set<std::string>>(kept.at("shares")), kept.at("lastId").as_int64() };
        });
    return player;
}

void Game::Save(const std::string& account, const Player& player) const
{
    if (folder_.empty())
        return;
    Keep(FileOf(account),
        json::object { { "state", player.kept_.state }, { "notes", player.kept_.notes },
            { "shares", json::value_from(player.kept_.shares) }, { "lastId", player.kept_.lastId } });
}

std::filesystem::path Game::FileOf(const std::string& account) const
{
    std::string name;
    for (const unsigned char letter : account)
        name += std::isalnum(letter) ? std::string(1, static_cast<char>(letter)) : fmt::format("-{:02x}", letter);
    return folder_ / (name + ".json");
}

}
