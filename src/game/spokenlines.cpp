#include "game/spokenlines.h"

#include "core/globaldata.h"
#include "core/prefs.h"

namespace {

enum Setting : int32_t { On, Off };

/// Returns the key under which a choice is stored.
std::string KeyOf(const char* what) { return GlobalData::I()->productName + "battle_" + what; }
bool IsOn(const char* what) { return Prefs().Get(KeyOf(what), int32_t(On)) == On; }
void Set(const char* what, bool isOn) { Prefs().Set(KeyOf(what), int32_t(isOn ? On : Off)); }

}

bool SpokenLines::AreShown() { return IsOn("speech"); }
bool SpokenLines::AreHeard() { return IsOn("voice"); }
void SpokenLines::Show(bool isOn) { Set("speech", isOn); }
void SpokenLines::Hear(bool isOn) { Set("voice", isOn); }
