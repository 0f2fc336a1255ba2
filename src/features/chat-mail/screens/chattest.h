#pragma once

#include "platform/ui/widgets.h"

/// A developer tool that requests test lines from the game server, to see how the chat displays them. It is opened by `play --tools`.
class ChatTest : public Component {
private:
    void onClickWorld() { Send("Chat.TestWorldChat"); }
    void onClickUser() { Send("Chat.TestUserChat"); }
    void onClickSys();
    void Send(const char* request);

    Ref<Input> uid, tname, msg;
};
