#include "data/options/records.h"

#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/options/port.h"

RECORD(User_options)
{
    KEYS(ParsedInt, uid);
    KEYS(TextForm, setting, personaldata);
}

namespace {

using Place = OptionBLL::Place;

/// Applies a changed sound setting at once if it is for the place where the player is now, or for all places.
void Hear(Place place)
{
    if (OptionBLL* options = DataPort::option.Get(); options && (place >= Place::Ui || place == options->currentPlace()))
        options->SetPlaceSoundStatus(place);
}

}

void User_options::isPlayTownsMusic(bool on) { playTownsMusic_ = on, Hear(Place::Town); }
void User_options::isPlayFightMusic(bool on) { playFightMusic_ = on, Hear(Place::Fight); }
void User_options::isPlayUiMusic(bool on) { playUiMusic_ = on, Hear(Place::Ui); }
void User_options::isStopAllMusic(bool stop) { stopAllMusic_ = stop, Hear(Place::All); }
