#include "features/guild/screens/guildlog.h"

#include "data/base/dataport.h"
#include "data/guild/port.h"
#include "game/func.h"
#include "net/request.h"

#include <fmt/format.h>

DESCRIBE(GuildLog)
DESCRIBE(GuildLogCell, txtName, txtTime)
DESCRIBE(GuildLogView)

void GuildLog::SetData()
{
    if (const auto& guild = DataPort::guild->userGuild)
        Request("Guild.guildLog", { { "gid", guild->id } }).Quietly().Send(*this, &GuildLog::UpdateUI);
}

void GuildLog::UpdateUI()
{
    dataList = DataPort::guild->GetUserGuildLog();
    Reload();
}

void GuildLogCell::UpdateUI()
{
    SetName();
    const DateTime time = Func::GetTime(data->time);
    txtTime->text = fmt::format("{}-{}-{}  {:02}:{:02}", time.year, time.month, time.day, time.hour, time.minute);
}

/// Shows a line in a colour: brown if somebody has left the guild, green for new members, promotions and new levels.
void GuildLogCell::SetName()
{
    const std::string info = Escaped(data->info); // the text contains names that players have chosen
    switch (data->type) {
    case 0: txtName->text = "<color=#8b4f20>" + info + "</color>"; break;
    case 2:
    case 3:
    case 4: txtName->text = "<color=#65b375>" + info + "</color>"; break;
    default: txtName->text = info;
    }
}
