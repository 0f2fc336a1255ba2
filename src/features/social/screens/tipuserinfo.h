#pragma once

#include "features/social/model/playertips.h"
#include "platform/ui/widgets.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

/// Shows one hero, or anything else that a cell can show, without level and quality.
class SocialInfoRole : public Box {
public:
    void Data(Any shown);
    const Ref<CommonCell>& commonCell() const { return cell_; }

private:
    Ref<CommonCell> cell_;
};

/// Somebody in town with a few buttons. It goes by itself after three seconds.
class TipUserInfoCity : public UIViewController<TipUserInfoCityVo> {
public:
    /// Hides it, if it is there: another screen opens.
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

/// A player with his heroes.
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
