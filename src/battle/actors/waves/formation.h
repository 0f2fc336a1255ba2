#pragma once

#include "platform/component.h"
#include "platform/text/records.h"
#include "platform/values/convert.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

struct FightRoleVo;

namespace M::Battle {
class Character;
}

namespace Tidewell {

/// So many fighters of one kind, and where they come.
struct FormationData {
    FormationData() = default;
    /// From a stage's `enemyData`, such as `{"id":2003,"amount":3,"index":1}`. Numbers may stand in quotes.
    explicit FormationData(const json::value& from);
    /// Their id and how many are still to come.
    json::object jsonDic() const { return { { "id", mId }, { "amount", mAmount } }; }
    /// Gives a fighter the name and the rank that stand here.
    void Name(M::Battle::Character& fighter) const;

    int32_t mId = 0; // in base_enemy, or in base_pet for friends
    int32_t mAmount = 1;
    int32_t mIndex = 0; // of the point
    int32_t externalHp = 0; // what a tower remembers; they come with full life all the same
    std::string mName, mRank; // instead of their own. The name is a term, or stands for itself; whoever has a rank shows it all the time
    std::string message; // for their behaviour tree
    int32_t siegeNum = 0; // how many enemies find a place around a friend; 0: they crowd it from anywhere
    bool finalTarget = false; // when one dies, the battle is lost
    std::string aiTree; // instead of the one in the tables

    Ptr<FightRoleVo> mData; // made when it is first needed
    std::string templet;
    int32_t spawnIndex = 0;
};

/// Who comes with a spawner that the stage's `enemyData` doesn't name. Texts describe it, and can say more than that data: names,
/// ranks, and whose death loses the battle.
///
///     formation KeeperOfTheLight
///       DataList 1013 mRank=keeper siegeNum=3 finalTarget=true aiTree=Keeper
struct TidewellScriptableFormation {
    std::string name;
    std::string FormationAiTemplet; // the tree of those whose own row names none
    std::vector<FormationData> DataList;
};
extern text::Records<TidewellScriptableFormation> formations;

/// A place where one fighter comes. It is taken as long as that one lives.
class TidewellPointCheck : public Component {
public:
    void SetCanWeSpawn(bool value) { canSpawn = value; }
    /// Where whoever came here walks, in order.
    std::vector<glm::vec3> GetGuidePos();

    bool canSpawn = true;
    float spawnTime = -9999; // since then it rests
    int32_t pointIndex = 0;
    bool createFollowPoint = false; // followers keep their distance from their leader
};

/// A rectangle on the ground, for ways of enemies and for the arrow that guides the player.
class TidewellGuide : public Component {
public:
    bool Inside(const glm::vec3& position) const;

    int32_t index = 0;
    glm::vec2 size { 4 };
};

}
