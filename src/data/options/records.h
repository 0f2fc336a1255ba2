#pragma once

#include "data/base/record.h"

/// The player's options on the server, with the switches for music and sounds. Setting a switch applies it at once.
struct User_options : Record<User_options> {
    bool isPlayTownsMusic() const { return playTownsMusic_; }
    void isPlayTownsMusic(bool on);
    bool isPlayFightMusic() const { return playFightMusic_; }
    void isPlayFightMusic(bool on);
    bool isPlayUiMusic() const { return playUiMusic_; }
    void isPlayUiMusic(bool on);
    bool isStopAllMusic() const { return stopAllMusic_; }
    void isStopAllMusic(bool stop);

    int32_t uid = 0;
    std::string setting, personaldata;

private:
    bool playTownsMusic_ = false, playFightMusic_ = false, playUiMusic_ = false, stopAllMusic_ = false;
};
