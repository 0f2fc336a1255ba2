#pragma once

#include "platform/store/credentials.h"
#include "platform/store/preferences.h"

/// The settings of this device: `Prefs().Get("gameFrameRate", 30)`, `Prefs().Set("gameFrameRate", 60)`.
store::Preferences& Prefs();
/// Passwords and session keys: never in Prefs.
store::Credentials& Secrets();

/// Keys of preferences are the names of these; FuncPort::GetPrefsKey makes them.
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
