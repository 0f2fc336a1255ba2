#include "features/tutorials/screens/weaktip.h"

#include "core/log.h"
#include "core/theworld.h"
#include "data/ports/copy.h"
#include "data/ports/copycampaign.h"
#include "data/ports/copyswordsman.h"
#include "data/ports/dataport.h"
#include "data/ports/equip.h"
#include "data/ports/user.h"
#include "data/records/copy.h"
#include "data/records/equip.h"
#include "data/records/mission.h"
#include "data/records/pet.h"
#include "data/records/ride.h"
#include "data/records/shop.h"
#include "data/records/user.h"
#include "data/tables/challenges.h"
#include "data/tables/dbhandle.h"
#include "data/tables/dungeons.h"
#include "data/tables/language.h"
#include "data/tables/levels.h"
#include "data/tables/missions.h"
#include "features/dungeons/model/starboxport.h"
#include "features/equipment/model/equiporder.h"
#include "features/gems-items/model/itemport.h"
#include "features/heroes/model/petport.h"
#include "features/missions/model/missionjumps.h"
#include "features/missions/model/missionport.h"
#include "features/mounts/model/rideport.h"
#include "features/shop/model/boxbag.h"
#include "features/shop/model/exchangeitem.h"
#include "features/tutorials/model/teachstepmanage.h"
#include "features/tutorials/model/weaktip.h"
#include "features/tutorials/screens/spotlight.h"
#include "net/replykeys.h"
#include "net/socketcontroller.h"
#include "platform/ui/list.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/mainbuttons.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/popups.h"
#include "ui/framework/views/openfunc.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewmanager.h"
#include "ui/framework/views/uiviewname.h"

DESCRIBE(WeakTipOverlay, light, ShowStep)

namespace {

Ref<WeakTipOverlay> running;
const bool registered = OnFreshStart([] { running = nullptr; }) && MainController::OnArrival("WeakTip", WeakTipOverlay::Show)
    && (WeakTip::shows = WeakTipOverlay::Make) && MainController::OnSwitching([](const std::string& view, bool isClosing) {
           if (running && !isClosing)
               running->OnOpens(view);
       });

/// Guides are named after the function that they lead to.
const GuidePlan* GuideOf(int32_t function) { return guides.Find(fmt::format("Weak{}", function)); }

using Rows = std::vector<Ptr<Base_openFunc>>;

/// Those of lower levels come first, and of one level those that a notice tells of: the arena before its market.
template <class Wanted>
Rows Guided(Wanted wanted)
{
    Rows rows;
    std::ranges::copy_if(OpenFunc::baseList(), std::back_inserter(rows),
        [&wanted](const auto& row) { return row->weakTip() == 1 && GuideOf(row->typeID) && wanted(*row); });
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return std::pair(row->lv, row->tip() != 1); });
    return rows;
}

/// The trials' mode that a guide leads to; empty for other guides.
std::string ModeOf(int32_t function)
{
    static const std::map<int32_t, const char*> modes { { 481, "Ladder" }, { 491, "LadderCompetition" }, { 511, "HeroContents" },
        { 521, "WorldBoss" }, { 551, "RankingCompetition" }, { 2001, "Tower" }, { 10201, "TeamBoss" }, { 10401, "WuLing" },
        { 10501, "RewardOrder" } };
    if (function >= 10101 && function <= 10115)
        return "Campaign";
    if (function >= 10301 && function <= 10304)
        return "Swordsman";
    const auto mode = modes.find(function);
    return mode == modes.end() ? "" : mode->second;
}

