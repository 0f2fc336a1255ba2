#include "data/dots/redmessagev2.h"

#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/base/dataport.h"
#include "data/chat-mail/chatdata.h"
#include "data/chat-mail/mailport.h"
#include "data/chat-mail/records.h"
#include "data/dots/redlooks.h"
#include "data/dots/redtree.h"
#include "data/equipment/records.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/guild/port.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/skills/port.h"
#include "game/singleton.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

// Adds and removes the nodes for mails, chats, plans and the like, and stores which of them the player has seen.

namespace RedMessage {

namespace {

constexpr int32_t SevenDays = 16; // the type of the large seven-day event, which has a red dot of its own
constexpr int32_t PlanWithoutDot = 74; // the id that stands for the pearl basin of the activity hall

std::string PlanKey(int32_t plan) { return fmt::format("plan_{}", plan); }
std::string ChatPath(std::string_view uid) { return fmt::format("root/chat/private/uid_{}", uid); }

/// Returns the flags of an entry such as "1:1,0,1#...", which show whether each skill is unlocked.
std::vector<std::string> Flags(std::string_view entry) { return values::Split(values::Entry(values::Entry(entry, 0, '#'), 1, ':')); }

/// Compares the flags of all careers ("1:1,0#...|2:1,1#...") before and after a change, and adds the unlocked skills to `changes`.
void AddUnlocked(std::vector<RoleSkillChangeVo>& changes, int32_t type, std::string_view before, std::string_view after)
{
    const std::vector<std::string> old = values::Split(before, '|'), now = values::Split(after, '|');
    for (size_t i = 0; i < std::min(old.size(), now.size()); ++i) {
        RoleSkillChangeVo change { type, values::ParseInt(values::Entry(old[i], 0, ':')), {} };
        const std::vector<std::string> was = Flags(old[i]), is = Flags(now[i]);
        // The first normal skill is unlocked from the beginning.
        for (size_t place = type == 0 ? 1 : 0; place < std::min(was.size(), is.size()); ++place)
            if (was[place] == "0" && is[place] == "1")
                change.pos.push_back(static_cast<int32_t>(place));
        if (!change.pos.empty())
            changes.push_back(std::move(change));
    }
}

/// Returns the part of the record "roleSkillLook" for normal skills (type 0) or ultimate ones.
std::string_view SkillSection(int32_t type) { return type == 0 ? "skillNormal" : "skillAoyi"; }
std::string SkillKey(int32_t career, int32_t position) { return fmt::format("career_{}/pos_{}", career, position); }

}

bool Port_RedMessageV2::RemoveRedNode(std::string_view path) { return root_ && root_->RemoveNode(path); }

void Port_RedMessageV2::ClearRedNode(std::string_view path)
{
    if (Node_Red* node = GetNodeRedFromRoot(path))
        node->Clear();
}

/// Adds the nodes of a new piece of equipment.
void Port_RedMessageV2::OnEquipNewGet(Ptr<User_equip> piece)
{
    if (Node_Red* pieces = GetNodeRedFromRoot("root/equip"))
        SetEquipNode(*pieces, piece->id);
}

/// Adds the red dot for a new piece of equipment in the handbook.
void Port_RedMessageV2::OnEquipBookGetNew(Ptr<User_equip_book> entry)
{
    if (Node_Red* entries = GetNodeRedFromRoot("root/book/bookEquip"))
        SetEquipBookNew(*entries, entry->eid);
}

/// Shows a red dot at the mounts until the player has looked at them. Called when there is a new one.
void Port_RedMessageV2::OnRideGetNew()
{
    RedMessageDataManager::Save2Local("rideGet", "1");
    AddCacheUpdate("ride");
}

/// Adds the red dot of a new star part, which is a piece that the main role can wear.
void Port_RedMessageV2::OnPetStarGetNew(Ptr<User_pet_star_item> part)
{
    if (IsInit() && part)
        SetNewPetStarNode(*root_, *part);
}

void Port_RedMessageV2::OnRemovePetStarNode(Ptr<User_pet_star_item> part)
{
    if (const auto row = part->BaseData())
        RemoveRedNode(fmt::format("root/petStar/position_{}/ps_{}", row->pos, part->id));
}

/// Creates the nodes of all mails again, since each reply contains the whole list.
void Port_RedMessageV2::OnMailChanged()
{
    Node_Red* mails = GetNodeRedFromRoot("root/mail");
    if (!mails)
        return;
    RemoveServerData(RedNodeType::Mail);
    mails->Clear();
    for (const auto& mail : DataPort::mail->queue)
        SetNewMail(*mails, mail->id);
    TellDots();
}

// ---- Chats ----

/// Adds or updates the red dot of the private chat with this player.
void Port_RedMessageV2::AddChatNode(const std::string& uid, bool isRead)
{
    Node_Red* chats = GetNodeRedFromRoot("root/chat/private");
    if (!chats || uid == std::to_string(DataPort::user->Uid()))
        return; // The player's own lines aren't new to the player.
    chats->AddNode("uid_" + uid).AddNode("recevice", "Node_ChatPrivateRecevice").SetData({ isRead ? 0 : 1 });
}

void Port_RedMessageV2::SaveChatPrivateData(const std::string& uid, bool isRead)
{
    AddChatNode(uid, isRead);
    UpdateAllNode("root/chat");
}

void Port_RedMessageV2::ReadChatPrivate(const std::string& uid)
{
    if (GetRed(ChatPath(uid)))
        SaveChatPrivateData(uid, /*isRead=*/true);
}

void Port_RedMessageV2::RemoveChatPrivate(const std::string& uids)
{
    for (const std::string& uid : values::Split(uids))
        RemoveRedNode(ChatPath(uid));
    TellDots();
}

/// Called for each new chat line. Private ones get a red dot.
void Port_RedMessageV2::OnReceivedChat(std::string type, json::object message)
{
    if (const int32_t uid = type == "privateChat" ? values::IntIn(message, "channel") : 0; uid != 0)
        SaveChatPrivateData(std::to_string(uid), /*isRead=*/false);
}

/// Called for each private chat that is loaded. It gets a red dot if it contains unread lines.
void Port_RedMessageV2::OnRecicevChatData(Ptr<ChatUserPrivateData> chat)
{
    if (chat->channel != "0" && chat->CheckShowRed())
        SaveChatPrivateData(chat->channel, /*isRead=*/false);
}

// ---- The guild ----

/// Adds the guild's nodes if the player has founded or joined a guild.
void Port_RedMessageV2::OnGuildChanged()
{
    Node_Red* guild = GetNodeRedFromRoot("root/guild");
    if (guild && DataPort::guild->userGuild && DataPort::guild->IsOutGuild() == 0)
        InitGuildNode(*guild);
}

void Port_RedMessageV2::RemoveGuild()
{
    for (const auto type : { RedNodeType::Guild, RedNodeType::Guild_Info_Box, RedNodeType::Guild_Info_Sign, RedNodeType::Guild_Act_Enemy,
             RedNodeType::Guild_Info_Duty })
        RemoveServerData(type);
    ClearRedNode("root/guild");
    UpdateAll();
}

// ---- Plans and activities ----

/// Adds the red dot of an event ("plan") that has begun.
void Port_RedMessageV2::OnPlanAdded(Ptr<Base_plan> plan)
{
    Node_Red* plans = GetNodeRedFromRoot("root/plan");
    if (!plans)
        return;
    if (plan->GetPlanType() == SevenDays) {
        if (!GetNodeRedFromRoot("root/seven")) {
            root_->AddNode("seven").AddNode("getPrize", "Node_SevenDayGetPrize");
            AddCacheUpdate("seven");
        }
        return;
    }
    if (plan->id == PlanWithoutDot || plan->red != 1)
        return;
    json::object looked = RedMessageDataManager::ObjectFromLocal("planBaseLook");
    if (!looked.contains(PlanKey(plan->id))) { // a past day, so that the red dot appears at once
        looked[PlanKey(plan->id)] = Singleton::Instance()->dayZero - 86400;
        RedMessageDataManager::Save2Local("planBaseLook", json::serialize(looked));
    }
    AddPlanNode(*plans, plan->id);
}

void Port_RedMessageV2::OnBasePlanRemove(Ptr<Base_plan> plan)
{
    if (plan)
        RemoveRedNode("root/plan/" + PlanKey(plan->id));
}

/// Called when the list of running plans has been loaded.
void Port_RedMessageV2::OnBasePlanGet()
{
    RemoveServerData(RedNodeType::Plan);
    AddCacheUpdate("all");
    UpdateDataByCache(); // The red dots were already updated for this reply, before the list of plans was loaded.
}

bool Port_RedMessageV2::OnClickPlanOnceTimes(int32_t plan)
{
    if (RedMessageDataManager::GetFromLocal("planBaseLook").empty())
        return false;
    json::object looked = RedMessageDataManager::ObjectFromLocal("planBaseLook");
    if (json::value* day = looked.if_contains(PlanKey(plan)))
        *day = Tomorrow();
    RedMessageDataManager::Save2Local("planBaseLook", json::serialize(looked));
    UpdateAllNode("root/plan");
    return true;
}

bool Port_RedMessageV2::GetPlanOneType(int32_t plan) const
{
    const json::object looked = RedMessageDataManager::ObjectFromLocal("planBaseLook");
    const json::value* day = looked.if_contains(PlanKey(plan));
    return day && Singleton::Instance()->dayZero >= values::ParsedInt(*day);
}

void Port_RedMessageV2::OnOpenPlan()
{
    const bool isUnreadable = !RedMessageDataManager::NumberFromLocal("planLook");
    const bool isEmpty = RedMessageDataManager::GetFromLocal("planLook").empty();
    if (!isEmpty && (isUnreadable || IsDueToday("planLook")))
        RedMessageDataManager::Save2Local("planBaseLook", "{}");
    LookedToday("planLook");
    UpdateAllNode("root/plan");
}

/// Called when the player's record for the rankings of the activity hall has been loaded. Hides their red dot until tomorrow.
void Port_RedMessageV2::OnNewRankValueChange()
{
    LookedToday("activityLook_newRank");
    RemoveServerData(RedNodeType::NewAct_Rank);
    AddCacheUpdate("newRank");
}

// ---- The main hero ----

/// Replaces the nodes of the main hero. Only the main hero in use has nodes.
void Port_RedMessageV2::OnMainRoleChanged(Ptr<User_pet> role)
{
    AddCacheUpdate("role");
    Node_Red* heroes = GetNodeRedFromRoot("root/hero");
    if (!heroes || std::exchange(role_, role->pid) == role->pid)
        return;
    for (const auto& hero : DataPort::pet->ListBase.All())
        if (hero->IsRole() && hero->id != role->pid)
            RemoveRedNode(fmt::format("root/hero/p_{}", hero->id));
    AddHeroNode(*heroes, *role->BasePet());
    AddCacheUpdate("hero");
}

void Port_RedMessageV2::CheckUserPetData(const User_pet& hero, const json::object& change)
{
    if (!hero.IsRole())
        return;
    std::vector<RoleSkillChangeVo> unlocked;
    if (const json::value* normal = change.if_contains("skillnormal"))
        AddUnlocked(unlocked, 0, hero.skillNormal, values::Text(*normal));
    if (const json::value* ultimate = change.if_contains("skillaoyi"))
        AddUnlocked(unlocked, 1, hero.skillAoyi, values::Text(*ultimate));
    MarkSkills(unlocked);
}

/// Remembers that these skills are new, until the player clicks them.
void Port_RedMessageV2::MarkSkills(const std::vector<RoleSkillChangeVo>& unlocked)
{
    if (unlocked.empty() || RedMessageDataManager::GetFromLocal("roleSkillLook").empty())
        return;
    json::object looked = RedMessageDataManager::ObjectFromLocal("roleSkillLook");
    for (const RoleSkillChangeVo& change : unlocked) {
        json::value& section = looked[SkillSection(change.type)];
        if (!section.is_object())
            section.emplace_object();
        for (const int32_t place : change.pos)
            section.get_object()[SkillKey(change.career, place)] = 1; // 1 is new, 2 is seen
    }
    RedMessageDataManager::Save2Local("roleSkillLook", json::serialize(looked));
}

bool Port_RedMessageV2::OnClickRoleSkill(int32_t type, int32_t career, int32_t position)
{
    json::object looked = RedMessageDataManager::ObjectFromLocal("roleSkillLook");
    json::value* section = looked.if_contains(SkillSection(type));
    json::value* state = section && section->is_object() ? section->get_object().if_contains(SkillKey(career, position)) : nullptr;
    if (!state || *state != 1)
        return false;
    *state = 2;
    RedMessageDataManager::Save2Local("roleSkillLook", json::serialize(looked));
    UpdateAllNode("root/role");
    return true;
}

}
