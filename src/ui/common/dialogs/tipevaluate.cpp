/*
 * Asks the player for an opinion of the game after a level-up and leads a satisfied one to the
 * store. The server's `ratingInit` setting fills a switch and a list of levels, which `Show`
 * compares with the player's level and the marks in the preferences. The open window requests its
 * texts; a yes leads through the award to the store, a no to a notice if there is a text for it.
 * `then` holds the caller's next step meanwhile, and is emptied before that step is called, so
 * that it runs once.
 */
#include "ui/common/dialogs/tipevaluate.h"

#include "core/above/notices.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "net/replykeys.h"
#include "net/request.h"
#include "platform/device/device.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "sdk/records.h"
#include "sdk/vessikarsdk.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/townontop.h"
#include "ui/framework/views/uicontroller.h"

#include <fmt/format.h>

DESCRIBE(TipEvaluate, txtInfo, btnYes, btnNo, itemList, ClickEnter, ClickClose, OpenStore)

namespace {

bool isOpen = false;
std::vector<int32_t> levels; // the player's levels at which it may open
std::function<void()> then;
const bool fresh = OnFreshStart([] {
    isOpen = false;
    levels.clear();
    then = nullptr;
});
const bool forgets = DataPort::OfAccount([] { TipEvaluate::oldLv = 0; });

// A member that the setting lacks keeps its earlier value, so the switch and the levels can arrive
// separately.
const bool registered = OnReplyKey("ratingInit", [](const json::value& setting, const json::object&) {
    const json::object& members = setting.as_object();
    if (const auto* open = members.if_contains("open"))
        isOpen = values::ParsedInt(*open) != 0;
    if (const auto* lv = members.if_contains("lv"))
        levels = values::Numbers(values::TextForm(*lv));
});

// The key contains the account and the level, so two accounts on one device are asked
// independently.
std::string KeyOf(int32_t level) { return fmt::format("TipEvaluate_{}_{}", DataPort::user->GetUser()->uid, level); }

}

int32_t TipEvaluate::LvOpen()
{
    const int32_t now = DataPort::user->GetUser()->lv;
    if (oldLv == 0)
        return 0; // no new level has been noted since the login
    // Takes the first match in the server's order. With `oldLv` 9, a present level of 12 and the
    // levels 10 and 12, it finds 10, and once 10 is marked, the next call finds 12.
    const auto due
        = std::ranges::find_if(levels, [&](int32_t level) { return oldLv < level && level <= now && Prefs().Get(KeyOf(level), 0) != 1; });
    return due == levels.end() ? 0 : *due;
}

bool TipEvaluate::Show(std::function<void()> after)
{
    const int32_t level = isOpen && !TheWorld().Get<Popups>().areOff ? LvOpen() : 0;
    if (level == 0) {
        if (after)
            after();
        return false;
    }
    then = std::move(after);
    // Marked before the window opens, so this level isn't asked again even if opening fails.
    Prefs().Set(KeyOf(level), 1);
    if (MainController::Reopen("TipEvaluate", { .parent = UIController::CanvasFront() }))
        return true;
    // No window means no `Close`, so the next step has to run from here.
    if (const auto next = std::exchange(then, nullptr))
        next();
    return false;
}

void TipEvaluate::OnStart()
{
    itemList->Shown(false);
    Request("Rating.open").Send(*this, &TipEvaluate::ShowRating);
}

void TipEvaluate::ShowRating(const json::object& reply)
{
    const auto* rating = reply.if_contains("rating");
    // Without a rating, `hasQuestion` stays false, and a yes then merely closes the window.
    if (!rating)
        return;
    hasQuestion = true;
    const json::object& texts = rating->as_object();
    url = values::TextIn(texts, "url");
    content2 = values::TextIn(texts, "content2");
    txtInfo->text = values::TextIn(texts, "content1");
    btnYes->text = values::TextIn(texts, "btnYes");
    btnNo->text = values::TextIn(texts, "btnNo");
    const auto awards = values::Split(values::TextIn(texts, "awards"));
    itemList->Shown(!awards.empty());
    for (const std::string& award : awards)
        CommonCell::Create(*itemList, Any(award))->SetBorder(72);
}

/// Called when the player says that he likes the game. Claims the award, and then opens the store.
void TipEvaluate::ClickEnter()
{
    if (std::exchange(isJumpint, true)) // a second press must not request the award again
        return;
    if (!hasQuestion)
        return Close();
    Request("Rating.getAward")
        .Send(
            *this,
            [](TipEvaluate& tip, const json::object& reply) {
                const std::string awards = values::TextIn(reply, "addWards");
                if (awards.empty()) {
                    tip.OpenUrl();
                    return tip.Close();
                }
                above::notices->ShowAwards(awards);
                tip.Later(1.2, "OpenStore"); // after the player has seen the award
            },
            &TipEvaluate::Close);
}

void TipEvaluate::OpenUrl()
{
    if (!url.empty())
        device::OpenAddress(url);
}

/// Opens the store after the award. The publisher is notified once for each player who goes there.
void TipEvaluate::OpenStore()
{
    const std::string key = fmt::format("TipEvaluate_Log{}", DataPort::user->GetUser()->uid);
    if (!url.empty() && Prefs().Get(key, 0) == 0) {
        Prefs().Set(key, 1);
        VessikarSDK::submitLogin(ZephykExtendDataInfo::Type_Share);
    }
    OpenUrl();
    Close();
}

/// Called when the player doesn't like the game. Shows the text that the server has for this case.
void TipEvaluate::ClickClose()
{
    // After a yes, the window closes by itself once the award has been handled.
    if (isJumpint)
        return;
    Request("Rating.cancel").Quietly().Send(*this);
    // The notice takes over the next step, which then waits for the notice. `Close` finds `then`
    // empty and continues nothing.
    if (!content2.empty())
        above::notices->Show({ .content = content2, .onCancel = std::exchange(then, nullptr) });
    Close();
}

void TipEvaluate::Close()
{
    MainController::CloseUI(object->name);
    // Emptied before the call, because the next step may call `Show` again and store a new one.
    if (const auto next = std::exchange(then, nullptr))
        next();
}
