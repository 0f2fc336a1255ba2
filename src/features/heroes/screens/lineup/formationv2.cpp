#include "features/heroes/screens/lineup/formationv2.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "core/prefs.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "data/unlocks/openfunc.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/heroes/formationtowercell.h"
#include "ui/common/heroes/herocardlist.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/maintop.h"

DESCRIBE(FormationCard, objPos, txtPos, towerCell)
DESCRIBE(FormationPlace, index, picked, heroModel, objEmpty, objTarget, lockObj, txtName, txtOpenTip)
DESCRIBE(FormationV2, cards, posCells, txtFight, txtNeed, btnFight, ShowCards, OnClickFight)

using M::Language;

namespace {

constexpr int32_t lieutenant = 4; // the number of the lieutenant's place

Ref<FormationV2> running;

}

// ---- The cards of heroes ----

bool FormationCard::IsInTower() const { return running && running->FormationType() == FormationType::TOWER; }

/// Shows a hero with the place that it has in the line-up.
void FormationCard::UpdateUI()
{
    HeroPetCard::UpdateUI();
    const bool isSummoned = IsSummoned(), isInTower = isSummoned && IsInTower();
    objFightOut->Shown(false);
    rnode->SetNodeName(CanBeCalled() ? fmt::format("root/hero/p_{}/summon", basePet->id) : "");
    objPos->Shown(pos > 0);
    txtPos->text = pos == lieutenant ? Language::DebugGet(21002) : std::to_string(pos); // "Companion"
    towerCell->Shown(isInTower);
    progress->Shown(!isInTower);
    if (isInTower)
        towerCell->SetData(userPet);
    SetGray(isSummoned ? isInTower && userPet->blood <= 0 : !CanBeCalled());
}

/// Chooses the hero. Nothing happens if the hero is out of reach or has no life left in the tower. If it can't be summoned yet, its
/// description opens.
void FormationCard::OnClickCard()
{
    WeakTip::onClickBtnNext(object, "FormationPetCell"); // an event that tutorials may wait for
    if (IsOutOfReach() || (IsSummoned() && IsInTower() && userPet->blood <= 0))
        return;
    if (!IsSummoned() && !CanBeCalled())
        return TipPort::ViewData(basePet);
    if (onClickCard)
        onClickCard(*this);
}

// ---- The places of the line-up ----

bool FormationPlace::IsOpen() const { return DataPort::user->Lv() >= PetPort::PlaceOpenLv(index); }

void FormationPlace::SetData(Ptr<User_pet> hero, bool isTarget, bool isDown)
{
    const bool isOpen = IsOpen();
    heroModel->Shown(bool(hero));
    if (hero)
        heroModel->Data(hero);
    heroModel->grey = isDown;
    objEmpty->Shown(!hero && isOpen);
    objTarget->Shown(isTarget);
    lockObj->Shown(!isOpen);
    txtOpenTip->text = Language::DebugGet(400, { int64_t(PetPort::PlaceOpenLv(index)) }); // "Opens at level {0}."
    txtName->text = hero ? hero->BasePet()->name : index == lieutenant ? Language::DebugGet(21002) : ""; // "Companion"
}

// ---- The screen ----

Ref<FormationV2> FormationV2::Instance() { return running; }

void FormationV2::OnCreate()
{
    UIViewController::OnCreate();
    running = *this;
    cards->onClickCard = [self = Ref<FormationV2>(*this)](const Ref<HeroPetCard>& card) { self->OnClickCard(card); };
    for (const auto& place : posCells)
        place->picked.Add(*this, &FormationV2::OnClickPosCell);
    if (const auto bar = MainTop::instances()) {
        bar->SetDefaltSort();
        bar->EvtSortClickAll.Add(*this, &FormationV2::OnClickSortType);
    }
    cards->movable = !TeachStepManage::IsTeach();
    Teach::StepNext("OpenFormation");
}

/// Shows or hides the pages below this one.
void FormationV2::ShowBelow(bool isShown)
{
    if (const auto below = MainController::ContainerNormal())
        below->Find<Widget>()->alpha = isShown ? 1 : 0;
}

