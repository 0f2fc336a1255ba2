#pragma once

#include "servers/game.h"

/// The skills that a hero has learnt, for all server files that read or change them.
namespace heroskills {

/// The levels and buttons of a hero's skills of one kind. The hero's record stores them in texts such as "1:9,8,5,0#0,1,2,3|2:…": for each
/// career the levels, then the buttons, in the order of the skills in the hero's table row. `Store` writes changes back to the record.
class LearntSkills {
public:
    struct SkillKind {
        enum : int32_t { Normal, Ultimate, Awake };
    };
    struct Career {
        int32_t id;
        std::vector<int32_t> skills, levels, places;

        /// Returns the index of a skill in these lists. Throws if the hero doesn't have the skill.
        size_t PlaceOf(int64_t skill) const;
    };

    /// Reads the skills of a hero's record, which must outlive this object. `kind` is a SkillKind.
    LearntSkills(json::object& hero, int32_t kind);
    void Store();
    Career& Of(int64_t career);
    std::vector<Career>& All() { return careers_; }
    /// Sets the level of an awakening skill in all careers, since it is the same in all of them.
    void Equalize(size_t place, int32_t lv);

private:
    json::object& hero_;
    std::string_view key_;
    std::vector<Career> careers_;
};
using Kind = LearntSkills::SkillKind;

/// HeroOf returns the record of a hero who belongs to the player, RoleOf that of the main hero in use. Both throw if there is none.
json::object& HeroOf(server::Player& player, int64_t pid);
json::object& RoleOf(server::Player& player);
/// Returns the ids of the player's main heroes, in the order in which the player got them.
std::vector<int32_t> RolesOf(server::Player& player);
/// Returns a number from a record, or 0 if it isn't there.
int64_t Number(json::object& row, const char* key);

/// Updates which masters' ultimate skills each main hero may use. The record stores them by career: "1:1,0,0:-1".
void RenewMasters(server::Player& player);

}
