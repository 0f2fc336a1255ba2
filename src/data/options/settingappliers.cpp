#include "data/options/settingappliers.h"

#include "core/display.h"
#include "core/messagebus.h"
#include "data/options/gamesetting.h"

DESCRIBE(M::Settings::BaseSettingGlobal)
DESCRIBE(M::Settings::SettingGlobalCamera)

namespace M::Settings {

void BaseSettingGlobal::OnEnable() { MessageBus::AddListener(ConstUtility::MESSAGEGAMESETTING, *this, &BaseSettingGlobal::UpdateSetting); }

void BaseSettingGlobal::OnDisable()
{
    MessageBus::RemoveListener(ConstUtility::MESSAGEGAMESETTING, *this, &BaseSettingGlobal::UpdateSetting);
}

void SettingGlobalCamera::OnEnable()
{
    BaseSettingGlobal::OnEnable();
    UpdateSetting();
}

void SettingGlobalCamera::OnDisable()
{
    BaseSettingGlobal::OnDisable();
    MessageBus::SendMessage(ConstUtility::MESSAGEGAMESETTING); // other cameras apply their settings again
}

/// Applies the settings in the next frame, so that several changes at once are applied only once.
void SettingGlobalCamera::UpdateSetting()
{
    applying_.Stop();
    applying_ = Start(Apply());
}

/// Applies the display settings. The two lowest qualities have no fog and no shadows.
Routine SettingGlobalCamera::Apply()
{
    co_await NextFrame();
    const int32_t quality = GameSetting::ScreenQuality();
    GameSetting::IsFog(quality <= 1);
    Display& display = world.Get<Display>();
    display.fog = GameSetting::SceneFog() && GameSetting::IsFog();
    display.multisamples = quality <= 1 ? 2 : 0;
    display.shadows = quality <= 1;
    display.postProcessing = quality != 3; // 3 is the lowest quality
    display.bloom = GameSetting::IsHDR();
}

}
