#include "boot/cover/gameentry.h"

#include "assets/update/assetbundleupdate.h"
#include "battle/flow/gameinfo.h"
#include "boot/cover/cover.h"
#include "boot/cover/logoscript.h"
#include "core/constutility.h"
#include "core/deviceinfo.h"
#include "core/gamevo.h"
#include "core/messagebus.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "presentation/sound/soundmanager.h"
#include "ui/framework/loading/uisceneloader.h"
#include "ui/framework/main/townontop.h"

static const bool registered = OnFreshStart([] { GameEntry::isLand = false; });

void GameEntry::TellOpening()
{
    const bool isLoading
        = LogoScript::instance() && LogoScript::instance()->updateTesting && !LogoScript::instance()->updateTesting->IsDone();
    if (!isLoading)
        M::Battle::GameInfo::LoadOpeningScene();
    else
        UISceneLoader::Create({ { "Scene_Open", /*bundle=*/false, /*progress=*/100 } });
}

void GameEntry::MakeRole() { UISceneLoader::Create({ { "Scene_Pick", /*bundle=*/true, 100 } }); }

std::string GameEntry::Town() { return DataPort::user->Town(); }

void GameEntry::EnterTown(Came came)
{
    GameVO::status = GameVO::GameStatus::InGame;
    if (DataPort::user->GetUser())
        Cover::LoginTimeSave();
    UISceneLoader::CreateWithMain(
        Town(),
        [came](Ref<UISceneLoader> loader) {
            const std::string plot = TheWorld().Get<Popups>().areOff ? "" : fmt::format("plot/{0}/Plot_{0}", Town());
            DataPort::user->CheckPlayPlot(loader, plot, [] { M::Common::SoundManager::SendPlayBGSoundEvent(ConstUtility::BGSTYPETOWN); });
            if (came == Came::Back)
                MessageBus::SendMessage(ConstUtility::MESSAGEPRELOADBATTLEASSET);
        },
        /*uiViewName=*/"", came == Came::Back ? 50 : 40); // the share of each scene in the loading bar
}

json::object GameEntry::DeviceFacts() { return DeviceInfo::deviceInfo().Facts(); }
