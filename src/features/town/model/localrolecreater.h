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

/// Makes the figure that the player walks a town with, puts it where it was or where a portal leads to, and sends it to townsfolk, through
/// other towns if need be.
class LocalRoleCreater : public Component {
public:
    struct Place {
        glm::vec3 position { 0 };
        glm::quat rotation { 1, 0, 0, 0 };
        std::string scene {}; // for one that was noted before a fight
    };

    /// The one of the present town, or null.
    static Ref<LocalRoleCreater> singleton();

    // The figure

    const Ref<PersonModel>& UserRole() const { return userRole_; }
    const Ref<Town::Town_MoveControl>& Mover() const { return mover_; }
    /// Tells the other players of the room again where it stands.
    static void initNode();
    /// Stops the player's figure where it is, for example because a screen opens.
    static void stopUserRole();
    /// Through a portal into another town, to the point of that name there. A walk to somebody for a mission goes on behind it.
    static void Travel(const std::string& town, const std::string& point);
    /// The new town shows, and its film is over.
    static void OnArrived();
    /// Remembers where it stands, for the return from a battle; or forgets it.
    static void SavePos(bool isClear);
    /// The place as the server keeps it: "1.5|0|-3|0|90|0|scene_1".
    static std::string PlaceText(const Place& place, std::string_view scene);
    /// Nothing for a place in another town, and for a text that isn't one.
    static std::optional<Place> ReadPlace(std::string_view text, std::string_view scene);
    /// Back from the stages, it stands before their entrance and looks into the town.
    void setRolePos();

    // A beginner's arrival, which is told by a film: `Do "SendMessage(Morning,Roles)"`. The town comes back at the latest when the film is
    // over, whatever becomes of it.

    /// Takes the figure to the object named "Novice", and hides it, the passers-by and the town's camera. `arrived` is called when they are
    /// back.
    void sceneMorning(std::function<void()> arrived);
    /// The same, but only in the second town.
    void sceneTwo(std::function<void()> arrived);
    /// Leaves the first town: it and the interface are hidden, and when the film is over, the second one begins as by sceneTwo.
    void sceneChange();
    /// Brings all of them back.
    void setNoviceRole();
    /// The same in the second town, where the figure looks the other way.
    void setNoviceRoleSceneT();
    static inline bool isActiveSceneTwo = false; // on the way from the first town to the second one

    // Townsfolk

    using Arrived = std::function<void(const Ptr<NpcMissionVO>& talk)>;
    /// Walks to one of them, by "nid", wherever they are, and calls back there. The player's own steps end that, and then nobody is
    /// called. Somebody who is nowhere has been reached at once.
    static void gotoNpc(const std::string& npcId, Ptr<NpcMissionVO> talk = {}, Arrived arrived = {});
    static void clearNpcData();
    /// The next part of such a way: to somebody of this town, or to the portal that leads on. Does nothing without one.
    void GoOn();
    /// Whether it is on such a way.
    static bool IsOnItsWay();
    Ref<NPCCtrl> GetNpc(std::string_view npcId) const;
    /// The one whom the figure stands beside, or null.
    Ref<NPCCtrl> GetNpcTriggerEnter() const;

    /// The figure's transform; it enters itself.
    static inline Ref<Transform> role;
    static inline std::optional<Place> place;
    static inline std::string npcCopy; // stands at the way out of the town, to the stages
    static inline std::string TargetBornPosName; // the point at which it arrives through a portal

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
    Ref<GameObject> mainCamera_; // of the town
};

}
