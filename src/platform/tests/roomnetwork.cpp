#include "platform/machinetime.h"
#include "platform/quic/pass.h"
#include "platform/room/network.h"
#include "platform/room/rooms.h"
#include "platform/tests/await.h"
#include "platform/world.h"

#include <boost/asio.hpp>
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

namespace {

/// A room server on a thread of its own, on the loopback address.
class RoomServer {
public:
    ~RoomServer()
    {
        isEnding_ = true;
        loop_.Wake();
        thread_.join();
    }
    room::ServerAddress Address() const { return { "127.0.0.1", port.Number(), identity_.Digest() }; }

private:
    const quic::Identity identity_;
    room::Hall hall_;
    room::Loop loop_;

public:
    room::Port port { loop_, identity_, "127.0.0.1", 0, [this](std::unique_ptr<room::Line> line) { hall_.Enter(std::move(line)); } };

private:
    std::atomic<bool> isEnding_ = false;
    std::thread thread_ { [this] {
        while (!isEnding_)
            loop_.Run(0.1, [this] { hall_.Update(MachineTime()); });
    } };
};

/// Runs the worlds in real time until the condition holds.
bool Await(std::initializer_list<World*> worlds, const std::function<bool()>& condition)
{
    return ::Await(condition, [&worlds, last = MachineTime()]() mutable {
        const double now = MachineTime();
        for (World* world : worlds)
            world->Frame(now - last);
        last = now;
    });
}

}

TEST(RoomNetwork, TwoClientsMeet)
{
    RoomServer server;
    World a, b;
    Rooms &first = a.Get<Rooms>(), &second = b.Get<Rooms>();
    first.Connect(room::Dial(server.Address()), { "a" });
    second.Connect(room::Dial(server.Address()), { "b" });
    ASSERT_TRUE(Await({ &a, &b }, [&] { return first.IsConnected() && second.IsConnected(); }));
    first.Create("arena", {});
    ASSERT_TRUE(Await({ &a, &b }, [&] { return first.IsInRoom(); }));
    second.Join("arena");
    ASSERT_TRUE(Await({ &a, &b }, [&] { return first.Members().size() == 2; }));
    first.SetRoom({ { "text", std::string(5000, 'x') } });
    EXPECT_TRUE(Await({ &a, &b }, [&] { return second.Current() && second.Current()->keys.Has("text"); }));
    EXPECT_NEAR(first.Time(), second.Time(), 0.05 + (first.RoundTrip() + second.RoundTrip()) / 1000.) << "as exact as the line is quick";
    second.Disconnect(Leaving::ForGood);
    EXPECT_TRUE(Await({ &a }, [&] { return first.Members().size() == 1; }));
}

TEST(RoomNetwork, NobodyOrAnImpostorIsNoServer)
{
    RoomServer server;
    room::ServerAddress impostor = server.Address();
    impostor.certificate[0] = impostor.certificate[0] == '0' ? '1' : '0';
    World world;
    Rooms& rooms = world.Get<Rooms>();
    for (const room::ServerAddress& address : { impostor, room::ServerAddress { "no.such.host.invalid", 1, "" } }) {
        rooms.Connect(room::Dial(address), { "a" });
        EXPECT_TRUE(Await({ &world }, [&] { return rooms.CanConnect(); }));
    }
    room::Loop loop;
    EXPECT_THROW(room::Port(loop, quic::Identity(), "127.0.0.1", server.port.Number(), nullptr), std::runtime_error);
}

/// A server that is flooded with packets lets those in whose first packet contains a pass.
TEST(RoomNetwork, TheFirstPacketContainsThePass)
{
    using boost::asio::ip::udp;
    boost::asio::io_context context;
    udp::socket server(context, udp::endpoint(boost::asio::ip::address_v4::loopback(), 0));
    const quic::Identity identity;
    const std::string pass = quic::PassFor(identity, "1001");
    const auto line = room::Dial({ "127.0.0.1", server.local_endpoint().port(), identity.Digest(), pass });
    std::string packet(2000, ' ');
    server.receive(boost::asio::buffer(packet));
    EXPECT_NE(packet.find(pass), std::string::npos);
}
