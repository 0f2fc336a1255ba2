#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

/// The name of somebody who said something: a click opens the menu with what can be done with this player.
class ChatNameHandler : public Label {
public:
    std::string uid;

protected:
    bool TakesPress() const override { return !uid.empty(); }
    void OnClick(const Touch&) override;
};

/// A player who was seen in a chat, with five heroes. It opens with the uid as a text.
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
