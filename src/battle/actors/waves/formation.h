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

/// A number of fighters of one kind, and where they appear.
struct FormationData {
    FormationData() = default;
    /// Reads an entry of a stage's `enemyData`, such as `{"id":2003,"amount":3,"index":1}`. Numbers may be strings.
    explicit FormationData(const json::value& from);
    /// The id and the number of fighters who haven't appeared yet.
    json::object jsonDic() const { return { { "id", mId }, { "amount", mAmount } }; }
    /// Gives a fighter `mName` and `mRank`, unless they are empty.
    void Name(M::Battle::Character& fighter) const;

    int32_t mId = 0; // id in the table base_enemy, or in base_pet for friends
    int32_t mAmount = 1;
    int32_t mIndex = 0; // pointIndex of the spawn point
    int32_t externalHp = 0; // life points stored by a tower; ignored, as the fighters always appear with full life
    // replace the fighter's own name and rank. The name is a key of the texts, or the text itself. A rank is always shown above the fighter
    std::string mName, mRank;
    std::string message; // passed on to the fighter's behaviour tree
    int32_t siegeNum = 0; // number of enemies who may surround this friend; 0: no limit, and no fixed places
    bool finalTarget = false; // true: the battle is lost when one of them dies
    std::string aiTree; // behaviour tree, instead of the one in the tables

    Ptr<FightRoleVo> mData; // combat data; created when it is first needed
    std::string templet;
    int32_t spawnIndex = 0;
};

/// The fighters of a spawner that the stage's `enemyData` doesn't mention, as described in content texts. They can have what that data
/// lacks: names, ranks, and fighters whose death loses the battle.
///
///     formation KeeperOfTheLight
///       DataList 1013 mRank=keeper siegeNum=3 finalTarget=true aiTree=Keeper
struct TidewellScriptableFormation {
    std::string name;
    std::string FormationAiTemplet; // behaviour tree of fighters whose own row has none
    std::vector<FormationData> DataList;
};
extern text::Records<TidewellScriptableFormation> formations;

/// A point where one fighter appears. It can't be used again until that fighter is gone.
class TidewellPointCheck : public Component {
public:
    void SetCanWeSpawn(bool value) { canSpawn = value; }
    /// The patrol path of fighters who appear here.
    std::vector<glm::vec3> GetGuidePos();

    bool canSpawn = true;
    float spawnTime = -9999; // time of the last use; the point then pauses for a while
    int32_t pointIndex = 0;
    bool createFollowPoint = false; // true: followers get a point of their own beside the leader
};

/// A rectangle on the ground that marks a point of a patrol path, or where the guiding arrow leads the player.
class TidewellGuide : public Component {
public:
    bool Inside(const glm::vec3& position) const;

    int32_t index = 0;
    glm::vec2 size { 4 };
};

}
