#include "assets/loading/loadprogressui.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/rows.h"
#include "game/singleton.h"
#include "net/socketcontroller.h"

void SocketController::initLoadTip()
{
    if (!Singleton::isValue() || !DBH().IsOpen() || !DataPort::user)
        return;
    LoadProgressUI::RoleLv = DataPort::user->data ? DataPort::user->data->lv : 1;
    LoadProgressUI::loadTip.clear();
    for (const auto& tip : Rows<Base_loadInfo>().All())
        if (tip->openLv <= LoadProgressUI::RoleLv)
            LoadProgressUI::loadTip.push_back(tip->info);
}
