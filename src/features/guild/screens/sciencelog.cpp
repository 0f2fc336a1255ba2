#include "features/guild/screens/sciencelog.h"

#include "data/base/dataport.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

DESCRIBE(GuildScienceLogListController)
DESCRIBE(GuildScienceLogCell, txtInfo)
DESCRIBE(GuildScienceLogView)

void GuildScienceLogListController::OnEnable()
{
    if (const auto& guild = DataPort::guild->userGuild)
        Request("Guild.scienceLog", { { "gid", guild->id } }).Quietly().Send(*this, &GuildScienceLogListController::UpdateData);
}

/// Reads a line of the form "id,player,science,amount". The player's name may contain further commas.
static Ptr<GuildScienceLogCellVo> ReadLine(const json::object& row)
{
    const std::vector<std::string> fields = values::SplitAll(values::TextForm(row.at("content")));
    if (fields.size() < 4)
        throw std::invalid_argument("a donation without all its fields");
    const auto line = New<GuildScienceLogCellVo>();
    line->playerName = values::Join({ fields.begin() + 1, fields.end() - 2 });
    line->sname = fields.end()[-2];
    line->num = values::ParseInt(fields.back());
    line->time = values::ParsedInt(row.at("time"));
    return line;
}

void GuildScienceLogListController::UpdateData(const json::object& reply)
{
    dataList.clear();
    if (const json::value* lines = reply.if_contains("sciencelogs"))
        ForEachRow(*lines, [this](const json::object& row) { dataList.push_back(ReadLine(row)); });
    Reload();
}

void GuildScienceLogCell::UpdateUI()
{
    const DateTime time = Func::GetTime(data->time);
    txtInfo->text = M::Language::DebugGet(18208, // "{0}  {1}: {2} +{3}"
        { fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", time.year, time.month, time.day, time.hour, time.minute, time.second),
            Escaped(data->playerName), data->sname, data->num });
}