/// The player has opened no chest yet, and the first one of the chapter where the map opens is ready.
bool HasFirstChest()
{
    constexpr int32_t type = Base_copy::TYPE_MAIN;
    const auto isNew = [](int32_t chapter) {
        const auto opened = DataPort::starBox->GetUserStarBoxByCid(chapter, type);
        return !opened || !values::NamesId(opened->openBox, 1);
    };
    const auto last = DataPort::copy->getLastCopy(type, 0);
    const int32_t chapter = last ? last->chapter : 1;
    const auto chest = DBH().SelectFirstDB<Base_area_starBox>("base_area_starBox", "chapter = ? and copyType = ?", "id", { chapter, type });
    return chest && isNew(1) && isNew(chapter) && DataPort::copy->GetAllStar(chapter, type) >= chest->star;
}

/// Something in the bag would make the main role stronger.
bool HasBetterPiece()
{
    const auto role = DataPort::user->Role();
    const auto spare = EquipOrder::SortSpare(EquipOrder::SpareFor(*role, -1), *role, {});
    return std::ranges::find(spare, EquipMark::Better, &EquipsDisplayInfo::type) != spare.end();
}

/// Spare parts lie in the bag, and none has ever been used.
bool HasNeverStrengthened()
{
    const auto& all = DataPort::equip->GetAllUserEquip();
    return std::ranges::none_of(all, [](const auto& piece) { return piece->lv > 1 || piece->exp > 0; })
        && !DataPort::item->GetAllEquipBalls().empty();
}

/// Leaves out what is about places of a line-up that are taken, about heroes whom the player doesn't have, and about mounting if the
/// player rides already.
std::vector<GuideStep> WhatIsLeft(std::vector<GuideStep> steps, int32_t function)
{
    if (std::ranges::any_of(DataPort::ride->GetUserRides(false), [](const auto& ride) { return ride->equip > 0; }))
        std::erase_if(steps, [](const GuideStep& step) { return step.on == "RideUpOrDown"; });
    const FormationType lineUp = function == 481 ? FormationType::LADDER : function == 2001 ? FormationType::TOWER : FormationType::NORMAL;
    const auto placed = int32_t(DataPort::pet->GetUserPetsInPosition(lineUp).size());
    const auto owned = int32_t(DataPort::pet->GetAllUserPetCalled(true).size());
    int32_t stands = placed;
    std::erase_if(steps, [&](const GuideStep& step) {
        const bool isNeeded = step.heroes < 0 || placed <= step.heroes;
        return !isNeeded || (step.heroes >= 0 && step.target == "free hero" && stands++ >= owned);
    });
    return steps;
}

bool HasFreeHero()
{
    return DataPort::pet->GetAllUserPetCalled(true).size() > DataPort::pet->GetUserPetsInPosition(FormationType::NORMAL).size();
}

/// The guide to the market goes on to a star of the first hero who joined. Who bought something else there may lack her cards.
bool IsInVain(const GuideStep& step)
{
    constexpr int32_t linnet = 1029;
    const auto hero = step.say == "20501" ? DataPort::pet->GetUserPetPID(linnet) : nullptr;
    return step.say == "20501" && !(hero && DataPort::pet->IsPetCanRiseUp2(*hero));
}

/// No guide makes anybody pay with pearls. Who has chosen such a thing goes on alone.
bool CostsPearls(World& world, const GuideStep& step)
{
    if (!GuideStep::IsIn(step.on, "ShopBuyAnswer") && !GuideStep::IsIn(step.on, "BuyItem"))
        return false;
    const Ref<Widget> shop = world.Find<Ui>()->Find("Exchange/list");
    const Ref<List> goods = shop ? shop->object->Find<List>() : nullptr;
    return goods && std::ranges::any_of(goods->Rows(), [](const Any& row) {
        const auto thing = row.Record<ExchangeItemData>();
        return thing && thing->isSelect && thing->priceType == "spar";
    });
}

enum OpenType : int32_t { OnAccept = 2 };

Ptr<User_mission> CurrentStory()
{
    const auto story = DataPort::mission->GetAllMissionBuyType(1);
    return story.empty() ? nullptr : story[0];
}

