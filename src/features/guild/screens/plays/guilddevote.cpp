#include "features/guild/screens/plays/guilddevote.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redlooks.h"
#include "data/dots/redmessagev2.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/texts/language.h"
#include "data/things/commoncelldata.h"
#include "data/things/funcport.h"
#include "net/request.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"

#include <fmt/format.h>

DESCRIBE(GuildDevoteCell, content, imgGift, icon_spr, txt_consume_number, btn, kind, picture, Choose)
DESCRIBE(GuildDevoteController, txt_devote_number, guildDevoteCells)

using M::Language;

void GuildDevoteCell::SetData(const GuildDevoteCellVo& vo)
{
    for (const auto& line : content->object->FindAll<Label>(Look::Everywhere))
        line->object->Destroy();
    for (const std::string& award : values::SplitAll(vo.award)) {
        const CommonCellData item(award);
        const auto line = templates.Make<Label>("GuildDevoteAward", *content);
        line->text = fmt::format("{}+{}", item.name, item.num);
    }
    imgGift->src = picture;
    txt_consume_number->text = std::string(values::EntryOfAll(vo.cost, 1, ':'));
    icon_spr->src = DataPort::func->MoneyIcon(std::string(values::EntryOfAll(vo.cost, 0, ':')));
}

void GuildDevoteCell::OnClickBtn(int32_t index)
{
    if (!guard_.Takes())
        return;
    Request("Guild.devote", { { "type", index } })
        .Send(
            *this,
            [](GuildDevoteCell&, const json::object& reply) {
                TipPort::ViewSys(Language::DebugGet(18064)); // "The guild thanks you."
                TipPort::ShowAwards(reply);
            },
            [](GuildDevoteCell& cell) { cell.guard_.Reset(); });
}

void GuildDevoteController::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::guild->onValueChangedMember.Add(*this, &GuildDevoteController::Init);
    RedMessage::LookedToday("guildLookDevote");
    DataPort::redV2->UpdateAllNode("root/guild/act");
}

/// Chooses the tab with the activities for the guild's home, which the back button opens before this screen closes.
void GuildDevoteController::OnAfterShow() { DataPort::guild->GuildMemberType = 2; }

/// Shows how many donations the player has left today, and what each kind costs and gives.
void GuildDevoteController::Init()
{
    const auto& rows = Rows<Base_guild_devote>().All();
    const auto my = DataPort::guild->GetMyMember();
    if (rows.empty() || !my)
        return;
    const Base_guild_devote& row = *rows.front();
    txt_devote_number->text = Language::DebugGet(18063, { fmt::format("{}/{}", row.num - my->devotenum, row.num) }); // "Gifts left: {0}"
    for (const auto& cell : guildDevoteCells) {
        const auto kind = size_t(cell->kind);
        cell->btn->grey = my->devotenum >= row.num;
        cell->SetData({ std::string(values::EntryOfAll(row.award, kind, '|')), std::string(values::EntryOfAll(row.cost, kind, '|')) });
    }
}
