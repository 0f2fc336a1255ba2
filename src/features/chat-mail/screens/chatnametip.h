#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

/// The name of a line's sender. A click opens the menu for this player.
class ChatNameHandler : public Label {
public:
    std::string uid;

protected:
    bool TakesPress() const override { return !uid.empty(); }
    void OnClick(const Touch&) override;
};

/// A window with a player from a chat and five of the player's heroes. It is opened with the player's id as a text.
class ChatNameTip : public UIViewController<std::string> {
private:
    void UpdateUI() override;
    void ShowData(const json::object& player);
    void onClickSend();
    void onClickFriend();

    Ref<Label> nameTxt, fight;
    Ref<CommonCell> icon;
    std::vector<Ref<CommonCell>> pets;
};
