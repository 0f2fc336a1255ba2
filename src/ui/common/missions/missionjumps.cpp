#include "ui/common/missions/missionjumps.h"

#include "core/above/teach.h"
#include "core/above/town.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/chat-mail/chatport.h"
#include "data/dungeons/openstages.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/guild/guildjump.h"
#include "data/missions/npcmissionvo.h"
#include "data/missions/port.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/drawport.h"
#include "data/shop/openshop.h"
#include "data/shop/records.h"
#include "data/social/missionresetname.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "game/uiviewname.h"
#include "net/socketcontroller.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "ui/common/missions/missionhandover.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"
#include "ui/framework/views/uiviewmanager.h"
#include "ui/framework/views/uiviewpipeline.h"

#include <spdlog/spdlog.h>

using M::Language;

namespace {

enum Text : int32_t { NoGuild = 378, NoFreeDraw = 4011, AllDone = 4012, LevelTooLow = 4013, OnTheMap = 4014 };
constexpr int32_t Doing = 0, Complete = 1;

void Tell(Text text) { TipPort::ViewSys(Language::DebugGet(text)); }

bool IsStageMapOpen() { return UIViewManager::HasPanelActiv(UIViewName::SELECTCOPY); }

/// Returns whether a talk is open, or the window about a new level or an unlocked feature.
bool IsInterrupted()
{
    return UIViewManager::HasPanelActiv(UIViewName::NPCTALK) || UIViewManager::HasPanelActiv("TipTeamLvUp")
        || UIViewManager::FindPanel("TipOpenFunc");
}

/// Closes the screens that cover the town.
void ShowTown()
{
    MissionJumps::closeOtherPanel();
    above::town->Show(/*isShown=*/true, /*staysInPlace=*/false);
}

/// Opens the map at the last stage that the player has reached, where the player can gain experience.
void OpenLastStage()
{
    MainController::OpenUI(
        UIViewName::SELECTCOPY, { .data = MissionJumps::getCopyLastVO("Copy", /*isComplete=*/false), .isShowLoading = true });
}

bool IsStage(const std::string& jump) { return jump == "Copy" || jump == "CopyOpenMap"; }

/// Returns whether the open talk is with the NPC of this id.
bool IsTalkingTo(int32_t npc)
{
    const auto talk
        = UIViewManager::HasPanelActiv(UIViewName::NPCTALK) ? UIViewPipeline::Get(UIViewName::NPCTALK).Record<NpcMissionVO>() : nullptr;
    return talk && talk->baseNpcEnd && talk->baseNpcEnd->nid == npc;
}

/// Returns whether the NPC says something when the player hands in the mission.
template <class Row>
bool HasEndTalk(const Row& row)
{
    return !row.talkEnd.empty() || !row.talkEndM.empty() || !row.talkEndA.empty();
}

/// Closes the mission screen and removes it from the history, so that the back button of the next screen doesn't lead there.
void LeaveMissions()
{
    MainController::CloseUI(UIViewName::MISSION);
    MainTopBtn::Forget({ UIViewName::MISSION });
}

/// Leads the player to an NPC, and calls `arrived` there.
void Go(int32_t npc, const Ptr<NpcMissionVO>& talk, std::function<void(const Ptr<NpcMissionVO>&)> arrived)
{
    ShowTown();
    above::town->WalkToNpc(npc, talk, std::move(arrived));
}

/// Plays the cutscene at the beginning of the mission, if there is one, and then opens the talk.
void Meet(const Ptr<NpcMissionVO>& talk)
{
    MissionHandOver::PlayOnce(talk->userMission->BaseMission()->plot1, {}, [talk] { MissionJumps::openMissionTip(talk); });
}

/// Leads the player to the NPC who gives the mission or, if he has accepted it, to the place where it can be done.
void TakeOrDo(const Ptr<User_mission>& mission, bool isTalkEnd)
{
    const Base_mission& row = *mission->BaseMission();
    const auto talk = New<NpcMissionVO>(mission);
    if (!mission->isReceive || (!isTalkEnd && mission->isTurnNpc())) {
        if (isTalkEnd && IsTalkingTo(row.npc))
            return Meet(talk);
        if (IsStageMapOpen())
            MainController::CloseUI(UIViewName::SELECTCOPY);
        LeaveMissions();
        return Go(row.npc, talk, Meet);
    }
    if (!IsStage(row.jump)) {
        if (!WeakTip::hasVOToMissionStep(mission))
            MissionJumps::JumpTo_MainMission(mission);
        return;
    }
    if (IsStageMapOpen())
        return Tell(OnTheMap);
    MainController::CloseUI(UIViewName::MISSION);
    ShowTown();
    if (row.jump == "CopyOpenMap")
        return MissionJumps::JumpTo_MainMission(mission);
    above::town->WalkToStages(talk, [](const auto& stage) { MissionJumps::JumpTo_MainMission(stage->userMission); });
}

/// Leads the player to the NPC to whom the mission is reported. Without such an NPC, its awards are claimed at once.
template <class Row>
void HandIn(const Row& row, const Ptr<NpcMissionVO>& talk, bool isTalkEnd, std::function<void(const Ptr<NpcMissionVO>&)> claim)
{
    if (row.npcEnd == 0)
        return claim(talk);
    if (HasEndTalk(row) && isTalkEnd && IsTalkingTo(row.npc))
        return MissionJumps::openMissionTip(talk);
    if (IsStageMapOpen())
        MainController::CloseUI(UIViewName::SELECTCOPY);
    if (!HasEndTalk(row))
        return Go(row.npcEnd, talk, std::move(claim));
    LeaveMissions();
    Go(row.npcEnd, talk, MissionJumps::openMissionTip);
}

/// Returns a number from a mission's `property`, such as that of "cid" in {"cid":101}, or 0.
int32_t NumberIn(const std::string& property, std::string_view key)
{
    const json::value wish = property.empty() ? json::value() : json::parse(property);
    return wish.is_object() ? values::IntIn(wish.as_object(), key) : 0;
}

/// Opens the map of the stages: at the stage or chapter that `property` names, or at the last one that the player has reached.
void OpenStages(const std::string& jump, const std::string& property)
{
    const int32_t type = jump == "CopyElite" ? Base_copy::TYPE_ELITE : Base_copy::TYPE_MAIN, chapter = NumberIn(property, "ccid");
    auto place = MissionJumps::getCopyLastVO(jump, /*isComplete=*/false);
    if (const int32_t stage = NumberIn(property, "cid"); stage > 0)
        place = New<Vo_CopySelect>(stage);
    else if (chapter > 0) {
        const auto first = DataPort::copy->ListBaseCopy.First(
            [&](const Base_copy& row) { return row.part == chapter && row.type == type && row.IsFirstOfChapter(); });
        place = first ? New<Vo_CopySelect>(first->id, /*isOpenReady=*/false) : place;
    }
    MainController::OpenUI(UIViewName::SELECTCOPY, { .data = place, .isShowLoading = true });
}

/// Starts the fight in a stage. `property` is a JSON text that names the stage as "cid".
void Fight(const std::string& property)
{
    const json::value wish = property.empty() ? json::value() : json::parse(property);
    const json::value* cid = wish.is_object() ? wish.as_object().if_contains("cid") : nullptr;
    if (!cid)
        return spdlog::warn("a mission leads to a fight, but names no stage");
    const int32_t id = values::ParsedInt(*cid);
    if (!Port_copy::isCanFight(id, /*isFrenzy=*/false, /*isTip=*/true, /*isTipOpen=*/false))
        return;
    DataPort::copy->GoFightApi(
        id, /*frenzy=*/0, /*answer=*/ {}, [](const json::object& reply, int32_t stage) { DataPort::copy->ToFightCB(reply, stage); });
}

void Open(const std::string& view, Any data = {}) { MainController::OpenUI(view, { .data = std::move(data) }); }

/// Opens a page of the mission screen. The screen is closed first, as it may be open at another page.
void OpenPage(const std::string& page)
{
    MainController::CloseUI(UIViewName::MISSION);
    Open(UIViewName::MISSION, page);
}

/// Opens a screen that only members of a guild can use.
void OpenInGuild(const std::string& view, Any data = {})
{
    const auto user = DataPort::user->GetUser();
    user && user->gid != 0 ? Open(view, std::move(data)) : Tell(NoGuild);
}

void OpenChat(ChatJumpType page)
{
    MainController::CloseUI(UIViewName::MISSION);
    Open("Chat", page);
}

/// The destinations that need more than opening a screen, by their keys in the tables.
const std::map<std::string, std::function<void(const std::string& property)>>& Ways()
{
    static const std::map<std::string, std::function<void(const std::string& property)>> ways {
        // These two lead nowhere. Without an entry, jumpToStr would open a screen with the name of the key.
        { "", [](auto&) {} },
        { "CardEquip", [](auto&) {} },
        { "Card",
            [](auto& property) {
                const int32_t page = NumberIn(property, "page"); // equipment and star parts have a page of their own
                Open("ChouCard", page > 0 ? Any(page) : Any());
            } },
        { "Copy", [](auto& property) { OpenStages("Copy", property); } },
        { "CopyElite", [](auto& property) { OpenStages("CopyElite", property); } },
        { "CopyOpenMap",
            [](auto& property) {
                above::town->KeepPlace();
                OpenStages("CopyOpenMap", property);
            } },
        { "CopyFight", Fight },
        { "ChouCardFree",
            [](auto&) {
                const auto& draws = DataPort::box->user_Box_Free;
                draws && draws->num > 0 ? Open("ChouCard", int32_t(1)) : Tell(NoFreeDraw); // 1: makes the free draw at once
            } },
        { "GuildScienceList", [](auto&) { OpenInGuild("GuildScienceList"); } },
        { "GuildStudies", [](auto&) { OpenInGuild("GuildScienceList", GuildScienceOpenType::Personal); } },
        { "GuildEnemyList", [](auto&) { OpenInGuild("GuildEnemyList"); } },
        // Members are sent there to donate, all others to join a guild.
        { "GuildMember", [](auto&) { Open(UIViewName::GUILD_MAIN, int32_t(GuildTab::Activities)); } },
        { "GuildBoss", [](auto&) { Open(UIViewName::GUILD_MAIN, New<GuildJumpVo>("GuildBoss")); } },
        { "ChooseWeapon", [](auto&) { MainController::OpenUI("SelectProfession", { .parent = MainController::ContainerTop() }); } },
        { "ResetName", [](auto&) { MissionResetName::Show({}); } }, // a name that a mission asks for needs no rename card
        { "ExchangeLadder", [](auto&) { Open(UIViewName::EXCHANGE, New<ExchangeOpenVO>("ladder")); } },
        { "ExchangeRanking", [](auto&) { Open(UIViewName::EXCHANGE, New<ExchangeOpenVO>("ranking")); } },
        { "TeamBoss", // Outside the team boss's opening hours, opens the fights beside robots, which are always possible.
            [](auto&) { Open(OpenFunc::exerciseOpen("TeamBoss", /*isOpenTip=*/false) ? "TeamBoss" : UIViewName::TEAMBOSSFIVE); } },
        { "luckyGame", [](auto&) { Open("ActivityYY", std::string("luckyGame")); } },
        { "ActivityYY", [](auto&) { Open("ActivityYY", std::string("logins")); } }, // the first event rewards only purchases
        { "missionDaily", [](auto&) { OpenPage("missionDaily"); } },
        { "missionAchieve", [](auto&) { OpenPage("missionAchieve"); } },
        { "Chat", [](auto&) { OpenChat(ChatJumpType::NOT); } },
        { "ChatGuild", [](auto&) { OpenChat(ChatJumpType::GUILD); } },
    };
    return ways;
}

}

