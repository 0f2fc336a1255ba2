#include "boot/program/serversettings.h"
#include "platform/store/folder.h"
#include "testing/game.h"
#include "testing/players.h"
#include "tools/pack/build.h"

#include <unistd.h>

#include <spawn.h>
#include <sys/wait.h>

#include <csignal>
#include <fstream>
#include <regex>

namespace {

json::object GoodSettings()
{
    return { { "worldIP", "127.0.0.1" }, { "worldPort", 6001 }, { "requestEnterURL", "http://localhost/a" },
        { "requestDownloadURL", "http://localhost/b" }, { "authURL", "https://localhost/c" }, { "payURL", "https://localhost/d" },
        { "token", MsgCoder::token }, { "publicKey", MsgCoder::publicKey } };
}

std::filesystem::path BuildFolder() { return std::filesystem::read_symlink("/proc/self/exe").parent_path(); }

/// A process that ends with this object.
class Process {
public:
    Process(std::vector<std::string> words, std::vector<std::string> more)
    {
        std::vector<std::string> environment(std::move(more));
        for (char** each = environ; *each; ++each)
            environment.emplace_back(*each);
        // Without an id, the destructor would end this test's whole process group.
        if (posix_spawn(&id_, words.front().c_str(), nullptr, nullptr, Pointers(words).data(), Pointers(environment).data()) != 0)
            throw std::runtime_error("can't start " + words.front());
    }
    ~Process() { End(SIGKILL); }
    void End(int signal)
    {
        if (const pid_t id = std::exchange(id_, 0); id > 0 && kill(id, signal) == 0)
            waitpid(id, nullptr, 0);
    }

private:
    static std::vector<char*> Pointers(std::vector<std::string>& words)
    {
        std::vector<char*> pointers;
        for (std::string& word : words)
            pointers.push_back(word.data());
        pointers.push_back(nullptr);
        return pointers;
    }

    pid_t id_ = 0;
};

}

TEST_F(GameTest, WrongServerSettingsAreNamed)
{
    MsgCoder::ReadKeys();
    const auto file = std::filesystem::temp_directory_path() / "servers.json";
    const auto error = [&](const json::object& settings) -> std::string {
        store::Replace(file, json::serialize(settings));
        try {
            UseServers(file);
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    };
    EXPECT_EQ(error(GoodSettings()), "");
    const std::tuple<const char*, json::value, const char*> cases[] {
        { "worldIP", nullptr, "the setting \"worldIP\" must be a text" },
        { "worldPort", 70'000, "the setting \"worldPort\" must be a whole number from 1 to 65535" },
        { "authURL", "ftp://localhost", "the setting \"authURL\" must begin with http:// or https://" },
        { "authURL", "https:///localhost", "the setting \"authURL\" must name a host" },
        { "wordIP", "localhost", "there is no setting \"wordIP\"" },
    };
    for (const auto& [name, value, expected] : cases) {
        json::object wrong = GoodSettings();
        wrong[name] = value;
        EXPECT_EQ(error(wrong), fmt::format("{}: {}", file.string(), expected));
    }
    json::object missing = GoodSettings();
    missing.erase("token");
    EXPECT_EQ(error(missing), fmt::format("{}: the setting \"token\" is missing", file.string()));
}

/// It becomes a folder, in which the game keeps the passwords for these servers.
TEST_F(GameTest, ServersAreNamedByAllTheirAddresses)
{
    const auto file = std::filesystem::temp_directory_path() / "named-servers.json";
    const auto name = [&](const char* setting, const json::value& value) {
        json::object settings = GoodSettings();
        settings[setting] = value;
        store::Replace(file, json::serialize(settings));
        return NameOfServers(file);
    };
    EXPECT_EQ(name("worldPort", 6001), "127.0.0.1:6001,localhost");
    EXPECT_EQ(name("authURL", "https://friend@example.org:81/localhost"), "127.0.0.1:6001,example.org:81,localhost");
    EXPECT_TRUE(name("worldIP", "../../device").starts_with(".._.._device:6001,localhost,"));
    EXPECT_NE(name("authURL", "https://灯笼.example"), name("authURL", "https://码头.example")) << "others would get the passwords";
    EXPECT_EQ(name("roomnetIP", "example.org"), "127.0.0.1:6001,example.org,localhost");
    const size_t longest = 255;
    EXPECT_LE(name("worldIP", json::string(300, 'a')).size(), longest);
}

/// The program as players unpack it, with its content and the file of their world beside it; without a display.
TEST(ClientProgram, LogsInAtTheServersOfTheFileBesideIt)
{
    const auto folder = BuildFolder() / "client-program"; // another disk can't have links to the program
    std::filesystem::remove_all(folder);
    BuildPacks(BuildFolder().parent_path() / "content");
    server::Local::Settings settings { .players = folder / "servers", .content = BuildFolder().parent_path() / "content/AssetBundles" };
    std::filesystem::create_directories(folder / "device");
    std::filesystem::create_hard_link(BuildFolder() / "client", folder / "client");
    std::filesystem::create_directory_symlink(BuildFolder().parent_path() / "content", folder / "content");
    {
        Client first({ .servers = settings, .folder = folder / "device" }); // leaves a login on the device
        settings.web = first.servers.web.Port();
        settings.world = first.servers.world.Port();
        settings.game = first.servers.game.Port();
        MsgCoder::ReadKeys();
        tour::KeepLogin(first.servers, "known");
    }
    server::Local local([] { return std::time(nullptr); }, settings);
    json::object servers = local.ClientSettings();
    servers["token"] = MsgCoder::token;
    servers["publicKey"] = MsgCoder::publicKey;
    store::Replace(folder / "client.json", json::serialize(servers));
    using Words = std::vector<std::string>;
    const Words command { folder / "client", "--folder", folder };
    const Words environment { "SDL_VIDEODRIVER=offscreen", "SDL_AUDIODRIVER=dummy" };
    std::optional<Process> client(std::in_place, command, environment);
    const auto hasAsked = [&] { return std::ranges::find(local.asked, "World.servers") != local.asked.end(); };
    for (int i = 0; i < 12'000 && !hasAsked(); ++i) { // two minutes: a busy machine is slow to start it
        local.Poll();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_TRUE(hasAsked());

    client->End(SIGSEGV);
    const auto sign = folder / "device/crashed";
    ASSERT_TRUE(std::filesystem::exists(sign));
    const std::string log = store::ReadAll(folder / "device/logs" / store::ReadAll(sign));
    EXPECT_TRUE(std::regex_search(log, std::regex("The game has crashed.*, build [0-9a-f]+,")));
    EXPECT_NE(log.find("client(+0x"), log.npos) << log;
    client.emplace(command, environment);
    for (int i = 0; i < 12'000 && std::filesystem::exists(sign); ++i) // the next start reads it
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_FALSE(std::filesystem::exists(sign));

    std::filesystem::rename(folder / "client.json", folder / "client(1).json"); // as browsers name the second download
    client.emplace(command, environment);
    const auto hasSaid = [&] {
        return std::ranges::any_of(std::filesystem::directory_iterator(folder / "device/logs"),
            [](const auto& log) { return store::ReadAll(log.path()).find("The file client.json is missing") != std::string::npos; });
    };
    for (int i = 0; i < 12'000 && !hasSaid(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_TRUE(hasSaid());
    client.reset();
    std::filesystem::remove_all(folder);
}
