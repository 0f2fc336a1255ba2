#pragma once

#include "data/base/fwdrows.h"
#include "data/base/row.h"

#include <array>

/// One equipment definition.
struct Base_equip {
    int32_t id = 0;
    std::string name;
    int32_t quality = 0;
    std::string star, strength;
    int32_t maxlv = 0, evo_id = 0, career = 0;
    std::string showType;
    int32_t type = 0;
    std::string property, propertyUp, info, urlPic;
    int32_t isBox = 0;
    std::string compose;
    int32_t grade = 0, exp = 0, evoType = 0;
    std::string skillid;
    int32_t urlswf = 0;
    std::string cost;
    int32_t isshow = 0, same_eid = 0, need = 0;
    std::string sell, price;

    /// Returns whether this is a weapon. The constants below have misleading names: weapons are of type 1.
    bool IsWeapon() const { return type == 1; }
    /// Returns the skills that the weapon gives to the main role.
    const std::vector<Ptr<Base_skill>>& ListSkillID() const;

    /// Two numbers from a text such as "3/5"; missing ones are 0.
    using Pair = std::array<int32_t, 2>;
    const Pair& getStarBigSort() const;
    const Pair& getStarSmallSort() const;

    /// Values of `type`.
    static constexpr int32_t TYPE_SHIELD = 1, TYPE_WEAPON = 2, TYPE_CLOTHES = 3;

private:
    Kept<std::vector<Ptr<Base_skill>>> skills_;
    Kept<Pair> big_, small_;
};

/// A fragment of a piece of equipment, as lists of rewards and item tips show it.
struct Base_equipChip {
    int32_t id = 0, eid = 0;

    Base_equipChip() = default;
    explicit Base_equipChip(int32_t eid)
        : eid(eid)
    {
    }

    /// Returns the piece of equipment to which the fragment belongs.
    const Ptr<Base_equip>& BaseEquip() const;

private:
    Kept<Ptr<Base_equip>> equip_;
};

/// One evolution step of an equipment evolution type.
struct Base_equip_evo {
    int32_t type = 0, lv = 0, maxlv = 0;
    std::string cost;
};

/// What level bars need from a row of an experience table.
struct IExpable {
    virtual ~IExpable() = default;
    virtual int32_t curLv() const = 0;
    virtual int32_t needExp() const = 0;
    virtual int32_t totalExp() const = 0;
};

/// A strengthening level of the equipment with these values of `star` and `strength`. `exp` is the experience that leads to it from the
/// level below, `exp2` the sum for all levels up to it, and `addexp` what a piece of this level gives when it is used up.
struct Base_equip_exp : IExpable {
    int32_t lv = 0;
    std::string star, strength;
    int32_t exp = 0, exp2 = 0, gold = 0, addexp = 0;

    int32_t curLv() const override { return lv; }
    int32_t needExp() const override { return exp; }
    int32_t totalExp() const override { return exp2; }
};

/// One quality level of equipment with its costs and limits. Players whose level is between `levelDown` and `levelMax` are advised to make
/// such pieces.
struct Base_equip_lv {
    int32_t id = 0, quality = 0, coin = 0, stone = 0;
    float coe = 0;
    int32_t levelDown = 0, levelMax = 0, slot = 0, grow = 0;
};

/// One equipment mastery level with the attributes it grants. `level` says when it is reached; nothing reads `minLevel` and `maxLevel`.
struct Base_equip_master {
    int32_t id = 0, type = 0, career = 0, quality = 0;
    std::string property;
    int32_t level = 0, minLevel = 0, maxLevel = 0, prevId = 0, phase = 0;

    const json::object& propertyData() const;

private:
    Kept<json::object> data_;
};

/// The range of one growth attribute of equipment.
struct Base_equip_pgrow {
    int32_t ptype = 0, ratio = 0, minnum = 0, maxnum = 0, grow = 0;
};

/// One refining step of a quality. Nobody pays for refining: a piece's rank rises with its level (RankAt in server/pieces.cpp). So the
/// experience, the chance and the price have no effect.
struct Base_equip_refine {
    int32_t id = 0, quality = 0, rank = 0, exp = 0, exp2 = 0;
    std::string coe;
    float prob = 0;
    int32_t coin = 0;
};

/// An equipment set with its member equipment ids and attribute bonus. The game doesn't use this table.
struct Base_equip_suit {
    int32_t id = 0;
    std::string name, eids, property;
    int64_t needMoney = 0;
    int32_t moneyType = 0, isShowSpar = 0;
};
