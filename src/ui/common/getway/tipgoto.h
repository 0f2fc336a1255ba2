#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

enum class TipGotoType : int32_t { GulfTreasure, Flower999 };

/// News from the world, and the way there.
struct TipGotoData {
    std::string info;
    int32_t closeTime = 2; // seconds
    std::string sprIcon; // a picture, or nothing
    bool isShowBtn = true;
    TipGotoType tipGotoType = TipGotoType::GulfTreasure;
};

/// A strip over the town that tells such news, one after the other. While the notice bar is hidden it tells nothing.
class TipGoto : public UIViewController<TipGotoData> {
public:
    /// Flowers wait for their turn; a treasure is news at once.
    static void Show(Ptr<TipGotoData> news);
    /// The notice bar comes or goes.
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
