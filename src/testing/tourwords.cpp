#include "testing/tourwords.h"

#include "core/globaldata.h"
#include "core/scenes.h"
#include "data/ports/dataport.h"
#include "data/records/item.h"
#include "features/gems-items/model/itemport.h"
#include "net/socketcontroller.h"
#include "testing/leftovers.h"
#include "testing/players.h"
#include "platform/ui/templates.h"
#include "platform/values/numbers.h"
#include "tools/pack/build.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewmanager.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <random>

namespace tour {

namespace {

using Words = std::vector<std::string>;

double Number(const Words& words, size_t index, double usual) { return index < words.size() ? values::ParseDouble(words[index]) : usual; }

std::string Shown(Run& run) { return run.Shown(); }

void Wait(Run& run, const Words& words)
{
    const auto shows = [&] { return run.TheUi().Find(words[1]) && !UIViewManager::instance().IsMoving(); };
    if (!run.TheClient().PassUntil(shows, Number(words, 2, 30)))
        throw std::runtime_error(Shown(run));
}

void See(Run& run, const Words& words)
{
    const auto text = [&] { return run.TheUi().Find(words[1]) ? run.TheUi().TextOf(words[1]) : ""; };
    const auto isThere = [&] { return run.TheUi().Find(words[1]) && (words.size() < 3 || text().find(words[2]) != std::string::npos); };
    if (!run.TheClient().PassUntil(isThere, 5))
        throw std::runtime_error(run.TheUi().Find(words[1]) ? fmt::format("it says \"{}\"", text()) : "it does not show; " + Shown(run));
}

void Gone(Run& run, const Words& words)
{
    if (!run.TheClient().PassUntil([&] { return !run.TheUi().Find(words[1]); }, 2))
        throw std::runtime_error("it still shows");
}

/// The game refuses a second opening within a moment, and views move for a while.
void Settle(Run& run)
{
    run.TheClient().Pass(0.12);
    run.TheClient().PassUntil([] { return !UIViewManager::instance().IsMoving(); }, 5);
    run.TheClient().Pass(0.1);
}

/// An award text, or the number of a thing in the player's bag.
Any DataOf(const std::string& word)
{
    if (word.find(':') != word.npos)
        return word;
    const Ptr<User_item> held = DataPort::item->GetUserBag(values::ParseInt(word));
    return held ? held : throw std::runtime_error("the player has none of these");
}

void Open(Run& run, const Words& words)
{
    Settle(run);
    if (!MainController::OpenUI(words[1], { .data = words.size() > 2 ? DataOf(words[2]) : Any() }))
        throw std::runtime_error("the game refuses to open it");
    Wait(run, { "wait", words[1], "5" });
}

void Clean(Run& run, const Words&)
{
    const std::string before = run.before.empty() ? Leftovers(run.TheClient()) : run.before;
    if (!run.TheClient().PassUntil([&] { return Leftovers(run.TheClient()) == before; }, 3))
        throw std::runtime_error(fmt::format("there are {}; before there were {}", Leftovers(run.TheClient()), before));
    run.before = before;
}

void Sent(Run& run, const Words& words)
{
    auto& asked = run.TheClient().servers.asked;
    run.TheClient().Settle();
    const Words since = std::exchange(asked, {});
    if (std::ranges::find(since, words[1]) == since.end())
        throw std::runtime_error(since.empty() ? "nothing was sent" : fmt::format("sent were {}", fmt::join(since, ", ")));
}

const server::Answers gifts { { "Testing.give", [](server::Player& player, const json::object& wish) -> json::object {
                                   return { { "addWards", player.Give(json::value_to<std::string>(wish.at("awards"))) } };
                               } } };

void Give(Run& run, const Words& words)
{
    SocketController::api("Testing.give", { { "awards", words[1] } }, [awards = words[1]](auto&) { TipPort::ViewAwardList(awards); });
    run.TheClient().Settle();
}

/// Once in a run of the program.
void UsePacks(Run& run, const Words&)
{
    struct Packs {
        Packs() { BuildPacks(folder); }
        ~Packs()
        {
            std::error_code ignored;
            std::filesystem::remove_all(folder, ignored);
        }
        const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("packs-{}", getpid());
    };
    static const Packs packs;
    run.packs = packs.folder;
}

void SetLink(server::Link& link, const std::string& state)
{
    if (std::exchange(link.isSilent, state == "silent") || state == "broken")
        link.Break(); // what found no answer is asked again
    if (state == "slow")
        link.holdsBack = true;
    else
        link.LetGo();
    if (state == "away")
        link.Shut();
    else if (!link.IsOpen())
        link.Open();
}

void Server(Run& run, const Words& words)
{
    server::Local& servers = run.TheClient().servers;
    if (words[1] == "game" || words[1] == "world")
        return SetLink(words[1] == "game" ? servers.game : servers.world, words[2]);
    const std::map<std::string, http::Fault> faults { { "silent", http::Fault::Silent }, { "broken", http::Fault::Broken },
        { "failing", http::Fault::Failing }, { "well", http::Fault::None } };
    servers.web.faults["/" + words[1]] = faults.at(words[2]);
}

/// Some show little, because nobody tells them what to show.
void ShootScreens(Run& run, const Words& words)
{
    if (run.settings.pictures.empty())
        return;
    std::filesystem::create_directories(run.settings.pictures / words[1]);
    for (const std::string& name : templates.NamesOf<UIView>()) {
        const bool isOpened = !UIViewManager::HasPanelActiv(name);
        if (isOpened)
            UIViewSwitcher::LoadToState(MainController::ContainerNormal(), name, ViewState::Show);
        run.TheClient().Pass(1);
        run.Shoot(words[1] + "/" + name + ".png");
        if (isOpened)
            MainController::CloseUI(name);
        Settle(run);
    }
}

/// Someone who presses whatever is there, with two fingers and the back key.
void Wander(Run& run, const Words& words)
{
    std::mt19937 dice(uint32_t(Number(words, 2, 1)));
    const auto upTo = [&](double most) { return float(dice() % 10'000) / 10'000 * float(most); };
    Client& client = run.TheClient();
    const double end = client.world.clock.RealNow() + Number(words, 1, 0);
    while (client.world.clock.RealNow() < end) {
        Ui& ui = run.TheUi();
        const int finger = int(dice() % 2);
        const glm::vec2 at { upTo(ui.Place().w), upTo(ui.Place().h) };
        ui.Down(finger, at);
        client.Pass(upTo(0.15));
        if (dice() % 4 == 0) {
            ui.Move(finger, at + glm::vec2(upTo(400) - 200, upTo(400) - 200));
            client.Pass(upTo(0.2));
        }
        if (dice() % 8 != 0)
            ui.Up(finger, at);
        client.Pass(upTo(0.4));
        if (dice() % 12 == 0)
            ui.Pressed(Key::Back);
    }
    for (const int finger : { 0, 1 })
        run.TheUi().Up(finger, {});
}

}

const std::map<std::string, Word>& AllWords()
{
    static const std::map<std::string, Word> words {
        { "packs", { 0, 0, UsePacks } },
        { "player", { 1, 1, [](Run& run, const Words& words) { Enter(run, words[1]); } } },
        { "restart",
            { 0, 0,
                [](Run& run, const Words&) {
                    run.Start();
                    OpenStartScene(run.TheClient());
                } } },
        { "wait", { 1, 2, Wait } },
        { "see", { 1, 2, See } },
        { "gone", { 1, 1, Gone } },
        { "open", { 1, 2, Open } },
        { "close",
            { 1, 1,
                [](Run& run, const Words& words) {
                    MainController::CloseUI(words[1]);
                    Settle(run);
                } } },
        { "back",
            { 0, 0,
                [](Run& run, const Words&) {
                    run.TheUi().Pressed(Key::Back);
                    Settle(run);
                } } },
        { "click", { 1, 1, [](Run& run, const Words& words) { run.Click(words[1]); } } },
        { "hold", { 1, 2, [](Run& run, const Words& words) { run.TheUi().LongPress(words[1], Number(words, 2, 1)); } } },
        { "drag",
            { 3, 3, [](Run& run, const Words& words) { run.TheUi().Drag(words[1], { Number(words, 2, 0), Number(words, 3, 0) }); } } },
        { "type",
            { 2, 2,
                [](Run& run, const Words& words) {
                    run.Click(words[1]);
                    run.TheUi().Type(words[1], words[2]);
                } } },
        { "clean", { 0, 0, Clean } },
        { "given", { 1, 1, Give } },
        { "sent", { 1, 1, Sent } },
        { "step", { 1, 1, [](Run& run, const Words& words) { run.TheClient().Pass(Number(words, 1, 0)); } } },
        { "scene",
            { 1, 1,
                [](Run& run, const Words& words) {
                    run.TheClient().world.Get<Scenes>().Load(words[1]);
                    Settle(run);
                } } },
        { "shot", { 1, 1, [](Run& run, const Words& words) { run.Shoot(words[1]); } } },
        { "screens", { 1, 1, ShootScreens } },
        { "language", { 1, 1, [](Run&, const Words& words) { GlobalData::I()->ChooseLanguage(words[1]); } } },
        { "wander", { 1, 2, Wander } },
        { "server", { 2, 2, Server } },
    };
    return words;
}

}
