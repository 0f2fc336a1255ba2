#include "boot/cover/startscene.h"

#include "boot/cover/cover.h"
#include "boot/cover/gameentry.h"
#include "core/above/login.h"
#include "core/globaldata.h"
#include "core/scenes.h"
#include "core/theworld.h"
#include "sdk/records.h"
#include "sdk/vessikarsdk.h"
#include "ui/framework/views/uiviewswitcher.h"

namespace {

/// What the layers below ask of the start scene.
class PresentLogin : public above::Login {
public:
    bool IsOpen() override { return StartScene::IsOpen(); }
    void LogInAgain() override { StartScene::LogInAgain(); }
    void ReturnFromGame() override { StartScene::ReturnFromGame(); }
    void MakeRole() override { GameEntry::MakeRole(); }
    void Note(const std::string& step) override { Cover::txtContent += step; }
};

const bool registered = above::login.Provide<PresentLogin>();

}

bool StartScene::IsOpen() { return TheWorld().Get<Scenes>().Active() == DataConfig::coverName(); }

void StartScene::Open() { TheWorld().Get<Scenes>().Load(DataConfig::coverName()); }

void StartScene::LogInAgain()
{
    UIViewSwitcher::SetState("Account.Start", ViewState::Hide);
    VessikarSDK::login(ZephykSDKLoginType::LoginType_None);
}

void StartScene::ReturnFromGame() { Open(); }
