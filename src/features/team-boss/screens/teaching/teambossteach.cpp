/*
 * Gathers the robots for the tutorial's team and hands them over for its first fight. The request
 * goes out when the panel is created, and the reply fills the cells, each of which shows its robot
 * through a timer. The start button works only after that: an empty `petList` means that no usable
 * reply has come yet, and each visible cell has to be ready.
 */
#include "features/team-boss/screens/teaching/teambossteach.h"

#include "core/above/teach.h"
#include "data/base/dataport.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/team-boss/teambossteams.h"
#include "data/texts/language.h"
#include "features/team-boss/screens/teamboss/teambossroomview.h"

DESCRIBE(TipPiPeiTeachCell, icon, objLV, objClose, txtLv, txtName, txtPower, UpdateUI)
DESCRIBE(TeamBossTeach, txtTitle, myIcon, icons, OnClickStart)

using M::Language;

// ---- A member of the team ----

void TipPiPeiTeachCell::Init()
{
    // `icon` is converted because the braces need elements of one type, and it is a Ref<Image>.
    for (const Ref<Widget>& part : { Ref<Widget>(icon), objLV, objClose })
        part->Shown(false);
    for (const Ref<Label>& text : { txtLv, txtName, txtPower })
        text->text = "";
}

void TipPiPeiTeachCell::setData(int32_t time, Ptr<FightPlayerVO> player)
{
    // The old player and timer go first: UpdateUI reads `vo` when the timer fires, so a timer left
    // from an earlier call would show the new player too soon.
    isReady = false;
    vo = std::move(player);
    Init();
    CancelLater();
    if (time >= 0)
        Later(time, "UpdateUI");
}

void TipPiPeiTeachCell::Show(const std::string& face, int32_t lv, const std::string& name, int32_t power)
{
    for (const Ref<Widget>& part : { Ref<Widget>(icon), objLV, objClose })
        part->Shown(true);
    icon->src = "icon/head/" + face;
    txtLv->text = std::to_string(lv);
    txtName->text = Escaped(name);
    txtPower->text = fmt::format("{}{}", Language::DebugGet(101), power); // "Power "
    isReady = true;
}

void TipPiPeiTeachCell::setDataMy()
{
    const User& me = *DataPort::user->data;
    Show(DataPort::pet->GetRoleMain()->CurDressIcon(), me.lv, me.name, me.fight);
}

void TipPiPeiTeachCell::UpdateUI()
{
    // Face and level come from the first hero, but name and power from the player. Without a hero
    // the cell stays blank and isn't ready.
    if (vo && !vo->listUserPets.empty())
        Show(vo->listUserPets.front()->CurDressIcon(), vo->listUserPets.front()->lv, vo->name, vo->fight);
}

// ---- The lesson ----

void TeamBossTeach::OnCreate() { GetRobot(); }

void TeamBossTeach::OnStart()
{
    myIcon->setDataMy();
    txtTitle->text = Language::DebugGet("rooms/lesson");
}

void TeamBossTeach::GetRobot()
{
    // Blocks OnClickStart until CallBack fills the list again.
    petList.clear();
    // The player takes one of the places. `self` is tested in the callback because the panel can
    // be gone when the reply comes.
    OtherHeroes::GetRobotsNum(TeamBosses::Places - 1, [self = Ref<TeamBossTeach>(*this)](const json::object& reply) {
        if (self)
            self->CallBack(reply);
    });
}

/// Shows the robots of the tutorial's team.
void TeamBossTeach::CallBack(const json::object& reply)
{
    const json::value* players = reply.if_contains("player");
    if (!players)
        return;
    petList = { DataPort::pet->GetRoleMain() };
    robots_.clear();
    // A single robot can come as a plain object, which is wrapped here so that the loop handles
    // both forms.
    const json::array robots = players->is_array() ? players->get_array() : json::array { *players };
    // Goes through the places, not the robots: with three places and two robots, the third gets -1
    // and no player, and is hidden.
    for (size_t i = 0; i < icons.size(); ++i) {
        const auto robot = i < robots.size() ? New<FightPlayerVO>(robots[i].as_object()) : nullptr;
        if (robot && !robot->listUserPets.empty()) {
            petList.push_back(robot->listUserPets.front());
            robots_.push_back(robot);
        }
        icons[i]->setData(/*time=*/robot ? 0 : -1, robot); // -1: the place stays empty
        icons[i]->Shown(bool(robot));
    }
}

void TeamBossTeach::OnClickStart()
{
    // Hidden places don't count, so a team with fewer robots can start too.
    if (!std::ranges::all_of(icons, [](const auto& place) { return place->IsReady() || !place->Shown(); }) || petList.empty())
        return;
    Teach::StepNext("TeamBossFight");
    if (!tbrv)
        return;
    tbrv->Enabled(false);
    tbrv->BeginLesson(robots_);
}
