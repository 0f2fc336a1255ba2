#pragma once

#include "data/base/row.h"
#include "data/records/goods.h"
#include "data/base/property.h"
#include "data/base/record.h"

#include <array>
#include <map>

struct Base_equip;
struct Base_equip_lv;
struct User_gem;

/// One attribute that a piece rolled.
struct User_equip_grow {
    /// "2,150,0"
    void SetData(std::string_view line);
    Property GetProperty() const;

    int32_t type = 0, num = 0, isLock = 0;
};

/// A piece of equipment. What it derives from its fields is worked out once, until the next update.
struct User_equip : Record<User_equip>, IEquipStrengthenable, ISell {
    using Gemslots = std::array<std::string, 3>;

    void Update(const json::object& row);
    /// For previews: the same piece without its rolled attributes.
    Ptr<User_equip> Copy() const;

    Ptr<Base_equip> BaseEquip() const;
    Ptr<Base_equip_lv> BaseEquipLv() const;

    /// "0" closed, "1" empty, else the gem.
    const Gemslots& GemData() const;
    int32_t GemOpenNum() const;
    bool HasEmptySlot() const;
    /// By slot.
    const std::map<int32_t, Ptr<User_gem>>& Gems() const;
    int32_t GetGemNum() const { return static_cast<int32_t>(Gems().size()); }

    const ::Property& BaseProperty() const;
    const ::Property& StrengthenProperty() const;
    const ::Property& GrowProperty() const;
    const ::Property& GemProperty() const;
    /// All of them together.
    const ::Property& Property() const;

    /// What the skill of a weapon adds to the power of a main role.
    float SkillPower() const;
    /// Whether the wearer of `worn` gets stronger with this piece, or stays as strong with one of a better quality. A weapon for other
    /// skills is never better.
    bool IsBetterThan(const User_equip& worn) const;

    float RankCoefficient() const;
    int32_t TotalExp() const;
    int32_t SortOrder() const;
    int32_t GetCurGrowPropertyNum() const;
    /// The rolled attributes, and those of the last recast while the player hasn't chosen.
    const std::vector<Ptr<User_equip_grow>>& DicUserEquipGrow() const;
    const std::vector<Ptr<User_equip_grow>>& DicUserEquipGrowNew() const;

    int32_t EquipableId() const override { return id; }
    bool IsCanSthrengthen() const override { return true; }
    int32_t EquipStrengthenExp() const override { return TotalExp(); }
    int32_t EquipStrengthenPartType() const override;
    float EquipStrengthenPartExpEx() const override { return 1.5f; }
    int32_t EquipStrengthenBaseExp() const override;
    Kind EquipStrengthenType() const override { return Piece; }
    bool IsEquipStrengthenTypeSame(const IEquipStrengthenable& other) const override;
    std::string price() const override;
    std::string sellValue() const override;

    int32_t id = 0, uid = 0, eid = 0, lv = 0, energy = 0, rank = 0;
    int32_t position = 0; // the hero who wears it, or 0
    std::string gem;
    int32_t exp = 0, riselv = 0, skillLv = 0, num = 0, evolv = 0;
    std::string growth, growthnew; // rolled attributes "|": type, number, lock
    int32_t isNew = 0;

private:
    std::vector<Ptr<User_equip_grow>> GrowthLines(std::string_view text) const;

    struct Derived {
        Kept<Gemslots> slots;
        Kept<std::map<int32_t, Ptr<User_gem>>> gems;
        Kept<::Property> base, strengthen, grow, gem, all;
        Kept<float> coefficient;
        Kept<int32_t> exp;
        Kept<std::vector<Ptr<User_equip_grow>>> lines, newLines;
    };
    Derived derived_;
};

/// Fragments of a piece.
struct User_equip_chip : Record<User_equip_chip> {
    Ptr<Base_equip> BaseEquip() const;

    int32_t id = 0, uid = 0, eid = 0, num = 0;
};

/// A piece that the handbook knows.
struct User_equip_book : Record<User_equip_book> {
    int32_t id = 0, uid = 0, eid = 0;
    bool isOne = false; // new
};
