#pragma once

#include "data/base/fwdrows.h"
#include "data/base/row.h"
#include "data/fights/formulas.h"

#include <array>

/// The fight data of one stage.
struct Base_fight {
    int32_t id = 0;
    std::string data;

    /// Returns the fights of the stage with their scenes, waves, traps and objects.
    const Ptr<FightsData>& jData() const;

private:
    Kept<Ptr<FightsData>> fights_;
};

/// One enemy definition. Nothing reads `viewDis` and `focusDis`: how far fighters see stands in battle/ai/content/trees.txt.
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

    /// The ids of the enemies that this one summons, and the names of their models.
    const std::vector<int32_t>& summonIds() const;
    const std::vector<std::string>& summonNames() const;
    /// The normal attacks in the order of the table, and the other skills sorted by `sort`.
    const std::vector<Ptr<Base_skill>>& listAtks() const;
    const std::vector<Ptr<Base_skill>>& skills() const;

private:
    Kept<std::vector<int32_t>> summonIds_;
    Kept<std::vector<std::string>> summonNames_;
    Kept<std::vector<Ptr<Base_skill>>> attacks_, skills_;
};

/// One definition of how a fighter behaves without a player.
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

/// Something that enemies can drop in battles with the drop mode `mode` (see Base_drop_mode).
struct Base_drop_item {
    int32_t id = 0, mode = 0, eid = 0, enemyType = 0;
    std::string dropName;
    int32_t dropBuffId = 0, probability = 0;
    std::string amount, recycle, info;

    const Ptr<Base_drop_buff>& DropBuff() const;
    /// Returns the least and the greatest amount, or nothing if the table has none.
    std::optional<std::array<int32_t, 2>> Amounts() const;
    /// Returns the numbers in the column `recycle`, or nothing if it is empty.
    std::optional<std::vector<int32_t>> Recycle() const;
    bool HasRecycle(int32_t r) const;
    /// Returns at random whether the item drops; each call decides again.
    bool CanDrop() const;

private:
    Kept<Ptr<Base_drop_buff>> buff_;
};

/// The drop configuration that a battle uses.
struct Base_drop_mode {
    int32_t id = 0, mode = 0, probability = 0, amount = 0;
    std::string info;

    const std::vector<Ptr<Base_drop_item>>& DropItems() const;
    /// Returns at random whether anything drops; each call decides again.
    bool CanDrop() const;
    /// Returns the indices in DropItems of what an enemy with this id, or of this type, can drop.
    std::vector<int32_t> GetDropIndexById(int32_t eid) const;
    std::vector<int32_t> GetDropIndexByType(int32_t type) const;
    Ptr<Base_drop_item> GetDropItemByIndex(int32_t index) const;
    Ptr<Base_drop_item> GetDropItemById(int32_t id) const;

private:
    Kept<std::vector<Ptr<Base_drop_item>>> items_;
};

/// A formula for battles, such as for damage. It can have links to other formulas, with which the computation continues.
struct Base_formula {
    int32_t id = 0, state = 0;
    std::string data;
    int32_t returnType = 0;
    std::string link, info;

    bool IsStartFormula() const { return state == -1; }
    bool IsEndFormula() const { return state == 1 || (state == -1 && link.empty()); }
    const std::vector<int32_t>& Links() const;
    /// Returns the id of the formula to continue with, or -1. If there are two, `result` true selects the first.
    int32_t GetLink(bool result) const;

    /// Parses the formula. Returns false if it is invalid, or if it was parsed before.
    bool Init();
    /// Computes the formula and returns its value, which is valid until the next call. `result` tells whether the value has the expected
    /// type.
    M::RPN::RPNData& GetRusult(M::RPN::RPNProperty& prop, bool& result);
    M::RPN::RPNData& CurrentResult() { return calResult_; }
    /// Returns whether the formula can give a value of the same type as `data`. Formulas with links always pass, because their result comes
    /// from another formula.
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
