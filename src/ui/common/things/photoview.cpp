#include "ui/common/things/photoview.h"

#include "platform/world.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(PhotoViewController, WIDTH, cells, Arrive)

int32_t PhotoViewController::Next(int32_t item) const { return item + 1 < int32_t(Data->dataList.size()) ? item + 1 : 0; }

/// Fills one of the two cells with the thing at this index.
void PhotoViewController::Load(int32_t index, int32_t item)
{
    const auto& cell = cells.at(size_t(index));
    const auto data = New<CommonCellData>(Data->dataList.at(size_t(item)));
    data->hideNum = data->hideLv = true;
    cell->onPointerClick = [](Ref<CommonCell>) { }; // a click opens no tip, as the cells move away under the finger
    cell->Data(data);
}

void PhotoViewController::Reset()
{
    if (!Data || Data->dataList.empty())
        return;
    const auto count = int32_t(Data->dataList.size());
    if (Data->startPosition < 0 || Data->startPosition >= count)
        Data->startPosition = 0;
    cellPosition = 0;
    position = Data->startPosition;
    isMoving = false;
    for (int32_t i = 0; i < 2; ++i) {
        world.tweens.Kill(*cells.at(size_t(i)));
        cells[size_t(i)]->shift = { WIDTH * float(i), 0 };
        Load(i, i == 0 ? position : Next(position));
    }
    waitTime = Data->interval > 0 ? Data->interval : 3;
}

void PhotoViewController::OnFrame()
{
    if (status == -1 /* stopped */ || !Data || position < 0 || Data->dataList.size() < 2)
        return;
    waitTime -= world.clock.Delta();
    if (waitTime <= 0 && !std::exchange(isMoving, true))
        Slide();
}

/// Moves the visible cell out to the left, and the other one into its place.
void PhotoViewController::Slide()
{
    const auto gone = cells.at(size_t(cellPosition));
    cellPosition = 1 - cellPosition;
    const auto come = cells.at(size_t(cellPosition));
    const double seconds = WIDTH / std::max(Data->speed, 1.f);
    world.tweens.To(*come, &Widget::shift, glm::vec2(0), seconds).With(Ease::Linear);
    world.tweens.To(*gone, &Widget::shift, glm::vec2(-WIDTH, 0), seconds).With(Ease::Linear).Then(*this, &PhotoViewController::Arrive);
}

/// Called when a slide is complete. The cell that has left the view gets the next thing, and waits at the right side.
void PhotoViewController::Arrive()
{
    const int32_t gone = 1 - cellPosition;
    cells.at(size_t(gone))->shift = { WIDTH, 0 };
    waitTime = Data->interval;
    position = Next(position);
    isMoving = false;
    Load(gone, Next(position));
}
