#pragma once

#include "core/managers.h"
#include "core/messagebus.h"

namespace M::Battle {

/// Plays the music of a battle. It starts with the message that requests battle music, replaces any other music, and stops with the battle.
class InGameSoundManager : public Single<InGameSoundManager> {
public:
    /// Starts the battle's music, unless it is already playing.
    void PlayBgSound() const;

    std::string bgSound;

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnMusicWanted(const Message& message);
};

/// Sets the music for a chapter or a scene.
class InGameBackgroundSound : public Component {
public:
    std::string bg;
    bool autoPlay = false; // true: starts immediately, even during a battle

private:
    void OnFrame() override;
};

}