std::string MissionJumps::ViewOf(const std::string& jump)
{
    static const std::map<std::string, std::string> views { { "BuyAction", "TipBuyAction" }, { "BuyGold", "GoldPointing" },
        { "EquipBag", "HeroUpgradeMainRole" }, { "MainRole", "HeroUpgradeMainRole" }, { "EquipStrong", "EquipSystem" },
        { "Equip", "EquipSystem" }, { "Skill", "HeroPet" }, { "Friend", "Social" }, { "Dig", "CopyActiv_dig" }, { "Maid", "MaidLive2D" } };
    if (Ways().contains(jump))
        return "";
    const auto view = views.find(jump);
    return view == views.end() ? jump : view->second;
}

void MissionJumps::jumpToStr(const std::string& jump, const std::string& property)
{
    if (const auto way = Ways().find(jump); way != Ways().end())
        way->second(property);
    else
        Open(ViewOf(jump));
}

void MissionJumps::ToMainMission(Ptr<User_mission> mission, bool isTalkEnd)
{
    if (!mission) {
        const auto story = DataPort::mission->GetAllMissionBuyType(Base_mission::Story);
        mission = story.empty() ? nullptr : story[0];
    }
    const auto row = mission ? mission->BaseMission() : nullptr;
    if (!row)
        return IsInterrupted() ? Tell(AllDone) : OpenLastStage();
    if (DataPort::user->Lv() < row->lv)
        return IsInterrupted() ? TipPort::ViewSys(Language::DebugGet(LevelTooLow, { int64_t(row->lv) })) : OpenLastStage();
    if (mission->status == Doing || (mission->status == Complete && !mission->isReceive))
        return TakeOrDo(mission, isTalkEnd);
    if (mission->status == Complete)
        HandIn(*row, New<NpcMissionVO>(mission), isTalkEnd, [](const auto& talk) { toGetPrize(talk->userMission); });
}

