#pragma once

#include "data/ports/port.h"

#include <cstdint>

struct User_options;

/// The player's sound switches and what they silence where, and the picture and volumes of this device.
class OptionBLL : public Port {
public:
    enum class Place : int32_t { Town, Fight, Ui, All };

    void Load(const json::value& value);
    /// Tells the server the switches, and keeps them on this device. Nothing before the first load.
    void Save();

    Place currentPlace() const { return currentPlace_; }
    /// Switches on what a fight without sound has left off. Where the town was silent, the cover's volumes are 0.
    static void HearCover();
    void currentPlace(Place place);
    /// Silences what the switches say for that place; All after a switch was changed.
    void SetPlaceSoundStatus(Place place);

    float SoundVolBG() const;
    void SoundVolBG(float value);
    float SoundVolEff() const;
    void SoundVolEff(float value);
    bool isHDR() const;
    void isHDR(bool on);
    bool isFloodLight() const;
    void isFloodLight(bool on);
    // These are always off, whatever is set. The picture quality setting decides instead.
    static bool isAntiAliasing() { return false; }
    static void isAntiAliasing(bool on);
    static bool isShadow() { return false; }
    static void isShadow(bool on);

    /// At the login: applies what is set. The very first time on a device it chooses by what the device can bear.
    void InitSetting();
    static void HearAll(); // who has no record yet doesn't take over what the last player had turned down

    Ptr<User_options> user;

private:
    void TakeSwitches();
    void KeepForCover() const;
    void ChooseQuality();

    Place currentPlace_ = Place::Town;
};
