#pragma once

#include "features/options/screens/switch.h"

/// The base class of panels with sound switches. It sends changes to the server once, when the panel is hidden.
class SoundPanel : public Component {
protected:
    void OnDisable() override;

    bool hasChanged_ = false;
};

/// Switches for the sounds of the town, of fights and of the interface, and one that silences everything.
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

/// The same in two switches, for screens with little room such as the pause of a battle: `<OptionsSoundsSwitch/>`
class OptionsSoundsSwitch : public SoundPanel {
private:
    void OnStart() override;
    void OnSwitch();

    Ref<Switch> town, ui;
};

class OptionsPanelSound : public Component {
private:
    void OnStart() override;
    void OnMusic(float volume);
    void OnEffects(float volume);

    Ref<Slider> slideBG, slideEff;
};

/// Chooses one of four picture qualities, the best first. Belongs to the object with the tabs.
class OptionsPicture : public Component {
private:
    void OnStart() override;
    void OnChoose(int32_t quality);
    void ShowQuality();
};

/// 30 or 60 pictures a second.
class OptionsFrameRate : public Component {
private:
    void OnStart() override;
    void OnChoose(int32_t index);
};