/// Hides the page below only now, as it can be seen until this one has appeared.
void FormationV2::OnAfterShow() { ShowBelow(false); }

void FormationV2::OnDestroy()
{
    ShowBelow(true);
    if (data && data->DestroyCB)
        data->DestroyCB();
}

void FormationV2::UpdateUINull() { Data(New<FormationV2VO>()); }

/// Begins with the stored line-up for the mode in the argument.
void FormationV2::UpdateUI()
{
    isLieutenantNext_ = isChosen_ = false;
    SetCurrPos();
    ShowPlaces();
    ShowCards();
    cards->Offset(0);
    // btnType 1: the button saves the line-up, and closes the screen
    btnFight->Shown(data->btnType == 1 || data->fightBtnCallBack);
    btnFight->text = Language::DebugGet(data->btnType == 1 ? "heroes/savelineup" : "heroes/fight");
    // "Back" from another page doesn't return here if only the page that opened the line-up can begin the fight, as that has closed, too.
    view->isBackSave = !data->fightBtnCallBack || formationType == FormationType::TOWER;
    const std::string need = data->fightNeedStr == "ticket" ? "item/ticketscroll" : "money/" + data->fightNeedStr;
    txtNeed->text = data->fightNeed > 0 ? fmt::format("<sprite name={}> {}", need, data->fightNeed) : "";
    WeakTip::onClickBtnNext(object, "FormationAwake");
    InitFormationTip();
}

/// Starts a tutorial, once for each player: when there is room for another hero, and when the lieutenant's place is unlocked.
void FormationV2::InitFormationTip()
{
    if (formationType != FormationType::NORMAL || TeachStepManage::IsTeach())
        return;
    const PetPort& pets = *DataPort::pet;
    const size_t placed = pets.GetUserPetsInPosition(FormationType::NORMAL).size(),
                 owned = pets.GetAllUserPetCalled(/*withRole=*/true).size();
    const auto isFirst = [](const char* what) {
        const std::string key = fmt::format("{}{}", what, DataPort::user->Uid());
        const bool isNew = Prefs().Get(key, 0) == 0;
        Prefs().Set(key, 1);
        return isNew;
    };
    // `listPosCurr` has three places for the heroes who fight, and a fourth one for the lieutenant. "0" means that nobody is there.
    if (owned >= 3 && placed <= 2 && isFirst("formationTipNew"))
        return WeakTip::setVOToStep(placed == 2 ? "Formation1" : "Formation2");
    const Ref<FormationPlace>& last = posCells.back();
    if (owned >= 2 && last->Shown() && last->IsOpen() && listPosCurr.size() > 3 && listPosCurr.back() == "0"
        && isFirst("formationTipNewFuJiang"))
        WeakTip::setVOToStep("Lieutenant");
}

/// Called after any change of the player's records. Choices that aren't saved yet are kept.
void FormationV2::OnRecordsChanged()
{
    if (!data)
        return;
    if (pending_ == 0 && !isChosen_)
        SetCurrPos();
    ShowPlaces();
    OnHeroesChanged();
}

/// Updates the cards in the next frame, once for all changes.
void FormationV2::OnHeroesChanged()
{
    CancelLater("ShowCards");
    Later(0, "ShowCards");
}

void FormationV2::OnClickSortType(int32_t type, int32_t quality, bool lowestFirst)
{
    heroType = type;
    heroQuality = quality;
    isLvUp = lowestFirst;
    cards->Offset(0);
    OnHeroesChanged();
}

/// Takes over the stored line-up.
void FormationV2::SetCurrPos()
{
    formationType = data->type;
    OldPos = DataPort::pet->GetFormationValue(formationType);
    listPosCurr = values::Split(OldPos);
    if (listPosCurr.empty())
        listPosCurr.assign(IsSingle() ? 1 : posCells.size(), "0"); // the player has never changed this line-up
    if (!IsSingle() && !data->fujiangShow) { // removes the lieutenant if his place isn't shown
        listPosCurr.resize(posCells.size(), "0");
        listPosCurr.back() = "0";
    }
    DataPort::pet->currFormation = formationType;
}

