#include "data/dots/redmessagev2.h"

#include "core/theworld.h"
#include "data/activities/newrankport.h"
#include "data/activities/port.h"
#include "data/activities/sevenport.h"
#include "data/activities/signport.h"
#include "data/base/loads.h"
#include "data/chat-mail/chatport.h"
#include "data/chat-mail/mailport.h"
#include "data/dots/redlooks.h"
#include "data/dots/redtree.h"
#include "data/equipment/port.h"
#include "data/guild/port.h"
#include "data/heroes/port.h"
#include "data/heroes/starpartsport.h"
#include "data/mounts/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/pvp/highladderport.h"
#include "data/pvp/rankedport.h"
#include "data/shop/cardport.h"
#include "data/social/port.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "game/singleton.h"
#include "net/replyloader.h"
#include "platform/values/members.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

namespace RedMessage {

namespace {

/// Loads the times at which a shop gets new goods when a reply contains this key.
bool LoadsTimes(std::string_view key, TypeShopRefresh shop)
{
    return OnReplyKey(key, [shop](const json::value& times, auto&) { DataPort::redV2->LoadShopRefresh(shop, times); });
}

/// Whenever the server sends a message of the type `sigType`, stores that there is news of this `type`, and updates the red dot at `path`
/// and those below it.
bool Marks(std::string_view sigType, RedNodeType type, const char* path)
{
    return OnBroadcast(sigType, [type, path](const json::object&) {
        DataPort::redV2->SetServerIDStatus(type);
        DataPort::redV2->UpdateAllNode(path);
    });
}

const bool announced = Marks("SocialApply", RedNodeType::Social, "root/social") && Marks("PlanSevenAct", RedNodeType::Plan, "root/plan")
    && Marks("Guild_Apply_Red", RedNodeType::Guild_Info_Duty, "root/guild") && Marks("Mail_Get_Red", RedNodeType::Mail, "root/mail");

const bool registered = DataPort::redV2.Register()
    && OnReplyKey("redspot", [](const json::value& types, auto&) { DataPort::redV2->SetServerRedStatus(values::TextForm(types)); })
    && OnReplyKey("redspot2", [](const json::value& plans, auto&) { DataPort::redV2->SetPlanRedStatus(plans); })
    && OnReplyKey("PlanSevenAct", [](auto&, auto&) { DataPort::redV2->SetServerIDStatus(RedNodeType::Plan); })
    && OnBroadcast("redspot",
        [](const json::object& push) {
            LoadReplyKeys(push);
            DataPort::redV2->ChangeServerRedStatus(values::TextIn(push, "came"), values::TextIn(push, "gone"));
        })
    && LoadsTimes("shop_SilverRefresh", TypeShopRefresh::ShopCommon) && LoadsTimes("shop_LadderRefresh", TypeShopRefresh::ShopLadder)
    && LoadsTimes("shop_GuildRefresh", TypeShopRefresh::ShopGuild) && OnReplyKey("(red dots)", [](const json::value& hasNews, auto&) {
           if (hasNews.as_bool())
               DataPort::redV2->AddCacheUpdate("all");
           DataPort::redV2->UpdateDataByCache();
       });

/// The parts of the tree of red dots that are updated after each kind of change. The change "all" isn't listed; it updates the whole tree.
constexpr std::pair<std::string_view, std::string_view> parts[] {
    { "MonthCard", "root/monthCard" },
    { "item", "root/ride" },
    { "item", "root/equip" },
    { "item", "root/role" },
    { "mission", "root/mission" },
    { "ride", "root/ride" },
    { "petStar", "root/petStar" },
    { "book", "root/book" },
    { "social", "root/social" },
    { "copy", "root/copy" },
    { "mail", "root/mail" },
    { "guild", "root/guild" },
    { "outcast", "root/strengthen" },
    { "ladderCompetition", "root/strengthen" },
    { "activity", "root/activity" },
    { "newRank", "root/activity" },
    { "bank", "root/activity" },
    { "equip", "root/equip" },
    { "equip", "root/role" },
    { "dress", "root/role" },
    { "role", "root/role" },
    { "plan", "root/plan" },
    { "actionGet", "root/actionGet" },
    { "hero", "root/hero" },
    { "rankingCompetition", "root/strengthen" },
    { "seven", "root/seven" },
    { "chargeCard", "root/monthCard" },
    { "sign", "root/sign" },
    { "vip", "root/vip" },
};

/// Returns the name of the record that stores whether a shop has goods that the player hasn't seen.
std::string ShopRecord(TypeShopRefresh shop) { return fmt::format("shopRefresh_{}", static_cast<int32_t>(shop)); }

constexpr std::pair<TypeShopRefresh, int32_t> shops[] { { TypeShopRefresh::ShopCommon, s商店 }, { TypeShopRefresh::ShopLadder, j竞技商店 },
    { TypeShopRefresh::ShopGuild, g公会商店 } };

constexpr const char* shopTimer = "TimerCheck_timer";

}

void Port_RedMessageV2::Init()
{
    if (IsInit())
        return;
    spdlog::info("红点系统已经初始化了"); // "The red dots are ready."
    server_.merge(std::exchange(announced_, {}));
    InitBaseData();
    auto root = std::make_unique<Node_Red>("root");
    InitNode(*root);
    root_ = std::move(root);
    InitEvents();
    CheckShops();
}

void Port_RedMessageV2::AddCacheUpdate(std::string_view change) { changes_.emplace(change); }

void Port_RedMessageV2::SetServerIDStatus(RedNodeType type) { server_.insert(type); }
void Port_RedMessageV2::RemoveServerData(RedNodeType type) { server_.erase(type); }
bool Port_RedMessageV2::HasServerData(RedNodeType type) const { return server_.contains(type); }

void Port_RedMessageV2::SetServerRedStatus(const std::string& types)
{
    announced_.clear();
    ChangeServerRedStatus(types, "");
}

void Port_RedMessageV2::ChangeServerRedStatus(const std::string& came, const std::string& gone)
{
    std::set<RedNodeType>& kinds = IsInit() ? server_ : announced_;
    for (const int32_t type : values::Numbers(came))
        kinds.insert(static_cast<RedNodeType>(type));
    for (const int32_t type : values::Numbers(gone)) {
        kinds.erase(static_cast<RedNodeType>(type));
        if (type == int32_t(RedNodeType::Social)) { // The requests that the client still has were answered or withdrawn.
            DataPort::social->MakeFriend_Notice.clear();
            DataPort::social->InivteGuild_notice.clear();
        } else if (type == int32_t(RedNodeType::Guild_Info_Duty)) {
            DataPort::guild->SetHaveMemberApply(false);
        }
    }
    UpdateAll();
}

/// Creates the player's records of seen content, if they don't exist yet.
void Port_RedMessageV2::InitBaseData()
{
    const auto first = [](std::string_view name, const std::string& value) {
        if (RedMessageDataManager::GetFromLocal(name).empty())
            RedMessageDataManager::Save2Local(name, value);
    };
    const std::string today = std::to_string(Singleton::Instance()->dayZero);
    first("rideGet", "0");
    first("guildLookDevote", today);
    for (const auto& [shop, function] : shops) {
        first(ShopRecord(shop), "0");
        shopStatus_[shop] = RedMessageDataManager::GetFromLocal(ShopRecord(shop)) == "1";
    }
    first("chargeLook", today);
    if (OpenFunc::IsOpen(x新服))
        for (const char* name : { "activityLook_signOpen", "activityLook_newRank", "activityLook_bank" })
            first(name, today);
    first("roleSkillLook", R"({"skillNormal":{},"skillAoyi":{}})");
    first("planLook", today);
    first("planBaseLook", "{}");
}

/// Connects the tree to everything whose changes can show or hide a red dot.
void Port_RedMessageV2::InitEvents()
{
    using Port = Port_RedMessageV2;
    DataPort::user->data->OnDataChange.Add(*this, &Port::Changed<"all">);
    DataPort::user->data->OnActionGetNew.Add(*this, &Port::OnBuyActionCallBack);
    DataPort::equip->onEquipNewGet.Add(*this, &Port::OnEquipNewGet);
    DataPort::equip->OnEquipBookNewGet.Add(*this, &Port::OnEquipBookGetNew);
    DataPort::equip->OnClearAllEquip.Add(*this, &Port::OnClearAllEquip);
    DataPort::equip->OnClearBooksAll.Add(*this, &Port::OnClearBooksAll);
    DataPort::ride->OnGetNewRide.Add(*this, &Port::OnRideGetNew);
    DataPort::petStar->OnStarGetNew.Add(*this, &Port::OnPetStarGetNew);
    DataPort::petStar->OnRemovePetStar.Add(*this, &Port::OnRemovePetStarNode);
    OnMailChanged();
    DataPort::mail->onValueChanged.Add(*this, &Port::OnMailChanged);
    DataPort::guild->onChangedUserGuild.Add(*this, &Port::OnGuildChanged);
    DataPort::ladderCompetitionPort->onValueChanged.Add(*this, &Port::OnLadderCompetitionValueChange);
    DataPort::newRank->OnValueChange.Add(*this, &Port::OnNewRankValueChange);
    DataPort::chat->OnReceivedChat.Add(*this, &Port::OnReceivedChat);
    DataPort::chat->OnChatUserPrivateDataNew.Add(*this, &Port::OnRecicevChatData);
    DataPort::pet->OnMainRoleValueChanged.Add(*this, &Port::OnMainRoleChanged);
    DataPort::activity->OnAddNewPlan.Add(*this, &Port::OnPlanAdded);
    DataPort::activity->OnRemoveOldPlan.Add(*this, &Port::OnBasePlanRemove);
    DataPort::activity->OnBasePlanGet.Add(*this, &Port::OnBasePlanGet);
    DataPort::rankingCompetitionPort->onValueChanged.Add(*this, &Port::Changed<"rankingCompetition">);
    DataPort::seven->onValueChanged.Add(*this, &Port::Changed<"seven">);
    DataPort::chargeCard->onValueChanged.Add(*this, &Port::Changed<"chargeCard">);
    DataPort::sign->onValueChanged.Add(*this, &Port::Changed<"sign">);
}

void Port_RedMessageV2::Destroy()
{
    if (const auto timer = Singleton::isValue() ? Singleton::Instance()->globalTimer() : nullptr)
        timer->CancelTimer(shopTimer);
    if (std::exchange(root_, nullptr))
        spdlog::info("红点系统已经清除了"); // "The red dots have been deleted."
    server_.clear();
    shopStatus_.clear();
    onUpdated();
    onUpdated.RemoveAll();
}

void Port_RedMessageV2::SetOpen(bool isOpen)
{
    isOpen_ = isOpen;
    TellDots();
}

void Port_RedMessageV2::UpdateDataByCache()
{
    const auto changes = std::exchange(changes_, {});
    if (!IsInit() || changes.empty())
        return;
    if (changes.contains("all"))
        return UpdateAllNode("root");
    for (const auto& [change, path] : parts)
        if (changes.contains(change))
            UpdateAllNode(path);
}

void Port_RedMessageV2::UpdateAllNode(std::string_view path)
{
    Node_Red* node = GetNodeRedFromRoot(path);
    if (!node)
        return;
    node->Forget();
    unlocked_.Forget();
    TellDots();
}

void Port_RedMessageV2::UpdateAll()
{
    if (isOpen_)
        UpdateAllNode("root");
}

/// Emits `onUpdated` in the next frame, only once for several replies that arrive together.
void Port_RedMessageV2::TellDots()
{
    if (std::exchange(isTelling_, true))
        return;
    TheWorld().inbox.Put([port = Ref<Port_RedMessageV2>(*this)] {
        if (!port)
            return;
        port->isTelling_ = false;
        port->onUpdated();
    });
}

bool Port_RedMessageV2::GetRed(std::string_view path)
{
    Node_Red* node = GetNodeRedFromRoot(path);
    return node && node->IsRed(unlocked_);
}

bool Port_RedMessageV2::IsActivityNewRed(int32_t activity)
{
    // The numbers are values of ActivityType.
    return GetRed(activity == 3 ? "root/activity/bank"
            : activity == 4     ? "root/activity/signOpen"
            : activity == 19    ? "root/activity/newRank"
                                : "");
}

void Port_RedMessageV2::SetPlanRedStatus(const json::value& plans)
{
    if (plans.is_array() && !plans.get_array().empty())
        SetServerIDStatus(RedNodeType::Plan);
}

void Port_RedMessageV2::LoadShopRefresh(TypeShopRefresh shop, const json::value& times)
{
    std::vector<int32_t>& seconds = shopTimes_[shop];
    seconds.clear();
    if (!times.is_array())
        return;
    for (const json::value& time : times.get_array()) {
        const std::vector<int32_t> parts = values::Numbers(values::Text(time), ':');
        if (parts.size() == 2)
            seconds.push_back(parts[0] * 3600 + parts[1] * 60);
    }
}

const std::vector<int32_t>& Port_RedMessageV2::GetShopRefresh(TypeShopRefresh shop) { return shopTimes_[shop]; }
int32_t Port_RedMessageV2::GetShopRefreshData(TypeShopRefresh shop) { return shopStatus_[shop]; }

void Port_RedMessageV2::SetShopRefreshData(TypeShopRefresh shop, int32_t status)
{
    shopStatus_[shop] = status;
    RedMessageDataManager::Save2Local(ShopRecord(shop), std::to_string(status));
    UpdateAllNode("root/shop");
}

void Port_RedMessageV2::CheckShops()
{
    const auto singleton = Singleton::Instance();
    const int32_t now = singleton->curServerTime();
    const int32_t since = RedMessageDataManager::NumberFromLocal("shopChecked").value_or(now);
    int32_t next = 86400;
    for (const auto& [shop, function] : shops) {
        if (OpenFunc::IsOpen(function) && HasCome(shopTimes_[shop], since, now))
            SetShopRefreshData(shop, /*status=*/1);
        for (const int32_t time : shopTimes_[shop])
            next = std::min(next, (singleton->dayZero + time - now + 2 * 86400 - 1) % 86400 + 1);
    }
    RedMessageDataManager::Save2Local("shopChecked", std::to_string(now));
    const auto timer = singleton->globalTimer();
    timer->CancelTimer(shopTimer);
    timer->AddTimer(shopTimer, static_cast<float>(next), {});
    timer->GetTimer(shopTimer)->TimeAfterEndEvent.Add({ *this, &Port_RedMessageV2::CheckShops });
}

}
