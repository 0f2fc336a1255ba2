#include "servers/local.h"

#include "core/log.h"
#include "net/codec/frames.h"

#include <boost/asio.hpp>

#include <gtest/gtest.h>

#include <thread>

// What a hostile client can do to a world, with honest ones beside it that go on as before.

namespace {

namespace asio = boost::asio;

/// A line that sends anything.
class Raw {
public:
    explicit Raw(uint16_t port) { socket_.connect({ asio::ip::address_v4::loopback(), port }); }
    Raw& Send(std::string_view bytes)
    {
        boost::system::error_code ignored; // such as when it was cut off
        asio::write(socket_, asio::buffer(bytes), ignored);
        return *this;
    }
    bool HasAnswer()
    {
        boost::system::error_code ignored;
        return socket_.available(ignored) > 0;
    }

private:
    asio::io_context context_;
    asio::ip::tcp::socket socket_ { context_ };
};

class Attacks : public testing::Test {
protected:
    Attacks()
    {
        MsgCoder::token = MsgCoder::publicKey = "abcdef";
        spdlog::set_level(spdlog::level::off);
    }
    ~Attacks() override { spdlog::set_level(spdlog::level::info); }

    std::string Request(const std::string& name, const std::string& who = "cheat", json::object params = {})
    {
        const json::object login
            = who.empty() ? json::object { { "uid", "1" }, { "sessionkey", "" } } : servers.accounts.LogIn(who, "secret");
        params.insert({ { "openid", login.at("uid") }, { "sessionkey", login.at("sessionkey") }, { "zoneid", "1" },
            { "sig", fmt::format("t_{}", ++count) } });
        return WriteFrame(WireRequest { name, params }.Write());
    }
    /// The network's thread has read what was sent. Nothing of it is answered yet.
    static void Arrive() { std::this_thread::sleep_for(std::chrono::milliseconds(300)); }

    int count = 0;
    server::Local servers { [] { return 1'000; }, {} };
};

}

TEST_F(Attacks, NobodyElseWaitsForThem)
{
    struct Attack {
        const char* name;
        uint16_t port;
        size_t lines;
        std::string sent;
        bool goesAgain;
    };
    std::string many, nobodys;
    for (int i = 0; i < 60; ++i) {
        many += Request("Test.attack");
        nobodys += Request("Test.attack", "");
    }
    const std::string longOne = Request("Test.attack", "cheat", { { "much", json::array(60'000, 1) } });
    const uint16_t world = servers.world.Port(), game = servers.game.Port();
    const Attack attacks[] {
        { "asks and goes again", game, 100, many, true },
        { "asks at length", game, 20, longOne, false },
        { "has many lines to the world server", world, 150, many, false },
        { "asks without a login", game, 150, nobodys, false },
        { "posts from a page", world, 50, "POST / HTTP/1.1\r\nOrigin: http://example.org\r\n\r\n" + many, false },
        { "connects without a word", game, 500, "", false },
    };
    Raw anna(game);
    anna.Send(Request("Test.before", "anna"));
    Arrive();
    servers.Poll();
    for (const Attack& attack : attacks) {
        servers.asked.clear();
        std::vector<std::unique_ptr<Raw>> lines;
        for (size_t i = 0; i < attack.lines; ++i) {
            lines.push_back(std::make_unique<Raw>(attack.port));
            lines.back()->Send(attack.sent);
            if (attack.goesAgain)
                lines.clear();
        }
        Arrive();
        anna.Send(Request("Test.anna", "anna"));
        Raw ben(game); // comes anew
        ben.Send(Request("Test.ben", "ben"));
        Arrive();
        servers.Poll();
        for (const char* honest : { "Test.anna", "Test.ben" }) {
            const auto place = std::ranges::find(servers.asked, honest) - servers.asked.begin();
            EXPECT_LT(place, std::min<ptrdiff_t>(10, std::ssize(servers.asked))) << honest << ", while somebody " << attack.name;
        }
        if (attack.goesAgain)
            EXPECT_LT(servers.asked.size(), 100u) << "what somebody left behind";
    }
}