/// Returns whether only one hero fights in this mode.
bool FormationV2::IsSingle() const
{
    constexpr std::array single { FormationType::TEAM_BOSS, FormationType::GUILDFIGHT, FormationType::RANKING, FormationType::REWARD };
    return std::ranges::count(single, formationType) > 0;
}

// In a line-up of one or three places, all are for fighters. In a longer one, the last place is the lieutenant's.
bool FormationV2::IsMainPlace(size_t place) const
{
    const size_t count = listPosCurr.size();
    return count == 1 || count == 3 || (count > 3 && place + 1 < count);
}

/// Returns the hero's place, counted from 1, or 0.
int32_t FormationV2::PlaceOf(int32_t pid) const
{
    const auto found = std::ranges::find(listPosCurr, std::to_string(pid));
    return found == listPosCurr.end() ? 0 : int32_t(found - listPosCurr.begin()) + 1;
}

/// Shows the heroes in their places, and where the next one can go.
void FormationV2::ShowPlaces()
{
    constexpr int32_t lieutenants = 901; // the id in base_openfunc of the lieutenant's place
    const auto rule = OpenFunc::OpenDB(lieutenants);
    const bool isHidden = !OpenFunc::IsOpen(lieutenants) && rule && rule->beforState == 3; // 3: hidden until it opens
    // whether the player can choose the place for the next hero
    const bool hasChoice = !IsSingle() && data->fujiangShow && !isHidden && posCells.back()->IsOpen();
    int32_t sum = 0;
    for (const auto& place : posCells) {
        const size_t i = size_t(place->index) - 1;
        const bool isLieutenant = place->index == lieutenant;
        place->Shown(IsSingle() ? i == 0 : !isLieutenant || (data->fujiangShow && !isHidden));
        const auto hero
            = place->Shown() && i < listPosCurr.size() ? DataPort::pet->GetUserPetPID(values::Numbers(listPosCurr[i]).at(0)) : nullptr;
        // heroes without life don't take part in the fight
        const bool isDown = hero && formationType == FormationType::TOWER && hero->blood <= 0;
        place->SetData(hero, isLieutenant == isLieutenantNext_ && place->IsOpen() && (hasChoice || !hero), isDown);
        sum += hero && !isDown ? hero->FightPower() : 0;
    }
    txtFight->text = std::to_string(sum);
}

/// Lists the heroes that pass the filters, the player's own ones first. Main roles are always shown.
void FormationV2::ShowCards()
{
    HeroCardList::Group with, others { Language::DebugGet("heroes/others"), {} };
    PetPort::Cards all = DataPort::pet->GetPetSortList(0, 0, isLvUp, listPosCurr); // all careers and types
    if (const auto role = DataPort::pet->GetRoleMain()) {
        const auto card = New<HeroPetCardSort>();
        card->userPet = role;
        card->basePet = role->BasePet();
        all.insert(all.begin(), card);
    }
    for (const auto& card : all) {
        const auto& row = card->basePet;
        card->pos = PlaceOf(row->id);
        // The filter counts qualities from 0.
        if (row->lead == 0 && ((heroType > 0 && row->heroType != heroType) || (heroQuality >= 0 && row->quality != heroQuality + 1)))
            continue;
        (card->userPet && card->userPet->lv > 0 ? with : others).cards.push_back(card);
    }
    cards->Groups({ with, others });
}

/// Returns the index of a free place: the lieutenant's or, if `isLieutenant` is false, the first one of a fighter. Returns the number of
/// places if none is free.
size_t FormationV2::FreePlace(bool isLieutenant) const
{
    if (IsSingle())
        return 0;
    for (size_t i = 0; i < std::min(listPosCurr.size(), posCells.size()); ++i) {
        const bool isWanted = isLieutenant ? i + 1 == listPosCurr.size() : IsMainPlace(i);
        if (isWanted && listPosCurr[i] == "0" && posCells[i]->Shown() && posCells[i]->IsOpen())
            return i;
    }
    return listPosCurr.size();
}

