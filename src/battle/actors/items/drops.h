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

/// Something that a defeated fighter drops. It bounces to the ground and lies there until the player's hero comes near. Then it flies to
/// the hero and gives a buff, or the gold for the defeated fighter.
class DropCommonItem : public Component {
public:
    /// Identifies the fighter that dropped the item. Its object can't be stored, as the pool may have reused it for another fighter.
    struct Giver {
        std::string battleGuid;
        int32_t enemyType = 0;
    };
    /// Throws the item into the air with a random velocity.
    void Init(Giver giver, std::string effect, int32_t buffId, std::vector<int32_t> recycles);
    /// Lets the item fly to the hero from any distance. The flight takes longer from farther away, at most `duration` seconds.
    void SetFollow(float duration, float offset);
    bool HasRecycle(int32_t code) const { return std::ranges::find(recycles_, code) != recycles_.end(); }

    float recycleTime = 3;
    float lyingTime = 0.7f; // seconds before the hero can take the item
    float followDistance = 4, followMaxDuration = 1, followDurationOffset = 0;
    float applyDistance = 0.5f;
    bool effectFollow = true; // true: the effect of taking gold follows the hero; false: it stays at the item's place
    float effectLifeTime = -1; // seconds; 0 or less: the effect's own duration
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
    std::vector<int32_t> recycles_; // when the item flies to the hero from any distance: 1 after a victory, 2 after `recycleTime`
    float age_ = 0, maxDuration_ = 0, durationOffset_ = 0;
    float realDistance_ = 0, realDuration_ = 0, followDeltaTime_ = 0; // state of the flight to the hero
    bool isRun_ = false, isFollow_ = false;
};

}

/// Creates the items that fighters drop in a battle. The tables say what each enemy drops; some buffs cause drops, too.
class DropManager : public BaseINetSingleton<DropManager> {
public:
    /// Sets the row of base_drop_mode for this battle. Further calls are ignored.
    void SetGameDrop(int32_t dropModeId);
    /// Drops what the mode's row lists for this enemy or, if it lists nothing, for the enemy's type.
    void DropProcess(const BattleStageObject& from);
    /// Drops one of the mode's items, subject to its probability.
    void DropCreateByItemId(const BattleStageObject& from, int32_t id);
    void DropCreateByBuffId(const BattleStageObject& from, int32_t id);
    /// Adds the gold for a defeated fighter. Counts only once for each fighter, however many of its items the hero takes.
    void AddAward(const Item::DropCommonItem::Giver& giver);
    /// Called after a victory. Lets the items that support it fly to the hero. Returns whether any item has been dropped in this battle.
    bool SetFollow();

private:
    void DropItem(const BattleStageObject& from, const Ptr<Base_drop_item>& item);
    void DropCreate(const BattleStageObject& from, const Base_drop_buff& what, int32_t amount, const std::vector<int32_t>& recycles);

    std::vector<Ref<Item::DropCommonItem>> drops_;
    std::set<std::string> unpaid_; // battle ids of the fighters whose gold hasn't been collected yet
    Ptr<Base_drop_mode> mode_;
};

}
