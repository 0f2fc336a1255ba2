#pragma once

#include "core/above/provided.h"
#include "platform/any.h"
#include "platform/transform.h"

#include <functional>
#include <string>

struct NpcMissionVO;

namespace above {

/// The town around the screens, and the character that represents the player there. The folder `town` provides it; features call its
/// classes directly.
class Town {
public:
    virtual ~Town() = default;
    using Arrived = std::function<void(const Ptr<NpcMissionVO>& talk)>;

    /// Returns the player's character, or null outside of towns.
    virtual Ref<Transform> Player() { return nullptr; }
    /// Stops the character, for example because a screen opens.
    virtual void StopPlayer() { }
    /// Lets the character walk to the exit to the stages, and calls `arrived` there, or at once if there is no such exit. If the player
    /// moves the character meanwhile, `arrived` isn't called. Only a walk for a mission, which has a `talk`, goes on after the films of the
    /// towns on its way.
    virtual void WalkToStages(const Ptr<NpcMissionVO>& talk, Arrived arrived) { arrived(talk); }
    /// Lets the character walk to an NPC in the same way, even into another town.
    virtual void WalkToNpc(int32_t /*npc*/, const Ptr<NpcMissionVO>& talk, Arrived arrived) { arrived(talk); }
    /// Opens the window for a talk, which is a NpcMissionVO or a Base_npc. If it is open already, it shows this talk.
    virtual void Talk(Any /*talk*/) { }
    /// Talks to the person beside the character, if there is one.
    virtual void TalkToNeighbour() { }
    /// Whether the character walks somewhere by itself.
    virtual bool IsOnItsWay() { return false; }
    /// Stores where the character stands, for the return from a battle.
    virtual void KeepPlace() { }
    /// Deletes that place, so that the character will stand where players arrive.
    virtual void ForgetPlace() { }

    virtual void ShowJoystick(bool /*isShown*/) { }
    /// Shows the town, or hides it while a screen covers it. With `staysInPlace`, the character then stands where it was.
    virtual void Show(bool /*isShown*/, bool /*staysInPlace*/) { }
    /// Hides the other players until ShowOthers is called with the same name of a screen.
    virtual void HideOthers(const std::string& /*view*/) { }
    virtual void ShowOthers(const std::string& /*view*/) { }
    /// Removes the ControllerNode of a screen, which would hide the other players until the screen is destroyed.
    virtual void Unmark(GameObject& /*screen*/) { }
};

inline constinit Provided<Town> town;

}
