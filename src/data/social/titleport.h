#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/fights/property.h"
#include "data/social/rows.h"

struct User_title;
struct User_title_Manager;

/// The player's titles, the one that is worn, and the attributes that titles add.
class Port_Title : public Port {
public:
    using Titles = std::vector<Ptr<User_title>>;

    Port_Title();

    void Load(const json::value& value);
    void UpdateEquipTitle() { onEquipChange(GetUserSpecialEquipTitle()); }
    bool isEquipUserSpecialEquipTitle() const { return GetUserSpecialEquipTitle() != nullptr; }
    /// Returns the table row of the worn title, or null.
    Ptr<Base_title> GetUserSpecialEquipTitle() const;
    Ptr<User_title> GetUserTitleByTitleID(int32_t id) const;

    /// Returns the attributes that the player's titles add to all heroes. They are computed again after each load.
    const Property& GetOwnUserProperty(int32_t = 0);
    /// Has the attributes computed again.
    void InitProperty() { playerProperty.reset(); }
    /// Return the attributes that titles add. The first function takes the titles of another player as rows.
    Property GetPropertyTitleFromJsonData(const json::value& rows);
    Property GetPropertyFromListUserTitleData(const Titles& titles);

    /// Selects the titles of one chain that are shown: the last one if it is earned, or else the next one to earn and the one before it.
    Titles GetLastTitleAndNextTitle(int32_t genre, int32_t type, const Titles& titles);
    /// The same for all chains of a type (see Base_title), and of these only the earned titles.
    Titles GetLastTitleAndNextTitleGroup(const Titles& titles, int32_t type);
    Titles GetAddPropListUserTitle(const Titles& titles, int32_t type);
    /// Returns the highest earned title of genre 1002, or null. These titles form a chain, of which only the highest adds attributes.
    Ptr<User_title> Find1002PropertyTitle(const Titles& titles);
    /// Returns the title's row in a list, or an empty list if the title isn't earned or has no `orderfunc`.
    std::vector<Ptr<Base_title>> GetListBaseTitleFromUserTitleData(const User_title& title) const;
    static Titles GetListUserTitleDataFromJson(const json::value& rows);

    void releaseBaseData();
    void Destroy() override;

    Signal<Ptr<Base_title>> onEquipChange;
    /// Sent when the server has confirmed that the player was told about a new title. The arguments are the key of the red dot for its
    /// page, and 1.
    Signal<std::string, int32_t> OnReceiveTitle;
    Ptr<User_title_Manager> user_title_manager;

    CachedTable<Base_title> GetBaseTitle { "base_title" };
    CachedTable<Base_title_order> ListBaseTitleOrder { "base_title_order" };

private:
    void MarkNew(const std::string& key, int32_t value);

    std::optional<Property> playerProperty;
};