void MissionJumps::ToDramaMission(const Ptr<User_mission_drama>& mission)
{
    constexpr int32_t offered = 0, taken = 1, complete = 2;
    const auto row = mission ? mission->BaseMissionDrama() : nullptr;
    if (!row || mission->status > complete || (mission->status != complete && row->npc == 0))
        return;
    const auto talk = New<NpcMissionVO>(mission);
    if (mission->status == complete)
        return HandIn(*row, talk, /*isTalkEnd=*/false, [](const auto& done) { toGetDramaPrize(done->userMissionDrama, /*index=*/0); });
    if (mission->status == taken && row->jump != "Copy")
        return;
    if (mission->status == taken && IsStageMapOpen())
        return Tell(OnTheMap);
    if (IsStageMapOpen())
        MainController::CloseUI(UIViewName::SELECTCOPY);
    if (mission->status == offered) {
        LeaveMissions();
        return Go(row->npc, talk, openMissionTip);
    }
    MainController::CloseUI(UIViewName::MISSION);
    ShowTown();
    above::town->WalkToStages(talk, [](const auto& stage) { JumpTo_DramaMission(stage->userMissionDrama); });
}

void MissionJumps::JumpTo_MainMission(const Ptr<User_mission>& mission)
{
    if (mission && mission->status == Doing && mission->BaseMission())
        jumpToStr(mission->BaseMission()->jump, mission->BaseMission()->property);
}

