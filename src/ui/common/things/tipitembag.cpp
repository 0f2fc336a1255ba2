/*
 * Runs two pop-up windows built around a list of cells: one asks the player whether to go on, the
 * other shows the contents of a bag or a plain award text. Each static Show passes its data to
 * OpenTip, unless that window is open already. The window fills itself from that data, and its
 * buttons or the back key hide it and lead to the caller's callbacks.
 */
#include "ui/common/things/tipitembag.h"

#include "data/texts/language.h"
#include "game/uiviewname.h"
#include "platform/guard.h"
#include "platform/values/lists.h"
#include "ui/common/dialogs/tipwindows.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/widgets/costrow.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewswitcher.h"

DESCRIBE(TipItemBag, panelNormal, panelGem, things, costs, txtInfo, txtEnterTip, txtEnterTip2, btnClose, btnEnter, btnEnter2, cellAwardList,
    OnEnter, OnClose)
DESCRIBE(TipInBag, txtInfo, cellAwardList, OnClose)

void TipItemBag::Show(TipItemBagVO vo)
{
    // While the window is open, a further call is dropped whole, so none of its callbacks will
    // run.
    if (!UIViewManager::FindPanel(UIViewName::TIP_ITEMBAG))
        OpenTip(UIViewName::TIP_ITEMBAG, New<TipItemBagVO>(std::move(vo)), TipPort::tipCanvasTf());
}

/// Shows the things in one of the two forms of the window (see `panelType`).
void TipItemBag::UpdateUI()
{
    const bool isWork = data->panelType == 1;
    panelNormal->Shown(!isWork);
    things->Shown(!isWork);
    panelGem->Shown(isWork);
    costs->Shown(isWork);
    costs->Show(isWork ? data->award : "");
    txtInfo->text = data->info;
    txtEnterTip->text = txtEnterTip2->text = data->strBtnEnterTip;
    txtEnterTip->Shown(!data->strBtnEnterTip.empty());
    btnClose->text = data->strBtnBack;
    btnClose->Shown(!data->strBtnBack.empty());
    btnEnter->text = btnEnter2->text = data->strBtnEnter.empty() ? M::Language::DebugGet(1) : data->strBtnEnter; // "OK"
    cellAwardList->OnUpdateCommonCell = data->actionUpdataCell;
    cellAwardList->setData(data->award, data->isShowNum);
}

// The callback is called before the window closes, as it may read what the window shows.
void TipItemBag::OnEnter()
{
    if (!IsTipStanding(object->name))
        return; // another finger has already closed it
    if (data && data->actionEnter)
        data->actionEnter();
    UIViewSwitcher::SetState(object->name, ViewState::Hide);
}

void TipItemBag::OnClose()
{
    UIViewSwitcher::SetState(object->name, ViewState::Hide);
    if (data && data->actionClose)
        data->actionClose();
}

void TipInBag::Show(Any data, std::function<void()> closeCB)
{
    if (UIViewManager::FindPanel(UIViewName::TIP_INBAG))
        return;
    // The callback is not part of the data, so it is stored in the window itself once OpenTip
    // hands that over. OnDestroy runs it.
    OpenTip(UIViewName::TIP_INBAG, std::move(data), TipPort::tipCanvasTf(),
        [closeCB = std::move(closeCB)](Ref<GameObject> window) { window->Find<TipInBag>()->closeCB_ = closeCB; });
}

/// Lists the awards. Those that are still locked come first and are grey.
void TipInBag::OnBeforeShow()
{
    // The data is either a TipInBagVO or a plain string. For a bag, award_ stays empty, which
    // keeps OnClose from listing awards.
    const Any given = GetPinelineData();
    const auto bag = given.Record<TipInBagVO>();
    const std::string* award = given.Value<std::string>();
    award_ = award ? *award : "";
    txtInfo->Shown(bag && !bag->info.empty());
    txtInfo->text = bag ? bag->info : "";
    // With two awards in awardLock, `locked` is 2: cells 0 and 1 turn grey, and those from index 2
    // on keep their colours. This relies on the locked awards coming first in the joined text
    // below.
    const size_t locked = bag ? values::Split(bag->awardLock).size() : 0;
    cellAwardList->OnUpdateCommonCell
        = [locked](int32_t index, Ref<CommonCell> cell) { cell->setGrey(static_cast<size_t>(index) < locked, /*isBorderGrey=*/true); };
    cellAwardList->setData(bag ? bag->awardLock + "," + bag->award : award_);
}

void TipInBag::OnClose()
{
    UIViewSwitcher::SetState(object->name, ViewState::Hide);
    if (!award_.empty())
        TipPort::ViewAwardList(award_);
}

// Runs the callback here and not in OnClose, so that it is also reached when the window is
// destroyed in another way.
void TipInBag::OnDestroy()
{
    if (closeCB_)
        Guard(this, "after closing the bag", closeCB_);
}
