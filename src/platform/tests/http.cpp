#include "platform/http/client.h"
#include "platform/http/server.h"
#include "platform/machinetime.h"
#include "platform/turns.h"
#include "platform/underway.h"
#include "platform/tests/probe.h"

#include <boost/asio.hpp>
#include <fmt/format.h>

#include <fstream>
#include <thread>

namespace {

std::string TextOf(const std::filesystem::path& path)
{
    std::ifstream file(path);
    return std::string(std::istreambuf_iterator(file), {});
}

class Http : public Platform {
protected:
    http::Reply Ask(http::Request request)
    {
        request.address = (request.address.starts_with(':') ? "http://127.0.0.1" : server.Address()) + request.address;
        const auto transfer = world.Get<http::Client>().Send(std::move(request));
        while (!transfer->IsDone())
            Turn();
        return transfer->Answer();
    }
    void Turn()
    {
        context.poll();
        world.Frame(0);
        std::this_thread::yield();
    }

    const std::string text = std::string(3000, 'a') + "middle" + std::string(3000, 'z');
    boost::asio::io_context context;
    http::Server server { context, [this](const http::Query& query) { return http::Answer { 200, query["say"] + query.body + text }; } };
    const std::filesystem::path file = std::filesystem::path(testing::TempDir()) / "http-test" / "pack";
};

}

TEST_F(Http, GivesStatusBodyAndTheReasonOfEveryFailure)
{
    const std::string odd = "a&b=c d+%é#";
    EXPECT_EQ(Ask({ .address = http::Address("/", { { "say", odd } }) }).body, odd + text);
    EXPECT_EQ(Ask({ .address = "/", .post = "posted " }).body, "posted " + text);
    server.faults = { { "/", http::Fault::None }, { "/missing", http::Fault::Missing }, { "/broken", http::Fault::Broken },
        { "/silent", http::Fault::Silent }, { "/slow", http::Fault::Slow }, { "/damaged", http::Fault::Damaged } };
    EXPECT_EQ(Ask({ .address = "/missing" }).status, 404);
    EXPECT_EQ(Ask({ .address = "/slow" }).body, text);
    EXPECT_NE(Ask({ .address = "/damaged" }).body, text);
    for (const char* path : { "/broken", "/silent" }) {
        const http::Reply reply = Ask({ .address = path, .seconds = 0.2 });
        EXPECT_EQ(reply.status, 0) << path;
        EXPECT_FALSE(reply.error.empty()) << path;
    }
    const auto local = world.Get<http::Client>().Send({ .address = "file:///etc/hostname" });
    while (!local->IsDone())
        Turn();
    EXPECT_FALSE(local->Answer().IsGood());
}

TEST_F(Http, TellsPagesOfOtherSitesNothing)
{
    for (const char* header : { "Origin: http://example.org", "Sec-Fetch-Site: cross-site", "Host: example.org" })
        EXPECT_EQ(Ask({ .address = "/", .headers = { header } }).status, 403) << header;
    EXPECT_EQ(Ask({ .address = "/", .headers = { "Sec-Fetch-Site: none" } }).status, 200) << "a player opens it";
    EXPECT_EQ(Ask({ .address = http::Address("/", { { "say", "\xC3(" } }) }).status, 400);
}

/// Requests without the key only get a short answer with the reason.
TEST_F(Http, AnswersOnlyWhoKnowsItsKey)
{
    int asked = 0;
    const auto answer = [&asked](const http::Query& query) { return http::Answer { .body = fmt::format("{} {}", ++asked, query.path) }; };
    http::Server closed(context, answer, 0, { "secret", "ask your host" });
    const std::string place = fmt::format(":{}", closed.Port());
    EXPECT_EQ("http://127.0.0.1" + place + "/secret", closed.Address());
    for (const char* path : { "/news", "/", "/secret", "/secrets/news", "/x/secret/news" })
        EXPECT_EQ(Ask({ .address = place + path }).body, "ask your host") << path;
    EXPECT_EQ(Ask({ .address = place + "/news", .post = "letter" }).body, "ask your host");
    EXPECT_EQ(Ask({ .address = place + "/secret/news?say=1" }).body, "1 /news");
    EXPECT_EQ(http::WithoutValues(closed.Address() + "/accounts?password=1"), "http://127.0.0.1" + place + "/accounts");
}

