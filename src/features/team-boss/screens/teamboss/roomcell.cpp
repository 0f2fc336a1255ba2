/*
 * Draws one room of the list from the keys that the room publishes, and joins that room by its
 * name. The list of members decides nearly everything in the row: the seats, the count, the mark
 * for the player's own room and the state of the button. Join locks the button itself, and the
 * next UpdateUI sets it again from the room's data.
 */
#include "features/team-boss/screens/teamboss/roomcell.h"

#include "core/constutility.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/dungeons/challengerows.h"
#include "data/player/port.h"
#include "data/team-boss/teambossteams.h"
#include "data/texts/language.h"
#include "platform/room/rooms.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/persons/playericons.h"

DESCRIBE(RoomCell, myLabel, _PleyerIconCell, txtNum, JoinBtn, Join, PlayerIconBtn)

using M::Language;

/// Shows the room's members, and whether the player can join them.
void RoomCell::UpdateUI()
{
    // Hidden before the early return, so a row without a valid member list doesn't keep the mark
    // from an earlier update.
    myLabel->Shown(false);
    const room::Value* members = Data()->room.keys.Find(ConstUtility::NETROOMPLAYERINFO);
    if (!members || !members->Is<std::vector<std::string>>())
        return;
    const auto entries = members->To<std::vector<std::string>>();
    const Rooms& rooms = TheWorld().Get<Rooms>();
    // True only in the row of the very room that the player leads, not in the other rows.
    const bool isMaster = rooms.IsInRoom() && rooms.IsMaster() && rooms.Current()->name == Data()->room.name;
    txtNum->text = fmt::format("{}/{}", entries.size(), TeamBosses::Places);
    bool isMine = false; // whether a place in this room is kept for the player, who has lost the connection
    // Goes through the seats, so those without a member are cleared and keep nobody from an
    // earlier update.
    for (size_t i = 0; i < _PleyerIconCell.size(); ++i) {
        PleyerIconCell& seat = *_PleyerIconCell[i];
        if (i >= entries.size()) {
            seat.setNull();
            continue;
        }
        seat.setData(values::SplitAll(entries[i]), isMaster);
        // Has to follow setData, which gives the seat its new `uid`.
        isMine |= seat.uid == DataPort::user->Uid();
    }
    myLabel->Shown(isMine);
    // A returning member already counts among the entries. With 4 of 4 places taken, one of them
    // the player's, the button still says "Join".
    const bool isFull = entries.size() >= TeamBosses::Places && !isMine;
    JoinBtn->text = Language::DebugGet(isFull ? 14036 : 14035); // "Full", "Join"
    JoinBtn->touch = isFull ? Touchable::Off : Touchable::On;
    JoinBtn->grey = isFull;
}

void RoomCell::Join()
{
    Rooms& rooms = TheWorld().Get<Rooms>();
    if (!TeamBosses::HasAttempt(*Data()->choice->vo) || rooms.IsInRoom())
        return;
    rooms.Join(Data()->room.name);
    // Locked at once, so that a second press can't send another request while this one is under
    // way.
    JoinBtn->touch = Touchable::Off;
    JoinBtn->grey = true;
    JoinBtn->text = Language::DebugGet(14034); // "One moment…"
}

// `at` throws if there is no such seat. A negative index becomes a huge size_t and throws as well.
void RoomCell::PlayerIconBtn(int32_t i) { TipPort::ViewUserInfoCity(std::to_string(_PleyerIconCell.at(size_t(i))->uid)); }
