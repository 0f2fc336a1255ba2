#include "platform/stage/shown.h"

#include "platform/lastfound.h"
#include "platform/stage/set.h"

Ref<stage::Set> stage::ShownIn(World& world) { return LastFound<Set>(world); }
