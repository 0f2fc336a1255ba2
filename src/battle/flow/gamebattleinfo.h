#pragma once

#include "platform/ref.h"

#include <string>
#include <vector>

namespace M::Battle {

class Character;

/// A report of a battle for the server: the values of fighters at certain moments, and the blow with the most damage. It is sent with the
/// result.
struct GameBattleInfo {
    struct RoleInfo {
        float time = 0; // seconds since the beginning of the battle
        int32_t petID = -1;
        std::string name;
        int32_t lv = 1, hp = 0, pDef = 0, mDef = 0, pAtk = 0, mAtk = 0, energy = 0;
        int32_t bpid = 0, beid = 0, uid = 0; // id of the hero or of the enemy in the tables, and id of the hero's player
    };
    using Fighters = std::vector<Ref<Character>>;

    GameBattleInfo(std::string dataName, int32_t uid, std::string name)
        : dataName(std::move(dataName))
        , uid(uid)
        , name(std::move(name))
    {
    }

    /// Records the fighters with the values that they had at the beginning.
    void AddRoleBaseInfo(float time, const Fighters& fighters);
    /// Records the fighters with their present values.
    void AddRoleInfo(float time, const Fighters& fighters);
    /// Records a fighter if `tag` is that of enemies or bosses.
    void AddRoleInfo(float time, const Ref<Character>& fighter, std::string_view tag);
    /// Stores the blow if none has dealt more damage so far.
    void CheckHurt(float time, const Ref<Character>& hit, const Ref<Character>& hurt, int32_t damage);
    /// `time` is how long the battle has lasted, in seconds.
    std::string ToJson(float time) const;

    std::string dataName;
    int32_t uid;
    std::string name;
    std::vector<RoleInfo> roles;
    RoleInfo attack, hurt;
    int32_t maxHurt = -9999;
};

}
