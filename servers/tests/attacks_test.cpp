#include "servers/local.h"

#include "core/log.h"
#include "net/codec/frames.h"
#include "platform/inbox.h"

#include <boost/asio.hpp>

#include <gtest/gtest.h>

#include <thread>

// What a hostile client can do to a world, with an honest one beside it that goes on as before.

namespace {

using Steady = std::chrono::steady_clock;
namespace asio = boost::asio;

/// A line that sends anything.
class Raw {
public:
    explicit Raw(uint16_t port)
    {
        boost::system::error_code ignored;
        socket_.connect({ asio::ip::address_v4::loopback(), port }, ignored);
        socket_.non_blocking(true, ignored);
    }
    void Send(std::string_view bytes)
    {
        boost::system::error_code ignored;
        socket_.write_some(asio::buffer(bytes), ignored);
    }
    std::string Read()
    {
        std::string bytes(1 << 16, 0);
        boost::system::error_code error;
        bytes.resize(socket_.read_some(asio::buffer(bytes), error));
        isOpen_ = !error || error == asio::error::would_block;
        return bytes;
    }
    bool IsOpen() const { return isOpen_; }

private:
    asio::io_context context_;
    asio::ip::tcp::socket socket_ { context_ };
    bool isOpen_ = true;
};

class Attacks : public testing::Test {
protected:
    Attacks()
    {
        spdlog::set_level(spdlog::level::off);
        for (const char* name : { "anna", "ben", "cheat" }) {
            const json::object login = servers.accounts.LogIn(name, "secret");
            logins[name] = { { "openid", login.at("uid") }, { "sessionkey", login.at("sessionkey") }, { "zoneid", "1" } };
        }
        thread = std::thread([this] { servers.Run([this] { return !isOver; }); });
    }
    ~Attacks() override
    {
        isOver = true;
        thread.join();
        spdlog::set_level(spdlog::level::info);
    }

    std::string Request(const std::string& name, json::object params = {}, const std::string& who = "cheat")
    {
        if (!who.empty())
            for (const auto& [key, value] : logins.at(who))
                params[key] = value;
        params["sig"] = fmt::format("t_{}", ++count);
        return WriteFrame(WireRequest { name, params }.Write());
    }
    /// Seconds until an honest player has an answer. One whose line breaks connects again, as the game does.
    double Answer(std::unique_ptr<Raw>& line, const char* who)
    {
        const auto begun = Steady::now();
        const auto passed = [](auto since) { return std::chrono::duration<double>(Steady::now() - since).count(); };
        while (passed(begun) < 10) {
            if (!line)
                line = std::make_unique<Raw>(servers.game.Port());
            line->Send(Request("Test.unknown", {}, who));
            for (const auto asked = Steady::now(); passed(asked) < 1;) {
                if (!line->Read().empty())
                    return passed(begun);
                if (!line->IsOpen())
                    break;
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            }
            line.reset();
        }
        return passed(begun);
    }

    std::map<std::string, json::object> logins;
    std::atomic<int> count = 0;
    std::atomic<bool> isOver = false;
    server::Local servers { [] { return 1'000; }, {} };
    std::thread thread;
};

}

TEST_F(Attacks, NobodyElseWaitsLongerThanAMoment)
{
    const std::string many = [this] {
        std::string requests;
        for (int i = 0; i < 60; ++i)
            requests += Request("Main.test", { { "name", "Cheat" }, { "roleId", 1001 } });
        return requests;
    }();
    const std::string long_ = Request("Test.unknown", { { "much", json::array(60'000, 1) } });
    std::vector<std::unique_ptr<Raw>> held;
    const std::vector<std::pair<const char*, std::function<void()>>> attacks {
        { "asks and goes again", [&] { Raw(servers.game.Port()).Send(many); } },
        { "asks at length and goes again", [&] { Raw(servers.game.Port()).Send(long_); } },
        { "connects without a word", [&] { held.push_back(std::make_unique<Raw>(servers.game.Port())); } },
        { "has many lines to the world server",
            [&] {
                held.push_back(std::make_unique<Raw>(servers.world.Port()));
                held.back()->Send(Request("World.servers"));
            } },
        { "posts from a page to the world server",
            [&] { Raw(servers.world.Port()).Send("POST / HTTP/1.1\r\nOrigin: http://example.org\r\n\r\n" + Request("World.servers")); } },
        { "guesses passwords",
            [&] {
                held.push_back(std::make_unique<Raw>(servers.web.Port()));
                held.back()->Send("GET /accounts?api=User2.login&username=anna&password=guess HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n");
            } },
        { "never ends a request",
            [&] {
                held.push_back(std::make_unique<Raw>(servers.web.Port()));
                held.back()->Send("POST /accounts HTTP/1.1\r\nContent-Length: 16000000\r\n\r\n" + std::string(16'000, 'a'));
            } },
    };
    for (const auto& [name, attack] : attacks) {
        std::atomic<bool> goesOn = true;
        std::thread attacker([&] {
            while (goesOn) {
                attack();
                if (held.size() > 500)
                    held.erase(held.begin(), held.begin() + 100);
            }
        });
        std::unique_ptr<Raw> line;
        Answer(line, "anna");
        double longest = 0, newcomers = 0;
        for (const auto begun = Steady::now(); Steady::now() - begun < std::chrono::milliseconds(500);) {
            longest = std::max(longest, Answer(line, "anna"));
            std::unique_ptr<Raw> another;
            newcomers = std::max(newcomers, Answer(another, "ben"));
        }
        goesOn = false;
        attacker.join();
        held.clear();
        EXPECT_LT(longest, 1) << "while somebody " << name;
        EXPECT_LT(newcomers, 3) << "who comes while somebody " << name;
        std::unique_ptr<Raw> another;
        EXPECT_LT(Answer(another, "ben"), 1) << "after somebody " << name;
    }
}
