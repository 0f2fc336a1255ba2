#include "testing/players.h"

#include "boot/cover/startscene.h"
#include "core/gamevo.h"
#include "core/prefs.h"
#include "data/base/build.h"
#include "data/base/dataport.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "game/func.h"
#include "platform/http/client.h"
#include "sdk/sdk.h"
#include "testing/ordinarylife.h"
#include "ui/framework/views/uiviewmanager.h"

namespace tour {

namespace {

/// Waits until a view is visible and nothing moves.
void Reach(Run& run, const std::string& view)
{
    if (!run.TheClient().PassUntil([&] { return run.TheUi().Find(view) && !UIViewManager::instance().IsMoving(); }, 60))
        throw std::runtime_error(fmt::format("the game never came to {}: {}", view, run.Shown()));
    run.TheClient().Pass(0.1);
}

/// Creates a player who has already chosen a role. Beginners are led by the tutorial, which ends with step 16.
void MakeRole(Client& client, const std::string& account, int32_t level)
{
    server::Player& player = client.game.Find(account);
    const bool isRaised = account == "raised"; // this player plays from the first level on
    player.FirstLevel(isRaised ? 1 : std::max(level, 1));
    client.game.Ask(player, "Main.test", { { "roleId", 1001 }, { "name", "Anna" } });
    player.Record("user")["teachID"] = account == "beginner" ? 0 : 17;
    if (!isRaised)
        return;
    OrdinaryLife(client.game, player).RaiseTo(level);
    player.Record("user")["oldLv"] = player.Has("lv"); // the celebrations of these levels count as seen
}

/// Goes from the start scene to the town, through the choice of a role if there is none yet.
void GoToTown(Run& run, bool isNew)
{
    Reach(run, "btnEnter");
    if (run.TheUi().Find("Account.Servers")) // a new account has to choose a server
        run.Click("Account.Servers/list[1]");
    run.Click("btnEnter");
    if (isNew) {
        Reach(run, "btnSkipOpening");
        run.Click("btnSkipOpening");
        Reach(run, "btnEnter");
        run.Click("btnEnter");
        Reach(run, "btn_confirm");
        run.Click("btn_confirm");
    }
    Reach(run, "Main");
}

}

json::object LogIn(World& world, const std::string& name)
{
    std::optional<http::Reply> answer;
    const Ref<GameObject> owner = world.Create("login");
    const std::string address = http::Address(
        GameVO::authURL(), { { "api", "User2.login" }, { "username", name }, { "password", std::string(server::Accounts::password) } });
    world.Get<http::Client>().Send({ .address = address }, *owner, [&](const http::Reply& reply) { answer = reply; });
    while (!answer)
        world.Frame(0.01);
    if (!answer->IsGood())
        throw std::runtime_error("the local servers don't answer: " + answer->error);
    json::object login = json::parse(answer->body).as_object();
    if (!login.contains("uid"))
        throw std::runtime_error(
            fmt::format("{} has another password than \"{}\" here. Log in as this account in the window, or give it a new "
                        "password with --password {}",
                name, server::Accounts::password, name));
    return login;
}

void KeepLogin(server::Local& servers, const std::string& name)
{
    KeepLogin(servers.accounts.LogIn(name, std::string(server::Accounts::password)), name);
    servers.players.Find(name).Notes("world")["lastzone"] = "1";
}

void KeepLogin(const json::object& login, const std::string& name)
{
    SDK::addHistory(name, std::string(server::Accounts::password));
    Prefs().Set("OpenId", login.at("uid"));
    Secrets().Set(Func::GetGamePrefsSessionKey(), std::string(login.at("sessionkey").as_string()));
    Prefs().Set("WorldIP", json::value_from(GameVO::WorldIP()));
    Prefs().Set("WorldPort", json::value_from(std::to_string(GameVO::WorldPort())));
}

void OpenStartScene(Client&) { StartScene::Open(); }

void Enter(Run& run, const std::string& player, int32_t level)
{
    if (const auto known = { "known", "known2", "known3", "known4", "known5", "known6", "new", "beginner", "level", "raised", "nobody" };
        std::ranges::find(known, player) == known.end())
        throw std::runtime_error(fmt::format("there is no player \"{}\", only {}", player, fmt::join(known, ", ")));
    const bool isElsewhere = !run.settings.servers.empty(), isMade = player == "beginner" || player == "level" || player == "raised";
    if (isElsewhere && isMade && player != "beginner")
        throw std::runtime_error("this player is made on the tour's own servers: leave out --folder, or begin with \"player new\"");
    const bool isGuided = run.hasPopups;
    run.hasPopups |= player == "beginner";
    run.Start();
    run.hasPopups = isGuided;
    if (isMade && !run.packs.empty())
        tables::UseSource(); // the servers need the tables before the client has downloaded them
    if (isMade && !isElsewhere)
        MakeRole(run.TheClient(), player, level);
    if (player != "nobody" && isElsewhere)
        KeepLogin(LogIn(run.TheClient().world, player), player);
    else if (player != "nobody")
        KeepLogin(run.TheClient().servers, player);
    OpenStartScene(run.TheClient());
    if (player != "nobody")
        GoToTown(run, player == "new");
}

void Enter(Run& run, const json::object& data)
{
    const std::string account = "raised";
    run.Start();
    MakeRole(run.TheClient(), account, 1);
    server::Player& player = run.TheClient().game.Find(account);
    for (const auto& [key, value] : data)
        value.is_array() ? void(player.Rows(key) = value.as_array()) : void(player.Record(key) = value.as_object());
    KeepLogin(run.TheClient().servers, account);
    OpenStartScene(run.TheClient());
    GoToTown(run, false); // false: this player has a role already
}

std::vector<Ptr<User_pet>> Equals(Run& run, size_t count, size_t first)
{
    constexpr int32_t somebody = 200'001;
    json::object card = run.TheClient().game.Find(run.Account()).Card();
    for (json::value& hero : card.at("pets").as_array())
        hero.as_object()["uid"] = somebody;
    card["name"] = "Corvo";
    card["pid"] = somebody;
    const std::vector<Ptr<User_pet>> all = FightPlayerVO(card).listUserPets, own = DataPort::pet->GetUserPetsForFight();
    std::vector<Ptr<User_pet>> team;
    for (size_t i = 0; i < std::min(count, own.size()); ++i) {
        const int32_t hero = own[(first + i) % own.size()]->pid;
        std::ranges::copy_if(all, std::back_inserter(team), [hero](const Ptr<User_pet>& each) { return each->pid == hero; });
    }
    return team;
}

}
