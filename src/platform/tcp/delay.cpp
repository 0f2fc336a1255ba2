#include "platform/tcp/tcp.h"

#include <linux/tcp.h> // knows more than the usual header, but can't stand beside it
#include <netinet/in.h>
#include <sys/socket.h>

#include <algorithm>

namespace tcp {

std::optional<double> DelayOf(int socket)
{
    constexpr uint32_t nearby = 3000; // microseconds, such as in the same house, where the host's line isn't needed
    constexpr uint32_t kept = 50'000; // for which the other side may wait with a confirmation
    constexpr uint32_t lately = 1000; // milliseconds
    tcp_info known {};
    socklen_t size = sizeof(known);
    if (getsockopt(socket, IPPROTO_TCP, TCP_INFO, &known, &size) != 0 || known.tcpi_min_rtt < nearby)
        return std::nullopt;
    if (known.tcpi_last_data_sent > lately)
        return -1;
    return double(known.tcpi_rtt - std::min(known.tcpi_rtt, known.tcpi_min_rtt + kept)) / 1e6;
}

}
