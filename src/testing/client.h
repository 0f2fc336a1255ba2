#pragma once

#include "assets/packs/sourcepacks.h"
#include "core/theworld.h"
#include "platform/sheet.h"
#include "platform/ui/ui.h"
#include "servers/local.h"

/// A client that is stepped by hand, with all content of the source tree, and with the local servers in the same
/// process and on the same clock. Tests, tours and pictures use it.
class Client {
public:
    struct Settings {
        server::Local::Settings servers {};
        /// What the device keeps, such as preferences; without one it goes with the client.
        std::filesystem::path folder {};
        /// Built packs (see tools/pack). The client begins with what comes with the program and fetches the rest from the
        /// server, as players do. Without them it has all content of the source tree from the start.
        std::filesystem::path packs {};
        float width = Sheet::Width, height = Sheet::Height;
        /// The file of other servers (see serversettings.h), which run in real time: so does this client then.
        std::filesystem::path remote {};
        /// Opens fonts quickly, for whoever looks at texts but not at pictures.
        bool hasPlainFonts = true;
        /// Without content and screens, for tests of what brings them.
        bool isBare = false;
    };

    Client()
        : Client(Settings())
    {
    }
    explicit Client(const Settings& settings);
    explicit Client(const server::Local::Settings& servers)
        : Client(Settings { .servers = servers, .isBare = true })
    {
    }
    ~Client();

    /// Game time passes, frame by frame. It stands still while a server owes an answer or something is loaded.
    void Pass(double seconds, double frame = 0.02);
    /// Until it holds, for so many seconds of game time at most; tells whether it does.
    bool PassUntil(const std::function<bool()>& condition, double atMost = 30);
    /// Waits for servers and loads, without game time.
    void Settle();

    /// The login screen's work for tests without screens: an account that is new or known, and the game server's place.
    void SignIn(const std::string& account);
    /// To the game server, as whoever signed in; tells whether it is there.
    bool Connect();

private:
    std::optional<RunningWorld> running_; // outlives the world: what dies with it still asks for it

public:
    World world;
    server::Local servers;
    server::Game& game = servers.players;
    Ref<Ui> ui;

private:
    static server::Local::Settings WithPacks(const Settings& settings);
    void PassReally(double seconds, double frame);
    void LoadContent(const Settings& settings);

    std::optional<sourcepacks::Without> without_;
    bool isRemote_;
};
