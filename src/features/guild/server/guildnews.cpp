#include "features/guild/server/guilds.h"

#include "data/base/dbhandle.h"
#include "data/guild/rows.h"
#include "platform/values/convert.h"
#include "platform/values/members.h"

// Texts for the members of a guild: the log, and letters with prizes. Each reader gets them in his own language.

namespace guilds {

json::array& Guild::Lines() { return values::AsList(Part("members")["lines"]); }

json::array Guild::Log()
{
    json::array lines = Lines();
    for (json::value& each : lines) {
        json::object& line = each.as_object();
        const json::value* chinese = line.if_contains("zh");
        if (!chinese) // lines from versions before 2026-12-27 contain the text itself
            continue;
        const std::string words = server::Say({ line.at("info").as_string().c_str(), chinese->as_string().c_str() });
        std::string name = values::TextForm(line.at("name"));
        if (const json::value* science = line.if_contains("science"))
            if (const auto row = DBH().GetBaseData<Base_guild_science>(values::ParsedInt(*science)))
                name = row->name;
        line["info"] = fmt::format(fmt::runtime(words), name, values::ParsedLong(line.at("level")));
        for (const char* part : { "zh", "name", "level", "science" })
            line.erase(part);
    }
    return lines;
}

void Guild::Write(const server::Words& words, std::string_view name, Line kind, int64_t level)
{
    json::array& lines = Lines();
    const int64_t id = lines.empty() ? 1 : values::LongIn(lines.front().as_object(), "id") + 1;
    lines.insert(lines.begin(),
        json::object { { "id", id }, { "zoneid", 1 }, { "gid", id_ }, { "info", words.en }, { "zh", words.zh }, { "name", name },
            { "level", level }, { "time", world_->Now() }, { "type", static_cast<int32_t>(kind) } });
    constexpr size_t mostLines = 50;
    if (lines.size() > mostLines)
        lines.resize(mostLines);
}

// The line contains the field's number, so that readers get its name in their language.
void Guild::WriteScience(int32_t science, int64_t level)
{
    Write({ "{} has reached level {}.", "{}升至{}级" }, "", Line::Grown, level);
    Lines().front().as_object()["science"] = science;
}

// ---- Letters ----

void Guild::Deliver(Player& member)
{
    json::object& waiting = Notes("letters");
    const auto own = waiting.find(std::to_string(member.Uid()));
    if (own == waiting.end())
        return;
    const json::array letters = own->value().as_array();
    waiting.erase(own);
    for (const json::value& letter : letters) {
        const auto words = [&letter](const char* part) -> server::Words {
            return { letter.at(part).at(0).as_string().c_str(), letter.at(part).at(1).as_string().c_str() };
        };
        member.Mail(words("title"), words("text"), letter.at("prizes").as_string());
    }
}

}
