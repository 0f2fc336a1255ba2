#include "data/guild/guildjump.h"

#include "platform/values/convert.h"

namespace {

/// Reads a member from the row if the row contains it.
template <class Member, class Convert>
void Read(const json::object& row, std::string_view key, Member& member, Convert convert)
{
    if (const json::value* value = row.if_contains(key))
        member = convert(*value);
}

}

GuildFightInvite_VO::GuildFightInvite_VO(const json::object& invitation)
{
    Read(invitation, "uid", uid, values::ParsedInt);
    Read(invitation, "city", city, values::ParsedInt);
    Read(invitation, "name", name, values::TextForm);
    Read(invitation, "invite_uid", invite_uid, values::ParsedInt);
    Read(invitation, "room_id", room_id, values::TextForm);
}

void GuildBossPrizeData::SetData(const json::value& config)
{
    const json::object& row = config.as_object();
    Read(row, "id", id, values::ParsedInt);
    Read(row, "fid", fid, values::ParsedInt);
    Read(row, "count", count, values::ParsedInt);
    Read(row, "award", award, values::TextForm);
    Read(row, "cost", cost, values::TextForm);
    Read(row, "info", info, values::TextForm);
}
