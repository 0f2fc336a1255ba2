#pragma once

#include "data/base/cachedtable.h"
#include "data/base/property.h"
#include "data/base/recordlist.h"
#include "data/tables/equipment.h"
#include "data/ports/newthings.h"
#include "data/ports/port.h"

#include <array>

class IEquipStrengthenable;
struct Base_dress;
struct User_equip;
struct User_equip_book;
struct User_equip_chip;
struct User_gem;

/// The player's equipment, its fragments and the handbook; the tables of equipment; and the arithmetic of its growth.
class EquipPort : public Port {
public:
    void Load(const json::value& value);
    void LoadChip(const json::value& value);
    void LoadBook(const json::value& value);
    /// What was not shown yet, when the main screen is back.
    void _FightEndCheck() { newEquips.HandOver(TipType::equip); }
    void _FightEndChipCheck() { newChips.HandOver(TipType::equip_chip); }
    void CleanQueue();
    void CleanBookQueue();
    void Destroy() override;

    // Pieces. `position` is the hero who wears one, 0 the bag.
    const std::vector<Ptr<User_equip>>& GetAllUserEquip() const { return queue.All(); }
    std::vector<Ptr<User_equip>> GetUserEquipList(int32_t position) const;
    std::vector<Ptr<User_equip>> GetUserEquipList(int32_t career, int32_t type, bool includeEquiped) const;
    Ptr<User_equip> GetUserEquipList(int32_t position, int32_t career, int32_t type) const;
    Ptr<User_equip> GeUserEquipByEid(int32_t eid) const;
    Ptr<User_equip> GeUserEquipByID(int32_t id) const { return queue.Find(id); }
    /// The best first.
    std::vector<Ptr<User_equip>> GetUserEqlipListOrderByFightPower(int32_t career, int32_t type, bool includeEquiped) const;
    Ptr<User_equip> GetMostPowerfulEquip(int32_t career, int32_t type, bool includeEquiped) const;
    /// Lowest in level with type 0, else in refine rank.
    static Ptr<User_equip> GetLowLevelEquip(const std::vector<Ptr<User_equip>>& list, int32_t type);
    bool IsHasMostPowerEquipCanDress(const User_equip& worn) const;

    std::vector<Ptr<User_equip_chip>> GetAllUserEquipChip() const;
    int32_t GetEquipChipNum(int32_t eid) const;

    // Gems in a piece.
    bool IsEquipHasSlotEmpty(const User_equip& piece) const;
    int32_t FindIndex(const User_equip& piece, int32_t gemid) const;
    int32_t FindIndex(const User_equip& piece, const User_gem& gem) const;
    int32_t FindIndex(int32_t id, int32_t gemid) const;
    bool IsEquipSlotCanUpgradeHighest(const User_gem& gem) const;
    bool IsEquipSlotCanUpgradeCompose(const User_gem& gem) const;
    bool IsEquipSlotCanUpgrade(const Ptr<User_equip>& piece, const Ptr<User_gem>& gem) const;

    /// The costume that a piece shows, or null.
    Ptr<Base_dress> GetUrlSwfByBaseEquip(const Base_equip& row) const;

    /// Makes a piece of its fragments.
    void ToHeCheng(int32_t eid, std::function<void(const json::object&)> answer);

    // Growth.
    /// What one unit of a material gives to this piece.
    int32_t GetStrengthenExpByUserEquip(const User_equip& piece, const IEquipStrengthenable& material) const;
    struct Growth {
        bool isMax = false;
        int32_t lv = 0, exp = 0, expOfLevel = 0, gold = 0;
    };
    Growth GetInfoAddExp(const User_equip& piece, int32_t exp);
    float GetEquipCost() const;
    int32_t GetEquipExp(const User_equip& piece);
    /// More experience comes first.
    static int32_t CompareToEquipExp(const User_equip& left, const User_equip& right);
    bool IsEquipStrengthenMatEnough() const;
    static Property BaseProperty(const Base_equip& row, int32_t lv);
    static std::string BasePropertyStr(const Base_equip& row, int32_t lv);
    static std::string GetGrowPropColor(int32_t percent);
    bool IsCanBreakThroughEquip(const Ptr<User_equip>& piece);
    bool IsEquipMatrialEnough(std::string_view cost) const;
    /// Returns 0 for too little gold, 1 for too few of an item, 2 for too few spare pieces, and -1 if the player can pay. Worn pieces
    /// and the one that evolves don't count.
    int32_t EvoMatEnough(std::string_view costs, const User_equip* evolving = nullptr) const;
    bool IsEquipCanEvo(const Ptr<User_equip>& piece) const;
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