/// Functions that a mission opens are explained while the story's mission is under way, and some at its end, too.
bool StoryAllowsGuides()
{
    const auto story = CurrentStory();
    if (!story)
        return true;
    const auto row = story->BaseMission();
    return story->isReceive && (story->status == 0 || (row && row->c_id == Base_mission::Talk));
}

/// Whether there is something to do where a guide leads. A mode of the trials may be closed today.
bool CanStart(int32_t function)
{
    const std::string mode = ModeOf(function);
    if (!mode.empty() && !OpenFunc::exerciseOpen(mode, false))
        return false;
    if (mode == "Campaign") {
        const int32_t battle = function - 10101;
        const auto record = DataPort::copyCampaign->GetFirstByChapter(battle / 5 + 1, battle % 5 / 3, battle % 5 % 3 + 1);
        return record && !record->isPass;
    }
    if (mode == "Swordsman") {
        const auto record = DataPort::copySwordsman->GetFirstByChapter(function - 10300);
        return record && !record->isPass;
    }
    switch (function) {
    case 131: return HasBetterPiece();
    case 181: return HasNeverStrengthened();
    case 905: return DataPort::box->user_Box_Free && DataPort::box->user_Box_Free->num > 0;
    case 10002: return HasFirstChest();
    case 10505: {
        const auto hero = DataPort::pet->GetUserPetPID(1002);
        return hero && hero->lv < 5 && !DataPort::item->GetAllExpBottle().empty();
    }
    default: return true;
    }
}

/// A guide that goes on in the next scene.
struct Carried {
    std::vector<GuideStep> steps;
    size_t shown = 0;
    int32_t function = -1;
};
std::optional<Carried> carried;

/// The guides that the player hasn't followed yet, as the server keeps them: the oldest first.
std::vector<int32_t> waiting;
/// The one of them whose turn it is.
int32_t offered = -1;

const bool loads = OnReplyKey("guides", [](const json::value& record, const json::object&) {
    waiting = json::value_to<std::vector<int32_t>>(record.at("waiting"));
}) && DataPort::OfAccount([] {
    waiting.clear();
    offered = -1;
    carried.reset();
});

/// With each arrival in the town another guide has its turn, so that nobody is urged for ever to what they don't care for.
void OfferNext()
{
    std::vector<int32_t> order = waiting;
    if (const auto last = std::ranges::find(order, offered); last != order.end())
        std::ranges::rotate(order, last + 1);
    const auto next = std::ranges::find_if(order, [](int32_t function) { return GuideOf(function) && CanStart(function); });
    offered = next == order.end() ? -1 : *next;
}

}

int32_t WeakTipManage::getWeakID(int32_t oldLevel, int32_t level)
{
    const int32_t now = DataPort::user->Lv();
    const Rows rows = Guided([&](const auto& row) { return row.openType == 1 && row.lv > oldLevel && row.lv <= now; });
    return rows.empty() || oldLevel == level ? -1 : rows[0]->typeID;
}

int32_t WeakTipManage::getWeakIDbuyMid(int32_t mission, int32_t openType)
{
    const Rows rows = Guided([&](const auto& row) { return row.mid == mission && row.openType == openType; });
    return rows.empty() || !CanStart(rows[0]->typeID) ? -1 : rows[0]->typeID;
}

void WeakTipOverlay::Make()
{
    const Ref<GameObject> canvas = UIController::CanvasFront();
    if (!running && canvas && !TheWorld().Get<Popups>().areOff)
        templates.Make("WeakTip", TheWorld(), canvas)->transform->Index(0);
}

void WeakTipOverlay::Show()
{
    Make();
    if (!TeachStepManage::IsTeach())
        OfferNext();
    if (running && !running->Resume() && !running->hasVOToMissionStep(CurrentStory()))
        running->setVO(-1);
}

