#pragma once

#include "data/ports/port.h"

#include <map>
#include <set>

/// The first generation of red dots: marks by name.
class Port_RedMessage : public Port {
public:
    /// The marks of that name have to be looked at again.
    void UpdateMessageByName(const std::string& name) { onUpdate(name); }
    /// Those of the activities.
    void UpdateActivityPanel() { UpdateMessageByName("activity"); }
    void Destroy() override { onUpdate.RemoveAll(); }

    Signal<std::string> onUpdate;
    /// A day after the bank activity began for the player.
    int32_t bankTime = 0;
};

namespace RedMessage {

/// Marks that the server sets itself, by kind.
enum class RedNodeType : int32_t {
    Mail = 1,
    Social = 2,
    Plan = 9,
    Guild_Info_Sign = 13,
    Guild_Info_Box = 14,
    Guild_Act_Enemy = 17,
    Guild_Info_Duty = 44
};

/// Shops that offer new goods at fixed hours.
enum class TypeShopRefresh : int32_t { ShopCommon = 1, ShopLadder, ShopGuild };

/// The tree of red dots: paths such as "root/equip/ue_1003", and what the server says of some of them.
class Port_RedMessageV2 : public Port {
public:
    /// An area of the tree has to be looked at again, once the whole reply is loaded.
    void AddCacheUpdate(const std::string& area) { areas_.insert(area); }
    void UpdateDataByCache();
    /// All of them, told as an empty list.
    void UpdateAll() { onUpdate({}); }
    /// One area is looked at again now.
    void UpdateAllNode(const std::string& area) { onUpdate({ area }); }

    void AddRedNode(const std::string& path) { nodes_.insert(path); }
    bool HasRedNode(const std::string& path) const { return nodes_.contains(path); }
    /// With `needClearAll` everything below it, too.
    void RemoveRedNode(const std::string& path, bool needClearAll);

    /// The list "13,14" that came with a reply.
    void SetServerRedStatus(const std::string& types);
    void SetServerIDStatus(RedNodeType type) { server_.insert(type); }
    void RemoveServerData(RedNodeType type) { server_.erase(type); }
    bool HasServerData(RedNodeType type) const { return server_.contains(type); }
    /// The plans with something new: rows with their "pid".
    void SetPlanRedStatus(const json::value& plans);
    bool HasPlan(int32_t pid) const { return plans_.contains(pid); }
    /// The hours "09:00", "21:00" at which a shop has new goods.
    void LoadShopRefresh(TypeShopRefresh type, const json::value& hours);
    /// The same as seconds of the day.
    const std::vector<int32_t>& GetShopRefreshData(TypeShopRefresh type) { return shopHours_[type]; }
    /// The player has left the guild.
    void RemoveGuild();
    void Destroy() override;

    /// The areas to look at again.
    Signal<std::vector<std::string>> onUpdate;

private:
    std::set<std::string> areas_, nodes_;
    std::set<RedNodeType> server_;
    std::set<int32_t> plans_;
    std::map<TypeShopRefresh, std::vector<int32_t>> shopHours_;
};

}
