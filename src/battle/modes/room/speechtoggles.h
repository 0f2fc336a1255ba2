#pragma once

#include "platform/ui/widgets.h"

namespace M::Battle {

/// Two switches: whether speech bubbles of fighters are shown, and whether they are also spoken. The voice requires the bubbles.
class SpeechToggles : public Component {
public:
    void ToggleVoice(bool isOn);
    void ToggleSpeech(bool isOn);

private:
    void OnEnable() override;

    Ref<Toggle> voice, speech;
};

}
