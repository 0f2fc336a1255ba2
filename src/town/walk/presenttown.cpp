#include "core/above/town.h"
#include "town/scene/controllernode.h"
#include "town/scene/controllerscene.h"
#include "town/scene/localrolecreater.h"
#include "town/scene/towncontroller.h"
#include "town/talk/npctalk.h"
#include "ui/mainscreen/mainbuttons.h"

using Quorl2::Walk::ControllerNode;
using Quorl2::Walk::LocalRoleCreater;
using Town::Town_Controller;

namespace {

/// What the layers below do with the town.
class PresentTown : public above::Town {
public:
    Ref<Transform> Player() override { return LocalRoleCreater::role; }
    void StopPlayer() override { LocalRoleCreater::stopUserRole(); }
    void WalkToStages(const Ptr<NpcMissionVO>& talk, Arrived arrived) override
    {
        LocalRoleCreater::gotoNpc(LocalRoleCreater::npcCopy, talk, std::move(arrived));
    }
    void WalkToNpc(int32_t npc, const Ptr<NpcMissionVO>& talk, Arrived arrived) override
    {
        LocalRoleCreater::gotoNpc(std::to_string(npc), talk, std::move(arrived));
    }
    void Talk(Any talk) override { NpcTalkV2::Open(std::move(talk)); }
    void TalkToNeighbour() override { MainMenuNpcTalkBtn::Talk(); }
    bool IsOnItsWay() override { return LocalRoleCreater::IsOnItsWay(); }
    void KeepPlace() override { LocalRoleCreater::SavePos(/*isClear=*/false); }
    void ForgetPlace() override { LocalRoleCreater::SavePos(/*isClear=*/true); }

    void ShowJoystick(bool isShown) override { Town_Controller::SetJoystickActive(isShown); }
    void Show(bool isShown, bool staysInPlace) override
    {
        if (const auto scene = ControllerScene::instance())
            scene->setShowHideScene(isShown, staysInPlace);
    }
    void HideOthers(const std::string& view) override { ControllerNode::onOpenUI(view); }
    void ShowOthers(const std::string& view) override { ControllerNode::onCloseUI(view); }
    void Unmark(GameObject& screen) override
    {
        if (const auto node = screen.Find<ControllerNode>())
            node->Destroy(When::Now);
    }
};

const bool registered = above::town.Provide<PresentTown>();

}
