/*
 * Fetches both stores from the world, so they share its lifetime.
 */
#include "core/prefs.h"

#include "core/theworld.h"

store::Preferences& Prefs() { return TheWorld().Get<store::Preferences>(); }
store::Credentials& Secrets() { return TheWorld().Get<store::Credentials>(); }
