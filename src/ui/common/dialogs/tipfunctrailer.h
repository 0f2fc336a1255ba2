#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uicontroller.h"

struct Base_openFunc;

/// A window that lists locked features, and says what unlocks the selected one.
class TipFuncTrailer : public ClosesOnBack {
public:
    /// Opens the window, unless it is open already.
    static void Show(Ref<GameObject> parent, std::vector<Ptr<Base_openFunc>> voList);

private:
    void setData(std::vector<Ptr<Base_openFunc>> voList);
    void updataUI();
    void selectEvent(int32_t row);
    void onClickClose();
    void OnBackKey() override { onClickClose(); }

    Ref<List> tbView;
    Ref<Label> txt_info1, txt_info2;
    std::vector<Ptr<Base_openFunc>> dataList;
    Ptr<Base_openFunc> dataCurr;
};

class TipFuncTrailerCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Label> txt_name;
    Ref<Image> img;
};

/// A component for a button that opens the list of all features which are still locked.
class FuncTrailerBtn : public Component {
private:
    void ShowAll();
};
