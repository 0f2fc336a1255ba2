#include "features/guild/screens/war/guildfight.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/guild/guildjump.h"
#include "data/guild/port.h"
#include "data/guild/rows.h"
#include "data/guild/warport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/team-boss/teambossport.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"
#include "ui/framework/views/uiviewmanager.h"

#include <fmt/format.h>

DESCRIBE(GuildFightMapCell, imgRoom, txtName, txtInfo, txtInfoMy, txtLock, txtOpenTip, imgSelect, infoObj, objTipMy, objTipEnemy, objLock,
    objOpenTip, objFightTip, onClick, OnPress, OnRelease)
DESCRIBE(GuildFight, topRect, content, txtTipAward, txtTimeOver, awardListCell, mapCells, onClickRank, OnClickHelp, setTime, LookAgain)
DESCRIBE(GuildFightBtnEnter, onClick, setTime)

using M::Language;
using Phase = User_guild_fight_period::Phase;
using State = GuildFightMapCell_VO::State;

namespace {

int32_t Now() { return Singleton::Instance()->curServerTime(); }
std::string LeftUntil(int32_t time, bool onlyShowDay) { return Func::dateFormat("xx:xx:xx", time - Now(), onlyShowDay); }
int32_t OwnGuild() { return DataPort::user->data ? DataPort::user->data->gid : 0; }
std::string Yellow(const std::string& text, bool isYellow) { return isYellow ? "<color=#FFFF00>" + text + "</color>" : text; }

}

// ---- A city on the map ----

void GuildFightMapCell::OnCreate()
{
    txtName->text = "";
    for (const auto& part : { objFightTip, objLock, objOpenTip, infoObj })
        part->Shown(false);
}

void GuildFightMapCell::SetData(Ptr<GuildFightMapCell_VO> city)
{
    vo = std::move(city);
    updateUI();
    UpdateTime();
}

void GuildFightMapCell::updateUI()
{
    imgSelect->Shown(false);
    objTipMy->Shown(false);
    objTipEnemy->Shown(false);
    if (!vo)
        return;
    const int32_t size = std::clamp(vo->dataBase->type, 1, 3);
    const State state = vo->CityState();
    const bool isCurrent = state == State::Current;
    imgRoom->src = fmt::format("guild/city{}", size);
    objFightTip->scale = glm::vec2(0.6f + 0.4f * float(size));
    txtLock->text = Language::DebugGet(206); // "Locked"
    imgSelect->Shown(isCurrent);
    const bool isBefore = vo->status == Phase::Waiting || vo->status == Phase::Ready;
    const bool hasWar = vo->status != Phase::Over || DataPort::guildFight->Period();
    infoObj->Shown(state != State::Locked && !(isCurrent && isBefore) && hasWar);
    infoObj->alpha = state == State::Past ? 0.5f : 1;
    txtName->text = vo->dataBase->nameVertical();
    ShowHolders();
}

/// Shows the leading guild in the city with its points, and the points of the player's guild.
void GuildFightMapCell::ShowHolders()
{
    const bool isCurrent = vo->CityState() == State::Current;
    const auto& holder = vo->cityFirst;
    if (holder)
        (holder->gid == OwnGuild() ? objTipMy : objTipEnemy)->Shown(true);
    txtInfo->text = holder ? Language::DebugGet(11022, { "", Escaped(holder->name), holder->point }) // "{0}{1}: {2}"
                           : Yellow(Language::DebugGet(18508), isCurrent); // "Nobody holds it"
    txtInfoMy->Shown(bool(vo->cityMy));
    txtInfoMy->text = vo->cityMy ? Yellow(Language::DebugGet(18534, { vo->cityMy->point }), isCurrent) : ""; // "Ours: {0}"
}

void GuildFightMapCell::UpdateTime()
{
    if (!vo)
        return;
    const State state = vo->CityState();
    const auto& period = DataPort::guildFight->Period();
    imgRoom->grey = state != State::Current;
    objLock->Shown(state == State::Locked);
    objFightTip->Shown(state == State::Current && vo->status == Phase::Fighting);
    const bool waits
        = state == State::Current && (vo->status == Phase::Over || vo->status == Phase::Waiting) && period && Now() <= period->readyTime();
    objOpenTip->Shown(waits);
    if (waits)
        txtOpenTip->text = Language::DebugGet(18535, { "\n" + LeftUntil(period->readyTime(), /*onlyShowDay=*/false) }); // "Opens in{0}"
}

void GuildFightMapCell::OnPress()
{
    imgSelect->Shown(true);
    world.Get<audio::Mixer>().Play("Click3");
}

void GuildFightMapCell::OnRelease() { imgSelect->Shown(vo && vo->CityState() == State::Current); }

