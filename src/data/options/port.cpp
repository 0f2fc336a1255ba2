#include "data/options/port.h"

#include "assets/loading/loadmanager.h"
#include "core/deviceinfo.h"
#include "core/display.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "core/messagebus.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/options/gamesetting.h"
#include "data/options/records.h"
#include "data/player/port.h"
#include "game/arrival.h"
#include "game/soundmanage.h"
#include "net/replykeys.h"
#include "net/socketcontroller.h"

using M::Settings::GameSetting;

namespace {

const bool registered = DataPort::option.Register()
    && OnReplyKey("user_options", [](const json::value& value, const json::object&) { DataPort::option->Load(value); })
    && OnArrival("Settings", [] {
           DataPort::option->currentPlace(OptionBLL::Place::Town);
           DataPort::option->InitSetting();
       });

std::string SwitchesKey() { return GameSetting::key() + "soundSwitches"; }
/// Returns the name of a preference that is set as long as the server hasn't received the latest switches.
std::string UnsentKey() { return SwitchesKey() + "Unsent"; }
std::string FirstStartKey() { return GlobalData::I()->productName + "FirstOptionBLL"; }

json::object SwitchesOf(const User_options& user)
{
    return { { "town", user.isPlayTownsMusic() }, { "fight", user.isPlayFightMusic() }, { "ui", user.isPlayUiMusic() },
        { "stopAll", user.isStopAllMusic() } };
}

/// Reads the switches from JSON. Returns nothing if the text is invalid.
std::optional<json::object> ReadSwitches(const std::string& text)
{
    boost::system::error_code error;
    json::value read = json::parse(text, error);
    if (error || !read.is_object())
        return {};
    for (const char* name : { "town", "fight", "ui", "stopAll" }) {
        const json::value* found = read.get_object().if_contains(name);
        if (!found || !found->is_bool())
            return {};
    }
    return std::move(read.get_object());
}

}

void OptionBLL::Load(const json::value& value)
{
    const bool isNew = !user;
    if (isNew)
        user = New<User_options>();
    user->SetData(value);
    if (isNew)
        TakeSwitches();
}

/// Loads the switches from the server's record. If the server has none, or hasn't received the latest ones, loads those stored on this
/// device. By default, all sounds are on.
void OptionBLL::TakeSwitches()
{
    auto switches = Prefs().Get(UnsentKey(), 0) != 0 ? std::nullopt : ReadSwitches(user->setting);
    if (!switches)
        switches = ReadSwitches(Prefs().Get(SwitchesKey(), ""));
    const auto isOn = [&](const char* name, bool usual) { return switches ? switches->at(name).as_bool() : usual; };
    user->isStopAllMusic(isOn("stopAll", false));
    user->isPlayTownsMusic(isOn("town", true));
    user->isPlayFightMusic(isOn("fight", true));
    user->isPlayUiMusic(isOn("ui", true));
}

void OptionBLL::Save()
{
    if (!user)
        return;
    const json::object switches = SwitchesOf(*user);
    Prefs().Set(SwitchesKey(), json::serialize(switches));
    Prefs().Set(UnsentKey(), 1);
    SocketController::api("Options.Save", switches, [key = UnsentKey()](const json::object&) { Prefs().Set(key, 0); });
}

void OptionBLL::currentPlace(Place place)
{
    currentPlace_ = place;
    SetPlaceSoundStatus(place);
}

void OptionBLL::SetPlaceSoundStatus(Place place)
{
    if (!user)
        return;
    const bool isFight = currentPlace_ == Place::Fight;
    const auto isMuted = [&](bool on) { return !on || user->isStopAllMusic(); };
    if (place == Place::All)
        place = isFight ? Place::Fight : Place::Town;
    if (place == Place::Town)
        SoundManage::SWITCH_BG(!isMuted(user->isPlayTownsMusic()));
    if (place == Place::Fight) {
        SoundManage::SWITCH_BG(!isMuted(user->isPlayFightMusic()));
        SoundManage::SWITCH_EFF(!isMuted(user->isPlayFightMusic()));
    } else if (!isFight) {
        SoundManage::SWITCH_EFF(!isMuted(user->isPlayUiMusic()));
    }
    KeepForCover();
}

void OptionBLL::HearCover()
{
    SoundManage::SWITCH_BG(true);
    SoundManage::SWITCH_EFF(true);
}

/// Stores the town's volumes for the start scene. Sounds that are switched off get the volume 0.
void OptionBLL::KeepForCover() const
{
    if (!user)
        return;
    const auto heard = [&](bool isOn, float volume) { return isOn && !user->isStopAllMusic() ? volume : 0; };
    GameSetting::KeepForCover(heard(user->isPlayTownsMusic(), SoundVolBG()), heard(user->isPlayUiMusic(), SoundVolEff()));
}

float OptionBLL::SoundVolBG() const { return GameSetting::MusicVolume(); }
void OptionBLL::SoundVolBG(float value)
{
    GameSetting::SetMusicVolume(value, /*record=*/true);
    KeepForCover();
}
float OptionBLL::SoundVolEff() const { return GameSetting::SoundVolume(); }
void OptionBLL::SoundVolEff(float value)
{
    GameSetting::SetSoundVolume(value, /*record=*/true);
    KeepForCover();
}
bool OptionBLL::isHDR() const { return GameSetting::IsHDR(); }
void OptionBLL::isHDR(bool on) { GameSetting::IsHDR(on); }
bool OptionBLL::isFloodLight() const { return GameSetting::IsFloodLight(); }
void OptionBLL::isFloodLight(bool on) { GameSetting::IsFloodLight(on); }

void OptionBLL::isAntiAliasing(bool) { TheWorld().Get<Display>().multisamples = 0; }
void OptionBLL::isShadow(bool) { TheWorld().Get<Display>().shadows = false; }

void OptionBLL::InitSetting()
{
    if (Prefs().Get(FirstStartKey(), 0) != 0)
        GameSetting::SetSceneResolution(GameSetting::ScreenQuality());
    else if (DataPort::user->data) // The quality is stored for the player, so the player's data must be loaded.
        ChooseQuality();
    GameSetting::InitAudio();
    Display& display = TheWorld().Get<Display>();
    display.fog = GameSetting::IsFog();
    display.multisamples = 0;
    // Existing cameras override the display's values with their own settings when they receive this message.
    MessageBus::SendMessage(ConstUtility::MESSAGEGAMESETTING);
}

void OptionBLL::HearAll()
{
    GameSetting::SetMusicVolume(1, /*record=*/false);
    GameSetting::SetSoundVolume(1, /*record=*/false);
    HearCover();
}

/// Chooses the picture quality by the speed of the device's processor. 1 is the best quality, 3 the lowest.
void OptionBLL::ChooseQuality()
{
    const auto choose = [] {
        const Ptr<TextAsset> processors = LoadManager::GetBundleAsset<TextAsset>("cpumodel", "CpuModel");
        const int32_t level = DeviceInfo::deviceInfo().Level(processors ? processors->text : "");
        spdlog::info("first start on a device of level {}", level);
        GameSetting::SetSceneResolution(level >= 3 ? 1 : level == 2 ? 2 : 3);
        GameSetting::IsHDR(level >= 3);
        Prefs().Set(FirstStartKey(), 1);
    };
    LoadManager::LoadAssetBundle(
        { .names = "cpumodel", .onCompleted = choose, .onFailed = [choose](const std::string&) { choose(); }, .runInBackground = true });
}
