#include "town/scene/controllernode.h"

#include "core/theworld.h"
#include "town/scene/localrolecreater.h"
#include "town/walk/crowd.h"
#include "town/walk/walkserverapi.h"

#include <set>

DESCRIBE(Quorl2::Walk::ControllerNode)

namespace Quorl2::Walk {

namespace {

std::set<uint32_t> open, ordinary; // object ids of the open screens; `ordinary` has no tutorials
std::set<std::string> named; // the screens for which onOpenUI was called
const bool registered = OnFreshStart([] {
    open.clear();
    ordinary.clear();
    named.clear();
});

/// Shows other players and passers-by again when no screen is open except tutorials and those in `named`.
void Restore()
{
    if (!ordinary.empty())
        return;
    LocalRoleCreater::initNode();
    Net::WalkServerAPI::ShowRemotes();
    NPCCreater::Show();
}

}

bool ControllerNode::inUI() { return !open.empty() || !named.empty(); }

void ControllerNode::onOpenUI(const std::string& name)
{
    named.insert(name);
    Net::WalkServerAPI::HideRemotes();
}

void ControllerNode::onCloseUI(const std::string& name)
{
    named.erase(name);
    Restore();
}

void ControllerNode::CloseAll() { named.clear(); }

bool ControllerNode::IsTown() const { return object->name.starts_with("scene_"); }
bool ControllerNode::IsTutorial() const { return object->name.starts_with("Tutorial"); }

/// Hides the other players while the screen is open, and also the passers-by unless the screen is a tutorial.
void ControllerNode::OnCreate()
{
    if (IsTown())
        return;
    Net::WalkServerAPI::HideRemotes();
    if (!IsTutorial())
        NPCCreater::Hide();
}

void ControllerNode::OnEnable()
{
    if (IsTown())
        return;
    open.insert(object->Id());
    if (!IsTutorial())
        ordinary.insert(object->Id());
}

/// Other players stay hidden, as the screen may be enabled again in a moment. OnDestroy shows them.
void ControllerNode::OnDisable()
{
    open.erase(object->Id());
    ordinary.erase(object->Id());
}

void ControllerNode::OnDestroy()
{
    if (!IsTown())
        Restore();
}

}
