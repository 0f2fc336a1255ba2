#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <glm/vec3.hpp>

struct Base_vip;

/// What lies over the scene of the chest hunt: how long it lasts, how many chests the player may still open, and the ways to its ranking,
/// its rules, the line-up and back to town.
class GulfTreasure : public UIViewController<> {
public:
    /// Null outside of the hunt.
    static Ref<GulfTreasure> instance();

    // The bar over the player's figure while it opens a chest
    void ShowProgress(const glm::vec3& place, float share);
    void HideProgress();

    /// Tells that somebody has called a big chest.
    void ShowTipGoto(const std::string& name);
    void ShowChestTime();
    void ShowEffChest();
    void HideChestAllEff();
    bool IsCheckShowTipGoto() const { return isShowTip; }
    void OnBackKey() override;

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnRecordsChanged() override;
    void OnDisable() override { HideChestAllEff(); }
    void OnDestroy() override;
    void OnFrame() override;
    void refreshShowtime();
    void ShowChestsLeft();
    void ShowOthers();
    void OnBackground(bool isShown);

    void OnClickRank();
    void OnClickShowHide();
    void OnClickFormation();
    void OnClickBack();
    void OnClickRules();
    void OnClickChat();
    void OnClickBigChest();
    void OnClickBuy();
    void OnClickCloseBuy();

    Ref<Label> timeText, txtBuyChestTime, vipText, openChestNumText, txtTipNeedSpar;
    Ref<Widget> bars, ShowHidePlayerObj, effChest, chestTime, TipBuyChest, roleTopProgress;
    Ref<Bar> uisliderController;
    Ptr<Base_vip> baseVip; // the lowest level that may call a big chest
    int32_t progressTime = 0; // seconds left
    bool isShowHidePlayer = false, isShowTip = false; // other players are hidden; the time of a called big chest runs
};
