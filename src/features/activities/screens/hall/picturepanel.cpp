#include "features/activities/screens/hall/picturepanel.h"

#include "data/activities/port.h"
#include "data/activities/records.h"
#include "data/base/dataport.h"
#include "data/dots/redmessagev2.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/settings.h"
#include "data/shop/openshop.h"
#include "data/texts/language.h"
#include "features/activities/model/puzzleport.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/ui/lights.h"
#include "platform/ui/templates.h"
#include "platform/values/numbers.h"
#include "ui/common/awards/tipawardbox.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(PuzzlePiece, txtInfo, txtCount, anim)
DESCRIBE(ActivityPanelPicture, txt_title, txtAwardName, model, cell, btnCall, grid, OnClickItem, OnClickCall)

using M::Language;

static const bool registered = HallPanel(ActivityType::Picture, "ActivityPanelPicture");

void PuzzlePiece::Show(int32_t status, const Ptr<Base_puzzle>& row, int32_t count)
{
    const bool isClaimable = status == 1;
    alpha = status == 2 ? 0 : 1;
    touch = status == 2 ? Touchable::Through : Touchable::On;
    anim->Shown(isClaimable);
    txtInfo->text = row ? row->open : "";
    txtInfo->color = isClaimable ? "#FAD564" : "#F5E4C1";
    txtCount->text = row ? fmt::format("{}/{}", count, row->allnum) : "";
    dot = isClaimable;
}

void ActivityPanelPicture::OnCreate()
{
    DataPort::puzzle->onValueChanged.Add(*this, &ActivityPanelPicture::updataUI);
    btnCall->Shown(false);
}

void ActivityPanelPicture::OnStart()
{
    if (!DataPort::activity->baseActivList.Find(int32_t(ActivityType::Picture))) {
        TipPort::ViewSys(Language::DebugGet(9019)); // "This activity isn't on right now."
        return object->Destroy();
    }
    updataUI(); // shows the pieces that the client has already
    Request("Puzzle.init").Send(*this, &ActivityPanelPicture::updataUI);
}

/// Shows the pieces. When all are claimed, the hero can be called.
void ActivityPanelPicture::updataUI()
{
    const auto& user = DataPort::puzzle->userPuzzle;
    if (!user)
        return;
    ShowHero();
    const auto pieces = int32_t(user->status.size());
    while (std::ssize(btns) < pieces) {
        const auto piece = templates.Make<PuzzlePiece>("PuzzlePiece", *grid);
        piece->click.Bind(*this, "OnClickItem", { int32_t(btns.size()) });
        btns.push_back(piece);
    }
    for (int32_t i = 0; i < pieces; ++i)
        btns[size_t(i)]->Show(values::ParseInt(user->status[size_t(i)]), DataPort::puzzle->GetBaseBuyIndex(i), CountOf(i));
    btnCall->Shown(user->isGet == 0 && std::ranges::all_of(user->status, [](const auto& status) { return status == "2"; }));
}

void ActivityPanelPicture::ShowHero()
{
    if (basePet || !DataPort::BaseInit)
        return;
    basePet = DataPort::pet->SelectFirstBase(DataPort::BaseInit->puzzle);
    if (!basePet)
        return;
    txt_title->text = Language::DebugGet(9020, { basePet->name }); // "Find {0}"
    txtAwardName->text = basePet->name;
    cell->Data(New<CommonCellData>(Any(basePet), 0));
    model->ShowHero(basePet->id);
}

/// Returns the progress towards a piece's goal. Goals that need just one action have no counter, so their status is used.
int32_t ActivityPanelPicture::CountOf(int32_t index) const
{
    const auto row = DataPort::puzzle->GetBaseBuyIndex(index);
    if (row && row->allnum == 1)
        return values::ParseInt(DataPort::puzzle->userPuzzle->status.at(size_t(index)));
    const auto& counts = DataPort::puzzle->userPuzzle->cur;
    return size_t(index) < counts.size() ? values::ParseInt(counts[size_t(index)]) : 0;
}

/// Claims a piece whose task is done. For any other piece, shows its task and prize.
void ActivityPanelPicture::OnClickItem(int32_t index)
{
    if (DataPort::puzzle->userPuzzle->status.at(size_t(index)) == "1") {
        if (guard_.Takes())
            Request("Puzzle.update_Puzzle", { { "num", index + 1 } }).Send(*this, [](ActivityPanelPicture&, const json::object& reply) {
                TipPort::ShowAwards(reply);
                DataPort::redV2->UpdateAllNode("root/activity");
            });
        return;
    }
    if (const auto row = DataPort::puzzle->GetBaseBuyIndex(index))
        // "Progress: "
        TipAwardBox::Show(row->award, fmt::format("{} ({}{}/{})", row->info(), Language::DebugGet(4002), CountOf(index), row->allnum));
}

/// Claims the hero of the complete picture, and shows how the hero arrives.
void ActivityPanelPicture::OnClickCall()
{
    if (DataPort::puzzle->userPuzzle->isGet == 1)
        return TipPort::ViewSys(Language::DebugGet(9021)); // "This hero is with you already."
    if (!guard_.Takes())
        return;
    const auto own = basePet ? DataPort::pet->GetUserPetPID(basePet->id) : nullptr;
    Request("Puzzle.award_Puzzle").Send(*this, [isHere = own && own->lv > 0](ActivityPanelPicture& panel) {
        if (panel.basePet) // a hero whom the player has already is replaced by cards
            MainController::OpenUI(
                UIViewName::CARDCOLLECTIONEFF, { .data = New<CardCollectionEffVo>(CardCollectionEffVo { panel.basePet, isHere ? 1 : 0 }) });
        DataPort::redV2->UpdateAllNode("root/activity");
    });
}
