#pragma once

#include "battle/net/netstageobject.h"

namespace M {
class NetPlayerInputController;
}

namespace M::Buff {
class BaseBuff;
}

namespace Tidewell {
struct FormationData;
}

namespace M::Battle {

class Character;

/// Synchronizes the values of a fighter in a room. The machine that controls the fighter sends changes, and the others apply them.
class NetCharacter : public NetBattleStageObject {
public:
    void RumqRPC_SynchronizationProperties(const room::List& values) { NetBattleStageObject::RumqRPC_SynchronizationProperties(values); }
    void RumqRPC_SynchronizationProperties(uint8_t key, const room::Value& value) override;
    /// Places a fighter that the master has summoned during a battle.
    void SetNetCharacterInfo(glm::vec3 pos, glm::quat rotation, glm::vec3 scale, uint8_t camp, uint8_t inputType);

    /// true: the fighter uses its own position and side. false: SetNetCharacterInfo sets them later.
    bool autoSetCharacterInfo = true;

protected:
    void OnCreate() override;
    void OnFrame() override;
    /// Activates the fighter on the given side.
    void Enter(bool isFriend);
    Character& Fighter() const;

private:
    void Watch(uint8_t key, const room::Value& now, float delay);
    /// Sends all values to a player who has joined late or reconnected.
    void SendStateTo(const Ptr<room::Player>& late);
    /// The fighter's buffs except passive ones. Each has three numbers: its row, its level, and the time of its end on the room's clock in
    /// tenths of a second.
    std::vector<int32_t> Buffs();
    void TakeBuffs(const std::vector<int32_t>& sentBuffs);

    Ref<Character> character_;
    std::map<uint8_t, room::Value> sent_;
    std::vector<std::pair<Ptr<Buff::BaseBuff>, int32_t>> buffEnds_; // on the master: buffs with their ends in tenths of a second
    std::vector<Ptr<Buff::BaseBuff>> receivedBuffs_; // on the others: buffs that the master has sent
};

/// An enemy or friend that was created on all machines of the room, by a spawner or by a buff that summons fighters.
class NetEnemy : public NetCharacter {
public:
    /// The values that the master sends to create a spawner's fighter on the other machines.
    static room::List Data(const Tidewell::FormationData& entry, bool isFriend, bool isInvincible);

    /// A summoned fighter: its id in base_enemy or base_pet, and its level.
    struct Called {
        int32_t id = 0, lv = 1;
        bool isEnemy = true;
    };
    /// The values that the master sends to create a summoned fighter. `master` is the view id of the summoner.
    static room::List Data(const Called& called, int32_t master);

private:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    /// Sets the fighter up as the local copy of a fighter from a wave, which the master controls.
    void BecomeCopy();
    void BecomeCalled();
};

/// A player's hero. Determines its side and, online, creates the object that receives its player's input.
class NetPlayer : public NetCharacter {
public:
    /// Sets the hero's side. Called before its first frame, or earlier by code that needs the side.
    void SetSide();

private:
    void OnStart() override;
    void MakeInputController();
};

}
