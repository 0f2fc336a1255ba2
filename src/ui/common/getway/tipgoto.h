#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

enum class TipGotoType : int32_t { GulfTreasure, Flower999 };

/// News about something in the world, with a button that leads there.
struct TipGotoData {
    std::string info;
    int32_t closeTime = 2; // seconds for which the news are shown
    std::string sprIcon; // the name of a picture, or empty
    bool isShowBtn = true;
    TipGotoType tipGotoType = TipGotoType::GulfTreasure;
};

/// A banner over the town that shows such news, one after the other. While the notice bar is hidden, it shows nothing.
class TipGoto : public UIViewController<TipGotoData> {
public:
    /// Shows news. Those about flowers wait until the present ones are over, those about a treasure replace them.
    static void Show(Ptr<TipGotoData> news);
    /// Called when the notice bar is shown or hidden. The news is visible only together with it.
    static void SetShowHide(bool isShown);

    void OnClickGoto();

private:
    void UpdateUI() override;
    void OnFrame() override;
    void End();
    void KeepTreasure();
    static void ShowAgain();

    Ref<Row> strip;
    Ref<Label> txtInfo;
    Ref<Image> imgIcon, flower;
    Ref<Button> btnGoto;
    double until_ = 0;
};
