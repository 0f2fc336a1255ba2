#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/main/attention.h"
#include "ui/framework/views/uiviewcontroller.h"

class Sparks;
struct Base_openFunc;

struct TipOpenFuncVO {
    bool isOpen = true; // otherwise it shows what is still to come
    std::vector<Ptr<Base_openFunc>> list;
};

/// Tells of the functions that have just opened, one after the other, or of the next one that will.
class TipOpenFunc : public UIViewController<TipOpenFuncVO> {
public:
    /// False for a notice at the end of a talk: grown power is shown later then. True again once it is gone.
    static inline bool isShowPower = true;
    /// What waits until the player has seen all news of a new level. Runs once.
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
    std::vector<Ptr<Base_openFunc>> list; // still to tell
    bool isOpen_ = false, isCanClick = false;
    Hold attention_;
};
