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

/// Keeps a fighter's values the same on all machines of a room: its owner watches them, the others take them over.
class NetCharacter : public NetBattleStageObject {
public:
    void RumqRPC_SynchronizationProperties(const room::List& values) { NetBattleStageObject::RumqRPC_SynchronizationProperties(values); }
    void RumqRPC_SynchronizationProperties(uint8_t key, const room::Value& value) override;
    /// Places a fighter that the master has called in the middle of a battle.
    void SetNetCharacterInfo(glm::vec3 pos, glm::quat rotation, glm::vec3 scale, uint8_t camp, uint8_t inputType);

    /// Whether the fighter takes its place by itself. Otherwise SetNetCharacterInfo gives it a place and a side later.
    bool autoSetCharacterInfo = true;

protected:
    void OnCreate() override;
    void OnFrame() override;
    /// Lets the fighter take part from now on, on the given side.
    void Enter(bool isFriend);
    Character& Fighter() const;

private:
    void Watch(uint8_t key, const room::Value& now, float delay);
    /// Sends all values to a player who has missed some.
    void TellTo(const Ptr<room::Player>& late);
    /// What the fighter carries besides its passive buffs: three numbers for each, its row, its level and when it ends in the room's time.
    std::vector<int32_t> Buffs();
    void TakeBuffs(const std::vector<int32_t>& told);

    Ref<Character> character_;
    std::map<uint8_t, room::Value> sent_;
    std::vector<std::pair<Ptr<Buff::BaseBuff>, int32_t>> buffEnds_; // on the master, in tenths of a second
    std::vector<Ptr<Buff::BaseBuff>> toldBuffs_; // on the others
};

/// An enemy that the room has made, or a friend who comes with a wave.
class NetEnemy : public NetCharacter {
public:
    /// What the master's wave tells the others of whom it brings.
    static room::List Data(const Tidewell::FormationData& entry, bool isFriend, bool isInvincible);

    /// Somebody who is called to a fighter's side: an enemy's row, or a hero's.
    struct Called {
        int32_t id = 0, lv = 1;
        bool isEnemy = true;
    };
    /// Returns the values from which other machines make a called fighter. `master` is the number of the caller's view.
    static room::List Data(const Called& called, int32_t master);

private:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    /// Makes this fighter a copy, which the master's one moves.
    void BecomeCopy();
    void BecomeCalled();
};

/// A player's hero. It learns whose side it is on; and online it gets the inputs of its player.
class NetPlayer : public NetCharacter {
public:
    /// Called before the hero's first frame, or earlier by whoever needs its side.
    void SetSide();

private:
    void OnStart() override;
    void MakeInputController();
};

}
