#pragma once

class Button;
struct Base_teamboss;

/// Sends invitations to the room of a team boss into the world chat, at most every 30 seconds.
namespace TeamBossInvitation {

/// Enables the button when an invitation can be sent, and otherwise shows the remaining time on it. To be called once a second.
void ShowWait(Button& button);
/// Sends an invitation to the current room, if the player leads it. With `canJoin` false, only the player sees the message.
void Send(Button& button, const Base_teamboss& boss, bool canJoin);

}
