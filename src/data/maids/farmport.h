#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_farm;
struct User_social_visit;
struct User_wish;

/// A friend whose farm one can visit.
struct Friend : Record<Friend> {
    int32_t uid = 0;
    std::string name;
    int32_t lv = 0, vip = 0;
    bool isWater = false, isFirstVisit = false;
    int32_t roleId = 0;
};

/// The player's lands, those of the friend being visited, and the friends with farms.
class FarmPort : public Port {
public:
    FarmPort();

    void Load(const json::value& value);
    /// Loads lands of a friend. An array replaces the lands of the friend who was visited before; a single object is added.
    void LoadFriendFarm(const json::value& value);
    void LoadWish(const json::value& value);
    void LoadFriend(const json::value& value);
    void LoadSocialVisit(const json::value& value);
    void DelUserFarmFriends(std::string_view fid);

    const std::vector<Ptr<User_farm>>& GetAllUserFarm() const { return queue.All(); }
    Ptr<User_farm> GetUserFarm(int32_t id) const { return queue.Find(id); }
    Ptr<User_farm> GetUserFarmLandId(int32_t landId) const { return GetUserFarmLandId(landId, queue.All()); }
    Ptr<User_farm> GetUserFarmLandId(int32_t landId, const std::vector<Ptr<User_farm>>& lands) const;
    int32_t GetUserFarmNum() const { return static_cast<int32_t>(queue.size()); }
    const std::vector<Ptr<User_farm>>& GetFriendFarms() const { return friendFarmqueue.All(); }
    Ptr<User_farm> GetFriendFarm(int32_t id) const { return friendFarmqueue.Find(id); }
    const std::vector<Ptr<Friend>>& GetAllUserFarmFriends() const { return friendqueue.All(); }
    const std::vector<Ptr<User_social_visit>>& GetAllUserSocialVisit() const { return socialvisitqueue.All(); }
    const std::vector<Ptr<User_social_visit>>& GetAllSocialVisit() const { return socialvisitqueue.All(); }

    /// Returns 0 if a land is ripe, 1 if one is empty, and -1 otherwise.
    int32_t isCanPlant() const;
    /// Returns whether a land is ripe.
    bool isCanGaher() const;

    /// Sent after each land that was loaded, with the number of lands.
    Signal<int32_t> onValueChanged;
    Signal<Ptr<User_wish>> onValueChangedWish;

    RecordList<User_farm> queue, friendFarmqueue;
    RecordList<Friend> friendqueue;
    RecordList<User_social_visit> socialvisitqueue;
    Ptr<User_wish> wishData;
};