/// The server limits the length of a line, because it would have to store the whole line until it ends.
TEST_F(Http, HangsUpOnALineWithoutEnd)
{
    using boost::asio::ip::tcp;
    tcp::socket socket(context);
    socket.connect({ boost::asio::ip::address_v4::loopback(), server.Port() });
    socket.non_blocking(true);
    std::string next = "POST / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n5;";
    boost::system::error_code error;
    for (size_t sent = 0; sent < 50 << 20 && (!error || error == boost::asio::error::would_block); Turn()) {
        sent += socket.write_some(boost::asio::buffer(next), error);
        next.assign(1 << 20, 'a');
    }
    EXPECT_TRUE(error == boost::asio::error::connection_reset || error == boost::asio::error::broken_pipe) << error.message();
}

/// The server limits the number of headers. Reading thousands of them takes long, and happens before the request has to wait for its turn.
TEST_F(Http, HangsUpOnTooManyHeaders)
{
    using boost::asio::ip::tcp;
    const auto isAnswered = [this](std::string request, int headers) {
        for (int i = 0; i < headers; ++i)
            request += "a:\r\n";
        tcp::socket socket(context);
        socket.connect({ boost::asio::ip::address_v4::loopback(), server.Port() });
        socket.write_some(boost::asio::buffer(request += "\r\n"));
        socket.non_blocking(true);
        std::array<char, 12> status {};
        boost::system::error_code error = boost::asio::error::would_block;
        for (; error == boost::asio::error::would_block; Turn())
            socket.read_some(boost::asio::buffer(status), error);
        return std::string_view(status.data(), status.size()) == "HTTP/1.1 200";
    };
    EXPECT_TRUE(isAnswered("GET / HTTP/1.1\r\n", 50));
    EXPECT_FALSE(isAnswered("GET / HTTP/1.1\r\n", 1900));
    EXPECT_FALSE(isAnswered("POST / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n0\r\n", 1900)) << "after the body";
}

TEST_F(Http, SendsCookiesBack)
{
    std::string seen;
    http::Server careful(context, [&](const http::Query& query) {
        seen = http::WriteCookies(query.cookies);
        return http::Answer { .cookies = { { "ticket", query["say"] } } };
    });
    for (const char* ticket : { "1", "2", "3" })
        Ask({ .address = fmt::format(":{}/?say={}", careful.Port(), ticket) });
    EXPECT_EQ(seen, "ticket=2");
    // an attacker in the network has set these cookies, and is gone now
    for (const std::string& bad : { std::string(9000, 'x'), std::string("\x01") })
        Ask({ .address = http::Address(fmt::format(":{}/", careful.Port()), { { "say", bad } }), .seconds = 0.2 });
    EXPECT_TRUE(Ask({ .address = fmt::format(":{}/", careful.Port()) }).IsGood());
    EXPECT_EQ(http::HostOf("http://game.example.org:1@evil.example.org:80/"), "evil.example.org") << "who gets them";
}

TEST_F(Http, GoesOnWithABrokenDownload)
{
    std::filesystem::remove(file);
    server.faults = { { "/", http::Fault::Broken } };
    const http::Request request { .address = "/pack", .file = file, .isResumed = true };
    EXPECT_FALSE(Ask(request).IsGood());
    const std::string part = TextOf(file);
    EXPECT_GT(part.size(), 0u);
    EXPECT_LT(part.size(), text.size());
    server.faults = { { "/", http::Fault::Missing } };
    EXPECT_EQ(Ask(request).status, 404);
    EXPECT_EQ(TextOf(file), part); // the page of the error must not be appended to the file
    server.faults = {};
    for (int again = 0; again < 2; ++again) { // the second time, the file is complete already
        EXPECT_EQ(Ask(request).status, 206);
        EXPECT_EQ(TextOf(file), text);
    }
    std::ofstream(file, std::ios::app) << "from somebody between";
    EXPECT_FALSE(Ask(request).IsGood());
    EXPECT_EQ(Ask(request).status, 200);
    EXPECT_EQ(TextOf(file), text);
    EXPECT_EQ(Ask({ .address = "/pack", .range = "3000-3005" }).body, "middle");
    const http::Reply tooLong = Ask({ .address = "/pack", .file = file, .most = int64_t(text.size()) - 1 });
    EXPECT_FALSE(tooLong.IsGood());
    EXPECT_EQ(tooLong.status, 200) << "whoever asked may need newer lists";
    EXPECT_FALSE(std::filesystem::exists(file)) << "it could fill the disk";
}

