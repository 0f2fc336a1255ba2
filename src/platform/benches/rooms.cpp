#include "platform/tests/lossynet.h"

#include <benchmark/benchmark.h>

#include <algorithm>

namespace {

/// Messages of so many bytes go 30 times a second, 40 ms each way, while 5 % of all packets get lost. Tells how long the
/// slowest hundredth takes at least, and what a message costs on the line.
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

}

BENCHMARK_MAIN();
