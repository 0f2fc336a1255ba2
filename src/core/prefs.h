#pragma once

#include "platform/store/credentials.h"
#include "platform/store/preferences.h"

/// Returns the settings that are stored on this device: `Prefs().Get("gameFrameRate", 30)`, `Prefs().Set("gameFrameRate", 60)`.
store::Preferences& Prefs();
/// Returns the store for passwords and session keys. Never put these into Prefs.
store::Credentials& Secrets();

/// The names of these values are keys of preferences; FuncPort::GetPrefsKey converts them.
enum class GamePrefs : int32_t {
    KeepAccount,
    KeepPassword,
    GameAccount,
    GamePassword,
    NewPet,
    Notes,
    GameRunningSpeed,
    WheelSkin,
    NoticeShow,
    NoticeShowNew,
    NoticeTodayTime,
    Goddess,
    AutoTiped,
    FightAuto,
    AccountHistory,
    RoleEff,
    Film,
    OpenId,
    SessionKey
};
