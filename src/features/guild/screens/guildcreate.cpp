#include "features/guild/screens/guildcreate.h"

#include "boot/role/rolenames.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dots/redmessagev2.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/player/settings.h"
#include "data/shop/afford.h"
#include "data/texts/language.h"
#include "data/texts/rows.h"
#include "features/guild/model/guildrules.h"
#include "net/request.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/guildicon.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"

DESCRIBE(Guild_Create, txtName, txt_money, txt_sign_select, txt_sign_edge, txt_sign_color, imgMoney, _Guild_IconCell, OnClickAddBtn,
    OnClickASubBtn, OnClickChangeIco, OnClickClose, OnClickCreate)

using M::Language;

namespace {

Ref<Guild_Create> running;

constexpr int32_t firstCaption = 18332, captions = 6; // texts from "No. 1" to "No. 6", which name the choices

}

Ref<Guild_Create> Guild_Create::instance() { return running; }

void Guild_Create::Show(Ref<GameObject> parent) { templates.Make("GuildCreate", *parent->Find<Widget>()); }

void Guild_Create::OnCreate()
{
    running = *this;
    DataPort::guild->onChangedIcon.Add(*this, &Guild_Create::updataICON);
}

/// Lists the parts of emblems that a new guild can have, and shows the price for founding one.
void Guild_Create::OnStart()
{
    for (const auto& caption : { txt_sign_select, txt_sign_edge, txt_sign_color })
        caption->text = Language::DebugGet(firstCaption);
    for (int32_t part = Icon; part <= Color; ++part)
        for (const auto& row : DataPort::guild->GetBaseGuildIcon(part))
            if (GuildRules::IsUnlocked(*row, nullptr))
                choices_[size_t(part) - 1].rows.push_back(row);
    // The first picture is random, so that not all new guilds look the same.
    if (Choice& icon = choices_[0]; !icon.rows.empty()) {
        icon.index = world.random.Below(icon.rows.size());
        TextShow(txt_sign_select, icon.index);
    }
    const std::vector<std::string> price = values::Split(DataPort::BaseInit ? DataPort::BaseInit->guildCreate : "", ':');
    txt_money->text = price.size() > 1 ? price[1] : "";
    imgMoney->src = price.empty() ? "" : "money/" + price[0];
    Preview();
}

// ---- The emblem ----

/// Returns the id of the chosen picture, border or background, or 0 if there is none.
int32_t Guild_Create::IdOf(int32_t part) const
{
    const Choice& choice = choices_.at(size_t(part) - 1);
    return choice.index < choice.rows.size() ? choice.rows[choice.index]->id : 0;
}

void Guild_Create::Preview() { _Guild_IconCell->setData(IdOf(Icon), IdOf(Edge), IdOf(Color)); }

/// Chooses the next row of a part of the emblem, or the previous one if `by` is -1.
void Guild_Create::Step(int32_t part, int32_t by)
{
    if (part < Icon || part > Color || choices_[size_t(part) - 1].rows.empty())
        return;
    Choice& choice = choices_[size_t(part) - 1];
    choice.index = (choice.index + choice.rows.size() + size_t(by)) % choice.rows.size();
    TextShow(part == Icon ? txt_sign_select : part == Edge ? txt_sign_edge : txt_sign_color, choice.index);
    Preview();
}

/// Shows which choice is selected, such as "No. 2".
void Guild_Create::TextShow(const Ref<Label>& caption, size_t index)
{
    if (index < captions)
        caption->text = Language::DebugGet(firstCaption + int32_t(index));
}

/// Called when a picture was chosen in the dialog for it, which returns the picture's id.
void Guild_Create::updataICON(int32_t id)
{
    Choice& icon = choices_[0];
    const auto found = std::ranges::find(icon.rows, id, [](const auto& row) { return row->id; });
    if (found == icon.rows.end())
        return;
    icon.index = size_t(found - icon.rows.begin());
    TextShow(txt_sign_select, icon.index);
    Preview();
}

void Guild_Create::OnClickChangeIco()
{
    MainController::OpenUI("GuildChangeIcon", { .parent = MainController::ContainerTop(), .data = IdOf(Icon) });
}

void Guild_Create::OnClickClose() { Shown(false); }

// ---- Founding ----

bool Guild_Create::IsTextHasSensitiveKeyWord(std::string_view name) const { return RoleNames().IsTextHasSensitiveKeyWord(name); }

/// Checks the name and the price, then asks the server to found the guild.
void Guild_Create::ToJava()
{
    const std::string& name = txtName->text;
    if (!RoleNames::Fits(name))
        return TipPort::ViewSys(Language::DebugGet(18329)); // "A name must have 4 to 12 characters."
    if (IsTextHasSensitiveKeyWord(name))
        return TipPort::ViewSys(Language::DebugGet(18330)); // "This name can't be used."
    if (!DataPort::BaseInit || !DataPort::BaseInit->Ample(DataPort::BaseInit->guildCreate))
        // "You don't have enough pearls. Get more?", "Get more"
        return TipPort::ViewAnswerGo(Language::DebugGet(8), Language::DebugGet(4), [] { MainController::OpenUI("Charge"); });
    Request("Guild.createGuild", { { "name", name }, { "iconid", IdOf(Icon) }, { "border", IdOf(Edge) }, { "bg", IdOf(Color) } })
        .Finishes()
        .Send(*this, &Guild_Create::OnCreated);
}

void Guild_Create::OnCreated(const json::object& reply)
{
    if (!reply.contains("user_guild_member") || !reply.contains("user_guild"))
        return;
    TipPort::ViewSys(Language::DebugGet(18331)); // "Your guild is founded!"
    if (const auto bar = MainTopBtn::instance())
        bar->OnClickBack();
    MainController::Reopen("GuildMember", {});
    DataPort::redV2->UpdateAllNode("root/guild"); // its nodes exist only after the player's record has been received
}
