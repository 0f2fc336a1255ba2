#include "data/team-boss/autojoinpk.h"

#include "core/above/screens.h"
#include "core/log.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/dungeons/challengerows.h"
#include "data/team-boss/teambosses.h"
#include "game/uiviewname.h"
#include "platform/room/rooms.h"

DESCRIBE(autoJoinPk)

static const bool forgets = DataPort::OfAccount([] { autoJoinPk::TagetRoomName.clear(); });

Signal<std::string, int32_t>& autoJoinPk::invited()
{
    static Signal<std::string, int32_t> signal;
    return signal;
}

bool autoJoinPk::Follow(const std::string& room, int32_t type)
{
    if (const auto boss = TeamBosses::OfType(type); boss && !TeamBosses::IsOpen(*boss))
        return false;
    if (const Ref<autoJoinPk> earlier = TheWorld().Find<autoJoinPk>()) {
        if (TagetRoomName == room)
            return true; // The player has tapped the same invitation again.
        earlier->object->Destroy();
    }
    const Ref<autoJoinPk> way = TheWorld().Create("autoJoinPk")->Add<autoJoinPk>();
    const bool isOpen = above::screens->IsOpen(UIViewName::TEAMBOSS);
    spdlog::debug("{}", isOpen ? "选难度界面" : "选常规界面"); // "the page of difficulties", "the usual page"
    isOpen ? way->JoinV2(room, type) : way->Join(room, type);
    return true;
}

void autoJoinPk::End()
{
    if (const Ref<autoJoinPk> way = TheWorld().Find<autoJoinPk>())
        way->object->Destroy();
}

void autoJoinPk::Join(const std::string& roomname, int32_t Stype)
{
    TagetRoomName = roomname;
    world.Get<Rooms>().Disconnect(Leaving::ForGood);
    if (!above::screens->Open(UIViewName::TEAMBOSS, Stype))
        object->Destroy(); // The screen can't be opened now. Without this component, a later tap on the invitation works again.
}

void autoJoinPk::JoinV2(const std::string& roomname, int32_t Stype)
{
    TagetRoomName = roomname;
    invited()(roomname, Stype);
}

/// Destroys this component when the player is in a room, or after ten seconds.
void autoJoinPk::OnFrame()
{
    constexpr double longest = 10;
    WaitTime += world.clock.Delta();
    if (world.Get<Rooms>().IsInRoom() || WaitTime > longest)
        object->Destroy();
}
