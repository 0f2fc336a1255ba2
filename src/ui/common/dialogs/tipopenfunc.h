#pragma once

#include "game/attention.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class Sparks;
struct Base_openFunc;

struct TipOpenFuncVO {
    bool isOpen = true; // whether the features are open now; otherwise the window shows what will open next
    std::vector<Ptr<Base_openFunc>> list;
};

/// A window that announces the features which have just been unlocked, one after the other, or the next one that will be.
class TipOpenFunc : public UIViewController<TipOpenFuncVO> {
public:
    /// Whether the gain in power is shown after this window. False for a notice at the end of a talk, after which it is shown later.
    /// Destroying the window resets this to true.
    static inline bool isShowPower = true;
    /// Called once, after the player has seen all news of a new level.
    static inline std::function<void()> lvUpCallBack;

    void OnBackKey() override { OnClickClose(); }

private:
    void OnCreate() override;
    void OnDestroy() override;
    void UpdateUI() override;
    void showBtn();
    void Announce();
    void AnimPlayComp();
    void OnClickClose();
    void moveToEnd();
    static void CB_Close(bool isPowerNext);
    void SetIcon(const std::string& name);

    Ref<Image> icon, icon2;
    Ref<Label> textName, textName2, textInfo, textInfo2, txtGoOn;
    Ref<Widget> titleObj, objTipOpen, objNormal, medal, halo, words;
    Ref<Sparks> burst, ring;
    std::vector<Ptr<Base_openFunc>> list; // features that haven't been announced yet
    bool isOpen_ = false, isCanClick = false;
    Hold attention_;
};
