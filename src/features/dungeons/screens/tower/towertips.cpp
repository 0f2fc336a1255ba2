#include "features/dungeons/screens/tower/towertips.h"

#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/dungeons/rows.h"
#include "data/dungeons/towerport.h"
#include "data/dungeons/towerrecords.h"
#include "data/social/port.h"
#include "data/texts/language.h"
#include "features/dungeons/screens/tower/towerlayers.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/things/cellitemlist.h"

DESCRIBE(TowerUI::TowerCell_BoxRes, cont, box, cell, onClickOpen)
DESCRIBE(TowerUI::TipTowerOpenBox, boxCell, btnOpen, OnClickOpenAll, OnClickClose, Leave)
DESCRIBE(TowerUI::TowerCell_UnLockRes, txt_layer, rideList, itemList, getImg, txt_tip)
DESCRIBE(TowerUI::TipTowerUnLock, floors, tableView)

using M::Language;

namespace TowerUI {

// ---- Boxes ----

void TowerCell_BoxRes::Show(const Any& given)
{
    vo = given.Record<TowerBoxResVo>();
    cell->Data(New<CommonCellData>(vo->award));
    if (std::exchange(vo->isPlayAnim, false))
        return playOpenAnim();
    cont->Shown(vo->isOpened);
    box->Shown(!vo->isOpened);
}

void TowerCell_BoxRes::onClickOpen()
{
    if (!vo->isOpened)
        playOpenAnim();
}

/// Plays the animation of an opening box.
void TowerCell_BoxRes::playOpenAnim()
{
    vo->isOpened = true;
    cont->Shown(true);
    cont->scale = glm::vec2(0.2f);
    world.tweens.To(*cont, &Widget::scale, glm::vec2(1), 0.4).With(Ease::BackOut);
    world.tweens.To(*box, &Widget::scale, glm::vec2(1.5f), 0.25);
    world.tweens.To(*box, &Widget::alpha, 0.f, 0.25).Then(*this, [this] {
        box->Shown(false);
        box->scale = glm::vec2(1);
        box->alpha = 1;
    });
}

/// Shows a closed box for each award.
void TipTowerOpenBox::UpdateUI()
{
    CancelLater();
    isClose = false;
    boxes_.clear();
    for (const std::string& award : values::Split(data))
        boxes_.push_back(New<TowerBoxResVo>(award));
    boxCell->Rows(boxes_);
    btnOpen->text = Language::DebugGet("dungeons/openboxes");
    btnOpen->touch = Touchable::On;
    for (const char* dot : { "copyAct/tower/getWeek/awards", "copyAct/tower/getWeek", "copyAct/tower/sweep", "copyAct/tower" })
        DataPort::redMessage->UpdateMessageByName(dot);
}

/// The first press opens all boxes, the second one closes the window.
void TipTowerOpenBox::OnClickOpenAll()
{
    if (guard_.Takes())
        isClose ? OnClickClose() : GetAward();
}

/// Opens the boxes that are still closed. The player has received their content already.
void TipTowerOpenBox::GetAward()
{
    isClose = true;
    btnOpen->text = Language::DebugGet(19076); // "Done"
    for (const auto& box : boxes_)
        box->isPlayAnim = !box->isOpened;
    boxCell->Rows(boxes_);
    world.Get<audio::Mixer>().Play("AwardOpen");
}

/// Closes the window. If the boxes are still closed, it opens them first, and the window stays for a moment.
void TipTowerOpenBox::OnClickClose()
{
    constexpr double look = 1.5; // seconds until the window closes, so that the player can see the prizes
    if (btnOpen->touch == Touchable::Off) // the window is closing already
        return;
    if (isClose)
        return Leave();
    GetAward();
    btnOpen->touch = Touchable::Off;
    Later(look, "Leave");
}

void TipTowerOpenBox::Leave()
{
    CancelLater();
    UIViewController::OnBackKey();
}

// ---- Floors that unlock something ----

constexpr int32_t FloorsAbove = 4; // number of floors that are shown above the player's floor

/// Shows a floor with what it unlocks. Floors that the player has won are marked.
void TowerCell_UnLockRes::Show(const Any& given)
{
    const auto row = given.Record<Base_copyActivityTower>();
    const auto current = DataPort::tower->getCurrLayer();
    txt_layer->text = Language::Get(27026, { std::to_string(row->layer) }); // "Floor #"
    getImg->Shown(current && row->layer < current->layer + current->isPass);
    rideList->setData(row->openRide);
    rideList->Shown(!row->openRide.empty());
    txt_tip->Shown(!row->openRide.empty());
    itemList->setData(row->intervalAward);
}

/// Lists the floors that unlock something, and requests the ranking, which tells how far the friends have come.
void TipTowerUnLock::OnBeforeShow()
{
    auto rows = DataPort::tower->ListBaseCopyActivity();
    std::erase_if(rows, [](const auto& row) { return row->intervalAward.empty() && row->openRide.empty(); });
    tableView->Rows(rows);
    ShowFloors({});
    DataPort::social->GetFriends([self = Ref<TipTowerUnLock>(*this)] {
        if (self)
            Request("Tower.RefreshRank").Send(*self, &TipTowerUnLock::ShowFloors);
    });
}

/// Lists the floors around the player's own, with the friends who have reached them.
void TipTowerUnLock::ShowFloors(const json::object& ranking)
{
    std::map<int32_t, Ptr<TowerCellLayerVO>> friends; // friends by the floor that they have reached
    const json::value* climbers = ranking.if_contains("towerlist");
    for (const json::value& each : climbers && climbers->is_array() ? climbers->get_array() : json::array()) {
        json::object row = each.as_object();
        if (const json::value* layer = row.if_contains("max_layer"))
            row["layer"] = json::value(*layer);
        const auto climber = New<TowerCellLayerVO>(row);
        if (std::ranges::any_of(DataPort::social->Friends, [&](const auto& known) { return known->name == climber->name; }))
            friends.emplace(climber->layer, climber);
    }
    const auto current = DataPort::tower->getCurrLayer();
    const auto top = DataPort::tower->BaseMaxTower();
    const int32_t highest = std::min((current ? current->layer : 1) + FloorsAbove, top ? top->layer : 0);
    std::vector<Ptr<TowerCellLayerVO>> shown;
    for (int32_t layer = highest; layer >= std::max(1, highest - FloorsAbove); --layer) {
        const auto there = friends.find(layer);
        shown.push_back(New<TowerCellLayerVO>(there == friends.end() ? nullptr : there->second, layer));
    }
    floors->setData(shown);
}

}
