/*
 * Sends a room's invitation through the server and limits how often that can happen. The two
 * functions share one stored preference, the time at which the next invitation is allowed: a reply
 * to Send moves it forward, and ShowWait derives the button's state from it. Both measure it with
 * the server's clock.
 */
#include "features/team-boss/screens/teamboss/invitation.h"

#include "core/prefs.h"
#include "data/base/dataport.h"
#include "data/chat-mail/chatport.h"
#include "data/dungeons/challengerows.h"
#include "data/team-boss/teambossport.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/room/rooms.h"
#include "platform/ui/widgets.h"
#include "platform/values/convert.h"
#include "platform/world.h"

namespace {

constexpr auto nextTime = "sendWordTime"; // the preference that stores when the next invitation can be sent
constexpr int32_t secondsBetween = 30;

int32_t Now() { return Singleton::Instance()->curServerTime(); }

}

void TeamBossInvitation::ShowWait(Button& button)
{
    // Without a stored time this is far below 0, so the button is enabled. With 1030 stored, 20
    // are left at 1010. At 1030 the button is still disabled with 0 left, and at 1031 it is
    // enabled.
    const int32_t left = Prefs().Get(nextTime, 0) - Now();
    // A longer wait than that was stored on another server, whose clock is ahead, so it is ignored.
    const bool mustWait = left >= 0 && left <= secondsBetween;
    button.text = mustWait ? Func::dateFormat("xx:xx", left) : M::Language::DebugGet(14013); // "Invite all"
    button.touch = mustWait ? Touchable::Off : Touchable::On;
    button.grey = mustWait;
}

void TeamBossInvitation::Send(Button& button, const Base_teamboss& boss, bool canJoin)
{
    const Rooms& rooms = button.world.Get<Rooms>();
    if (!rooms.IsInRoom() || !rooms.IsMaster())
        return;
    const std::string link = TeamBossPort::GenRoomMessage(rooms.Current()->name, std::to_string(boss.type));
    Request("PK.inviteOther", { { "show", canJoin }, { "prote", link }, { "id", std::to_string(boss.id) } })
        .Send(button, [](Button& pressed, const json::object& reply) {
            // The wait begins with the reply, not with the press, and ShowWait then shows it
            // without waiting for its next regular call. It applies even if the reply has no
            // message for the chat.
            Prefs().Set(nextTime, Now() + secondsBetween);
            ShowWait(pressed);
            const json::value *name = reply.if_contains("name"), *text = reply.if_contains("msg");
            if (name && text)
                DataPort::chat->SaveWorld(values::Text(*name), values::Text(*text), ChatMsgType::OtherMsg, /*jump=*/0, "");
        });
}
