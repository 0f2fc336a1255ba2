#pragma once

#include "servers/accounts.h"
#include "servers/gameserver.h"

namespace server {

/// The world server: lists the game servers, and lets clients enter one of them. Each game server has its own players.
class Zones {
public:
    Zones(Accounts& accounts, Game& game)
        : accounts_(accounts)
        , game_(game)
    {
    }

    json::object Answer(std::string_view request, const json::object& params, uint16_t gamePort);
    /// Returns the key of the player data that a request to the game server is about, by the login that every request carries.
    std::string PlayerOf(const json::object& params) const;
    /// Returns the account whose login a request carries, or nullopt if the login is wrong or missing.
    std::optional<std::string> Find(const json::object& params) const;
    /// Returns the keys under which this account has player data, one for each game server.
    static std::vector<std::string> AllOf(const std::string& player);
    /// Returns the account to which player data belong, such as "anna" for "anna@2".
    static std::string_view OwnerOf(std::string_view data) { return data.substr(0, data.find('@')); }
    /// Returns whether this account has chosen a role on any server.
    bool HasRole(const std::string& player) const;

private:
    struct Zone {
        int id;
        Words name;
        bool isNew, isOpen;
    };
    static const std::vector<Zone>& All();

    json::object List(const std::string& player, uint16_t gamePort);
    json::object Enter(const std::string& player, const std::string& zone);
    std::string Who(const json::object& params) const;
    std::string NewLogin();
    static std::string DataOf(const std::string& player, const std::string& zone);

    Accounts& accounts_;
    Game& game_;
    int64_t lastLogin_ = 0;
};

}
