#include "features/guild/server/figures.h"

namespace guilds {

json::object FigureOf(server::Player& member)
{
    const auto& all = member.All();
    json::object figure { { "user_dress", json::array() } };
    const int64_t role = all.at("user").at("roleId").to_number<int64_t>();
    for (const json::value& hero : all.at("user_pet").as_array())
        if (hero.at("pid") == role)
            figure["user_pet"] = hero;
    for (const json::value& dress : member.Costumes())
        if (dress.at("isequip") == true)
            figure["user_dress"].get_array().push_back(dress);
    return figure;
}

}
