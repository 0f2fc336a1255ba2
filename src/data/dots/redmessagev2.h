#pragma once

#include "data/base/fwdrecords.h"
#include "data/base/port.h"
#include "data/dots/rednode.h"
#include "data/dots/redtype.h"
#include "platform/data.h"

#include <map>
#include <set>

struct Base_plan;
struct ChatUserPrivateData;
struct RoleSkillChangeVo;

namespace RedMessage {

/// The shops that get new goods at certain times of the day.
enum class TypeShopRefresh : int32_t { None, ShopCommon, ShopLadder, ShopGuild, ShopRanking };

/// The newer service for red dots, which form a tree. Its nodes have paths such as "root/hero/p_1002/summon". A widget shows the state of a
/// node with `<RedNodeController nodeName="root/mail"/>`.
///
/// Code that changes something calls an update function for the affected part of the tree. The states are calculated only when somebody
/// reads them, and the red dots read them once a frame at most.
class Port_RedMessageV2 : public Port {
public:
    /// Creates the tree. Called once after each login.
    void Init();
    bool IsInit() const { return root_ != nullptr; }
    void Destroy() override;
    /// Shows or hides all red dots of the tree.
    void SetOpen(bool isOpen);
    bool IsOpen() const { return isOpen_; }

    // Updates
    /// Stores that something has changed, such as "mail". UpdateDataByCache() then updates the parts of the tree that depend on it.
    void AddCacheUpdate(std::string_view change);
    /// Updates the parts of the tree to which something has happened since the last call.
    void UpdateDataByCache();
    /// Marks a node and all nodes below it as outdated.
    void UpdateAllNode(std::string_view path);
    void UpdateAll();

    // States
    /// Returns whether the node with this path is red, either by itself or because of a node below it.
    bool GetRed(std::string_view path);
    /// Returns whether the activity for new servers with this number needs a red dot.
    bool IsActivityNewRed(int32_t activity);
    /// Returns a node, or null if it doesn't exist or before Init.
    Node_Red* GetNodeRedFromRoot(std::string_view path) const { return root_ ? root_->FindNode(path) : nullptr; }

    // News that the server has announced
    /// Loads the types of news that the server sends at the login.
    void SetServerRedStatus(const std::string& types);
    /// Called when the server sends which types of news have been added, and which ones are gone. After a lost connection, it sends all of
    /// them again.
    void ChangeServerRedStatus(const std::string& came, const std::string& gone);
    void SetServerIDStatus(RedNodeType type);
    void RemoveServerData(RedNodeType type);
    bool HasServerData(RedNodeType type) const;
    /// Stores that plans (activities for a limited time) have something new, unless the server's list of them is empty.
    void SetPlanRedStatus(const json::value& plans);

    // Shops
    /// Loads the times of day at which a shop gets new goods, such as "12:30".
    void LoadShopRefresh(TypeShopRefresh shop, const json::value& times);
    /// Returns the times of day at which a shop gets new goods, in seconds since midnight.
    const std::vector<int32_t>& GetShopRefresh(TypeShopRefresh shop);
    /// Returns 1 if a shop has goods that the player hasn't seen. The shop's screen resets it to 0.
    int32_t GetShopRefreshData(TypeShopRefresh shop);
    void SetShopRefreshData(TypeShopRefresh shop, int32_t status);
    /// Marks the shops that have got new goods since the last call. A timer repeats the call when the next goods arrive.
    void CheckShops();

    // Nodes that are added and removed while the client runs
    bool RemoveRedNode(std::string_view path);
    void ClearRedNode(std::string_view path);
    /// Deletes the guild's news and red dots. Called when the player has left the guild.
    void RemoveGuild();
    /// Stores whether the player has read the private chat with this player.
    void SaveChatPrivateData(const std::string& uid, bool isRead);
    /// Marks the private chat with this player as read, if it has a red dot. Called when its last line has been seen.
    void ReadChatPrivate(const std::string& uid);
    /// Removes the red dots of the private chats with these players, whose ids are separated by commas.
    void RemoveChatPrivate(const std::string& uids);

    // Content that the player has seen
    /// Hides the red dot of a plan until tomorrow. Called when the player has looked at the plan.
    bool OnClickPlanOnceTimes(int32_t plan);
    /// Returns whether the daily red dot of a plan is due, because the player hasn't clicked the plan today. False for plans without such a
    /// red dot.
    bool GetPlanOneType(int32_t plan) const;
    /// Called when the screen with the plans opens. The first time on a day, deletes the record of the plans that were clicked the day
    /// before.
    void OnOpenPlan();
    /// Called when the player clicks a skill of the main hero. `type` is 0 for a normal skill, and 1 for an ultimate one. Returns whether
    /// the skill was marked as new.
    bool OnClickRoleSkill(int32_t type, int32_t career, int32_t position);
    /// Marks the skills that a change of the main hero's record unlocks as new. Must be called before the record is changed.
    void CheckUserPetData(const User_pet& hero, const json::object& change);

    /// Emitted when nodes may have changed, once a frame at most.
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
    int32_t role_ = 0; // the id of the main hero who has nodes in the tree
    Unlocked unlocked_;
    bool isOpen_ = true, isTelling_ = false;
    std::set<std::string, std::less<>> changes_;
    std::set<RedNodeType> announced_; // the news that were announced before the tree was created
    std::set<RedNodeType> server_;
    std::map<TypeShopRefresh, std::vector<int32_t>> shopTimes_;
    std::map<TypeShopRefresh, int32_t> shopStatus_;
};

}
