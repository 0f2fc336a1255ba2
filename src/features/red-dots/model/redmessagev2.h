#pragma once

#include "data/ports/port.h"
#include "data/records/fwd.h"
#include "features/red-dots/model/rednode.h"
#include "features/red-dots/model/redtype.h"
#include "platform/data.h"

#include <map>
#include <set>

struct Base_plan;
struct ChatUserPrivateData;
struct RoleSkillChangeVo;

namespace RedMessage {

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
    /// Remembers what a reply has changed, such as "item" or "all". UpdateDataByCache follows when the whole reply is loaded.
    void AddCacheUpdate(std::string_view change);
    void UpdateDataByCache();
    /// Has a node and everything below it looked at again.
    void UpdateAllNode(std::string_view path);
    void UpdateAll();

    // Questions.
    /// Returns whether a node is red. One that doesn't exist isn't.
    bool GetRed(std::string_view path);
    /// Returns whether an activity for new servers has news, by its number.
    bool IsActivityNewRed(int32_t activity);
    /// Returns null before Init, and for a node that doesn't exist.
    Node_Red* GetNodeRedFromRoot(std::string_view path) const { return root_ ? root_->FindNode(path) : nullptr; }

    // What the server announced.
    /// Stores the numbers that come with a login, such as "13,14". Without a tree, the next Init reads them.
    void SetServerRedStatus(const std::string& types);
    /// Called when the server tells what has come, and of which kinds nothing is left. After a broken line it tells everything again.
    void ChangeServerRedStatus(const std::string& came, const std::string& gone);
    void SetServerIDStatus(RedNodeType type);
    void RemoveServerData(RedNodeType type);
    bool HasServerData(RedNodeType type) const;
    /// Loads the rows of the plans that have something new.
    void SetPlanRedStatus(const json::value& plans);

    // Shops.
    /// Loads the times of day at which a shop gets new goods, such as "09:00".
    void LoadShopRefresh(TypeShopRefresh shop, const json::value& times);
    /// Returns these times in seconds since midnight.
    const std::vector<int32_t>& GetShopRefresh(TypeShopRefresh shop);
    /// Returns 1 while a shop has goods that the player hasn't seen. The shop's screen sets it to 0.
    int32_t GetShopRefreshData(TypeShopRefresh shop);
    void SetShopRefreshData(TypeShopRefresh shop, int32_t status);
    /// Marks the shops that got new goods since the last call. A timer calls it again when the next one does.
    void CheckShops();

    // Nodes that come and go.
    bool RemoveRedNode(std::string_view path);
    void ClearRedNode(std::string_view path);
    /// Called when the player has left the guild.
    void RemoveGuild();
    /// Stores whether the player has read the private chat with somebody.
    void SaveChatPrivateData(const std::string& uid, bool isRead);
    /// Called when the player has seen the last line of a private chat.
    void ReadChatPrivate(const std::string& uid);
    void RemoveChatPrivate(const std::string& uids);

    // What the player has looked at.
    /// Called when the player clicks a plan. Its dot goes out until tomorrow.
    bool OnClickPlanOnceTimes(int32_t plan);
    /// Returns whether a plan that shows its dot once a day wasn't clicked yet.
    bool GetPlanOneType(int32_t plan) const;
    /// Called when the screen of the plans opens.
    void OnOpenPlan();
    /// Called when the player clicks a skill of the main role: type 0 is a normal one, 1 an ultimate one. Returns whether it was new.
    bool OnClickRoleSkill(int32_t type, int32_t career, int32_t position);
    /// Marks the skills that a change of the main role's record unlocks. Called before the record is changed.
    void CheckUserPetData(const User_pet& hero, const json::object& change);

    /// Sent when nodes may have changed, once a frame at most.
    Signal<> onUpdated;

private:
    template <detail::FixedString Change> void Changed() { AddCacheUpdate(Change.characters); }
    void InitBaseData();
    void InitEvents();
    void TellDots();

    void OnEquipNewGet(Ptr<User_equip> piece);
    void OnClearAllEquip() { ClearRedNode("root/equip"); }
    void OnEquipBookGetNew(Ptr<User_equip_book> entry);
    void OnClearBooksAll() { ClearRedNode("root/book/bookEquip"); }
    void OnRideGetNew();
    void OnGuildChanged();
    void OnMainRoleChanged(Ptr<User_pet> role);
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
    int32_t role_ = 0; // the main role that has nodes
    Unlocked unlocked_;
    bool isOpen_ = true, isTelling_ = false;
    std::set<std::string, std::less<>> changes_;
    std::set<RedNodeType> announced_; // before there is a tree
    std::set<RedNodeType> server_;
    std::map<TypeShopRefresh, std::vector<int32_t>> shopTimes_;
    std::map<TypeShopRefresh, int32_t> shopStatus_;
};

}
