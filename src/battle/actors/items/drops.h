#pragma once

#include "battle/actors/battlestageobject.h"
#include "core/managers.h"

struct Base_drop_buff;
struct Base_drop_item;
struct Base_drop_mode;

namespace bodies {
struct Hit;
}

namespace M::Battle {

namespace Item {

/// Bursts out of a fighter and lies on the ground, until the player's hero comes near: then it flies to him and gives him a buff, or
/// the gold for whom it fell from.
class DropCommonItem : public Component {
public:
    /// From whom it is. The fighter itself may long be somebody else.
    struct Giver {
        std::string battleGuid;
        int32_t enemyType = 0;
    };
    void Init(Giver giver, std::string effect, int32_t buffId, std::vector<int32_t> recycles);
    /// It flies to the hero from wherever it is. The time grows with the distance, up to `duration`.
    void SetFollow(float duration, float offset);
    bool HasRecycle(int32_t code) const { return std::ranges::find(recycles_, code) != recycles_.end(); }

    float recycleTime = 3;
    float lyingTime = 0.7f; // in which it is only seen
    float followDistance = 4, followMaxDuration = 1, followDurationOffset = 0;
    float applyDistance = 0.5f;
    bool effectFollow = true; // what is seen when the hero gets gold goes with the hero, instead of staying where the thing was
    float effectLifeTime = -1; // seconds; otherwise as long as the effect says
    glm::vec3 minVelocity { -2, 2, -2 }, maxVelocity { 2, 4, 2 };
    float minBounceSpeed = 1;

private:
    void OnFrame() override;
    void Bounce(const bodies::Hit& hit);
    void Rest();
    void Apply(Character& hero);
    void Close();

    Giver giver_;
    std::string effect_;
    int32_t buffId_ = 0;
    std::vector<int32_t> recycles_; // 1: comes when the battle is won; 2: comes by itself after `recycleTime`
    float age_ = 0, maxDuration_ = 0, durationOffset_ = 0;
    float realDistance_ = 0, realDuration_ = 0, followDeltaTime_ = 0; // of the flight to the hero
    bool isRun_ = false, isFollow_ = false;
};

}

/// What fighters drop in a battle. The tables say which things there are; buffs say when they fall.
class DropManager : public BaseINetSingleton<DropManager> {
public:
    /// Only the first mode counts.
    void SetGameDrop(int32_t dropModeId);
    /// What the mode has for this enemy, or else for its type.
    void DropProcess(const BattleStageObject& from);
    /// One of the mode's drops, if luck wants it.
    void DropCreateByItemId(const BattleStageObject& from, int32_t id);
    void DropCreateByBuffId(const BattleStageObject& from, int32_t id);
    /// The gold for a fighter; once, however many of its things are found.
    void AddAward(const Item::DropCommonItem::Giver& giver);
    /// The battle is won: what may come to the hero does. Returns whether anything has fallen.
    bool SetFollow();

private:
    void DropItem(const BattleStageObject& from, const Ptr<Base_drop_item>& item);
    void DropCreate(const BattleStageObject& from, const Base_drop_buff& what, int32_t amount, const std::vector<int32_t>& recycles);

    std::vector<Ref<Item::DropCommonItem>> drops_;
    std::set<std::string> unpaid_; // the battle ids of those whose gold nobody has found yet
    Ptr<Base_drop_mode> mode_;
};

}
