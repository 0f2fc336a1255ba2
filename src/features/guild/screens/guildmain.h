#pragma once

#include "features/guild/model/guildjump.h"
#include "ui/framework/main/maincontroller.h"

/// The guild's home, which opens as "GuildMember". All screens of the guild open through it, so that each finds its place. With a
/// GuildJumpVo as its argument it opens one of them at once.
class GuildMain : public UIViewController<> {
public:
    /// Returns the home while it exists, or null.
    static Ref<GuildMain> instance();
    /// Opens a screen of the guild in its layer, and closes those that can't stay beside it.
    static void OpenUI(const std::string& uiName, OpenOptions options = {});

    /// The guild's own layers: for the boss, and for dice and worship.
    Ref<GameObject> contNormal() const { return m_contNormal->object; }
    Ref<GameObject> contTop() const { return m_contTop->object; }

    void OnClickFloorBtn(const std::string& viewName);
    void OnClickClose();
    static void onCloseOther();
    void UpdateRedMessage();
    /// Called when the home is asked for while it is open, with the new argument.
    void TakeArgument(const Any& data);

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnAfterShow() override;
    void OnBeforeHide() override;
    void OnDestroy() override;
    void OnFrame() override;
    void OnClickHelp();
    void updataUI();
    void Jump();

    Ref<Widget> body, m_contNormal, m_contTop;
    Ref<Label> txt_name, txt_info;
    Ref<class Guild_Member> panel;
    Ptr<GuildJumpVo> jumpVo;
};

/// The view "GuildPlay": what members do together.
class GuildPlay : public UIViewController<> {
private:
    void OnClickPlay(const std::string& viewName);
};
