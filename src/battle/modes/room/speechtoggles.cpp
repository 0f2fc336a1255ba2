#include "battle/modes/room/speechtoggles.h"

#include "game/spokenlines.h"

DESCRIBE(M::Battle::SpeechToggles, voice, speech, ToggleVoice, ToggleSpeech)

namespace M::Battle {

void SpeechToggles::OnEnable()
{
    const bool isHeard = SpokenLines::AreHeard(); // read first, as setting the first switch may change it
    speech->On(SpokenLines::AreShown());
    voice->On(isHeard);
}

void SpeechToggles::ToggleVoice(bool isOn)
{
    if (isOn)
        speech->On(true);
    SpokenLines::Hear(isOn);
}

void SpeechToggles::ToggleSpeech(bool isOn)
{
    if (!isOn)
        voice->On(false);
    SpokenLines::Show(isOn);
}

}
