#pragma once

#include "platform/ui/widgets.h"

namespace M::Battle {

/// Whether fighters speak, and whether one hears them. There is no voice without speech.
class SpeechToggles : public Component {
public:
    void ToggleVoice(bool isOn);
    void ToggleSpeech(bool isOn);

private:
    void OnEnable() override;

    Ref<Toggle> voice, speech;
};

}
