#include "features/guild/screens/guildmain.h"

#include "data/base/dataport.h"
#include "data/chat-mail/chatport.h"
#include "data/dots/redmessage.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/shop/openshop.h"
#include "features/guild/screens/guildmember.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(GuildMain, body, m_contNormal, m_contTop, txt_name, txt_info, panel, OnClickFloorBtn, OnClickHelp, OnClickClose, Jump)
DESCRIBE(GuildPlay, OnClickPlay)

namespace {

Ref<GuildMain> running;

/// Closes these screens, unless they have replaced the guild's home.
void Hide(std::initializer_list<const char*> views)
{
    for (const char* name : views)
        if (const auto view = UIViewManager::FindPanel(name);
            !view || std::string_view(name) == "GuildMember" || view->transform->Parent() != MainController::ContainerNormal())
            MainController::CloseUIToView(name, { .additional = true, .queued = true });
}

using Names = std::set<std::string_view>;

/// Sets the layer in which a guild screen opens, and closes screens that can't be open beside it. While the guild's home is closed,
/// `options` stays as it is.
void FindPlace(const std::string& uiName, OpenOptions& options)
{
    if (!running)
        return;
    if (Names { "GuildFight", "GuildFightPanelRoom", "GuildFightToFight", "GuildFightGood", "GuildFightRank" }.contains(uiName)) {
        options.parent = MainController::ContainerTop();
        options.isAdd = true;
    } else if (Names { "GuildScienceList", "GuildInformation" }.contains(uiName)) {
        options.parent = MainController::ContainerMiddle();
    } else if (uiName == "GuildBoss") {
        options.parent = running->contNormal();
        Hide({ "GameGuess", "Manito" });
    } else if (uiName == "GameGuess" || uiName == "Manito") {
        options.parent = running->contTop();
        Hide({ "GuildBoss", "GameGuess", "Manito" });
    } else if (uiName == "GuildPlay") {
        options.parent = MainController::ContainerFrontTop();
    }
}

}

/// Returns how much the pages in this layer cover: 1 if one is open, less while it fades in.
static float CoverOf(const Ref<GameObject>& layer)
{
    float cover = 0;
    for (size_t i = 0; layer && i < layer->transform->ChildCount(); ++i) {
        const auto child = layer->transform->Child(i);
        const auto view = child->Active() ? child->Find<UIView>() : nullptr;
        if (view && view->isBack)
            cover += view->alpha;
    }
    return cover;
}

/// Hides the guild's home while a page is open in front of it, since pages have no background of their own. It fades out while the page
/// fades in.
void GuildMain::OnFrame()
{
    const float cover
        = CoverOf(contNormal()) + CoverOf(contTop()) + CoverOf(MainController::ContainerMiddle()) + CoverOf(MainController::ContainerTop());
    body->alpha = std::max(0.f, 1 - cover);
    if (body->object->Active() == (cover >= 1))
        body->Shown(cover < 1);
}

Ref<GuildMain> GuildMain::instance() { return running; }

void GuildMain::OpenUI(const std::string& uiName, OpenOptions options)
{
    FindPlace(uiName, options);
    MainController::OpenUI(uiName, std::move(options));
}

void GuildMain::OnCreate()
{
    UIViewController::OnCreate();
    running = *this;
    DataPort::guild->onChangedUserGuild.Add(*this, &GuildMain::updataUI);
}

void GuildMain::OnBeforeShow()
{
    const Any data = GetPinelineData();
    if (data.Is<GuildJumpVo>())
        jumpVo = data.Record<GuildJumpVo>();
    updataUI();
    panel->OnBeforeEnter(data);
}

void GuildMain::OnAfterShow()
{
    Jump();
    UpdateRedMessage();
}

/// Also closes the guild's other screens. OnDestroy would be too late for that, as an invitation may have opened one of them by then.
void GuildMain::OnBeforeHide()
{
    panel->BeforeLeave();
    onCloseOther();
}

void GuildMain::TakeArgument(const Any& data)
{
    if (!data.Is<GuildJumpVo>())
        return panel->OnBeforeEnter(data);
    jumpVo = data.Record<GuildJumpVo>();
    CancelLater("Jump");
    Later(0.1, "Jump"); // delayed, because the layers above are closed first
}

/// Opens the screen that the argument names. The argument is deleted, so that this happens only once.
void GuildMain::Jump()
{
    const auto jump = std::exchange(jumpVo, nullptr);
    if (!jump)
        return;
    OpenOptions options { .data = jump->data };
    FindPlace(jump->viewName, options);
    MainController::Reopen(jump->viewName, std::move(options));
}

void GuildMain::updataUI()
{
    const auto& guild = DataPort::guild->userGuild;
    txt_name->text = guild ? Escaped(guild->name) : "";
    txt_info->text = guild ? Escaped(guild->note) : "";
}

void GuildMain::OnClickFloorBtn(const std::string& viewName)
{
    if (viewName == "GuildMember")
        Guild_Member::Show(Guild_Member::Type_Manage);
    else if (viewName == "GuildInformation")
        Request("Guild.openSign").Send(*this, [](GuildMain&) { OpenUI("GuildInformation"); });
    else if (viewName == "GuildPlay" || viewName == "GuildScienceList")
        OpenUI(viewName);
    else if (viewName == "Exchange")
        OpenUI(viewName, { .data = New<ExchangeOpenVO>(ExchangeOpenVO { "guild", /*typeCloseToMain=*/false }) });
    else if (viewName == "Chat")
        MainController::OpenUI(viewName, { .data = ChatJumpType::GUILD });
}

void GuildMain::OnClickHelp() { TipPort::ViewExplain(10); }

void GuildMain::OnClickClose()
{
    onCloseOther();
    MainController::CloseUI("GuildMember");
}

void GuildMain::onCloseOther()
{
    Hide({ "Manito", "GuildBoss", "GuildMember", "GuildInformation", "GuildScienceList", "GuildBossReadyFight", "FormationV2", "GuildFight",
        "GuildFightPanelRoom", "GuildFightToFight", "GuildFightGood", "GuildFightRank" });
}

// Children come before their parents, which depend on them.
void GuildMain::UpdateRedMessage()
{
    for (const char* key : { "guild/member/apply", "guild/member", "guild/science", "guild/info/sign", "guild/info/box", "guild/info",
             "guild/game/guess", "guild/game/mantio", "guild/game/worldBoss", "guild/game", "guild/chat/gline", "guild/chat", "guild" })
        DataPort::redMessage->UpdateMessageByName(key);
}

void GuildPlay::OnClickPlay(const std::string& viewName)
{
    MainController::CloseUI("GuildPlay");
    GuildMain::OpenUI(viewName);
}
