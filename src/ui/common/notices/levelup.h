#pragma once

#include "platform/ui/list.h"
#include "ui/framework/main/attention.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <functional>

class Sparks;
struct Base_openFunc;

/// The level before the rise.
struct Tip_TeamLvUpVO {
    int32_t oldLv = 0;
};

/// The account has risen a level: what that brings, and what comes next. When it closes, the other news follow: functions
/// that have opened, grown power, and whatever the caller has waiting.
class Tip_TeamLvUp : public UIViewController<Tip_TeamLvUpVO> {
public:
    /// To be called after anything that may raise the level. False, and nothing happens, when it is as the player last saw
    /// it; otherwise `lvUpCallBack` runs when all news have been seen.
    static bool CheckOldLvUp(std::function<void()> lvUpCallBack = {}, bool isShowEff = true);
    static bool isOpenIng();

    void OnBackKey() override { OnClose(); }

private:
    static void toApiUpDataLV(bool isShowEff);
    void UpdateUI() override;
    void ShowNumbers();
    void ShowNext();
    void Ready();
    void OnClose();
    static void CB_CloseOther();

    Ref<Label> txt_lvOld, txt_lvNew, txt_newAction, txtGoOn;
    Ref<Widget> light, titleBand, medal, panel, next;
    Ref<ScrollView> cellParent;
    Ref<Sparks> burst, ring, paper;
    std::vector<Ptr<Base_openFunc>> list;
    int32_t from_ = 0;
    bool isCanClick = false;
    Hold attention_;
};
