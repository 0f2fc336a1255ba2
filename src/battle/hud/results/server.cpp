#include "servers/game.h"

namespace {

/// The client sends this before the result of each fight, to make sure that it is connected. An empty reply is enough.
const server::Answers answers { { "W.CL", "", [](server::Player&, const json::object&) -> json::object { return {}; } } };

}