void WeakTipOverlay::OnCreate()
{
    running = *this;
    isInBattle_ = !MainController::instance();
    auto& news = world.Get<WeakTip::News>();
    news.next.Add(*this, &WeakTipOverlay::StepClick);
    news.visible.Add(*this, &WeakTipOverlay::setVisible);
    news.begins.Add(*this, &WeakTipOverlay::setVO);
    news.runs.Add(*this, &WeakTipOverlay::setVOToStep);
    news.ofLevels = WeakTipManage::getWeakID;
    news.ofMission = WeakTipManage::getWeakIDbuyMid;
    news.leads
        = [self = Ref<WeakTipOverlay>(*this)](const Ptr<User_mission>& mission) { return self && self->hasVOToMissionStep(mission); };
    light->next.Add(*this, &WeakTipOverlay::OnClickNext);
    light->chosen.Add(*this, &WeakTipOverlay::OnClickMsgBtn);
    light->pressed.Add(*this, &WeakTipOverlay::OnPressed);
    light->missed.Add(*this, &WeakTipOverlay::OnMissed);
    light->Rest(false);
}

/// Removes the overlay with the screen that it was made for, and ends a guide that the player has left.
void WeakTipOverlay::OnFrame()
{
    if (isInBattle_ == bool(MainController::instance()))
        return object->Destroy();
    constexpr double patience = 2, longest = 8, refusal = 1.5; // seconds
    if (pressedAt_ >= 0 && world.clock.RealNow() - pressedAt_ > refusal) { // it is locked, or can't be paid
        pressedAt_ = -1;
        light->LetGo();
    }
    if (isInBattle_ || currentStep <= 1 || light->Target())
        standstill_ = {};
    else if (standstill_.Seconds(world) > patience || light->Missing() > longest) // the player has left what it is about
        hideClear();
}

/// The scene has changed, perhaps between two frames.
void WeakTipOverlay::OnDestroy()
{
    if (step && step->stays)
        carried = Carried { listSteps, currentStep, world.Get<WeakTip::News>().jumpOpenFunc };
}

void WeakTipOverlay::setVO(int32_t function)
{
    if (TeachStepManage::IsTeach() || !MainController::instance())
        return;
    const int32_t wanted = function != -1 ? function : offered != -1 ? offered : DataPort::user->data->weakID;
    if (wanted == -1)
        return hideClear();
    const auto row = OpenFunc::OpenDB(wanted);
    if (row && (row->openType != OnAccept || StoryAllowsGuides()))
        Install(wanted);
}

/// The step that has outlived the change of the scene shows again, and is an ordinary one from now on.
bool WeakTipOverlay::Resume()
{
    if (!carried)
        return false;
    const Carried before = *std::exchange(carried, std::nullopt);
    listSteps = before.steps;
    currentStep = before.shown;
    world.Get<WeakTip::News>().jumpOpenFunc = before.function;
    step = listSteps[currentStep - 1];
    step->stays = false;
    ShowStep();
    return true;
}

/// A screen explains itself when it opens for the first time.
void WeakTipOverlay::setVOToStep(std::string guide)
{
    if (guide == "Lieutenant" && !HasFreeHero())
        guide += "Alone";
    const GuidePlan* plan = guides.Find("Weak" + guide);
    if (!plan || TeachStepManage::IsTeach())
        return;
    hideClear();
    listSteps = plan->steps;
    StepClick(nullptr, "Main");
}

bool WeakTipOverlay::Install(int32_t function)
{
    const auto row = OpenFunc::OpenDB(function);
    const GuidePlan* guide = GuideOf(function);
    if (!row || !guide || !CanStart(function))
        return false;
    hideClear();
    listSteps = WhatIsLeft(guide->steps, function);
    world.Get<WeakTip::News>().jumpOpenFunc = function;
    return true;
}