/// Gives the hero a free place in the line-up, or takes it out if it has one. A hero that can be summoned is summoned instead.
void FormationV2::OnClickCard(const Ref<HeroPetCard>& card)
{
    world.Get<audio::Mixer>().Play("Click2");
    if (card->CanBeCalled()) {
        HeroPetCard::Summon(card->basePet);
        return;
    }
    const int32_t pid = card->basePet->id;
    if (const int32_t place = PlaceOf(pid); place > 0) {
        listPosCurr[place - 1] = "0";
    } else {
        const size_t free = FreePlace(isLieutenantNext_);
        if (free >= listPosCurr.size()) {
            const bool isOtherFree = FreePlace(!isLieutenantNext_) < listPosCurr.size(); // the player has to touch that place first
            return TipPort::ViewSys(isOtherFree ? Language::DebugGet("heroes/aidfirst") : Language::DebugGet(21012)); // "Every place is…"
        }
        listPosCurr[free] = std::to_string(pid);
        isLieutenantNext_ = false; // the next hero gets a fighter's place again, since there is only one lieutenant
    }
    Changed();
    WeakTip::onClickBtnNext(object, "FormationPlaced");
}

/// Called when the player touches a place. If he changes between the lieutenant's place and those of the fighters, this only chooses where
/// the next hero goes. Otherwise the hero in the touched place is removed.
void FormationV2::OnClickPosCell(int32_t index)
{
    const bool isLieutenant = index == lieutenant;
    if (isLieutenant && !posCells.back()->IsOpen())
        return;
    if (std::exchange(isLieutenantNext_, isLieutenant) != isLieutenant) {
        if (isLieutenant)
            WeakTip::onClickBtnNext(object, "SelectFuJiang");
        return ShowPlaces();
    }
    const size_t place = size_t(index) - 1;
    if (place >= listPosCurr.size() || listPosCurr[place] == "0")
        return;
    listPosCurr[place] = "0";
    Changed();
}

/// Shows the player's change. It is saved at once, unless the screen has a button for that.
void FormationV2::Changed()
{
    isChosen_ = data->btnType == 1; // 1: the button saves the line-up
    ShowPlaces();
    ShowCards();
    if (!isChosen_)
        SaveToApi();
}

/// Stores the line-up on the server if it has changed.
void FormationV2::SaveToApi()
{
    isChosen_ = false;
    const std::string places = values::Join(listPosCurr);
    if (places == OldPos && pending_ == 0)
        return;
    ++pending_;
    const Ref<FormationV2> self(*this);
    DataPort::pet->FormationSaveToApi(
        formationType, places,
        [self, saved = data->API_CB](const json::object&) {
            if (self)
                self->Saved();
            Teach::StepNext("FormationPutOn");
            if (saved)
                saved();
        },
        [self] {
            if (self)
                self->Saved(); // the server has refused the change, so this shows the stored line-up again
        });
}

/// Called when the server has answered. If the player has pressed "Fight" meanwhile, the fight starts now.
void FormationV2::Saved()
{
    --pending_;
    OnRecordsChanged();
    if (pending_ == 0 && std::exchange(isFightNext_, false))
        OnClickFight();
}

/// Saves the line-up, or starts the fight for which the screen was opened.
void FormationV2::OnClickFight()
{
    const bool hasLieutenant = !IsSingle() && listPosCurr.size() > 3; // the lieutenant's place doesn't count, because he can't fight alone
    const bool isReady
        = std::any_of(listPosCurr.begin(), listPosCurr.end() - hasLieutenant, [](const std::string& pid) { return pid != "0"; });
    if (!isReady)
        return TipPort::ViewSys(Language::DebugGet(21013)); // "Put at least one hero into places 1 to 3."
    isFightNext_ = data->btnType != 1 && pending_ > 0; // 1: the button only saves the line-up
    if (isFightNext_)
        return; // the fight starts when the line-up is saved, because the server uses the stored one
    if (data->btnType == 1) {
        SaveToApi();
        OnBackKey();
    } else if (data->fightBtnCallBack)
        data->fightBtnCallBack();
    WeakTip::onClickBtnNext(object, "CloseFormation");
}
