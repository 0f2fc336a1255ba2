#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uicontroller.h"

struct Base_openFunc;

/// Functions that are still locked, and what unlocks the chosen one.
class TipFuncTrailer : public ClosesOnBack {
public:
    /// One at a time; nothing happens while it shows.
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

/// On a button: all that is still to come.
class FuncTrailerBtn : public Component {
private:
    void ShowAll();
};
