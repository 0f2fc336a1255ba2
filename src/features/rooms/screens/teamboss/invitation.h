#pragma once

class Button;
struct Base_teamboss;

/// Invites players to the room of a team boss through the world's chat, at most every 30 seconds.
namespace TeamBossInvitation {

/// Shows on the button whether an invitation can be sent, or how long that takes. To be called once a second.
void ShowWait(Button& button);
/// Invites to the current room, if the player leads it. With `canJoin` false only the player sees the message.
void Send(Button& button, const Base_teamboss& boss, bool canJoin);

}
