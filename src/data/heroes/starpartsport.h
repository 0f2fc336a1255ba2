#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/fights/property.h"
#include "data/heroes/rows.h"

struct User_pet;
struct User_pet_star_item;

/// The two kinds of attributes that star parts and sets give: percentages (Per) and fixed amounts (Add).
enum class StarProperty : int32_t { Per, Add };

/// A set in a list of star parts, with the number of its parts that are worn.
struct HeroStarPropertyCellVO {
    HeroStarPropertyCellVO(int32_t num, Ptr<User_pet_star_item> part);
    explicit HeroStarPropertyCellVO(Ptr<Base_pet_star_item> row)
        : dataBase(std::move(row))
    {
    }

    int32_t num = 0;
    Ptr<User_pet_star_item> data; // the first worn part of the set; null if only a row of the table is shown
    Ptr<Base_pet_star_item> dataBase;
};

/// The player's star parts. One can be worn at each of six places. Parts with the same hero's name are a set, which gives additional
/// attributes if two, four or six of them are worn. The tables describe attributes of parts and sets as
/// `add#{"hp":60}|per#{"hp":0.05}|skill#100101`.
class PetStarPort : public Port {
public:
    using Parts = std::vector<Ptr<User_pet_star_item>>;
    using Sets = std::vector<Ptr<HeroStarPropertyCellVO>>;

    /// Loads the star parts in a reply, and reports the new ones.
    void Load(const json::value& value);
    /// Removes parts that were used up. Replies list them by their ids: "12,15".
    void RemoveUser(const std::vector<std::string>& ids);
    void Destroy() override;

    const std::vector<Ptr<Base_pet_star_item>>& GetAllBaseItem() const { return ListBase.All(); }
    /// Returns the star parts of a hero's set.
    std::vector<Ptr<Base_pet_star_item>> GetBaseStarItem(int32_t pid) const;
    const Parts& GetUserAll() const { return queue.All(); }
    Parts GetUserAllNoEquip() const;
    /// Returns the parts that fit a place. With `includeEquiped`, the part that is worn there is included.
    Parts GetUserByPosBase(int32_t pos, bool includeEquiped) const;
    Ptr<User_pet_star_item> GetUserByPosEquip(int32_t pos) const;
    Ptr<User_pet_star_item> GetUserByID(int32_t id) const { return queue.Find(id); }

    static Parts GetEquip(const Parts& list);
    /// Groups the worn parts by the hero to which they belong, and counts the parts of each group.
    static Sets GetEquipProperty(const Parts& list);
    /// Returns how many parts of the same set as `row` are worn.
    static int32_t GetEquipNum(const Parts& list, const Base_pet_star_item& row);
    /// Returns the sum of the attributes that the worn parts and their sets give.
    static Property GetPropertyAll(const Parts& list, StarProperty kind);
    /// Returns the skills that the worn parts and their sets give.
    static std::vector<std::string> GetSkillID(const Parts& list);
    /// Returns the hero that supports the player in battle because of the worn parts, or null.
    Ptr<User_pet> getPetFight() const;

    // Functions that read the format of the tables
    /// Returns the attributes that a text in the tables describes: either the percentages or the fixed amounts.
    static Property subJs(std::string_view text, StarProperty kind);
    /// Returns the ids of the skills that a text in the tables contains.
    static std::vector<std::string> subJsToSkill(std::string_view text);
    /// Returns the percentages as text for players: "Health +5%".
    static std::string subJs1(std::string_view text);

    Signal<> onValueChanged;
    Signal<Ptr<User_pet_star_item>> OnStarGetNew;
    /// Called before a part is removed.
    Signal<Ptr<User_pet_star_item>> OnRemovePetStar;
    RecordList<User_pet_star_item> queue;

    CachedTable<Base_pet_star_item> ListBase { "base_pet_star_item" };
};
