#include "servers/tests/rawline.h"

#include "platform/http/server.h"
#include "platform/tests/await.h"

#include <gtest/gtest.h>

#include <fstream>

// Hundreds of strangers at the web server send requests without end or read nothing, and honest clients still get their answers.

namespace asio = boost::asio;

namespace {

/// Returns all that comes until the server ends the connection, and why it has ended.
std::pair<std::string, boost::system::error_code> HearOut(asio::ip::tcp::socket& socket, asio::io_context& server)
{
    std::pair<std::string, boost::system::error_code> heard;
    auto& [text, end] = heard;
    socket.non_blocking(true);
    const auto hasEnded = [&] {
        asio::read(socket, asio::dynamic_buffer(text), end);
        return end != asio::error::would_block;
    };
    Await(hasEnded, [&server] { server.poll(); });
    return heard;
}

}

/// The answer to Anna's request takes a while to reach her, while others hold many connections.
TEST(WebServer, BringsAnswersWhileOthersHoldMany)
{
    AllowFiles(RLIM_INFINITY);
    asio::io_context context;
    size_t answered = 0;
    http::Server server(context, [&answered](const http::Query&) {
        ++answered;
        return http::Answer { .body = std::string(30'000, '.') };
    });
    const auto answer = [&context] {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        context.poll();
    };
    constexpr std::string_view request = "GET / HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n";
    asio::io_context hers;
    asio::ip::tcp::socket anna(hers, asio::ip::tcp::v4());
    anna.set_option(asio::socket_base::receive_buffer_size(2'000));
    anna.connect({ asio::ip::address_v4::loopback(), server.Port() });
    asio::write(anna, asio::buffer(request));
    EXPECT_TRUE(Await([&answered] { return answered == 1; }, answer));
    std::vector<std::unique_ptr<RawLine>> lines;
    for (int i = 0; i < 1200; ++i) {
        lines.push_back(std::make_unique<RawLine>(server.Port()));
        lines.back()->Send(request);
        if (i % 150 == 0)
            answer();
    }
    answer();
    answer();
    const auto [heard, end] = HearOut(anna, context);
    EXPECT_EQ(end, asio::error::eof) << heard.size();
}

/// Anna's connection is slow. She never has received all that was sent, but mustn't be treated like clients that read nothing.
TEST(WebServer, BringsLongFilesOverSlowLines)
{
    constexpr size_t size = 3 << 20, part = 8 << 10;
    const auto file = std::filesystem::path(testing::TempDir()) / "long.pack";
    std::ofstream(file, std::ios::binary) << std::string(size, '.');
    asio::io_context context, hers;
    http::Server server(context, [&file](const http::Query&) { return http::Answer { .file = file }; });
    asio::ip::tcp::socket anna(hers, asio::ip::tcp::v4());
    anna.set_option(asio::socket_base::receive_buffer_size(int(part)));
    anna.connect({ asio::ip::address_v4::loopback(), server.Port() });
    asio::write(anna, asio::buffer(std::string_view("GET / HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n")));
    anna.non_blocking(true);
    std::array<char, part> some;
    size_t heard = 0;
    boost::system::error_code state;
    const auto hasEnded = [&] {
        heard += anna.read_some(asio::buffer(some), state);
        return heard > size || (state && state != asio::error::would_block);
    };
    Await(hasEnded, [&context] { context.poll(); });
    EXPECT_GT(heard, size) << state.message();
}

/// Tens of thousands of connections may come in a second, so one without a complete request must cause no work.
TEST(WebServer, SpendsNoTimeOnWhoeverHasntAsked)
{
    asio::io_context context;
    http::Server server(context, [](const http::Query&) { return http::Answer(); });
    std::vector<std::unique_ptr<RawLine>> lines;
    for (int i = 0; i < 200; ++i) {
        lines.push_back(std::make_unique<RawLine>(server.Port()));
        if (i % 2 == 0)
            lines.back()->Send("GET / HTTP/1.1\r\n");
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_LT(context.poll(), 10u) << "one of another program may still look for a server at this port";
    lines.front()->Send("\r\n");
    EXPECT_TRUE(Await([&lines] { return !lines.front()->IsOpen(); }, [&context] { context.poll(); })) << "it has its answer";
    EXPECT_TRUE(lines.back()->IsOpen());
}

TEST(WebServer, AnswersWhoeverComesFromElsewhereThanACrowd)
{
    AllowFiles(RLIM_INFINITY);
    asio::io_context context, hers;
    http::Server server(context, [](const http::Query&) { return http::Answer { .body = "news" }; });
    constexpr std::string_view request = "GET / HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n";
    std::vector<std::unique_ptr<RawLine>> lines;
    for (int i = 0; i < 600; ++i) {
        lines.push_back(std::make_unique<RawLine>(server.Port()));
        lines.back()->Send(request);
    }
    asio::ip::tcp::socket anna(hers, { asio::ip::make_address_v4("127.0.0.2"), 0 });
    anna.connect({ asio::ip::address_v4::loopback(), server.Port() });
    asio::write(anna, asio::buffer(request));
    const auto [heard, end] = HearOut(anna, context);
    EXPECT_TRUE(heard.ends_with("news")) << end.message();
}

TEST(WebServer, KeepsNothingForThoseWhoGoWithoutReading)
{
    asio::io_context context;
    size_t answered = 0;
    http::Server server(context, [&answered](const http::Query&) {
        ++answered;
        return http::Answer { .body = std::string(1'000'000, '.') };
    });
    const ptrdiff_t before = OpenFiles();
    const auto answer = [&context] { context.poll(); };
    std::vector<std::unique_ptr<RawLine>> lines;
    for (int i = 0; i < 100; ++i) {
        lines.push_back(std::make_unique<RawLine>(server.Port()));
        lines.back()->Send("GET / HTTP/1.1\r\n\r\n");
    }
    EXPECT_TRUE(Await([&] { return answered == lines.size(); }, answer));
    lines.clear();
    EXPECT_TRUE(Await([before] { return OpenFiles() < before + 10; }, answer));
}
