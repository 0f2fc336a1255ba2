#include "features/dungeons/screens/tower/towerlayers.h"

#include "data/base/dataport.h"
#include "data/dungeons/rows.h"
#include "data/dungeons/towerport.h"
#include "data/dungeons/towerrecords.h"
#include "data/heroes/port.h"
#include "data/heroes/rows.h"
#include "platform/values/members.h"
#include "ui/framework/cells/commoncell.h"

#include <fmt/format.h>

DESCRIBE(TowerCellLayer, boss, headFriendCont, lightObj, flagObj, fxFire, txtFriendName, txtLayer, cellComm)
DESCRIBE(TowerLayerView, layerCells)
DESCRIBE(TowerProgress, points, pointImg, effectObj, pointTxt, slider)

namespace {

constexpr int32_t layerInterval = 5; // each fifth floor has a boss

int32_t Top()
{
    const auto top = DataPort::tower->BaseMaxTower();
    return top ? top->layer : 0;
}

}

// ---- Floors ----

TowerCellLayerVO::TowerCellLayerVO(const json::object& row)
{
    values::Read(row, "name", name);
    values::Read(row, "roleId", roleId);
    values::Read(row, "layer", layerFriend);
    layer = layerFriend;
}

TowerCellLayerVO::TowerCellLayerVO(const Ptr<TowerCellLayerVO>& other, int32_t layer)
{
    if (other)
        *this = *other;
    this->layer = layer;
}

void TowerCellLayer::setData(const TowerCellLayerVO& vo)
{
    const auto current = DataPort::tower->getCurrLayer();
    const int32_t reached = current ? current->layer : 0;
    const auto hero = vo.name.empty() ? nullptr : DataPort::pet->SelectFirstBase(vo.roleId);
    headFriendCont->Shown(bool(hero));
    txtFriendName->Shown(bool(hero));
    txtFriendName->text = Escaped(vo.name);
    if (hero) {
        cellComm->Data(New<CommonCellData>(Any(hero)));
        cellComm->onPointerClick = [](Ref<CommonCell>) { }; // a touch has no effect
    }
    const bool isBoss = vo.layer != 0 && vo.layer % layerInterval == 0;
    txtLayer->text = std::to_string(vo.layer);
    lightObj->Shown(reached < vo.layer && !isBoss);
    fxFire->Shown(reached <= vo.layer);
    flagObj->Shown(reached == vo.layer);
    boss->Shown(isBoss);
}

void TowerLayerView::setData(const std::vector<Ptr<TowerCellLayerVO>>& floors)
{
    for (size_t i = 0; i < std::min(floors.size(), layerCells.size()); ++i)
        layerCells[i]->setData(*floors[i]);
}

// ---- The progress bar ----

std::vector<TowerProgress::Point> TowerProgress::Points(int32_t layer, int32_t count)
{
    const int32_t layerMax = Top();
    // the number of complete groups of five floors below this floor
    const int32_t group = layer / layerInterval - (layer % layerInterval == 0);
    const bool isFirst = layer <= layerInterval, isLast = layer >= layerMax - layerInterval;
    std::vector<Point> points;
    for (int32_t i = 0; i < count; ++i) {
        const int32_t value = isFirst ? i + 1 : layerInterval * group + i;
        const bool isBelow = i == 0 && !isFirst, isAbove = i + 1 == count && !isLast;
        points.push_back({ value, fmt::format("{}{}{}", isBelow ? "1-" : "", value, isAbove ? fmt::format("-{}", layerMax) : "") });
    }
    return points;
}

void TowerProgress::CurLayer(int32_t layer)
{
    curLayer = layer;
    UpdateUI();
}

/// Marks the floors that the player has won, and fills the bar up to the current one.
void TowerProgress::UpdateUI()
{
    constexpr float step = 0.2f; // the share of the bar between two points
    const bool isDone = !DataPort::tower->HasNextLayer(); // whether the highest floor is won, too
    const auto shown = Points(curLayer, int32_t(pointTxt.size()));
    float filled = 0;
    for (size_t i = 0; i < shown.size(); ++i) {
        const bool isCurrent = curLayer == shown[i].value, isPassed = curLayer > shown[i].value || (isCurrent && isDone);
        pointImg[i]->Shown(isPassed);
        pointTxt[i]->text = shown[i].text;
        pointTxt[i]->alpha = isPassed || isCurrent ? 1.f : 0.6f;
        if (!isCurrent)
            continue;
        SetEffect(i);
        filled = float(i) * step;
    }
    slider->value = std::min(filled, 1.f);
}

/// Moves the two light effects to the point of the current floor. The first one is hidden if the highest floor is won.
void TowerProgress::SetEffect(size_t point)
{
    for (size_t i = 0; i < effectObj.size(); ++i) {
        effectObj[i]->Shown(i > 0 || DataPort::tower->HasNextLayer());
        effectObj[i]->object->transform->Parent(points.at(point)->object, Placement::KeepLocal);
    }
}
