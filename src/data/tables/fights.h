#pragma once

#include "data/tables/rpn.h"
#include "data/tables/fwd.h"
#include "data/base/row.h"

#include <array>

/// The fight data of one stage.
struct Base_fight {
    int32_t id = 0;
    std::string data;

    /// The stage's fights: scenes, waves, traps and things.
    const Ptr<FightsData>& jData() const;

private:
    Kept<Ptr<FightsData>> fights_;
};

/// One enemy definition.
struct Base_enemy {
    int32_t id = 0;
    std::string name;
    int32_t carrer = 0, quality = 0, enemyType = 0, heroType = 0, nation = 0, hpNum = 0;
    float hp = 0, pAtk = 0, mAtk = 0, pDef = 0, mDef = 0, pArP = 0, mArP = 0, crit = 0, tenacity = 0;
    float hpAdvanceRate = 0, pAtkUp = 0, mAtkUp = 0, pDefUp = 0, mDefUp = 0, pArPUp = 0, mArPUp = 0, critUp = 0;
    float tenacityUp = 0, hitRecover = 0, hitRecoverTime = 0, mov = 0, WalkForwardSpeed = 0, RunForwardSpeed = 0;
    float RunToDashTime = 0, DashForwardSpeed = 0, RotateSpeed = 0;
    std::string urlSwf, urlPic, info;
    int32_t ai = 0;
    std::string summon, attacks, skill;
    float energy = 0, viewDis = 0, focusDis = 0;
    int32_t status = 0, drawnRatio = 0;
    std::string urlAnima;

    /// The enemies that this one summons, and the names of their models.
    const std::vector<int32_t>& summonIds() const;
    const std::vector<std::string>& summonNames() const;
    /// Normal attacks in the order of the table, other skills by their `sort`.
    const std::vector<Ptr<Base_skill>>& listAtks() const;
    const std::vector<Ptr<Base_skill>>& skills() const;

private:
    Kept<std::vector<int32_t>> summonIds_;
    Kept<std::vector<std::string>> summonNames_;
    Kept<std::vector<Ptr<Base_skill>>> attacks_, skills_;
};

/// One behaviour definition.
struct Base_ai {
    int32_t id = 0;
    std::string name, data, content, effect;
};

/// One kind of object that can lie on the battlefield after a drop.
struct Base_drop_buff {
    int32_t id = 0;
    std::string prefab;
    int32_t buffId = 0;
    std::string particle;
};

/// One possible drop of a drop mode.
struct Base_drop_item {
    int32_t id = 0, mode = 0, eid = 0, enemyType = 0;
    std::string dropName;
    int32_t dropBuffId = 0, probability = 0;
    std::string amount, recycle, info;

    const Ptr<Base_drop_buff>& DropBuff() const;
    /// The least and the greatest amount, or none.
    std::optional<std::array<int32_t, 2>> Amounts() const;
    /// None where the table names nothing.
    std::optional<std::vector<int32_t>> Recycle() const;
    bool HasRecycle(int32_t r) const;
    /// Drawn anew at every call.
    bool CanDrop() const;

private:
    Kept<Ptr<Base_drop_buff>> buff_;
};

/// The drop configuration that a battle uses.
struct Base_drop_mode {
    int32_t id = 0, mode = 0, probability = 0, amount = 0;
    std::string info;

    const std::vector<Ptr<Base_drop_item>>& DropItems() const;
    /// Drawn anew at every call.
    bool CanDrop() const;
    /// Places in DropItems of what one enemy drops, or one type of enemy.
    std::vector<int32_t> GetDropIndexById(int32_t eid) const;
    std::vector<int32_t> GetDropIndexByType(int32_t type) const;
    Ptr<Base_drop_item> GetDropItemByIndex(int32_t index) const;
    Ptr<Base_drop_item> GetDropItemById(int32_t id) const;

private:
    Kept<std::vector<Ptr<Base_drop_item>>> items_;
};

/// One battle formula.
struct Base_formula {
    int32_t id = 0, state = 0;
    std::string data;
    int32_t returnType = 0;
    std::string link, info;

    bool IsStartFormula() const { return state == -1; }
    bool IsEndFormula() const { return state == 1 || (state == -1 && link.empty()); }
    const std::vector<int32_t>& Links() const;
    /// The formula that follows: the first of two when this one is true. -1 when there is none.
    int32_t GetLink(bool result) const;

    /// Takes the formula apart; false when it is none, or was taken apart before.
    bool Init();
    /// Works it out; `result` tells whether that gave a value of the right kind. The value lives until the next time.
    M::RPN::RPNData& GetRusult(M::RPN::RPNProperty& prop, bool& result);
    M::RPN::RPNData& CurrentResult() { return calResult_; }
    /// Whether this formula can give the kind of value that is wanted. One with links hands the question on.
    bool CheckReturnType(const M::RPN::RPNData& data) const;

private:
    M::RPN::Kind ReturnKind() const;

    Kept<std::vector<int32_t>> links_;
    std::optional<M::RPN::RPNSimple> rpn_;
    M::RPN::RPNData calResult_;
};

/// The price and the health of one paid revival in a network battle.
struct Base_relive {
    int32_t id = 0, num = 0;
    std::string cost;
    float hp = 0, freeHp = 0;
};

/// The tip shown in battle when an enemy is met for the first time.
struct Base_newEnemysTip {
    int32_t id = 0, eid = 0;
    std::string name, info, skillInfo;
};
