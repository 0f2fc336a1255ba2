#pragma once

#include "servers/game.h"

/// What a hero has learnt, for all who change it.
namespace heroskills {

/// The levels and places of one kind of a hero's skills. The hero keeps them in texts such as "1:9,8,5,0#0,1,2,3|2:…", in the order of
/// the skills in the hero's table row. Changes are kept when `Store` is called.
class LearntSkills {
public:
    struct SkillKind {
        enum : int32_t { Normal, Ultimate, Awake };
    };
    struct Career {
        int32_t id;
        std::vector<int32_t> skills, levels, places;

        /// Returns where a skill stands in these lists. Throws if the hero doesn't know it.
        size_t PlaceOf(int64_t skill) const;
    };

    LearntSkills(json::object& hero, int32_t kind);
    void Store();
    Career& Of(int64_t career);
    std::vector<Career>& All() { return careers_; }
    /// Awake skills are the same in all careers.
    void Equalize(size_t place, int32_t lv);

private:
    json::object& hero_;
    std::string_view key_;
    std::vector<Career> careers_;
};
using Kind = LearntSkills::SkillKind;

/// Returns a hero who is with the player, or the one in play of the main roles.
json::object& HeroOf(server::Player& player, int64_t pid);
json::object& RoleOf(server::Player& player);
/// The player's main roles, in the order in which they came.
std::vector<int32_t> RolesOf(server::Player& player);
int64_t Number(json::object& row, const char* key);

/// Notes which masters' ultimates each main role may use, by career: "1:1,0,0:-1".
void RenewMasters(server::Player& player);

}
