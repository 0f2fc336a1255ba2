#pragma once

#include "data/base/port.h"

#include <cstdint>

struct User_options;

/// The settings for sounds, which are stored for each player, and those for the picture and the volumes, which are stored on this device.
class OptionBLL : public Port {
public:
    enum class Place : int32_t { Town, Fight, Ui, All };

    /// Loads the player's settings. The sound switches are only taken over at the first load, as they may be newer here later.
    void Load(const json::value& value);
    /// Stores the sound switches on this device and sends them to the server. Does nothing before the first load.
    void Save();

    Place currentPlace() const { return currentPlace_; }
    /// Switches the sounds on for the start scene, as the player may have switched them off in town or in battles. If the town was
    /// silent, the start scene's volumes are 0 instead.
    static void HearCover();
    /// Stores where the player is, and applies the sound switches for this place.
    void currentPlace(Place place);
    /// Applies the sound switches for this place. `All` stands for the current place, and is used after a switch was changed.
    void SetPlaceSoundStatus(Place place);

    float SoundVolBG() const;
    void SoundVolBG(float value);
    float SoundVolEff() const;
    void SoundVolEff(float value);
    bool isHDR() const;
    void isHDR(bool on);
    bool isFloodLight() const;
    void isFloodLight(bool on);
    // These two settings are always off. The functions that set them ignore their parameter.
    static bool isAntiAliasing() { return false; }
    static void isAntiAliasing(bool on);
    static bool isShadow() { return false; }
    static void isShadow(bool on);

    /// Applies the settings after a login. At the first start on a device, chooses a picture quality that suits its processor.
    void InitSetting();
    // Sets the volumes to their maximum for a player without stored settings, since the previous player may have turned them down.
    static void HearAll();

    Ptr<User_options> user;

private:
    void TakeSwitches();
    void KeepForCover() const;
    void ChooseQuality();

    Place currentPlace_ = Place::Town;
};
