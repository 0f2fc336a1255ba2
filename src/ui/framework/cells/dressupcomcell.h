#pragma once

#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A list cell for costumes and mounts, which shows its row as an item cell behind its own content: `<Cell name="RideComCell"
/// class="RideComCell"><Image id="objMark" at="top right" src="ui/check" hidden="true"/></Cell>`. The screen handles clicks.
template <class T>
class DressUpComCell : public UIDataController<T> {
public:
    /// Shows or hides the mark for worn things, if the template has one.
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
