#pragma once

#include "data/base/row.h"

/// How one feature of the game is unlocked.
struct Base_openFunc {
    int32_t id = 0, typeID = 0;
    std::string name, name2;
    int32_t openType = 0, mid = 0, lv = 0, vipLv = 0, beforState = 0;
    int32_t enterType = 0, tipico = 0, lockico = 0;
    std::string tweenTo, viewName, ico, info;

    /// Values of `openType`: the feature is unlocked at the level `lv`, or when the mission `mid` is accepted or complete. Features of the
    /// last kind are announced when the player collects the mission's award.
    static constexpr int32_t ByLevel = 1, OnAccept = 2, OnClaim = 3;

    /// Whether the player sees a notice when the feature is unlocked, a preview before that, and an optional guide to it. All are 0 if the
    /// server switches the feature on or off.
    int32_t tip() const { return Unswitched(tip_); }
    int32_t tipNext() const { return Unswitched(tipNext_); }
    int32_t weakTip() const { return Unswitched(weakTip_); }
    void tip(int32_t value) { tip_ = value; }
    void tipNext(int32_t value) { tipNext_ = value; }
    void weakTip(int32_t value) { weakTip_ = value; }

    /// Returns a text that tells the player how to unlock the feature.
    std::string OpenInfoTipMain() const;

private:
    /// Returns the value, or 0 if the server switches the feature on or off.
    int32_t Unswitched(int32_t value) const;

    int32_t tip_ = 0, tipNext_ = 0, weakTip_ = 0;
};

/// The server's switch for one feature of the game.
struct Base_openFuncServer {
    int32_t typeID = 0, isShow = 0;

    /// Loads the switches from the key "openfunc" of a server reply, where they are listed by feature.
    static void Load(const json::value& reply);
    /// Returns the server's switch for the feature, or -1 if there is none. 0 also if the feature has no screen here (switches.h).
    static int32_t isOpenServer(int32_t typeID);
};
