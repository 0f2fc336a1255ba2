#pragma once

#include "town/walk/walkserverapi.h"

#include <map>

class PersonModel;

namespace walk {
class Agent;
}

namespace Quorl2::Walk::Net {

/// Another player's character in town. It walks to the position that the server has sent last.
class RemoteRoleCtrl : public Component {
public:
    /// Shows another player's new position and looks. A `ride` or `dress` of "0" means that it hasn't changed.
    void RecvMoveData(const WalkData& record);
    /// Stops the character and plays one of the actions "C0" to "C4" (see PersonModel).
    void ACT(const std::string& command);
    const WalkData& Data() const { return data_; }

private:
    void OnEnable() override;
    void OnStep() override;
    void ShowRide();
    void ShowLooks();
    bool IsWalker() const;
    glm::vec3 NextCorner();

    Ref<PersonModel> person_;
    Ref<walk::Agent> agent_;
    glm::vec3 walksTo_ { 0 };
    WalkData data_;
    float lastMoveSpeed_ = 0;
    int32_t still_ = 0; // the number of physics steps for which the character has stood still
    bool isPlaced_ = false;
    bool isRunning_ = true; // true at first, so that a new character begins with the idle animation

    static constexpr float minMoveSpeed = 5; // in metres per second, used while the player's speed is unknown
};

/// Creates and moves the other players of a town: `<Quorl2.Walk.Net.RemoteRoleCreater/>` on the object that contains them.
class RemoteRoleCreater : public RemoteRoles {
public:
    void RecvMove(const WalkData& record) override;
    void Delete(const std::string& uid) override;
    void DeleteAll() override;
    void HideAll() override { ShowHide(false); }
    void ShowAll() override { ShowHide(true); }
    /// Returns the characters that a touch at this point of the screen hits, the nearest first.
    std::vector<Ref<RemoteRoleCtrl>> At(glm::vec2 sheet) const;

private:
    void OnCreate() override { WalkServerAPI::InitEventListener(*this); }
    void OnDestroy() override { WalkServerAPI::CleanEventListener(); }
    void ShowHide(bool isShown);

    std::map<std::string, Ref<RemoteRoleCtrl>> objects_; // the other players' characters, by player id
    bool isHideAll_ = false;
};

}
