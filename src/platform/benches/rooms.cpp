#include "platform/machinetime.h"
#include "platform/room/network.h"
#include "platform/room/remote.h"
#include "platform/tests/lossynet.h"

#include <benchmark/benchmark.h>

#include <boost/asio.hpp>

#include <algorithm>
#include <atomic>
#include <ctime>
#include <thread>

namespace {

/// Measures how long messages take on a bad connection: 30 messages a second, 40 ms each way, 5 % of all packets lost. Reports the median
/// and the 99th and 99.9th percentile of these times, and the packets and bytes for each message.
void Inputs(benchmark::State& state)
{
    for (auto _ : state) {
        LossyNet net(0.05, 40 * quic::Millisecond, 3);
        std::shared_ptr<quic::Connection> server;
        net.server.accepted = [&](const auto& connection) { server = connection; };
        quic::Connection& client = net.Connect();
        net.Pass(2 * quic::Second);
        const size_t packetsBefore = net.packets, bytesBefore = net.bytes;
        std::vector<double> taken;
        const auto read = [&] {
            for (const std::string& message : server->TakeReceived()) {
                quic::Time sent = 0;
                std::memcpy(&sent, message.data(), sizeof(sent));
                taken.push_back(static_cast<double>(net.now - sent) / quic::Millisecond);
            }
        };
        constexpr int Count = 20000;
        for (int i = 0; i < Count; ++i) {
            std::string message(static_cast<size_t>(state.range(0)), '\0');
            std::memcpy(message.data(), &net.now, sizeof(net.now));
            client.Send(message);
            if (state.range(1))
                server->SendLatest(0, std::string(600, '\0'));
            net.Pass(33'333'333, read);
        }
        std::ranges::sort(taken);
        state.counters["half ms"] = taken[taken.size() / 2];
        state.counters["99% ms"] = taken[taken.size() * 99 / 100];
        state.counters["99.9% ms"] = taken[taken.size() * 999 / 1000];
        state.counters["packets"] = static_cast<double>(net.packets - packetsBefore) / Count;
        state.counters["bytes"] = static_cast<double>(net.bytes - bytesBefore) / Count;
        state.SetItemsProcessed(Count);
    }
}
BENCHMARK(Inputs)->ArgNames({ "size", "states" })->Args({ 24, 0 })->Args({ 24, 1 })->Args({ 200, 1 })->Unit(benchmark::kMillisecond);

constexpr int RoomCount = 20, Ticks = 90;
constexpr size_t Fighters = 6, StateSize = 85, InputSize = 24;
constexpr auto Tick = std::chrono::microseconds(33'333);

/// Runs a server's loop on a thread of its own, and measures the processor time of that thread.
class Served {
public:
    explicit Served(std::function<void()> turn)
        : thread_([this, turn = std::move(turn)] {
            while (!isEnding_)
                turn();
        })
    {
        pthread_getcpuclockid(thread_.native_handle(), &clock_);
    }
    double Seconds() const
    {
        timespec time {};
        clock_gettime(clock_, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
    }
    void End()
    {
        isEnding_ = true;
        thread_.join();
    }

private:
    std::atomic<bool> isEnding_ = false;
    std::thread thread_;
    clockid_t clock_ {};
};

/// Calls `tick` 30 times a second. Returns the processor time that the server used meanwhile, in microseconds for each room and tick.
double Cost(Served& served, const std::function<void()>& tick)
{
    const double before = served.Seconds();
    auto next = std::chrono::steady_clock::now();
    for (int i = 0; i < Ticks; ++i) {
        tick();
        std::this_thread::sleep_until(next += Tick);
    }
    return (served.Seconds() - before) / Ticks / RoomCount * 1e6;
}

/// Measures the room server with 20 battles of a battle server and two players each. The states of all fighters go to both players, and the
/// players' inputs to the battle server.
double CostOfHall(double& received)
{
    const quic::Identity identity;
    room::Hall hall;
    room::Loop loop;
    const room::Port port(loop, identity, "127.0.0.1", 0, [&](auto line) { hall.Enter(std::move(line)); });
    Served served([&] { loop.Run(0.1, [&] { hall.Update(MachineTime()); }); });
    std::vector<std::unique_ptr<room::Line>> lines;
    using namespace room::message;
    for (int i = 0; i < 3 * RoomCount; ++i) {
        lines.push_back(room::Dial({ "127.0.0.1", port.Number(), identity.Digest() }));
        lines.back()->Send(room::Pack(Hello { room::RemoteCall::Checksum(), i % 3 ? std::to_string(i) : "-99999" }));
        lines.back()->Send(room::Pack(Join { How::JoinOrCreate, { std::to_string(i / 3) } }));
        lines.back()->Flush();
        // the battle server must join first, so that it leads the room
        std::this_thread::sleep_for(std::chrono::milliseconds(i % 3 ? 2 : 20));
    }
    for (const auto& line : lines)
        while (line->Receive()) { }
    uint16_t number = 0;
    const double cost = Cost(served, [&] {
        ++number;
        for (int i = 0; i < 3 * RoomCount; ++i) {
            if (i % 3 == 0) {
                for (size_t fighter = 0; fighter < Fighters; ++fighter) {
                    const State state { static_cast<int32_t>(1000 + fighter), number, false, 0, std::string(StateSize, 'x') };
                    lines[i]->SendLatest(state.view, room::Pack(state));
                }
            } else {
                lines[i]->Send(room::Pack(State { (i % 3 + 1) * 10000 + 1, number, true, 0, std::string(InputSize, 'x') }));
            }
            lines[i]->Flush();
            while (lines[i]->Receive())
                ++received;
        }
    });
    served.End();
    return cost;
}

/// Measures a simple UDP server that forwards the same messages and does nothing else.
double CostOfBareUdp()
{
    using boost::asio::ip::udp;
    boost::asio::io_context queue;
    udp::socket server(queue, udp::endpoint(boost::asio::ip::address_v4::loopback(), 0));
    std::vector<udp::socket> clients;
    for (int i = 0; i < 3 * RoomCount; ++i) {
        clients.emplace_back(queue, udp::endpoint(boost::asio::ip::address_v4::loopback(), 0));
        clients.back().non_blocking(true);
    }
    std::map<uint16_t, int> numbers;
    std::vector<udp::endpoint> places;
    for (const auto& client : clients) {
        numbers[client.local_endpoint().port()] = static_cast<int>(places.size());
        places.push_back(client.local_endpoint());
    }
    std::array<char, 2048> packet;
    Served served([&] {
        udp::endpoint from;
        const size_t length = server.receive_from(boost::asio::buffer(packet), from);
        const int number = numbers[from.port()], first = number / 3 * 3;
        for (int to = first; to < first + 3; ++to) {
            if ((number == first) != (to == first))
                server.send_to(boost::asio::buffer(packet, length), places[to]);
        }
    });
    const double cost = Cost(served, [&] {
        for (int i = 0; i < 3 * RoomCount; ++i) {
            const std::string message(i % 3 ? InputSize : Fighters * StateSize, 'x');
            clients[i].send_to(boost::asio::buffer(message), server.local_endpoint());
            boost::system::error_code error;
            while (!error)
                clients[i].receive(boost::asio::buffer(packet), 0, error);
        }
    });
    std::atomic<bool> isOver = false;
    std::thread last([&] {
        served.End();
        isOver = true;
    });
    while (!isOver) { // the server's thread checks only after each message whether it should end
        clients[0].send_to(boost::asio::buffer("", 1), server.local_endpoint());
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    last.join();
    return cost;
}

/// Compares the processor time of the room server with that of a server that only forwards the same messages. The least of three rounds
/// counts, because other programs on the machine only add time.
void Server(benchmark::State& state)
{
    for (auto _ : state) {
        double received = 0, hall = 1e9, bare = 1e9;
        for (int round = 0; round < 3; ++round) {
            received = 0;
            hall = std::min(hall, CostOfHall(received));
            bare = std::min(bare, CostOfBareUdp());
        }
        // for each room and tick; 14 if none is lost: 6 states for each of 2 players, and 2 inputs
        state.counters["messages"] = received / Ticks / RoomCount;
        state.counters["µs"] = hall;
        state.counters["bare µs"] = bare;
        state.counters["times"] = hall / bare;
    }
}
BENCHMARK(Server)->Unit(benchmark::kMillisecond)->Iterations(1);

}

BENCHMARK_MAIN();
