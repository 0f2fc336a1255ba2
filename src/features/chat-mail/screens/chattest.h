#pragma once

#include "platform/ui/widgets.h"

/// Asks the game server for lines, to see how the chat takes them. `play --tools` has it.
class ChatTest : public Component {
private:
    void onClickWorld() { Send("Chat.TestWorldChat"); }
    void onClickUser() { Send("Chat.TestUserChat"); }
    void onClickSys();
    void Send(const char* request);

    Ref<Input> uid, tname, msg;
};
