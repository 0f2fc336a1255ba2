#pragma once

#include "data/equipment/artifactport.h"
#include "data/maids/rows.h"

struct User_maid;
struct User_maidSnatchLog;
struct User_maidTravel;

/// The player's maids with their levels, the journey of the current maid with its rewards, and the log of rewards that players stole from
/// each other.
class Port_Maid : public Port {
public:
    using Maids = std::vector<Ptr<User_maid>>;

    void Load(const json::value& value);
    void LoadTravel(const json::value& value);
    void LoadLog(const json::value& value);
    /// Removes the records of these stages of the journey.
    void deleteTravel(const json::value& value);
    void AddUserDataFriend(const json::value& value);
    void LoadFriend(const json::value& value);

    const Maids& getAllUserMaids() const { return queue.All(); }
    /// Returns all maids, sorted by their ids.
    Maids GetDataAll() const;
    Ptr<User_maid> GetDataBuyBaseID(int32_t id) const;
    Ptr<User_maid> GetCurrMaid() const;
    /// Returns the maid who is on a journey, or else the current one.
    Ptr<User_maid> GetOutMaid() const;
    /// Returns the maid that the current one has turned into, or else the current one.
    Ptr<User_maid> GetBestNew() const;
    const Maids& getAllFirend() const { return queueFriend.All(); }

    /// Returns the rows of all levels that these maids have reached.
    std::vector<Ptr<Base_maidExp>> getAllProp(const Maids& list);
    /// Returns what the maids add. With `isPlayer`, the sum is cached until the player's maids change.
    RoleAndHeroes GetMaidProperty(const Maids& list, bool isPlayer);
    /// Always empty: maids add no permanent attributes, only those that depend on their levels.
    static Property maidProperty() { return {}; }
    static void UpdatePerminentProperty() { }

    /// Sums up a reward text: gold, gifts, the number of boxes, and the third entry if there are exactly three. "a|b|c" stands for three
    /// boxes, and a third entry without "|" for one.
    std::array<std::string, 4> getAward(std::string_view award) const;

    const std::vector<Ptr<User_maidSnatchLog>>& GetDataAllLog() const { return queueLog.All(); }
    const std::vector<Ptr<User_maidTravel>>& GetDataAllTravel() const { return queueTravel.All(); }
    /// Returns the record of the earliest stage of the journey, or null.
    Ptr<User_maidTravel> getOneSmallTravel() const;
    /// Returns how many stages of the journey, up to this one, have a record.
    int32_t getNumTravelOver(int32_t currNum) const;
    /// Returns how many stages of her journey the maid has finished.
    int32_t getNumTravel(const User_maid& maid) const;

    bool IsHasLeastOneMaid() const;
    bool IsHasLeasetOneCanLvUpMaid() const;

    Signal<> onValueChanged;
    RecordList<User_maid> queue, queueFriend;
    RecordList<User_maidSnatchLog> queueLog;
    RecordList<User_maidTravel> queueTravel;
    /// Number of stages in a journey; each takes two hours.
    int32_t travelMaxNum = 6;

    CachedTable<Base_maidExp> ListBaseMaidExp { "base_maid_exp" };

private:
    std::optional<RoleAndHeroes> selfPro;
};
