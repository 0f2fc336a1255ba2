#include "boot/cover/startscene.h"

#include "core/globaldata.h"
#include "core/scenes.h"
#include "core/theworld.h"
#include "sdk/records.h"
#include "sdk/vessikarsdk.h"
#include "ui/framework/views/uiviewswitcher.h"

bool StartScene::IsOpen() { return TheWorld().Get<Scenes>().Active() == DataConfig::coverName(); }

void StartScene::Open() { TheWorld().Get<Scenes>().Load(DataConfig::coverName()); }

/// Called after a logout within the start scene.
void StartScene::LogInAgain()
{
    UIViewSwitcher::SetState("Account.Start", ViewState::Hide);
    VessikarSDK::login(ZephykSDKLoginType::LoginType_None);
}

void StartScene::ReturnFromGame() { Open(); }
