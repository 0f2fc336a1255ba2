#include "socketcontroller.h"

#include "assets/loadprogressui.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "data/tables/dbhandle.h"
#include "data/tables/texts.h"

void SocketController::initLoadTip()
{
    if (!HasWorld() || !DBH().IsOpen() || !DataPort::user)
        return;
    const int32_t level = DataPort::user->data ? DataPort::user->data->lv : 1;
    LoadProgressUI::RoleLv = level;
    LoadProgressUI::loadTip.clear();
    for (const auto& row : DBH().SelectDB<Base_loadInfo>("base_loadInfo"))
        if (row->openLv <= level)
            LoadProgressUI::loadTip.push_back(row->info);
}
