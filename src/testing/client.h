#pragma once

#include "assets/packs/sourcepacks.h"
#include "core/theworld.h"
#include "platform/sheet.h"
#include "platform/ui/ui.h"
#include "servers/local.h"

/// A client whose time is advanced by calls, with all content of the source tree, and with the local servers in the same process and on the
/// same clock. Tests, tours and pictures use it.
class Client {
public:
    struct Settings {
        server::Local::Settings servers {};
        /// The folder for what the device stores, such as preferences. If it is empty, the data is lost together with the client.
        std::filesystem::path folder {};
        /// Built packs (see tools/pack). The client starts with those that come with the program, and downloads the others from the server,
        /// as players do. If this is empty, it has all content of the source tree from the start.
        std::filesystem::path packs {};
        float width = Sheet::Width, height = Sheet::Height;
        /// The configuration file of other servers (see serversettings.h). They run in real time, so this client does, too.
        std::filesystem::path remote {};
        /// Opens fonts faster, for tests that check texts but no pictures.
        bool hasPlainFonts = true;
        /// Starts without content and screens, for tests of how these are loaded.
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
    /// Ends the game as the program does when its window is closed.
    ~Client();

    /// Lets game time pass, frame by frame. It stands still while a reply from the server or a load is outstanding.
    void Pass(double seconds, double frame = 0.02);
    /// Lets game time pass until the condition is true, or for `atMost` seconds. Returns whether the condition is true.
    bool PassUntil(const std::function<bool()>& condition, double atMost = 30);
    /// Waits for outstanding replies and loads, without letting game time pass.
    void Settle();

    /// Does what the login screen does, for tests without screens: logs in to an account, which is created if it is missing, and gets the
    /// address of the game server.
    void SignIn(const std::string& account);
    /// Connects to the game server with the account of `SignIn`. Returns whether that worked.
    bool Connect();

private:
    std::optional<RunningWorld> running_; // outlives the world, whose objects still use it in their destructors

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
