#pragma once

#include "platform/transform.h"

#include <functional>
#include <optional>

class PersonModel;
struct NpcMissionVO;

namespace Town {
class Town_MoveControl;
}

namespace Quorl2::Walk {

class NPCCtrl;
class RoleBorn;

/// Creates the character that represents the player in town, and puts it at its last position or at the portal where it arrives. It can
/// also walk to an NPC by itself, even through other towns.
class LocalRoleCreater : public Component {
public:
    struct Place {
        glm::vec3 position { 0 };
        glm::quat rotation { 1, 0, 0, 0 };
        std::string scene {}; // the scene to which the position belongs; empty for positions that aren't stored
    };

    /// Returns the instance of the loaded town, or null.
    static Ref<LocalRoleCreater> singleton();

    // The player's character

    const Ref<PersonModel>& UserRole() const { return userRole_; }
    const Ref<Town::Town_MoveControl>& Mover() const { return mover_; }
    /// Sends the character's position to the other players in the town again.
    static void initNode();
    /// Stops the player's character, for example because a screen opens. A walk to an NPC ends as well, unless it leads to another town
    /// for a mission.
    static void stopUserRole();
    /// Goes through a portal to the point with that name in another town. A walk to an NPC for a mission continues there.
    static void Travel(const std::string& town, const std::string& point);
    /// Continues the walk to an NPC, if one is under way. Called when the new town is visible and its cutscene is over.
    static void OnArrived();
    /// Stores the character's position for the return from a battle. With `isClear`, deletes the stored position instead.
    static void SavePos(bool isClear);
    /// Returns the position as the server stores it: "1.5|0|-3|0|90|0|scene_1".
    static std::string PlaceText(const Place& place, std::string_view scene);
    /// Reads a position from the server. Returns nothing if the text is incomplete, belongs to another scene than `scene`, or names a
    /// place far below the ground. Throws if a number in it is invalid.
    static std::optional<Place> ReadPlace(std::string_view text, std::string_view scene);
    /// If the character stands in the entrance to the stages, puts it one step before the entrance, facing the town. Called when the player
    /// comes back from the stages' screen.
    void setRolePos();

    // A new player's arrival in a town is shown by a cutscene, which calls these functions: `Do "SendMessage(Morning,Roles)"`. The town
    // becomes visible again when the cutscene ends, even if that was stopped or has failed.

    /// Moves the character to the object named "Novice", and hides the character, the passers-by and the town's camera. `arrived` is called
    /// when they are visible again.
    void sceneMorning(std::function<void()> arrived);
    /// Does the same as sceneMorning, but only in the second town.
    void sceneTwo(std::function<void()> arrived);
    /// Leaves the first town: hides it and the user interface, and loads the second town after the cutscene. That town then begins with
    /// sceneTwo.
    void sceneChange();
    /// Shows the character, the passers-by and the town's camera again.
    void setNoviceRole();
    /// Does the same as setNoviceRole for the second town, where the character has to turn round.
    void setNoviceRoleSceneT();
    static inline bool isActiveSceneTwo = false; // whether a new player is on the way from the first town to the second one

    // NPCs

    using Arrived = std::function<void(const Ptr<NpcMissionVO>& talk)>;
    /// Lets the character walk to the NPC with this id ("nid"), even into another town, and calls `arrived` there. If the player moves the
    /// character meanwhile, the walk is cancelled and `arrived` isn't called. If no town has such an NPC, `arrived` is called at once.
    static void gotoNpc(const std::string& npcId, Ptr<NpcMissionVO> talk = {}, Arrived arrived = {});
    static void clearNpcData();
    /// Continues a walk that gotoNpc has begun: to the NPC if it is in this town, otherwise to the portal that leads there. Does nothing
    /// without such a walk.
    void GoOn();
    /// Returns whether a walk begun by gotoNpc is under way.
    static bool IsOnItsWay();
    /// Returns the NPC of this town with this id, or null.
    Ref<NPCCtrl> GetNpc(std::string_view npcId) const;
    /// Returns the NPC next to whom the character stands, or null.
    Ref<NPCCtrl> GetNpcTriggerEnter() const;

    /// The transform of the player's character, or null outside of towns.
    static inline Ref<Transform> role;
    static inline std::optional<Place> place; // where the character stood before a battle, as stored by SavePos
    static inline std::string npcCopy; // the id of the NPC at this town's exit to the stages
    static inline std::string TargetBornPosName; // the name of the point where the character arrives through a portal

private:
    void OnCreate() override;
    void OnStart() override;

    static void Arrive();
    void Refresh();
    Place StartPlace() const;
    void Morning() { sceneMorning({}); }
    Routine StageNovice();
    Routine GoToSceneTwo();
    void HideTown();
    void ShowTown();

    Ref<PersonModel> userRole_;
    Ref<Town::Town_MoveControl> mover_;
    std::string ride_;
    std::function<void()> noviceCallBack;
    Ref<GameObject> mainCamera_; // the town's camera
};

}
