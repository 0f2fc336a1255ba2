#pragma once

#include "data/social/playertips.h"
#include "platform/ui/widgets.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

/// Shows a hero, or anything else that a cell can show, without its level and quality.
class SocialInfoRole : public Box {
public:
    void Data(Any shown);
    const Ref<CommonCell>& commonCell() const { return cell_; }

private:
    Ref<CommonCell> cell_;
};

/// A small window about a player in town, with a few buttons. It disappears after three seconds.
class TipUserInfoCity : public UIViewController<TipUserInfoCityVo> {
public:
    /// Hides the window, if it is open. Called when another screen opens.
    static void CheckTipUserInfoCity();

private:
    void UpdateUI() override;
    void OnFrame() override;
    void OnClickUserInfo();
    void OnClickChatPrivate();
    void OnClickAddFriends();
    void OnClickSendFlower();

    Ref<Label> nameTxt;
    Ref<Button> BtnChatPrivate, BtnAddFriends, BtnSendFlower;
    double until_ = 0;
};

/// A window with another player and that player's heroes.
class TipUserInfo : public UIViewController<TipUserInfoVo> {
private:
    void UpdateUI() override;
    void ShowData(const json::object& player);
    void makeFriendAskFor();

    Ref<CommonCell> icon;
    std::vector<Ref<SocialInfoRole>> pets;
    Ref<Label> nameTxt, fight;
    Ref<Button> addFriend;
};
