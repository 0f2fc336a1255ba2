/*
 * Reads and writes settings directly in the preferences, so a getter sees what was stored last.
 * Only scene fog, a density override and the flag for the first resolution change live in memory.
 * Most keys contain the current player's uid, so the same getter can return another value once a
 * player is loaded. Some setters also act at once: resolution and anti-aliasing change the
 * Display, volumes change the Mixer. Flood light, HDR and resolution are stored before the message
 * goes out, so that receivers read the new value.
 */
#include "data/options/gamesetting.h"

#include "core/constutility.h"
#include "core/deviceinfo.h"
#include "core/display.h"
#include "core/globaldata.h"
#include "core/messagebus.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "platform/audio/mixer.h"
#include "platform/device/device.h"

#include <fmt/format.h>

namespace M::Settings {

namespace {

bool sceneFog = true, resolutionSet = false;
float dpi = 0; // 0 means the value that the device reports
const bool registered = OnFreshStart([] { sceneFog = true, resolutionSet = false, dpi = 0; });

// Stands in for the uid while no player is loaded. KeepForCover writes under it, so the volume
// getters find those values on the start screen.
constexpr int32_t nobody = 0;

/// Returns the prefix of the preferences that belong to a player.
std::string KeyOf(int32_t uid) { return fmt::format("{}_{}_", GlobalData::I()->productName, uid); }
/// Returns the key of a preference that belongs to the current player.
std::string Key(const char* name) { return GameSetting::key() + name; }

/// Returns whether a setting is on. `usual` is its default value, 0 or 1.
bool IsOn(const char* name, int32_t usual) { return Prefs().Get(Key(name), usual) == 1; }
// Stores 1 or 0, because IsOn accepts exactly 1 as on.
void Switch(const char* name, bool on) { Prefs().Set(Key(name), int32_t(on)); }
/// Tells all objects that depend on the settings about a change.
void TellAll() { MessageBus::SendMessage(ConstUtility::MESSAGEGAMESETTING); }

}

// The prefix is built anew on each call and must not be kept across a change of player: uid 7
// gives a prefix ending in `_7_`, no player one ending in `_0_`.
std::string GameSetting::key()
{
    const bool hasPlayer = DataPort::user && DataPort::user->data;
    return KeyOf(hasPlayer ? DataPort::user->data->uid : nobody);
}

bool GameSetting::IsLockViewMode() { return IsOn(ConstUtility::PLAYERPREFS_BATTLELOCKVIEW, 0); }
void GameSetting::IsLockViewMode(bool on) { Switch(ConstUtility::PLAYERPREFS_BATTLELOCKVIEW, on); }
bool GameSetting::AttackAutoRotateToTarget() { return Prefs().Get(Key(ConstUtility::PLAYERPREFS_BATTLEATTACKROTATE), 1) != 0; }
void GameSetting::AttackAutoRotateToTarget(bool on) { Switch(ConstUtility::PLAYERPREFS_BATTLEATTACKROTATE, on); }
bool GameSetting::IsGodLight() { return IsOn(ConstUtility::PLAYERPREFS_ISGODLIGHT, 1); }
void GameSetting::IsGodLight(bool on) { Switch(ConstUtility::PLAYERPREFS_ISGODLIGHT, on); }
bool GameSetting::IsMotionBlur() { return IsOn(ConstUtility::PLAYERPREFS_MOTIONBLUR, 1); }
void GameSetting::IsMotionBlur(bool on) { Switch(ConstUtility::PLAYERPREFS_MOTIONBLUR, on); }
bool GameSetting::IsDepthField() { return IsOn(ConstUtility::PLAYERPREFS_DEPTHFIELD, 1); }
void GameSetting::IsDepthField(bool on) { Switch(ConstUtility::PLAYERPREFS_DEPTHFIELD, on); }
bool GameSetting::IsFog() { return IsOn(ConstUtility::PLAYERPREFS_ISFOG, 1); }
void GameSetting::IsFog(bool on) { Switch(ConstUtility::PLAYERPREFS_ISFOG, on); }

// These two settings are the same for all players on the device.
bool GameSetting::IsLock() { return Prefs().Get(ConstUtility::PLAYERPREFS_AUTOLOCK, 1) == 1; }
void GameSetting::IsLock(bool on) { Prefs().Set(ConstUtility::PLAYERPREFS_AUTOLOCK, int32_t(on)); }
int32_t GameSetting::ScreenQuality() { return Prefs().Get(ConstUtility::PLAYERPREFS_SCENEQUALITY, 1); }
// Only stores the number. SetSceneResolution is what also changes the picture and tells the
// receivers.
void GameSetting::ScreenQuality(int32_t quality) { Prefs().Set(ConstUtility::PLAYERPREFS_SCENEQUALITY, quality); }

int32_t GameSetting::AutoAiMode() { return Prefs().Get(Key(ConstUtility::PLAYERPREFS_AUTOAIMODE), 0); }
void GameSetting::AutoAiMode(int32_t mode)
{
    // A mode outside the range falls back to 0 instead of the nearest limit; AI_PLAYERAUTOMAX
    // itself is already outside.
    Prefs().Set(Key(ConstUtility::PLAYERPREFS_AUTOAIMODE), mode < 0 || mode >= ConstUtility::AI_PLAYERAUTOMAX ? 0 : mode);
}

bool GameSetting::IsFloodLight() { return IsOn(ConstUtility::PLAYERPREFS_FLOODLIGHT, 1); }
void GameSetting::IsFloodLight(bool on)
{
    // Compares with the stored value, or the default 1 if there is none, so that setting the same
    // state again sends no message.
    if (on == IsFloodLight())
        return;
    Switch(ConstUtility::PLAYERPREFS_FLOODLIGHT, on);
    TellAll();
}

bool GameSetting::IsHDR() { return IsOn(ConstUtility::PLAYERPREFS_SWITCHHDR, 0); }
void GameSetting::IsHDR(bool on)
{
    if (on == IsHDR())
        return;
    Switch(ConstUtility::PLAYERPREFS_SWITCHHDR, on);
    TellAll();
}

void GameSetting::SetCameraEffect(bool flood, bool depth, bool motion, bool light)
{
    IsFloodLight(flood);
    IsDepthField(depth);
    IsMotionBlur(motion);
    IsGodLight(light);
}

void GameSetting::SetSceneResolution(int32_t quality)
{
    static constexpr float scales[] { 1, 0.8f, 0.6f, 0.4f };
    // This isn't a modulo: every number above 3 becomes 0 and every negative one 3, so 4 and 7
    // both give 0. It also keeps the index into `scales` valid.
    quality = quality < 0 ? 3 : quality > 3 ? 0 : quality;
    // The exchange stands first so that it runs on every call. With a stored quality of 2, the
    // first call with 2 still goes on and sets the scale to 0.6, which the Display hasn't received
    // yet; a second call with 2 returns here.
    if (std::exchange(resolutionSet, true) && quality == ScreenQuality())
        return;
    TheWorld().Get<Display>().resolutionScale = scales[quality];
    ScreenQuality(quality);
    TellAll();
}

bool GameSetting::SceneFog() { return sceneFog; }
// Kept in memory only, unlike IsFog, since it describes the current scene and not the player's
// choice.
void GameSetting::SceneFog(bool on) { sceneFog = on; }

int32_t GameSetting::AntiAliasingIndex() { return Prefs().Get(Key(ConstUtility::PLAYERPREFS_ANTIALIASING), 1); }
void GameSetting::SetAntiAliasing(int32_t index)
{
    // The shift turns 1, 2 and 3 into 2, 4 and 8 samples. Index 0 needs its own case, because 1 <<
    // 0 would give 1.
    TheWorld().Get<Display>().multisamples = index == 0 ? 0 : 1 << index;
    Prefs().Set(Key(ConstUtility::PLAYERPREFS_ANTIALIASING), index);
}

int32_t GameSetting::ResolutionIndex() { return Prefs().Get(Key(ConstUtility::PLAYERPREFS_RESOLUTION), 2); }
void GameSetting::ResolutionIndex(int32_t index) { Prefs().Set(Key(ConstUtility::PLAYERPREFS_RESOLUTION), index); }
int32_t GameSetting::WindowIndex() { return Prefs().Get(Key(ConstUtility::PLAYERPREFS_WINDOW), 0); }
void GameSetting::WindowIndex(int32_t index) { Prefs().Set(Key(ConstUtility::PLAYERPREFS_WINDOW), index); }

float GameSetting::screenDPI() { return dpi ? dpi : device::MainScreen().density; }
// Passing 0 removes the override, and the getter returns the device's density again.
void GameSetting::screenDPI(float dots) { dpi = dots; }

namespace {

/// Returns by which factor the screen has grown, or 1 if its size is unknown.
float Grown(int32_t now, float before) { return now > 0 && before > 0 ? float(now) / before : 1; }

}

float GameSetting::CurrentSceneWidthScale() { return Grown(device::MainScreen().width, DeviceInfo::deviceInfo().screenWidth); }
float GameSetting::CurrentSceneHeightScale() { return Grown(device::MainScreen().height, DeviceInfo::deviceInfo().screenHeight); }

float GameSetting::MusicVolume() { return Prefs().Get(Key(ConstUtility::PLAYERPREFS_MUSICVOLUME), 1.f); }
float GameSetting::SoundVolume() { return Prefs().Get(Key(ConstUtility::PLAYERPREFS_SOUNDVOLUME), 1.f); }

// Without `record` the change lasts until the stored volume is applied again. OptionBLL::HearAll
// uses this to play at full volume without losing the player's choice.
void GameSetting::SetMusicVolume(float value, bool record)
{
    TheWorld().Get<audio::Mixer>().MusicVolume(value);
    if (record)
        Prefs().Set(Key(ConstUtility::PLAYERPREFS_MUSICVOLUME), value);
}

void GameSetting::SetSoundVolume(float value, bool record)
{
    // These buses are set instead of the master volume, because music has its own slider.
    for (const char* bus : { ConstUtility::SoundhallBusFX, ConstUtility::SoundhallBusFX_HIT, ConstUtility::SoundhallBusUI,
             ConstUtility::SoundhallBusD_2D, ConstUtility::SoundhallBusD_3D, "Plot" })
        TheWorld().Get<audio::Mixer>().BusVolume(bus, value);
    if (record)
        Prefs().Set(Key(ConstUtility::PLAYERPREFS_SOUNDVOLUME), value);
}

// Reads the volumes under the current key, so it has to run again after a player is loaded.
// Recording them also writes the default 1 where nothing was stored.
void GameSetting::InitAudio()
{
    SetMusicVolume(MusicVolume(), /*record=*/true);
    SetSoundVolume(SoundVolume(), /*record=*/true);
}

// Leaves the mixer and the current player's own volumes alone. OptionBLL passes 0 for sounds that
// are switched off, so the start screen needs no switches.
void GameSetting::KeepForCover(float music, float sounds)
{
    Prefs().Set(KeyOf(nobody) + ConstUtility::PLAYERPREFS_MUSICVOLUME, music);
    Prefs().Set(KeyOf(nobody) + ConstUtility::PLAYERPREFS_SOUNDVOLUME, sounds);
}

}
