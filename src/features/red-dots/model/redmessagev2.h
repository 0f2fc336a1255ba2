#pragma once

#include "data/ports/port.h"
#include "data/records/fwd.h"
#include "features/red-dots/model/rednode.h"
#include "platform/data.h"

#include <map>
#include <set>

struct Base_plan;
struct ChatUserPrivateData;
struct RoleSkillChangeVo;

namespace RedMessage {

/// News that the server announces itself, by their numbers.
enum class RedNodeType : int32_t {
    Mail = 1,
    Social = 2,
    Chat = 4,
    NewAct = 5,
    NewAct_Sign = 6,
    NewAct_Rank = 7,
    NewAct_Bank = 8,
    Plan = 9,
    Guild = 11,
    Guid_Info = 12,
    Guild_Info_Sign = 13,
    Guild_Info_Box = 14,
    Guild_Act = 15,
    Guild_Act_Enemy = 17,
    Strength = 40,
    Strength_Ladder = 41,
    Guild_Info_Duty = 44
};

/// Shops that offer new goods at fixed times of day.
enum class TypeShopRefresh : int32_t { None, ShopCommon, ShopLadder, ShopGuild, ShopRanking };

/// The tree of red dots. Its nodes have paths such as "root/hero/p_1002/summon"; an element of a screen shows the state of one with
/// `<RedNodeController nodeName="root/mail"/>`.
///
/// Whoever changes something says which part of the tree has to be looked at again. Nothing is worked out before somebody asks, and
/// dots ask once a frame at most.
class Port_RedMessageV2 : public Port {
public:
    /// Builds the tree, once after a login.
    void Init();
    bool IsInit() const { return root_ != nullptr; }
    void Destroy() override;
    /// Shows or hides all dots of the tree.
    void SetOpen(bool isOpen);
    bool IsOpen() const { return isOpen_; }

    // What has to be looked at again.
    /// Remembers the name of something that changed, such as "item" or "all", until the whole reply is loaded.
    void AddCacheUpdate(std::string_view change) { changes_.emplace(change); }
    void UpdateDataByCache();
    void UpdateAllNode(std::string_view path);
    void UpdateAll();

    // Questions.
    /// False for a node that doesn't exist.
    bool GetRed(std::string_view path);
    /// Whether one of the activities for new servers has news.
    bool IsActivityNewRed(int32_t activity);
    /// Null before Init, and for a node that doesn't exist.
    Node_Red* GetNodeRedFromRoot(std::string_view path) const { return root_ ? root_->FindNode(path) : nullptr; }

    // What the server announced.
    /// The list "13,14" of a login. It counts from the next Init on.
    void SetServerRedStatus(const std::string& types) { serverRed_ = types; }
    void SetServerIDStatus(RedNodeType type) { server_.insert(type); }
    void RemoveServerData(RedNodeType type) { server_.erase(type); }
    bool HasServerData(RedNodeType type) const { return server_.contains(type); }
    /// The plans with something new: rows with their "pid".
    void SetPlanRedStatus(const json::value& plans);

    // Shops.
    /// The times "09:00", "21:00" at which a shop has new goods.
    void LoadShopRefresh(TypeShopRefresh shop, const json::value& times);
    /// The same as seconds of the day.
    const std::vector<int32_t>& GetShopRefresh(TypeShopRefresh shop) { return shopTimes_[shop]; }
    /// 1 while a shop has goods that the player hasn't seen.
    int32_t GetShopRefreshData(TypeShopRefresh shop) { return shopStatus_[shop]; }
    void SetShopRefreshData(TypeShopRefresh shop, int32_t status);
    /// Looks whether a shop got new goods since the last time, and comes back when the next one does.
    void CheckShops();

    // Nodes that come and go.
    bool RemoveRedNode(std::string_view path);
    void ClearRedNode(std::string_view path);
    /// The player has left the guild.
    void RemoveGuild();
    /// The player has opened a private chat, or there is something unread in it.
    void SaveChatPrivateData(const std::string& uid, bool isRead);
    void RemoveChatPrivate(const std::string& uids);

    // What the player has looked at.
    /// The player has clicked a plan.
    bool OnClickPlanOnceTimes(int32_t plan);
    /// Whether a plan's dot that shows once a day is due.
    bool GetPlanOneType(int32_t plan) const;
    void OnOpenPlan();
    /// The player has clicked one of the main role's skills: 0 a normal one, 1 an ultimate one. Returns whether it was new.
    bool OnClickRoleSkill(int32_t type, int32_t career, int32_t position);
    /// The main role's record is about to change: marks the skills that this unlocks.
    void CheckUserPetData(const User_pet& hero, const json::object& change);

    /// Sent when dots have to ask again.
    Signal<> onUpdated;

private:
    template <detail::FixedString Change> void Changed() { AddCacheUpdate(Change.characters); }
    void InitServerData();
    void InitBaseData();
    void InitEvents();
    void TellDots();

    void OnEquipNewGet(Ptr<User_equip> piece);
    void OnClearAllEquip() { ClearRedNode("root/equip"); }
    void OnEquipBookGetNew(Ptr<User_equip_book> entry);
    void OnClearBooksAll() { ClearRedNode("root/book/bookEquip"); }
    void OnRideGetNew();
    void OnGuildChanged();
    void OnPetStarGetNew(Ptr<User_pet_star_item> part);
    void OnRemovePetStarNode(Ptr<User_pet_star_item> part);
    void OnMailChanged();
    void OnLadderCompetitionValueChange() { RemoveServerData(RedNodeType::Strength_Ladder); }
    void OnNewRankValueChange();
    void OnReceivedChat(std::string type, json::object message);
    void OnRecicevChatData(Ptr<ChatUserPrivateData> chat);
    void OnPlanAdded(Ptr<Base_plan> plan);
    void OnBasePlanRemove(Ptr<Base_plan> plan);
    void OnBasePlanGet();
    void OnBuyActionCallBack() { UpdateAllNode("root/actionGet"); }
    void AddChatNode(const std::string& uid, bool isRead);
    void MarkSkills(const std::vector<RoleSkillChangeVo>& unlocked);

    std::unique_ptr<Node_Red> root_;
    Unlocked unlocked_;
    bool isOpen_ = true, isTelling_ = false;
    std::set<std::string, std::less<>> changes_;
    std::string serverRed_;
    std::set<RedNodeType> server_;
    std::map<TypeShopRefresh, std::vector<int32_t>> shopTimes_;
    std::map<TypeShopRefresh, int32_t> shopStatus_;
};

}