void GuildFightMapCell::onClick()
{
    if (!vo)
        return;
    if (const int32_t reason = vo->Refusal())
        return TipPort::ViewSys(Language::DebugGet(reason));
    // An invitation opens the city directly after the map. OpenUI would refuse that because it comes too soon, Reopen doesn't.
    (vo->openOrder ? MainController::Reopen : MainController::OpenUI)("GuildFightPanelRoom", { .data = vo });
}

// ---- The map ----

void GuildFight::OnCreate()
{
    UIViewController::OnCreate();
    txtTimeOver->text = txtTipAward->text = "";
    for (const auto& cell : mapCells)
        cell->Shown(false); // until the cities are known, as all would look the same
    instance() = *this;
    DataPort::guildFight->onValueChangedRadio.Add(*this, &GuildFight::LookAgain);
    DataPort::guildFight->onInvitationAccepted.Add(*this, &GuildFight::JumpFunc);
}

/// Moves the header into another layer, so that it is in front of the cities' windows, but behind dialogs.
void GuildFight::OnStart()
{
    if (const Ref<MainTopBtn> bar = MainTopBtn::instance())
        bar->AddHistory_Back("GuildMember");
    if (const auto layer = MainController::ContainerTop()) {
        topRect->transform->Parent(layer, Placement::KeepLocal);
        topRect->transform->Index(0);
    }
    Repeat(0, 1, "setTime");
}

void GuildFight::OnBeforeShow()
{
    const Any data = GetPinelineData();
    if (const auto jump = data.Is<GuildFightJumpVO>() ? data.Record<GuildFightJumpVO>() : nullptr)
        order_ = jump->data;
    SetTopRectShowHide(true);
    toApi();
}

void GuildFight::OnAfterShow() { DataPort::guild->GuildMemberType = 2; } // the back button opens the tab with the activities
void GuildFight::OnBeforeHide() { SetTopRectShowHide(false); }

void GuildFight::OnDestroy()
{
    if (topRect)
        topRect->object->Destroy();
}

/// Shows or hides the map's header, which lies in another layer.
void GuildFight::SetTopRectShowHide(bool isShow)
{
    if (topRect)
        topRect->Shown(isShow);
}

/// Shows the map, or lets it fade out while the window of a city fades in over it.
void GuildFight::SetContentShowHide(bool isShow)
{
    world.tweens.Kill(*content);
    content->alpha = 1;
    if (isShow)
        content->Shown(true);
    else
        world.tweens.To(*content, &Widget::alpha, 0.f, 0.1).Real().Then(*content, [map = content] { map->Shown(false); });
}

/// Requests the state of the war. A curtain covers the screen until the reply comes.
void GuildFight::toApi() { Ask(Request("GuildFight.init")); }
/// Requests the state of the war without a curtain, so that the player can continue meanwhile.
void GuildFight::toApiAgain() { Ask(Request("GuildFight.init").Quietly()); }

/// Requests the state of the war again, since other guilds may have fought. The requests are limited in number.
void GuildFight::LookAgain()
{
    if (pace_.IsTime(*this, "LookAgain"))
        toApiAgain();
}

/// Sends a request for the state of the war, and shows the reply.
void GuildFight::Ask(Request request)
{
    txtTimeOver->Shown(bool(period));
    request.Send(*this, [](GuildFight& map) {
        map.UpdateUI();
        map.setTime();
    });
}

/// Requests the state of the war again, at most once in 30 seconds. This is needed when a phase should have ended, and for the points while
/// guilds fight.
void GuildFight::timeToApi()
{
    constexpr int32_t rest = 30;
    if (Now() - serverTime < rest)
        return;
    serverTime = Now();
    toApiAgain();
}

/// Shows the map, and the awards of the city that the guilds fight for now.
void GuildFight::UpdateUI()
{
    period = DataPort::guildFight->Period();
    baseFightCurr = period ? Rows<Base_guild_fight>().Find(period->city) : nullptr;
    awardListCell->setData(baseFightCurr ? baseFightCurr->awards : "");
    txtTipAward->text = baseFightCurr ? Language::DebugGet(18530, { baseFightCurr->name }) : ""; // "The battle for {0}"
    updateText();
    const auto& cities = Rows<Base_guild_fight>().All();
    listGuildCity.resize(std::min(cities.size(), mapCells.size()));
    for (size_t i = 0; i < mapCells.size(); ++i) {
        mapCells[i]->Shown(i < cities.size());
        if (i >= cities.size())
            continue;
        // Without a war, no city can be attacked.
        const auto city = New<GuildFightMapCell_VO>(cities[i], status, baseFightCurr ? baseFightCurr->openSort : 0);
        if (auto& known = listGuildCity[i]) { // the object itself is kept and changed, because the city's window uses it too
            city->openOrder = known->openOrder;
            *known = *city;
        } else {
            known = city;
        }
        mapCells[i]->SetData(listGuildCity[i]);
    }
    FollowOrder();
}

