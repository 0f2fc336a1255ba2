#include "redmessage.h"

#include "data/ports/loads.h"

static const bool known = DataPort::redMessage.Register() && DataPort::redV2.Register()
    && OnReplyKey("bankfirsttime",
        [](const json::value& since, auto&) { DataPort::redMessage->bankTime = values::ParsedInt(since) + 86400; })
    && OnReplyKey("redspot", [](const json::value& types, auto&) { DataPort::redV2->SetServerRedStatus(values::TextForm(types)); })
    && OnReplyKey("(red-dot areas)", [](const json::value& areas, auto&) {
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

void Port_RedMessageV2::RemoveGuild()
{
    for (const auto type : { RedNodeType::Guild_Info_Box, RedNodeType::Guild_Info_Sign, RedNodeType::Guild_Act_Enemy, RedNodeType::Guild_Info_Duty })
        server_.erase(type);
    RemoveRedNode("root/guild", true);
}

void Port_RedMessageV2::Destroy()
{
    areas_.clear();
    nodes_.clear();
    server_.clear();
    onUpdate.RemoveAll();
}

}
