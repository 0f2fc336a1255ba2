#pragma once

#include "data/guild/guildjump.h"
#include "ui/framework/main/maincontroller.h"

/// The guild's home, the screen "GuildMember". All other screens of the guild are opened by OpenUI(), which chooses their layers. If the
/// argument is a GuildJumpVo, the home also opens the screen that it names.
class GuildMain : public UIViewController<> {
public:
    /// Returns the home, or null if it doesn't exist.
    static Ref<GuildMain> instance();
    /// Opens a screen of the guild in its layer, and closes screens that can't be open beside it.
    static void OpenUI(const std::string& uiName, OpenOptions options = {});

    /// Layers within the home: one for the guild boss, and one for the dice game and the worship.
    Ref<GameObject> contNormal() const { return m_contNormal->object; }
    Ref<GameObject> contTop() const { return m_contTop->object; }

    /// Opens the screen that belongs to a button of the guild's home.
    void OnClickFloorBtn(const std::string& viewName);
    void OnClickClose();
    /// Closes all screens of the guild.
    static void onCloseOther();
    void UpdateRedMessage();
    /// Called when the home is opened again while it is open: chooses a tab, or opens the screen that the argument names.
    void TakeArgument(const Any& data);

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnAfterShow() override;
    void OnBeforeHide() override;
    void OnFrame() override;
    void OnClickHelp();
    void updataUI();
    void Jump();

    Ref<Widget> body, m_contNormal, m_contTop;
    Ref<Label> txt_name, txt_info;
    Ref<class Guild_Member> panel;
    Ptr<GuildJumpVo> jumpVo;
};

/// The screen "GuildPlay", with buttons for the activities that members do together.
class GuildPlay : public UIViewController<> {
private:
    void OnClickPlay(const std::string& viewName);
};
