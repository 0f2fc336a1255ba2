#pragma once

#include "features/options/switch.h"

/// What is heard where. One switch silences everything; the server hears of the choice when the window closes.
class OptionsSounds : public Component {
private:
    void OnStart() override;
    void OnDestroy() override;
    void OnSwitch(bool on);
    void OnStopAll(bool on);
    void Store();

    Ref<Switch> town, fight, ui, stopAll;
    bool isSetting_ = false; // by ourselves: not the player's choice
};

class OptionsPanelSound : public Component {
private:
    void OnStart() override;
    void OnMusic(float volume);
    void OnEffects(float volume);

    Ref<Slider> slideBG, slideEff;
};

/// Four qualities, the best first. It stands on its tabs.
class OptionsPicture : public Component {
private:
    void OnStart() override;
    void OnChoose(int32_t quality);
};

/// 30 or 60 pictures a second.
class OptionsFrameRate : public Component {
private:
    void OnStart() override;
    void OnChoose(int32_t index);
};
