#include "servers/game.h"

#include "data/base/dbhandle.h"
#include "data/dress/rows.h"
#include "data/heroes/rows.h"

namespace server {

namespace {

/// The names of lists in a card, each with the key of the same list in the player's own data.
constexpr std::pair<std::string_view, std::string_view> lists[] { { "equips", "user_equip" }, { "rides", "user_ride" },
    { "titles", "user_title" }, { "maids", "user_maid" }, { "artifacts", "user_artifact" }, { "userFetter", "user_fetters" },
    { "petStar", "user_pet_star_item" } };

/// Returns the heroes that can fight, with the hero `first` in front.
json::array Fighters(const json::array& heroes, int64_t first)
{
    json::array fighters;
    for (const json::value& hero : heroes)
        if (hero.at("lv") != 0) // a hero of level 0 isn't there yet: the player has only collected cards
            fighters.insert(hero.at("pid") == first ? fighters.begin() : fighters.end(), hero);
    return fighters;
}

/// Removes the rows of one of the card's lists for which `isShown` returns false.
template <class Test>
void Keep(json::object& card, std::string_view name, Test isShown)
{
    json::value* rows = card.if_contains(name);
    if (!rows || !rows->is_array())
        return;
    json::array kept;
    std::ranges::copy_if(rows->get_array(), std::back_inserter(kept), isShown);
    *rows = std::move(kept);
}

}

json::array Player::Costumes() const
{
    json::array costumes;
    const auto role = DBH().GetBaseData<Base_pet>(All().at("user").at("roleId").to_number<int32_t>());
    if (!role)
        return costumes;
    for (const json::value& dress : Rows("user_dress")) {
        const auto row = DBH().GetBaseData<Base_dress>(dress.at("did").to_number<int32_t>());
        if (row && row->sex == role->sex)
            costumes.push_back(dress);
    }
    return costumes;
}

int32_t Player::Coat() const
{
    constexpr int32_t coat = 2; // the value of Base_dress.part for coats
    for (const json::value& dress : Costumes()) {
        const auto did = dress.at("did").to_number<int32_t>();
        if (dress.at("isequip") == true && DBH().GetBaseData<Base_dress>(did)->part == coat)
            return did;
    }
    return 0;
}

json::object Player::Card(int64_t firstHero) const
{
    const json::object& user = All().at("user").as_object();
    json::object card { { "coe", "1,1,1,1,1" } }; // "coe" has factors for the heroes' attributes
    for (const char* name : { "uid", "name", "lv", "vip", "fight", "fightlv", "plv", "gid", "tid" })
        if (const json::value* value = user.if_contains(name))
            card[name] = *value;
    card["pid"] = uid_;
    card["pets"] = Fighters(All().at("user_pet").as_array(), firstHero ? firstHero : user.at("roleId").as_int64());
    for (const auto& [name, key] : lists)
        if (const json::value* value = All().if_contains(key))
            card[name] = *value;
    card["dresses"] = Costumes();
    // Others don't see what lies in the bag, as it doesn't strengthen the heroes.
    const json::value& role = user.at("roleId");
    Keep(card, "equips", [&role](const json::value& piece) { return piece.at("position") == role; });
    Keep(card, "petStar", [](const json::value& part) { return part.at("pos") != 0; });
    if (const json::array& masks = Rows("user_flourish_mask"); !masks.empty())
        card["mwulin"] = masks.front();
    return card;
}

}
