/*
 * Gives test tours the word "tap", which finds a figure by its shown name and briefly presses the
 * screen there. An unknown name fails with a list of those present.
 */
#include "platform/stage/set.h"
#include "testing/run.h"
#include "ui/common/persons/personname.h"

namespace {

/// A short touch of somebody in town.
void Tap(tour::Run& run, const tour::Args& args)
{
    Client& client = run.TheClient();
    const Ref<stage::Set> town = client.world.Find<stage::Set>();
    if (!town)
        throw std::runtime_error("this is no town; " + run.Shown());
    std::string others;
    for (const auto& name : town->object->FindAll<PersonName>()) {
        const std::string& text = name->text;
        others += (others.empty() ? "" : ", ") + text;
        if (text != args[0])
            continue;
        // Raised by the same 0.8 as in TownWalk::Go, so the touch hits the middle of a townsman's
        // reach.
        const glm::vec3 at = town->Seen().OnScreen(name->transform->WorldPosition() + glm::vec3(0, 0.8f, 0));
        run.TheUi().Down(0, { at.x, at.y });
        client.Pass(0.05);
        run.TheUi().Up(0, { at.x, at.y });
        return;
    }
    throw std::runtime_error("there are only " + others);
}

const tour::Words words { { "tap NAME", "touches somebody in town", Tap } };

}
