#pragma once

#include "core/managers.h"
#include "core/messagebus.h"

namespace M::Battle {

/// The music of the battle. It begins when a message asks for the music of battles, takes the place of any other, and ends with the battle.
class InGameSoundManager : public Single<InGameSoundManager> {
public:
    void PlayBgSound() const;

    std::string bgSound;

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnMusicWanted(const Message& message);
};

/// Gives a chapter or a scene its own music.
class InGameBackgroundSound : public Component {
public:
    std::string bg;
    bool autoPlay = false; // at once, also in the midst of a battle

private:
    void OnFrame() override;
};

}
