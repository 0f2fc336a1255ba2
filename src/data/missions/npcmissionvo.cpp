#include "data/missions/npcmissionvo.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "platform/ui/richtext.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

namespace {

Ptr<Base_npc> Npc(int32_t nid)
{
    return nid == 0 ? nullptr : Rows<Base_npc>().First([nid](const Base_npc& row) { return row.nid == nid; });
}

/// Returns the main hero of a career.
Ptr<Base_pet> Lead(int32_t career)
{
    return Rows<Base_pet>().First([career](const Base_pet& row) { return row.IsRole() && row.career == career; });
}

/// Reads a line such as "a2#{me}At last.", which consists of a portrait, the speaker and the text. Without a speaker, the line belongs to
/// the NPC.
NpcMissionVO::Line ReadLine(const std::string& written)
{
    const auto role = DataPort::user->Role();
    const std::string user = Escaped(DataPort::user->data->name);
    NpcMissionVO::Line line { .pid = role ? role->pid : 0 };
    const std::vector<std::string> pieces = values::Split(written, '#');
    line.text = pieces.empty() ? "" : pieces.size() > 1 ? pieces[1] : pieces[0];
    if (pieces.size() > 1 && pieces[0].size() > 1)
        line.face = fmt::format("_{}", pieces[0][1]); // the digit in "a2"
    const auto speaks = [&](std::string_view mark) {
        const bool isMarked = line.text.starts_with(mark);
        if (isMarked)
            line.text.erase(0, mark.size());
        return isMarked;
    };
    if (speaks("{me}")) {
        line.isNpc = false;
        line.name = user;
    } else if (!speaks("{npc}")) {
        for (const int32_t career : { 1, 2, 3 }) { // "{me1}" to "{me3}" stand for the main hero of a career
            const auto lead = speaks(fmt::format("{{me{}}}", career)) ? Lead(career) : nullptr;
            if (!lead)
                continue;
            line.isNpc = false;
            line.name = lead->name;
            line.pid = lead->id;
            break;
        }
    }
    constexpr std::string_view place = "{user}";
    for (size_t at = 0; (at = line.text.find(place, at)) != std::string::npos; at += user.size())
        line.text.replace(at, place.size(), user);
    return line;
}

/// Reads the lines of a dialogue, which are separated by "|".
std::vector<NpcMissionVO::Line> ReadTalk(const std::string& talk)
{
    std::vector<NpcMissionVO::Line> lines;
    for (const std::string& line : values::Split(talk, '|'))
        lines.push_back(ReadLine(line));
    return lines;
}

/// Reads a mission's NPCs, texts and awards from its table row.
template <class Row>
void Fill(NpcMissionVO& vo, const Row& row)
{
    vo.baseNpc = Npc(row.npc);
    vo.baseNpcEnd = Npc(row.npcEnd);
    vo.nameNpc = vo.baseNpc ? vo.baseNpc->name : vo.baseNpcEnd ? vo.baseNpcEnd->name : "";
    vo.info = row.info;
    vo.award = row.award;
    vo.talks = ReadTalk(row.talk);
    vo.talksEnd = ReadTalk(row.talkEnd);
}

}

NpcMissionVO::NpcMissionVO(Ptr<User_mission> mission)
    : userMission(std::move(mission))
{
    setMission();
}

NpcMissionVO::NpcMissionVO(Ptr<User_mission_drama> mission)
    : userMissionDrama(std::move(mission))
{
    setMission();
}

void NpcMissionVO::setMission()
{
    if (const auto row = userMission ? userMission->BaseMission() : nullptr)
        Fill(*this, *row);
    if (const auto row = userMissionDrama ? userMissionDrama->BaseMissionDrama() : nullptr)
        Fill(*this, *row);
}

MissionNpcTalk::OldPetVO::OldPetVO(const User_pet& hero)
    : pid(hero.pid)
    , cardNum(hero.card)
    , lv(hero.lv)
{
}