/// A mission that opens a function leads there with its guide. That begins in the town, so the list of missions closes.
bool WeakTipOverlay::hasVOToMissionStep(const Ptr<User_mission>& mission)
{
    if (!mission || !mission->isReceive || mission->status != 0 || TeachStepManage::IsTeach())
        return false;
    const int32_t function = WeakTipManage::getWeakIDbuyMid(mission->mid, OnAccept);
    if (function == -1 || !Install(function))
        return false;
    DataPort::user->data->weakID = function;
    StepClick(nullptr, "Main");
    std::vector<std::string> views = GuideOf(function)->views;
    views.emplace_back(UIViewName::MISSION);
    for (const std::string& view : views) {
        if (UIViewManager::HasPanelActiv(view))
            MainController::CloseUI(view);
    }
    return true;
}

void WeakTipOverlay::StepClick(Ref<GameObject> sender, std::string news)
{
    spdlog::debug("WeakTip:Next: {}", news);
    if (listSteps.empty())
        return;
    if (step) {
        const Ref<Widget> target = light->Target();
        const bool isOther = step->own && sender && sender != object && !(target && target->object == sender);
        const bool isAwaited = step->Awaits(news) && !isOther;
        if ((step->strict && !isAwaited) || GuideStep::IsIn(step->ignores, news))
            return;
        if (!isAwaited)
            return hideClear(); // the player has something else in mind
    }
    if (const int32_t function = world.Get<WeakTip::News>().jumpOpenFunc; currentStep == 1 && function != -1) {
        if (offered == function)
            offered = -1; // or the next level would begin it once more
        SocketController::api("Main.UpOldLv", { { "weakID", -1 }, { "followed", function } }, {}, {}, Curtain::Hide);
    }
    if (currentStep >= listSteps.size() || IsInVain(listSteps[currentStep]) || CostsPearls(world, listSteps[currentStep]))
        return hideClear();
    step = listSteps[currentStep++];
    if (step->unfold && MainBtnAnimCtrl::instance())
        MainBtnAnimCtrl::instance()->ShowDirect();
    CancelLater("ShowStep");
    light->Rest(false);
    if (std::exchange(end, false))
        return;
    if (step->delay > 0)
        Later(step->delay, "ShowStep");
    else
        ShowStep();
}

void WeakTipOverlay::ShowStep()
{
    if (!step)
        return;
    light->Show(*step, step->force);
    if (currentStep == 1)
        light->Pulse();
    taps_ = step->taps;
    pressedAt_ = -1;
    end = step->last;
    if (!step->sound.empty()) {
        MainController::StopSound();
        MainController::PlaySound("audio/weaktip", step->sound);
    }
    if (!step->opens.empty())
        MainController::OpenUI(step->opens);
}

void WeakTipOverlay::hideClear()
{
    CancelLater("ShowStep");
    listSteps.clear();
    currentStep = 0;
    step.reset();
    end = false;
    pressedAt_ = -1;
    world.Get<WeakTip::News>().jumpOpenFunc = -1;
    light->Rest(false);
}

void WeakTipOverlay::setVisible(bool isShown) { light->Shown(isShown); }

void WeakTipOverlay::OnClickNext()
{
    if (taps_ > 0 && --taps_ == 0)
        StepClick(object, "WeakNextBtn");
}

/// A step may wait for a screen, however the player comes there: "OpenChat".
void WeakTipOverlay::OnOpens(const std::string& view)
{
    if (step && GuideStep::IsIn(step->on, "Open" + view))
        StepClick(object, "Open" + view);
}

/// The bubble's second button goes elsewhere in one step.
void WeakTipOverlay::OnClickMsgBtn()
{
    const std::string view = step ? step->leads : "";
    StepClick(object, "WeakTipMsgBtn");
    if (view.empty())
        return;
    MissionJumps::closeOtherPanel();
    MainController::OpenUI(view);
}

/// A step that waits for the news of a screen goes on with these, not with the press that brings them.
void WeakTipOverlay::OnPressed()
{
    if (step && step->Awaits("Press"))
        StepClick(object, "Press");
    else if (step && step->force)
        pressedAt_ = world.clock.RealNow();
}

void WeakTipOverlay::OnMissed() { TipPort::ViewSys(M::Language::DebugGet(20001)); }
