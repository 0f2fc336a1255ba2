#include "ui/common/heroes/formation.h"

#include "data/base/dataport.h"
#include "data/heroes/formationvo.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "platform/values/lists.h"
#include "ui/common/widgets/starimage.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(FormationPosCell, index, clickCB, cellIcon, txtOpenTip, lockObj)
DESCRIBE(FormationIcons, type, posCell, txtFight, OnClickFormation)
DESCRIBE(Formation1V1HeadCell, formationType, evtClick, cell, stars)
DESCRIBE(FormationTip, formationType, isChectQuilty)
DESCRIBE(FormationPVPCard, close, card, obj_Wait, closeBtn, txtUserName, OnClickClose)

using M::Language;

namespace {

/// Opens the screen for this line-up, with a button that saves it and closes the screen, and without a place for the lieutenant.
void OpenFormation(FormationType type, std::function<void()> closed = {})
{
    const auto vo = New<FormationV2VO>();
    vo->type = type;
    vo->btnType = 1;
    vo->fujiangShow = false;
    vo->DestroyCB = std::move(closed);
    MainController::OpenUI("FormationV2", { .data = vo });
}

}

void FormationPosCell::SetData(Ptr<User_pet> hero)
{
    data = std::move(hero);
    const int32_t openLv = PetPort::PlaceOpenLv(index);
    isOpen_ = DataPort::user->Lv() >= openLv;
    lockObj->Shown(!isOpen_);
    txtOpenTip->Shown(!isOpen_);
    txtOpenTip->text = Language::DebugGet(400, { int64_t(openLv) }); // "Opens at level {0}."
    cellIcon->Data(data ? New<CommonCellData>(data) : nullptr);
}

/// A click on a locked place is reported too, except for the lieutenant's.
void FormationPosCell::OnClick(const Touch&)
{
    constexpr int32_t lieutenant = 4;
    if (isOpen_ || index != lieutenant)
        clickCB(index);
}

void FormationIcons::OnCreate()
{
    DataPort::user->onValueChanged.Add(*this, &FormationIcons::UpdateUI);
    DataPort::pet->onUpdateUserFightPower.Add(*this, &FormationIcons::UpdateUI);
    for (const auto& cell : posCell)
        cell->clickCB.Add(*this, &FormationIcons::OnClickFormation);
    UpdateUI();
}

// The last place of the line-up isn't shown, because its hero only assists.
void FormationIcons::UpdateUI()
{
    const std::vector<std::string> places = values::Split(DataPort::pet->GetFormationValue(type)); // heroes' ids; "0" is a free place
    int32_t sum = 0;
    for (size_t i = 0; i < posCell.size(); ++i) {
        const auto hero
            = i + 1 < places.size() && places[i] != "0" ? DataPort::pet->GetUserPetPID(values::Numbers(places[i]).at(0)) : nullptr;
        posCell[i]->SetData(hero);
        sum += hero ? hero->FightPower() : 0;
    }
    txtFight->text = Language::DebugGet(63) + std::to_string(sum); // "Power "
}

void FormationIcons::OnClickFormation()
{
    if (!actionClick || actionClick())
        OpenFormation(type, actionClose);
}

void Formation1V1HeadCell::OnCreate()
{
    DataPort::user->onValueChanged.Add(*this, &Formation1V1HeadCell::UpdateUI);
    UpdateUI();
}

void Formation1V1HeadCell::UpdateUI()
{
    const auto placed = DataPort::pet->GetUserPetsInPosition(formationType);
    const auto head = placed.empty() ? nullptr : New<CommonCellData>(placed[0]);
    if (head)
        head->hideLv = true;
    cell->Data(head);
    stars->Shown(bool(head));
    if (head)
        stars->Grow(placed[0]->grow);
}

void Formation1V1HeadCell::OnClick(const Touch&) { evtClick ? evtClick() : OpenFormation(formationType); }

void FormationTip::OnCreate()
{
    DataPort::pet->onUpdateUserFightPower.Add(*this, &FormationTip::UpdateUI);
    UpdateUI();
}

void FormationTip::UpdateUI()
{
    const PetPort& pets = *DataPort::pet;
    const auto placed = pets.GetUserPetsInPosition(formationType);
    const auto owned = pets.GetAllUserPetCalled(/*withRole=*/true);
    int32_t best = 0;
    for (const auto& hero : owned) {
        const int32_t position = formationType == FormationType::LADDER ? hero->positionLadder
            : formationType == FormationType::PIG                       ? hero->positionPig
            : formationType == FormationType::MAID                      ? hero->positionMaid
                                                                        : hero->position;
        if (position < 1) // has no place in this formation
            best = std::max(best, hero->BasePet()->quality);
    }
    const bool wantsMore = placed.size() <= 2 && placed.size() < owned.size();
    const bool wantsBetter = isChectQuilty
        && std::ranges::any_of(placed, [best](const auto& hero) { return !hero->IsRole() && hero->BasePet()->quality < best; });
    Shown(wantsMore || wantsBetter);
    // "You have heroes of higher quality.", "A hero can be summoned.", "There is room for more heroes."
    text = Language::DebugGet(!wantsMore ? 21011 : pets.IsHasCanCallHero() ? 21009 : 21010);
}

/// Shows the card of a player in a room, with the hero whom that player has chosen.
void FormationPVPCard::UpdateUI()
{
    const auto hero = New<User_pet>();
    hero->pid = data->pid;
    const Ptr<Base_pet> row = hero->BasePet(); // null if the other player's data name a hero that doesn't exist
    card->Shown(row != nullptr);
    if (row) {
        hero->SetEmptyData(data->pid);
        hero->lv = data->lv;
        hero->grow = data->grow;
        hero->upgrade = data->upgrade;
        hero->isRobot = true; // shows the power that the other player's client has reported
        hero->fightRobot = data->fight;
        card->hasRunes = false; // the runes and cards of other players aren't known
        card->Show(row, hero);
        card->HideCount();
    }
    obj_Wait->Shown(false);
    txtUserName->text = data->userName;
    closeBtn->Shown(data->showClose);
}

void FormationPVPCard::UpdateUINull()
{
    card->Shown(false);
    closeBtn->Shown(false);
    obj_Wait->Shown(true);
    txtUserName->text = "";
}
