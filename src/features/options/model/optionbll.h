#pragma once

#include "data/ports/port.h"

#include <cstdint>

struct User_options;

/// The player's sound switches and what they silence where, and the picture and volumes of this device.
class OptionBLL : public Port {
public:
    enum class Place : int32_t { Town, Fight, Ui, All };

    void Load(const json::value& value);
    /// Sends the switches to the server and stores them on this device. Does nothing before the first load.
    void Save();

    Place currentPlace() const { return currentPlace_; }
    /// Turns sounds on again for the start scene, as a silent fight leaves them off. The volumes there are 0 if the town was silent.
    static void HearCover();
    void currentPlace(Place place);
    /// Applies the switches to a place. All stands for the present one, after a switch was changed.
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

    /// Applies the settings at the login. The first time on a device it chooses the picture quality by the device's power.
    void InitSetting();
    static void HearAll(); // for a player without a record yet: the last player may have turned the volumes down

    Ptr<User_options> user;

private:
    void TakeSwitches();
    void KeepForCover() const;
    void ChooseQuality();

    Place currentPlace_ = Place::Town;
};
