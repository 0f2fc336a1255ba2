#include "platform/tcp/tcp.h"

#include <gtest/gtest.h>

#include <condition_variable>
#include <future>
#include <mutex>
#include <vector>

namespace {

using namespace std::chrono_literals;
constexpr auto patience = 60s; // only what hangs takes so long

/// What the network thread has reported, in order.
class Diary {
public:
    void Write(std::string line)
    {
        const std::lock_guard lock(mutex_);
        lines_.push_back(std::move(line));
        changed_.notify_all();
    }
    std::string Await(size_t count)
    {
        std::unique_lock lock(mutex_);
        changed_.wait_for(lock, patience, [&] { return lines_.size() >= count; });
        std::string all;
        for (const auto& line : lines_)
            all += line + " ";
        return all;
    }
    tcp::Events Events()
    {
        return { [this] { Write("connected"); }, [this](const std::string&) { Write("failed"); },
            [this](std::string_view bytes) {
                Write(std::string(bytes));
                return true;
            },
            [this] { Write("closed"); } };
    }

private:
    std::mutex mutex_;
    std::condition_variable changed_;
    std::vector<std::string> lines_;
};

/// Sends back what it receives; "bye" ends the connection.
tcp::Events Echo(const std::shared_ptr<tcp::Connection>& to)
{
    return { {}, {},
        [to](std::string_view bytes) {
            to->Send(std::string(bytes));
            if (bytes == "bye")
                to->Close();
            return true;
        },
        {} };
}

}

TEST(Tcp, TalksAndHearsTheEnd)
{
    const tcp::Listener listener(0, Echo);
    Diary diary;
    const auto connection = tcp::Connect("localhost", listener.Port(), diary.Events());
    EXPECT_EQ(diary.Await(1), "connected ");
    EXPECT_TRUE(connection->IsOpen());
    connection->Send("hello");
    EXPECT_EQ(diary.Await(2), "connected hello ");
    connection->Send("bye");
    EXPECT_EQ(diary.Await(4), "connected hello bye closed ");
    EXPECT_FALSE(connection->IsOpen());
    EXPECT_THROW(tcp::Listener(listener.Port(), Echo), std::runtime_error);
    EXPECT_FALSE(tcp::IsFree(listener.Port()));
}

TEST(Tcp, FailsInTime)
{
    uint16_t free = 0;
    Diary diary;
    {
        const tcp::Listener listener(0, Echo);
        free = listener.Port();
        tcp::Connect("127.0.0.1", free, diary.Events(), 0ms);
        EXPECT_EQ(diary.Await(1), "failed ");
    }
    tcp::Connect("127.0.0.1", 1, diary.Events());
    EXPECT_EQ(diary.Await(2), "failed failed ");
}

TEST(Tcp, ReadsNoFasterThanTheReader)
{
    std::promise<std::shared_ptr<tcp::Connection>> server;
    const tcp::Listener listener(0, [&](const auto& connection) {
        server.set_value(connection);
        return tcp::Events();
    });
    std::mutex mutex;
    std::condition_variable changed;
    size_t reads = 0, bytes = 0;
    Diary diary;
    tcp::Events events = diary.Events();
    events.received = [&](std::string_view part) {
        const std::lock_guard lock(mutex);
        ++reads;
        bytes += part.size();
        changed.notify_all();
        return false;
    };
    const auto client = tcp::Connect("127.0.0.1", listener.Port(), events);
    const size_t all = 1'000'000;
    server.get_future().get()->Send(std::string(all, 'a'));
    std::unique_lock lock(mutex);
    for (size_t seen = 0; bytes < all; ++seen) {
        ASSERT_TRUE(changed.wait_for(lock, patience, [&] { return reads > seen; }));
        EXPECT_EQ(reads, seen + 1);
        client->Resume();
    }
    client->Close();
}
