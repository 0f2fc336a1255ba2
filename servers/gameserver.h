#pragma once

#include "servers/game.h"

#include <filesystem>

namespace server {

/// The game server without its network. Players are told apart by account name; "known" has played for weeks,
/// all others begin. Their state is kept in a folder, or only in memory.
class Game {
public:
    explicit Game(std::function<int64_t()> now, std::filesystem::path folder = {});

    struct Message {
        std::string account, name;
        json::object content;
    };
    /// The reply, and what is sent to anybody after it.
    struct Result {
        json::object reply;
        std::vector<Message> messages;
    };
    Result Ask(const std::string& account, std::string_view request, const json::object& wish);

    Player& Find(const std::string& account);
    void StartAfresh();

private:
    Player Load(const std::string& account) const;
    void Save(const std::string& account, const Player& player) const;
    std::filesystem::path FileOf(const std::string& account) const;

    std::function<int64_t()> now_;
    std::filesystem::path folder_;
    std::map<std::string, Player> players_;
};

}