void MissionJumps::JumpTo_DramaMission(const Ptr<User_mission_drama>& mission)
{
    if (mission && mission->status <= 1 && mission->BaseMissionDrama()) // 0: offered, 1: accepted
        jumpToStr(mission->BaseMissionDrama()->jump, mission->BaseMissionDrama()->property);
}

void MissionJumps::openMissionTip(const Ptr<NpcMissionVO>& talk) { above::town->Talk(talk); }

bool MissionJumps::TalkAboutStory(const Base_npc& npc)
{
    const auto talk = DataPort::mission ? DataPort::mission->talkMissionAuto(npc) : nullptr;
    if (talk)
        talk->userMission->isReceive ? openMissionTip(talk) : Meet(talk);
    return bool(talk);
}

void MissionJumps::toGetPrize(const Ptr<User_mission>& mission)
{
    spdlog::info("mid:{} {}", mission->mid, mission->BaseMission()->info);
    SocketController::api("Mission.GetMissionAward", { { "mid", mission->mid } }, TipPort::ShowAwards);
}

void MissionJumps::toGetDramaPrize(const Ptr<User_mission_drama>& mission, int32_t index)
{
    SocketController::api("Mission.getMissionDramaAward", { { "mid", mission->mid }, { "index", index } }, TipPort::ShowAwards);
}

Ptr<Vo_CopySelect> MissionJumps::getCopyLastVO(const std::string& jump, bool isComplete)
{
    const auto last = DataPort::copy->getLastCopy(jump == "CopyElite" ? Base_copy::TYPE_ELITE : Base_copy::TYPE_MAIN, isComplete);
    return last ? New<Vo_CopySelect>(last->copyID, /*isOpenReady=*/false) : nullptr;
}

void MissionJumps::closeOtherPanel()
{
    for (const char* view : { "HeroUpgradeMainRole", "EquipsStone", "EquipsRefine", "EquipsStrengthen", "HeroPet", "HeroPetProperty",
             "ChouCard", "DressUp", "RideDressUpV2", "Ladder", "title", "SuperEquip", "ActivityYY" })
        if (UIViewManager::FindPanel(view))
            MainController::CloseUIToView(view, { .queued = true });
    if (UIViewManager::FindPanel("TipTowerInfo"))
        MainController::CloseUI("TipTowerInfo");
}

void MissionJumps::RideEggMissionComp()
{
    const auto mission = MainMissionBuyType(Base_mission::HatchEgg);
    if (mission && mission->isReceive && mission->status == Doing)
        SocketController::api("Mission.updateEggMiss");
}

Ptr<User_mission> MissionJumps::MainMissionBuyType(int32_t cid)
{
    const auto story = DataPort::mission->GetAllMissionBuyType(Base_mission::Story);
    return !story.empty() && story[0]->BaseMission()->c_id == cid ? story[0] : nullptr;
}

static const bool registered
    = OnFreshStart([] { MainController::toMainMission = [] { MissionJumps::ToMainMission(nullptr, /*isTalkEnd=*/false); }; });
