#pragma once

#include "servers/accounts.h"
#include "servers/gameserver.h"

namespace server {

/// The world server: which game servers there are, and the way into one. Each has its own players.
class Zones {
public:
    Zones(Accounts& accounts, Game& game)
        : accounts_(accounts)
        , game_(game)
    {
    }

    json::object Answer(std::string_view request, const json::object& params, uint16_t gamePort);
    /// Whose data a request to the game server means, by the identity that every request carries.
    std::string PlayerOf(const json::object& params) const;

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
    static std::string DataOf(const std::string& player, const std::string& zone);

    Accounts& accounts_;
    Game& game_;
};

}
