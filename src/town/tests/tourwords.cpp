#include "platform/stage/set.h"
#include "testing/run.h"
#include "ui/common/persons/personname.h"

namespace {

/// Taps somebody in town.
void Tap(tour::Run& run, const tour::Args& args)
{
    Client& client = run.TheClient();
    const Ref<stage::Set> town = client.world.Find<stage::Set>();
    if (!town)
        throw std::runtime_error("this is no town; " + run.Shown());
    const std::vector<std::string> names = run.Meant(args[0]);
    std::string others;
    for (const auto& name : town->object->FindAll<PersonName>()) {
        const std::string& text = name->text;
        others += (others.empty() ? "" : ", ") + text;
        if (std::ranges::none_of(names, [&](const std::string& each) { return text == each || text == "[" + each + "]"; }))
            continue;
        const glm::vec3 at = town->Seen().OnScreen(name->transform->WorldPosition() + glm::vec3(0, 0.8f, 0));
        run.TheUi().Down(0, { at.x, at.y });
        client.Pass(0.05);
        run.TheUi().Up(0, { at.x, at.y });
        return;
    }
    throw std::runtime_error("there are only " + others);
}

/// Waits until a talk begins, and taps through it until it ends.
void Listen(tour::Run& run, const tour::Args& args)
{
    const auto window = [&run] { return run.TheUi().Find("PlotTalk") ? "PlotTalk" : "NpcTalkV2"; };
    const auto talks = [&run, &window] { return bool(run.TheUi().Find(window())); };
    run.Until(talks, args.Number(0, 60), [&run] { return "nobody talks; " + run.Shown(); });
    for (int i = 0; i < 60 && talks(); ++i) {
        run.TheClient().Pass(0.8);
        if (run.TheUi().Find("option0")) { // there are several awards to choose from
            run.Click("option0");
            run.Click("btn_Go");
        } else if (talks()) {
            run.Click(window());
        }
    }
    if (talks())
        throw std::runtime_error("the talk has no end; " + run.Shown());
}

const tour::Words words {
    { "tap NAME", "touches somebody in town", Tap },
    { "listen [SECONDS]", "waits until somebody in town talks, and listens to the end; of several awards it takes the first", Listen },
};

}
