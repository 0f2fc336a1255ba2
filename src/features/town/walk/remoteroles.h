#pragma once

#include "features/town/model/walkserverapi.h"

#include <map>

class PersonModel;

namespace walk {
class Agent;
}

namespace Quorl2::Walk::Net {

/// Another player in town. It goes to where the server has seen that player last.
class RemoteRoleCtrl : public Component {
public:
    void RecvMoveData(const WalkData& record);
    /// Plays an action such as "C4".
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
    int32_t still_ = 0; // physics steps since it arrived
    bool isPlaced_ = false;
    bool isRunning_ = true; // so that a new one begins by standing still

    static constexpr float minMoveSpeed = 5; // when none is known
};

/// The other players of a town: `<Quorl2.Walk.Net.RemoteRoleCreater/>` on the object that holds them.
class RemoteRoleCreater : public RemoteRoles {
public:
    void RecvMove(const WalkData& record) override;
    void Delete(const std::string& uid) override;
    void DeleteAll() override;
    void HideAll() override { ShowHide(false); }
    void ShowAll() override { ShowHide(true); }
    /// Those who stand there on the screen, the nearest first.
    std::vector<Ref<RemoteRoleCtrl>> At(glm::vec2 sheet) const;

private:
    void OnCreate() override { WalkServerAPI::InitEventListener(*this); }
    void OnDestroy() override { WalkServerAPI::CleanEventListener(); }
    void ShowHide(bool isShown);

    std::map<std::string, Ref<RemoteRoleCtrl>> objects_; // by uid
    bool isHideAll_ = false;
};

}
