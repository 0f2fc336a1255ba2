#pragma once

#include "platform/ui/widgets.h"

namespace M::Battle {

/// Two switches: whether speech bubbles of fighters are shown, and whether they are also spoken. The voice requires the bubbles.
class SpeechToggles : public Component {
public:
    /// Switches the fighters' voices on or off. With the voices, their speech bubbles are switched on, too.
    void ToggleVoice(bool isOn);
    /// Switches the fighters' speech bubbles on or off. Without them, there are no voices either.
    void ToggleSpeech(bool isOn);

private:
    void OnEnable() override;

    Ref<Toggle> voice, speech;
};

}
