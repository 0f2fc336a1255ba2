#include "servers/present.h"

server::Players server::Present(Player& asking, const std::vector<int32_t>& uids)
{
    Players present;
    for (const int32_t uid : uids) {
        try {
            present.emplace_back(asking.Other(uid));
        } catch (const Refusal&) {
        }
    }
    return present;
}