/// Handles an invitation with which the map was opened, as soon as the cities are loaded and the map is visible. It is called each second.
void GuildFight::FollowOrder()
{
    if (order_ && !listGuildCity.empty() && UIViewManager::HasPanelActiv("GuildFight"))
        JumpFunc(std::exchange(order_, {}));
}

/// Updates the phase of the war. If the war is over or hasn't begun, hides the countdown until ShowPhase() sets its text.
void GuildFight::updateText()
{
    if (period)
        status = period->statusTime();
    txtTimeOver->Shown(status != Phase::Over && status != Phase::Waiting);
}

/// Stores the phase of the war and updates the cities if it has changed.
void GuildFight::Status(int32_t phase)
{
    if (std::exchange(status, phase) == phase)
        return;
    for (const auto& cell : mapCells)
        if (cell->VO()) {
            cell->VO()->status = phase;
            cell->updateUI();
        }
}

/// Runs each second: updates the countdowns, and every six seconds the phase of the war.
void GuildFight::setTime()
{
    FollowOrder();
    ShowPhase();
    if (uptime-- <= 0) {
        if (status != Phase::Waiting && status != Phase::Ready)
            timeToApi();
        if (period)
            Status(period->statusTime());
        uptime = 5; // seconds until the next look
    }
    for (const auto& cell : mapCells)
        cell->UpdateTime();
}

/// Shows how long the current phase of the war lasts, and requests the next one when it has ended.
void GuildFight::ShowPhase()
{
    if (!period || status == Phase::Over)
        return;
    if (!baseFightCurr || baseFightCurr->id != period->city)
        return timeToApi(); // another reply has already brought the next day's city
    const int32_t end = status == Phase::Waiting ? period->readyTime()
        : status == Phase::Ready                 ? period->fight_stime
        : status == Phase::Fighting              ? period->fight_etime
                                                 : period->prize_time;
    if (Now() > end)
        return timeToApi();
    txtTimeOver->Shown(true);
    switch (status) {
    // "The gates open in{0}"
    case Phase::Waiting: txtTimeOver->text = Language::DebugGet(18527, { "\n" + LeftUntil(end, /*onlyShowDay=*/true) }); break;
    case Phase::Ready:
        // "The fight begins in {0}"
        txtTimeOver->text = Language::DebugGet(18528, { "<color=yellow>" + LeftUntil(end, /*onlyShowDay=*/true) + "</color>" });
        break;
    case Phase::Fighting: {
        const auto own = DataPort::guildFight->getMyGuildRank();
        // "Your guild has {0} points.", "The battle for {0}"
        const std::string points
            = own ? Language::DebugGet(18529, { own->point }) : Language::DebugGet(18530, { baseFightCurr ? baseFightCurr->name : "" });
        txtTimeOver->text = points + "\n" + Language::DebugGet(18531, { LeftUntil(end, /*onlyShowDay=*/false) }); // "It ends in {0}"
        break;
    }
    default: txtTimeOver->text = Language::DebugGet(18532); // "The points are being counted."
    }
}

void GuildFight::JumpFunc(const Any& order)
{
    const auto invitation = order.Is<GuildFightInvite_VO>() ? order.Record<GuildFightInvite_VO>() : nullptr;
    const auto cell = std::ranges::find_if(
        mapCells, [&](const auto& each) { return invitation && each->VO() && each->VO()->dataBase->id == invitation->city; });
    if (cell == mapCells.end())
        return;
    (*cell)->VO()->openOrder = invitation;
    (*cell)->onClick();
}

void GuildFight::onClickRank() { MainController::OpenUI("GuildFightRank"); }

void GuildFight::OnClickHelp() { TipPort::ViewExplain(23); }

// ---- The button that opens the map ----

void GuildFightBtnEnter::OnCreate()
{
    Shown(false);
    DataPort::guildFight->onValueChangedPeriod.Add(*this, &GuildFightBtnEnter::initData);
    Repeat(0, 1, "setTime");
}

/// Shows the button to the guild war while players can enter. Shortly before the fight, a countdown takes the place of its name.
void GuildFightBtnEnter::setTime()
{
    DataPort::guildFight->AskPending();
    DataPort::teamboss->AskPending();
    const auto& period = DataPort::guildFight->Period();
    const int32_t phase = period && !TeachStepManage::IsTeach() ? period->statusTime() : Phase::Over;
    Shown(phase == Phase::Ready || phase == Phase::Fighting);
    const bool counts = phase == Phase::Ready && Now() >= period->readyTimeTip();
    // The button is no described member, as the screens of versions before 2026-12-31 have none of that name.
    object->FindAll<Button>(Look::Everywhere).front()->text
        = counts ? Func::dateFormat("xx:xx", period->fight_stime - Now()) : Language::DebugGet("guild/war");
}

void GuildFightBtnEnter::onClick()
{
    if (OwnGuild() == 0)
        return TipPort::ViewSys(Language::DebugGet(378)); // "Join a guild first."
    MainController::OpenUI("GuildFight");
}
