#pragma once

#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A list's cell that shows its row as an item cell and lies over it, for costumes and mounts: `<Cell name="RideComCell"
/// class="RideComCell"><Image id="objMark" at="top right" src="ui/check" hidden="true"/></Cell>`. A click is the screen's.
template <class T>
class DressUpComCell : public UIDataController<T> {
public:
    /// Such as for what is worn, where the template has a mark.
    void SetMark(bool mark)
    {
        if (const Ref<GameObject> shown = objMark())
            shown->Active(mark);
    }
    bool IsMark() const { return objMark() && objMark()->Active(); }
    void SetGrey(bool grey) { comCell->setGrey(grey, true); }

protected:
    void UpdateUI() override
    {
        if (!comCell) {
            comCell = CommonCell::Create(*this);
            comCell->transform->Index(0);
            comCell->onPointerClick = [cell = Ref<DressUpComCell>(*this)](Ref<CommonCell> clicked) { cell->OnClickCommonCell(clicked); };
        }
        comCell->Data(New<CommonCellData>(this->data));
    }
    void UpdateUINull() override
    {
        if (comCell)
            comCell->Data(nullptr);
    }
    virtual void OnClickCommonCell(Ref<CommonCell>) { }

    Ref<CommonCell> comCell;

private:
    Ref<GameObject> objMark() const { return this->transform->Find("objMark"); }
};
