#pragma once

#include "ui/common/widgets/switch.h"

/// The base class of panels with sound switches. It sends changes to the server once, when the panel is hidden.
class SoundPanel : public Component {
protected:
    void OnDisable() override;

    bool hasChanged_ = false;
};

/// Switches for the sounds of the town, of battles and of the user interface, and one that mutes everything.
class OptionsSounds : public SoundPanel {
private:
    void OnStart() override;
    void OnSwitch(bool on);
    void OnStopAll(bool on);
    void Set(const std::vector<Ref<Switch>>& switches, bool on);
    void Store();

    Ref<Switch> town, fight, ui, stopAll;
    bool isSetting_ = false;
};

/// A smaller version with two switches, for screens with little room, such as the window for a paused battle: `<OptionsSoundsSwitch/>`
class OptionsSoundsSwitch : public SoundPanel {
private:
    void OnStart() override;
    void OnSwitch();

    Ref<Switch> town, ui;
};

/// Sliders for the volumes of the music and of all other sounds.
class OptionsPanelSound : public Component {
private:
    void OnStart() override;
    void OnMusic(float volume);
    void OnEffects(float volume);

    Ref<Slider> slideBG, slideEff;
};

/// Lets the player choose one of four picture qualities, the best one first. The component belongs to the object with the tabs.
class OptionsPicture : public Component {
private:
    void OnStart() override;
    void OnChoose(int32_t quality);
    void ShowQuality();
};

/// Lets the player choose between 30 and 60 frames per second.
class OptionsFrameRate : public Component {
private:
    void OnStart() override;
    void OnChoose(int32_t index);
};
