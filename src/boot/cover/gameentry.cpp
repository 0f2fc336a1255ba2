#include "boot/cover/gameentry.h"

#include "core/constutility.h"
#include "core/deviceinfo.h"
#include "core/gamevo.h"
#include "core/messagebus.h"
#include "core/theworld.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "boot/loading/uisceneloader.h"

static const bool known = OnFreshStart([] { GameEntry::isLand = false; });

void GameEntry::TellOpening() { UISceneLoader::Create({ { "Scene_Open", false, 100 } }); }
void GameEntry::MakeRole() { UISceneLoader::Create({ { "Scene_Pick", true, 100 } }); }

void GameEntry::EnterTown(Came came)
{
    GameVO::status = GameVO::GameStatus::InGame;
    const std::string town = fmt::format("scene_{}", std::max(1, DataPort::user->data->town));
    const float weight = came == Came::Back ? 50 : 40;
    UISceneLoader::Create({ { town, true, weight }, { "Scene_Main", true, weight } }, [town, came](Ref<UISceneLoader> loader) {
        DataPort::user->CheckPlayPlot(loader, fmt::format("plot/{0}/Plot_{0}", town),
            [] { MessageBus::SendMessage(ConstUtility::MESSAGEPLAYSCENEBG, std::string(ConstUtility::BGSTYPETOWN)); });
        if (came == Came::Back)
            MessageBus::SendMessage(ConstUtility::MESSAGEPRELOADBATTLEASSET);
    });
}

json::object GameEntry::DeviceFacts() { return DeviceInfo::deviceInfo().Facts(); }
