#include "core/gamevo.h"
#include "net/codec/msgcoder.h"
#include "net/socketserver.h"
#include "sdk/uservo.h"
#include "testing/client.h"
#include "testing/picture.h"
#include "ui/framework/maincontroller.h"
#include "ui/framework/uicontroller.h"

int main(int count, char** words)
{
    try {
        onFailure = [](const Failure& f) { fmt::print("! {} {}: {}\n", f.object, f.operation, f.cause); };
        Client client({ .hasPlainFonts = false });
        MsgCoder::ReadKeys();
        GameVO::Port = client.servers.game.Port();
        const json::object login = client.servers.accounts.LogIn("known", "secret");
        UserVO::openid = json::value_to<std::string>(login.at("uid"));
        UserVO::sessionkey = json::value_to<std::string>(login.at("sessionkey"));
        UserVO::zoneid = "1";
        UserVO::zoneName = "Amber Quay";
        bool isThere = false;
        SocketController::connectGame([&](const json::object& event) { isThere = event.at("state").as_bool(); });
        client.PassUntil([&] { return isThere; });
        GameVO::status = GameVO::GameStatus::InGame;
        GameVO::Channels("1,2,3,4,5");
        json::object reply = client.game.Ask("known", "Main.test", {}).reply;
        SocketController::before(reply);
        UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
        client.Pass(0.6);
        Picture picture(*client.ui, Screen::Hidden);
        for (int i = 1; i + 1 < count; i += 2) {
            const std::string what = words[i], arg = words[i + 1];
            if (what == "open") MainController::OpenUI(arg), client.Pass(1);
            if (what == "click") client.ui->Click(arg), client.Pass(1);
            if (what == "shot") picture.Save(arg);
        }
    } catch (const std::exception& e) {
        fmt::print("FAILED {}\n", e.what());
        return 1;
    }
}
