#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <glm/vec3.hpp>

struct Base_vip;

/// The screen over the scene of the chest hunt: the remaining time, how many chests the player may still open, and buttons for the ranking,
/// the rules, the line-up and the way back to town.
class GulfTreasure : public UIViewController<> {
public:
    /// Returns the open screen, or null outside of the hunt.
    static Ref<GulfTreasure> instance();

    // The progress bar over the player's figure while it opens a chest.
    /// Shows the progress bar above a place in the scene, such as the player's head. `share` is the part that is done, from 0 to 1.
    void ShowProgress(const glm::vec3& place, float share);
    void HideProgress();

    /// Shows a notice that the player of this name has called big chests.
    void ShowTipGoto(const std::string& name);
    /// Announces for four seconds that a big chest has appeared.
    void ShowChestTime();
    /// Lets sparks burst behind the banner that announces a big chest.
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
    Ptr<Base_vip> baseVip; // the lowest VIP level that may call big chests
    int32_t progressTime = 0; // seconds left
    bool isShowHidePlayer = false, isShowTip = false; // whether other players are hidden; whether the notice of big chests is shown
};
