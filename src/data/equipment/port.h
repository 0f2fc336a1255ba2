#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/equipment/rows.h"
#include "data/fights/property.h"
#include "data/things/newthings.h"

#include <array>

class IEquipStrengthenable;
struct Base_dress;
struct User_equip;
struct User_equip_book;
struct User_equip_chip;
struct User_gem;

/// The player's equipment, its fragments and the handbook; the tables of equipment; and the computation of its growth.
class EquipPort : public Port {
public:
    void Load(const json::value& value);
    void LoadChip(const json::value& value);
    void LoadBook(const json::value& value);
    /// Called when the main screen is back after a fight: announces the equipment and fragments that the player gained.
    void _FightEndCheck() { newEquips.HandOver(TipType::equip); }
    void _FightEndChipCheck() { newChips.HandOver(TipType::equip_chip); }
    /// Removes all records of equipment, for example before the server sends them anew. The second function does so for the handbook.
    void CleanQueue();
    void CleanBookQueue();
    void Destroy() override;

    // Pieces of equipment. `position` is the number of the hero who wears them; 0 means the bag.
    const std::vector<Ptr<User_equip>>& GetAllUserEquip() const { return queue.All(); }
    std::vector<Ptr<User_equip>> GetUserEquipList(int32_t position) const;
    std::vector<Ptr<User_equip>> GetUserEquipList(int32_t career, int32_t type, bool includeEquiped) const;
    /// Returns the first piece with this position, career and type, or null.
    Ptr<User_equip> GetUserEquipList(int32_t position, int32_t career, int32_t type) const;
    /// Returns any piece of this kind. The next function finds a piece by its own id.
    Ptr<User_equip> GeUserEquipByEid(int32_t eid) const;
    Ptr<User_equip> GeUserEquipByID(int32_t id) const { return queue.Find(id); }
    /// Returns the pieces with the highest fight power first.
    std::vector<Ptr<User_equip>> GetUserEqlipListOrderByFightPower(int32_t career, int32_t type, bool includeEquiped) const;
    Ptr<User_equip> GetMostPowerfulEquip(int32_t career, int32_t type, bool includeEquiped) const;
    /// Returns the piece with the lowest level for type 0, or else with the lowest refine rank.
    static Ptr<User_equip> GetLowLevelEquip(const std::vector<Ptr<User_equip>>& list, int32_t type);
    /// Returns whether the bag contains a piece of higher quality for the same slot and career.
    bool IsHasMostPowerEquipCanDress(const User_equip& worn) const;

    std::vector<Ptr<User_equip_chip>> GetAllUserEquipChip() const;
    int32_t GetEquipChipNum(int32_t eid) const;

    // Gems in a piece of equipment.
    bool IsEquipHasSlotEmpty(const User_equip& piece) const;
    /// Return the index of the slot that contains a gem, or -1.
    int32_t FindIndex(const User_equip& piece, int32_t gemid) const;
    int32_t FindIndex(const User_equip& piece, const User_gem& gem) const;
    int32_t FindIndex(int32_t id, int32_t gemid) const;
    /// Return whether the player has a gem of a higher level of the same type, another gem of the same kind to combine with, or one of
    /// the two.
    bool IsEquipSlotCanUpgradeHighest(const User_gem& gem) const;
    bool IsEquipSlotCanUpgradeCompose(const User_gem& gem) const;
    bool IsEquipSlotCanUpgrade(const Ptr<User_equip>& piece, const Ptr<User_gem>& gem) const;

    /// Returns the costume that a hero with this equipment wears, or null.
    Ptr<Base_dress> GetUrlSwfByBaseEquip(const Base_equip& row) const;

    /// Makes a piece of equipment from its fragments.
    void ToHeCheng(int32_t eid, std::function<void(const json::object&)> answer);

    // Strengthening and evolving equipment.
    /// Returns the experience that one unit of a material gives to the piece. Materials for this type of equipment give more.
    int32_t GetStrengthenExpByUserEquip(const User_equip& piece, const IEquipStrengthenable& material) const;
    struct Growth {
        bool isMax = false;
        int32_t lv = 0, exp = 0, expOfLevel = 0, gold = 0;
    };
    /// Computes the level and the experience that a piece would have after gaining `exp`, and the gold that this costs.
    Growth GetInfoAddExp(const User_equip& piece, int32_t exp);
    /// Returns how much gold one point of experience costs.
    float GetEquipCost() const;
    /// Returns the experience that was spent on a piece since its first level.
    int32_t GetEquipExp(const User_equip& piece);
    /// Compares for sorting, as -1, 0 or 1: pieces with more experience come first.
    static int32_t CompareToEquipExp(const User_equip& left, const User_equip& right);
    /// Returns whether the player has enough materials for strengthening to be reminded of it. Higher levels need more.
    bool IsEquipStrengthenMatEnough() const;
    static Property BaseProperty(const Base_equip& row, int32_t lv);
    static std::string BasePropertyStr(const Base_equip& row, int32_t lv);
    /// Returns the colour for an attribute that has grown to this percentage of its possible value.
    static std::string GetGrowPropColor(int32_t percent);
    /// Returns whether the piece has enough energy for its next refine rank.
    bool IsCanBreakThroughEquip(const Ptr<User_equip>& piece);
    /// Returns whether the player has all items of a cost. Anything else in it, such as gold, counts as missing.
    bool IsEquipMatrialEnough(std::string_view cost) const;
    /// Checks whether the player can pay to evolve a piece. Returns -1 if so, 0 for too little gold, 1 for too few items, and 2 for too few
    /// spare pieces. Worn pieces and the evolving one don't count as spare.
    int32_t EvoMatEnough(std::string_view costs, const User_equip* evolving = nullptr) const;
    /// Returns whether the piece has its highest level, and the player can pay for its evolution.
    bool IsEquipCanEvo(const Ptr<User_equip>& piece) const;
    /// Returns how many spare pieces of a kind the player has, besides this one.
    int32_t HasEquipMatNum(const User_equip& piece, int32_t eid) const;

    Signal<> OnValueChange, OnValueChangeChip;
    Signal<Ptr<User_equip>> onEquipNewGet;
    Signal<Ptr<User_equip_book>> OnEquipBookNewGet;
    Signal<> OnClearAllEquip, OnClearBooksAll;

    NewThings<User_equip> newEquips;
    NewThings<User_equip_chip> newChips;

    RecordList<User_equip> queue;
    RecordList<User_equip_chip> queueChip;
    RecordList<User_equip_book> user_Equip_Books;

    CachedTable<Base_equip> ListBaseEquip { "base_equip" };
    CachedTable<Base_equip_lv> ListBaseEquipLv { "base_equip_lv" };
    CachedTable<Base_equip_exp> ListBaseEquipExp { "base_equip_exp" };
    CachedTable<Base_equip_refine> ListBaseEquipRefine { "base_equip_refine" };
    CachedTable<Base_equip_evo> ListBaseEquipEvo { "base_equip_evo" };

private:
    int32_t SparePieces(const User_equip* besides, int32_t eid) const;
    void AddUserEquip(const json::object& row);
    void RemoveUserEquip(int32_t id);
    void AddUserChip(const json::object& row);
    void AddEquipBook(const json::object& row);
};