/// A flooded server closes most connections without an answer.
TEST_F(Http, LoadsFromAServerThatCutsOffMost)
{
    using boost::asio::ip::tcp;
    std::filesystem::remove(file);
    tcp::acceptor door(context, { boost::asio::ip::address_v4::loopback(), 0 });
    int left = 10;
    const std::function<void()> answer = [&] {
        door.async_accept([&](boost::system::error_code error, tcp::socket client) {
            if (error)
                return;
            std::array<char, 1000> request;
            client.read_some(boost::asio::buffer(request), error);
            if (--left < 0)
                boost::asio::write(client, boost::asio::buffer(std::string_view("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\npack")));
            answer();
        });
    };
    answer();
    const auto address = fmt::format(":{}/", door.local_endpoint().port());
    EXPECT_EQ(Ask({ .address = address, .file = file, .isResumed = true }).error, "");
    EXPECT_EQ(TextOf(file), "pack");
    left = 10;
    EXPECT_EQ(Ask({ .address = address }).body, "pack");
    left = 1000;
    EXPECT_NE(Ask({ .address = address, .seconds = 0.3 }).error, "");
    EXPECT_NE(Ask({ .address = address, .file = file, .isResumed = true, .idleSeconds = 0.3 }).error, "");
}

/// Long files are sent slowly, because sending them quickly would delay the fights of others.
TEST_F(Http, SendsLongFilesSlowly)
{
    Turns downloads(context, 512 << 10, 0.1);
    downloads.Limit();
    const auto folder = file.parent_path() / "packs";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "long") << std::string(8 << 20, 'x');
    http::Server packs(context, http::FilesOf(folder));
    packs.downloads = &downloads;
    std::filesystem::remove(file);
    const auto loaded = [this] { return std::filesystem::exists(file) ? std::filesystem::file_size(file) : 0; };
    const auto transfer = world.Get<http::Client>().Send({ .address = packs.Address() + "/long", .file = file });
    while (!transfer->IsDone() && loaded() == 0)
        Turn();
    for (const double end = MachineTime() + 0.5; MachineTime() < end;)
        Turn();
    EXPECT_LT(loaded(), 2u << 20);
}

/// An account may have only a few connections, which all of its devices share.
TEST_F(Http, LoadsUpdatesOfSeveralDevicesWithFewConnections)
{
    Turns turns(context);
    const std::string large = std::string(1 << 20, 'x') + text;
    const auto folder = file.parent_path() / "packs";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "large") << large;
    http::Server packs(context, http::FilesOf(folder));
    packs.turns = &turns;
    packs.payer = [](const http::Query&) { return "anna"; };
    std::array<http::Client, 3> devices { http::Client(world), http::Client(world), http::Client(world) };
    std::vector<std::pair<std::filesystem::path, std::shared_ptr<http::Transfer>>> transfers;
    for (int i = 0; i < 36; ++i) {
        const auto place = file.parent_path() / fmt::format("pack{}", i);
        std::filesystem::remove(place);
        transfers.emplace_back(place, devices[i % 3].Send({ .address = packs.Address() + "/large", .file = place, .isResumed = true }));
    }
    for (const auto& [place, transfer] : transfers) {
        while (!transfer->IsDone())
            Turn();
        ASSERT_EQ(transfer->Answer().error, "");
        EXPECT_TRUE(TextOf(place) == large) << place;
    }
}

TEST_F(Http, TellsNobodyWhoIsGoneOrCancelled)
{
    Probe& owner = MakeProbe("owner");
    int told = 0;
    auto& client = world.Get<http::Client>();
    client.Send({ .address = server.Address() }, owner, [&](const http::Reply&) { ++told; });
    EXPECT_TRUE(world.Get<Underway>().Any());
    while (world.Get<Underway>().Any())
        Turn();
    EXPECT_EQ(told, 1);
    client.Send({ .address = server.Address() }, owner, [&](const http::Reply&) { ++told; })->Cancel();
    client.Send({ .address = server.Address() }, owner, [&](const http::Reply&) { ++told; });
    owner.object->Destroy(When::Now);
    while (world.Get<Underway>().Any())
        Turn();
    EXPECT_EQ(told, 1);
}
