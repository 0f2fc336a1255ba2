#include "features/red-dots/model/redmessage.h"

#include "data/ports/loads.h"

using RedMessage::TypeShopRefresh;

static bool LoadsHours(std::string_view key, TypeShopRefresh shop)
{
    return OnReplyKey(key, [shop](const json::value& hours, auto&) { DataPort::redV2->LoadShopRefresh(shop, hours); });
}

/// The server says that something new waits there.
static bool Marks(std::string_view sigType, RedMessage::RedNodeType type, const char* area)
{
    return OnBroadcast(sigType, [type, area](const json::object&) {
        DataPort::redV2->SetServerIDStatus(type);
        DataPort::redV2->UpdateAllNode(area);
    });
}

static const bool announced = Marks("SocialApply", RedMessage::RedNodeType::Social, "social")
    && Marks("PlanSevenAct", RedMessage::RedNodeType::Plan, "plan")
    && Marks("Guild_Apply_Red", RedMessage::RedNodeType::Guild_Info_Duty, "guild")
    && Marks("Mail_Get_Red", RedMessage::RedNodeType::Mail, "mail");

static const bool known = DataPort::redMessage.Register() && DataPort::redV2.Register()
    && OnReplyKey(
        "bankfirsttime", [](const json::value& since, auto&) { DataPort::redMessage->bankTime = values::ParsedInt(since) + 86400; })
    && OnReplyKey("redspot", [](const json::value& types, auto&) { DataPort::redV2->SetServerRedStatus(values::TextForm(types)); })
    && OnReplyKey("redspot2", [](const json::value& plans, auto&) { DataPort::redV2->SetPlanRedStatus(plans); })
    && OnReplyKey("PlanSevenAct", [](auto&, auto&) { DataPort::redV2->SetServerIDStatus(RedMessage::RedNodeType::Plan); })
    && LoadsHours("shop_SilverRefresh", TypeShopRefresh::ShopCommon) && LoadsHours("shop_LadderRefresh", TypeShopRefresh::ShopLadder)
    && LoadsHours("shop_GuildRefresh", TypeShopRefresh::ShopGuild) && OnReplyKey("(red-dot areas)", [](const json::value& areas, auto&) {
           for (const json::value& area : areas.as_array())
               DataPort::redV2->AddCacheUpdate(values::Text(area));
           DataPort::redV2->UpdateDataByCache();
       });

namespace RedMessage {

void Port_RedMessageV2::UpdateDataByCache()
{
    const auto areas = std::exchange(areas_, {});
    if (!areas.empty())
        onUpdate(std::vector(areas.begin(), areas.end()));
}

void Port_RedMessageV2::RemoveRedNode(const std::string& path, bool needClearAll)
{
    std::erase_if(nodes_, [&](const std::string& node) { return node == path || (needClearAll && node.starts_with(path + "/")); });
}

void Port_RedMessageV2::SetServerRedStatus(const std::string& types)
{
    server_.clear();
    for (const int32_t type : values::Numbers(types))
        server_.insert(static_cast<RedNodeType>(type));
}

void Port_RedMessageV2::SetPlanRedStatus(const json::value& plans)
{
    plans_.clear();
    if (plans.is_array())
        ForEachRow(plans, [this](const json::object& plan) { plans_.insert(values::Int(plan.at("pid"))); });
    if (!plans_.empty())
        server_.insert(RedNodeType::Plan);
}

void Port_RedMessageV2::LoadShopRefresh(TypeShopRefresh type, const json::value& hours)
{
    std::vector<int32_t>& seconds = shopHours_[type];
    seconds.clear();
    if (!hours.is_array())
        return;
    for (const json::value& hour : hours.as_array()) {
        const std::vector<int32_t> parts = values::Numbers(values::Text(hour), ':');
        if (parts.size() == 2)
            seconds.push_back(parts[0] * 3600 + parts[1] * 60);
    }
}

void Port_RedMessageV2::RemoveGuild()
{
    for (const auto type :
        { RedNodeType::Guild_Info_Box, RedNodeType::Guild_Info_Sign, RedNodeType::Guild_Act_Enemy, RedNodeType::Guild_Info_Duty })
        server_.erase(type);
    RemoveRedNode("root/guild", true);
}

void Port_RedMessageV2::Destroy()
{
    areas_.clear();
    nodes_.clear();
    server_.clear();
    plans_.clear();
    onUpdate.RemoveAll();
}

}
