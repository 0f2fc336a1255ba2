#pragma once

#include "game/attention.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <functional>

class Sparks;
struct Base_openFunc;

/// The data of the level-up screen: the player's previous level.
struct Tip_TeamLvUpVO {
    int32_t oldLv = 0;
};

/// The level-up screen: says what the player's new level brings, and what comes next. When it closes, other news follow: features that
/// have opened, increased power, and the callback of the caller.
class Tip_TeamLvUp : public UIViewController<Tip_TeamLvUpVO> {
public:
    /// Opens the screen if the player's level has changed since the player last saw it, or else returns false. `lvUpCallBack` is called
    /// when the player has seen all news. To be called after anything that may raise the level.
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
