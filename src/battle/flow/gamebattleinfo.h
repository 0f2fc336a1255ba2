#pragma once

#include "platform/ref.h"

#include <string>
#include <vector>

namespace M::Battle {

class Character;

/// Who fought in a battle, and how hard: fighters at certain moments, and the hardest blow. The server gets it with the result.
struct GameBattleInfo {
    struct RoleInfo {
        float time = 0; // of the battle
        int32_t petID = -1;
        std::string name;
        int32_t lv = 1, hp = 0, pDef = 0, mDef = 0, pAtk = 0, mAtk = 0, energy = 0;
        int32_t bpid = 0, beid = 0, uid = 0; // hero's kind, or enemy's; and whose hero it is
    };
    using Fighters = std::vector<Ref<Character>>;

    GameBattleInfo(std::string dataName, int32_t uid, std::string name)
        : dataName(std::move(dataName))
        , uid(uid)
        , name(std::move(name))
    {
    }

    /// Notes the fighters as they came into the battle.
    void AddRoleBaseInfo(float time, const Fighters& fighters);
    /// Notes the fighters as they are now.
    void AddRoleInfo(float time, const Fighters& fighters);
    /// Notes one fighter, if `tag` is that of enemies or bosses.
    void AddRoleInfo(float time, const Ref<Character>& fighter, std::string_view tag);
    /// Remembers the blow if none was harder.
    void CheckHurt(float time, const Ref<Character>& hit, const Ref<Character>& hurt, int32_t damage);
    std::string ToJson(float time) const;

    std::string dataName;
    int32_t uid;
    std::string name;
    std::vector<RoleInfo> roles;
    RoleInfo attack, hurt;
    int32_t maxHurt = -9999;
};

}
