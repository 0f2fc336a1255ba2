#include "features/options/screens/optionspanels.h"

#include "core/display.h"
#include "core/messagebus.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/options/gamesetting.h"
#include "data/options/port.h"
#include "data/options/records.h"

using M::Settings::GameSetting;

DESCRIBE(OptionsSounds, town, fight, ui, stopAll)
DESCRIBE(OptionsSoundsSwitch, town, ui)
DESCRIBE(OptionsPanelSound, slideBG, slideEff)
DESCRIBE(OptionsPicture)
DESCRIBE(OptionsFrameRate)

/// Sends the switches to the server if the player has changed any.
void SoundPanel::OnDisable()
{
    if (std::exchange(hasChanged_, false) && HasWorld())
        DataPort::option->Save();
}

void OptionsSounds::OnStart()
{
    const Ptr<User_options>& user = DataPort::option->user;
    if (!user)
        return;
    town->On(user->isPlayTownsMusic());
    fight->On(user->isPlayFightMusic());
    ui->On(user->isPlayUiMusic());
    stopAll->On(user->isStopAllMusic());
    for (const auto& each : { town, fight, ui })
        each->changed.Add(*this, &OptionsSounds::OnSwitch);
    stopAll->changed.Add(*this, &OptionsSounds::OnStopAll);
}

/// Called when the player has changed the switch of one place. Switching a sound on also ends the muting of everything.
void OptionsSounds::OnSwitch(bool on)
{
    if (isSetting_)
        return;
    if (on)
        Set({ stopAll }, false);
    Store();
}

/// Called when the player mutes everything, or switches all sounds on again. The other switches follow.
void OptionsSounds::OnStopAll(bool on)
{
    if (isSetting_)
        return;
    Set({ town, fight, ui }, !on);
    Store();
}

/// Sets several switches. While `isSetting_` is true, their callbacks ignore the change, as it isn't the player's choice.
void OptionsSounds::Set(const std::vector<Ref<Switch>>& switches, bool on)
{
    isSetting_ = true;
    for (const Ref<Switch>& each : switches)
        each->On(on);
    isSetting_ = false;
}

/// Stores the switches in the player's settings.
void OptionsSounds::Store()
{
    hasChanged_ = true;
    User_options& user = *DataPort::option->user;
    user.isPlayTownsMusic(town->On());
    user.isPlayFightMusic(fight->On());
    user.isPlayUiMusic(ui->On());
    user.isStopAllMusic(stopAll->On());
}

void OptionsSoundsSwitch::OnStart()
{
    const Ptr<User_options>& user = DataPort::option->user;
    if (!user)
        return;
    town->On(user->isPlayTownsMusic());
    ui->On(user->isPlayUiMusic());
    for (const auto& each : { town, ui })
        each->changed.Add(*this, &OptionsSoundsSwitch::OnSwitch);
}

void OptionsSoundsSwitch::OnSwitch()
{
    hasChanged_ = true;
    User_options& user = *DataPort::option->user;
    user.isPlayTownsMusic(town->On());
    user.isPlayUiMusic(ui->On());
    user.isStopAllMusic(!town->On() && !ui->On());
}

void OptionsPanelSound::OnStart()
{
    slideBG->Value(DataPort::option->SoundVolBG());
    slideEff->Value(DataPort::option->SoundVolEff());
    slideBG->changed.Add(*this, &OptionsPanelSound::OnMusic);
    slideEff->changed.Add(*this, &OptionsPanelSound::OnEffects);
}

void OptionsPanelSound::OnMusic(float volume) { DataPort::option->SoundVolBG(volume); }
void OptionsPanelSound::OnEffects(float volume) { DataPort::option->SoundVolEff(volume); }

void OptionsPicture::OnStart()
{
    const Ref<Tabs> togs = object->Find<Tabs>();
    ShowQuality();
    togs->changed.Add(*this, &OptionsPicture::OnChoose);
    MessageBus::AddListener(ConstUtility::MESSAGEGAMESETTING, *this, &OptionsPicture::ShowQuality);
}

void OptionsPicture::ShowQuality() { object->Find<Tabs>()->Chosen(GameSetting::ScreenQuality()); }

void OptionsPicture::OnChoose(int32_t quality) { GameSetting::SetSceneResolution(quality); }

void OptionsFrameRate::OnStart()
{
    const Ref<Tabs> togs = object->Find<Tabs>();
    const int32_t rate = Prefs().Get("gameFrameRate", 30);
    togs->Chosen(rate == 30 ? 0 : rate == 60 ? 1 : -1);
    togs->changed.Add(*this, &OptionsFrameRate::OnChoose);
}

void OptionsFrameRate::OnChoose(int32_t index)
{
    const int32_t rate = index == 0 ? 30 : 60;
    Prefs().Set("gameFrameRate", rate);
    world.Get<Display>().targetFrameRate = rate;
}
