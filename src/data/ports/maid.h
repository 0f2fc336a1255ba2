#pragma once

#include "data/ports/artifact.h"
#include "data/tables/maids.h"

struct User_maid;
struct User_maidSnatchLog;
struct User_maidTravel;

/// The player's maids: their levels, the outing of the current one and its awards, and the log of snatches.
class Port_Maid : public Port {
public:
    using Maids = std::vector<Ptr<User_maid>>;

    void Load(const json::value& value);
    void LoadTravel(const json::value& value);
    void LoadLog(const json::value& value);
    void deleteTravel(const json::value& value);
    void AddUserDataFriend(const json::value& value);
    void LoadFriend(const json::value& value);

    const Maids& getAllUserMaids() const { return queue.All(); }
    /// Returns all maids, sorted by their ids.
    Maids GetDataAll() const;
    Ptr<User_maid> GetDataBuyBaseID(int32_t id) const;
    Ptr<User_maid> GetCurrMaid() const;
    Ptr<User_maid> GetOutMaid() const;
    /// Returns the maid that the current one has turned into, or else the current one.
    Ptr<User_maid> GetBestNew() const;
    const Maids& getAllFirend() const { return queueFriend.All(); }

    std::vector<Ptr<Base_maidExp>> getAllProp(const Maids& list);
    RoleAndHeroes GetMaidProperty(const Maids& list, bool isPlayer);
    /// Maids give nothing for good: what they add depends on their levels alone.
    static Property maidProperty() { return {}; }
    static void UpdatePerminentProperty() { }

    /// Sums of an award text: gold, gifts, boxes, and the third entry if there are just three.
    std::array<std::string, 4> getAward(std::string_view award) const;

    const std::vector<Ptr<User_maidSnatchLog>>& GetDataAllLog() const { return queueLog.All(); }
    const std::vector<Ptr<User_maidTravel>>& GetDataAllTravel() const { return queueTravel.All(); }
    Ptr<User_maidTravel> getOneSmallTravel() const;
    int32_t getNumTravelOver(int32_t currNum) const;
    /// The stages of an outing that are done.
    int32_t getNumTravel(const User_maid& maid) const;

    bool IsHasLeastOneMaid() const;
    bool IsHasLeasetOneCanLvUpMaid() const;

    Signal<> onValueChanged;
    RecordList<User_maid> queue, queueFriend;
    RecordList<User_maidSnatchLog> queueLog;
    RecordList<User_maidTravel> queueTravel;
    /// An outing has so many stages of two hours.
    int32_t travelMaxNum = 6;

    CachedTable<Base_maidExp> ListBaseMaidExp { "base_maid_exp" };

private:
    std::optional<RoleAndHeroes> selfPro;
};
