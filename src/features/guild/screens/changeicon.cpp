#include "features/guild/screens/changeicon.h"

#include "data/base/dataport.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/things/funcport.h"
#include "features/guild/model/guildrules.h"
#include "features/guild/screens/guildlist.h"
#include "net/request.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(Guild_ChangeIcon, OnClickYes, OnClickClose)
DESCRIBE(Guild_ChangeIconCell, cellParent, imgQuality, selectFx, iconTick, noObj, txt_info, Choose)

namespace {

Ref<Guild_ChangeIcon> running;

}

Ref<Guild_ChangeIcon> Guild_ChangeIcon::instance() { return running; }

void Guild_ChangeIcon::OnCreate()
{
    GridDataListController::OnCreate();
    running = *this;
}

/// If the player hasn't confirmed the new picture, the listeners of Port_Guild::onChangedIcon get the old one again.
void Guild_ChangeIcon::OnDestroy()
{
    if (selectID != oldID)
        DataPort::guild->changeIcon(oldID);
}

void Guild_ChangeIcon::OnBeforeShow()
{
    const Any data = GetPinelineData();
    const int32_t* id = data.Value<int32_t>();
    selectID = oldID = id ? *id : 0;
    dataList = DataPort::guild->GetBaseGuildIcon(GuildRules::Picture);
    ReloadToTop();
}

void Guild_ChangeIcon::SelectCell(int32_t id)
{
    selectID = id;
    Reload();
    DataPort::guild->changeIcon(id);
}

/// Chooses an emblem for the player's guild, or for the one that he is about to found.
void Guild_ChangeIcon::OnClickYes()
{
    if (selectID == oldID)
        return OnClickClose();
    if (Guild_List::instance()) { // the screen for founding a guild is open, so there is no guild yet to change
        oldID = selectID;
        DataPort::guild->changeIcon(selectID);
        return OnClickClose();
    }
    if (!DataPort::guild->userGuild)
        return;
    Request("Guild.changeIcon", { { "iconid", selectID }, { "gid", DataPort::guild->userGuild->id } })
        .Send(*this, [id = selectID](Guild_ChangeIcon& panel, const json::object& reply) {
            if (!reply.contains("user_guild"))
                return;
            panel.oldID = id;
            DataPort::guild->changeIcon(id);
            panel.OnClickClose();
        });
}

void Guild_ChangeIcon::OnClickClose() { MainController::CloseUI("GuildChangeIcon"); }

void Guild_ChangeIconCell::UpdateUI()
{
    const auto panel = Guild_ChangeIcon::instance();
    const bool isChosen = panel && panel->SelectId() == data->id;
    const bool isOpen = GuildRules::IsUnlocked(*data, DataPort::guild->userGuild.get());
    imgQuality->tint = theme::Color::Read(fmt::format("q{}", std::clamp(data->quality, 0, 6)));
    txt_info->text = data->info;
    selectFx->Shown(isChosen);
    iconTick->Shown(isChosen);
    noObj->Shown(!isOpen);
    cellParent->grey = !isOpen;
    touch = isOpen ? Touchable::On : Touchable::Off;
    DataPort::func->IconGuild(cellParent, data->urlPic);
}

void Guild_ChangeIconCell::Choose()
{
    if (const auto panel = Guild_ChangeIcon::instance())
        panel->SelectCell(data->id);
}
