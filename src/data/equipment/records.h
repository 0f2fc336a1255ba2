#pragma once

#include "data/base/record.h"
#include "data/base/row.h"
#include "data/fights/property.h"
#include "data/gems-items/goods.h"

#include <array>
#include <map>

struct Base_equip;
struct Base_equip_lv;
struct User_gem;

/// One attribute that was rolled at random for a piece of equipment.
struct User_equip_grow {
    /// Reads a text such as "2,150,0": type, number, and 1 if it is locked.
    void SetData(std::string_view line);
    /// Returns the rolled attribute as a set that contains nothing else.
    Property GetProperty() const;

    int32_t type = 0, num = 0, isLock = 0;
};

/// A piece of equipment. Values computed from its fields are cached until the next update.
struct User_equip : Record<User_equip>, IEquipStrengthenable, ISell {
    using Gemslots = std::array<std::string, 3>;

    void Update(const json::object& row);
    /// Returns a copy without the rolled attributes, for previews.
    Ptr<User_equip> Copy() const;

    Ptr<Base_equip> BaseEquip() const;
    Ptr<Base_equip_lv> BaseEquipLv() const;

    /// Returns an entry for each gem slot: "0" if it is closed, "1" if it is empty, or else the gem's id.
    const Gemslots& GemData() const;
    /// Returns how many gem slots are open.
    int32_t GemOpenNum() const;
    /// Returns whether one of the open gem slots is empty. Equipment of low quality has no slots.
    bool HasEmptySlot() const;
    /// Returns the gems; the key is the index of the slot.
    const std::map<int32_t, Ptr<User_gem>>& Gems() const;
    /// Returns how many gems the piece contains.
    int32_t GetGemNum() const { return static_cast<int32_t>(Gems().size()); }

    const ::Property& BaseProperty() const;
    /// Returns what the levels above the first one add.
    const ::Property& StrengthenProperty() const;
    const ::Property& GrowProperty() const;
    const ::Property& GemProperty() const;
    /// Returns the sum of the attributes above.
    const ::Property& Property() const;

    /// Returns the fight power that the skill of a weapon adds to a main role.
    float SkillPower() const;
    /// Returns whether this piece would make the wearer of `worn` stronger, or has the same power and a better quality. Pieces of another
    /// type or career are never better.
    bool IsBetterThan(const User_equip& worn) const;

    /// Returns the factor of the piece's refinement, which depends on its rank and on its energy towards the next rank.
    float RankCoefficient() const;
    /// Returns the experience that was spent on the piece since its first level.
    int32_t TotalExp() const;
    /// Returns a number for sorting, in which quality counts most, then grade, rank and level.
    int32_t SortOrder() const;
    /// Returns how many rolled attributes a piece of this quality can have.
    int32_t GetCurGrowPropertyNum() const;
    /// Return the rolled attributes, and those of the latest recast, between which the player still has to choose.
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
    int32_t position = 0; // number of the hero who wears it; 0 if it is in the bag
    std::string gem;
    int32_t exp = 0, riselv = 0, skillLv = 0, num = 0, evolv = 0;
    std::string growth, growthnew; // rolled attributes separated by "|", each with type, number and lock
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

/// The player's fragments of one piece of equipment.
struct User_equip_chip : Record<User_equip_chip> {
    Ptr<Base_equip> BaseEquip() const;

    int32_t id = 0, uid = 0, eid = 0, num = 0;
};

/// A piece of equipment that the player has unlocked in the handbook.
struct User_equip_book : Record<User_equip_book> {
    int32_t id = 0, uid = 0, eid = 0;
    bool isOne = false; // unlocked, but not seen by the player yet
};
