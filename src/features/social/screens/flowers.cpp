#include "features/social/screens/flowers.h"

#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/chat-mail/chatport.h"
#include "data/dots/redmessage.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/afford.h"
#include "data/social/ranktype.h"
#include "data/social/records.h"
#include "data/social/titleport.h"
#include "data/texts/language.h"
#include "features/social/screens/people.h"
#include "game/func.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/framework/views/whenclosed.h"

#include <fmt/format.h>

DESCRIBE(SocialSendFlowerCell, imgHead, txtUp, text_flower_number, txtInfo, txtGain, objDown, btnGive, OnClickSend)
DESCRIBE(SocialSendFlowerController, player, txtFlower, txtSendFlowerNum, txtSocialNum, txtSocialTitleInfo, cells, click, OnClickTitle)
DESCRIBE(SocialFlowerRecordCell, player, txtInfo, txtTime, btnGive, OnClickSendFlower, OnFace)
DESCRIBE(SocialFlowerRecordController, list, txtSendNum, txtHaveFlowerNum, txtRank, tabController, OnClickTab, OnClickFlowerRank, LookAgain)

using M::Language;

namespace {

/// The kinds of bouquets, with 1, 9, 99 and 999 flowers. The values are ids in base_flower.
enum Kind : int32_t { One = 1, Nine, Many, Cart };

/// Returns the number in a text such as "flower:9".
std::string CountOf(const std::string& give) { return std::string(values::Entry(give, 1, ':')); }

/// Returns whether these flowers cost nothing, since they are the first of their kind today.
bool IsFree(const Base_flower& flower)
{
    const auto& social = DataPort::social->uSocial;
    return social && ((flower.id == Many && social->flowerNum == 0) || (flower.id == Cart && social->flowerNum9 == 0));
}

/// Returns whether the player can send the free flower to this player today.
bool CanSendOne(int32_t uid)
{
    const auto& social = DataPort::social->uSocial;
    return social && social->send_flower > 0 && !Port_chat::HasPlayer(social->sendflowerfids, std::to_string(uid));
}

/// Returns why the player can't send a free flower, as a text for the player.
std::string WhyNone()
{
    const auto& social = DataPort::social->uSocial;
    return social && social->send_flower < 1 ? Language::DebugGet("social/flowersgone") : Language::DebugGet(13050); // "One a day for…"
}

/// Returns which red dots for new flowers are on: 1 for small numbers of them, 2 for large ones, 3 for both.
int32_t News()
{
    const auto& red = *DataPort::redMessage;
    return (red.GetRedStatus(RedMessage::RedType::Flower1) ? 1 : 0) | (red.GetRedStatus(RedMessage::RedType::Flower99) ? 2 : 0);
}

/// Returns how many free flowers are left today, such as "3/5".
std::string OfDay()
{
    const auto& social = DataPort::social->uSocial;
    return fmt::format("{}/{}", social ? social->send_flower : 0, GameConfig::SOCIAl_SEND_FLOWER_NUMMAX);
}

}

// ---- Sending ----

void SocialSendFlowerCell::SetContent(Ptr<Base_flower> flower, const SocialFriendInfo& receiver)
{
    constexpr std::array numbers { "x1", "x9", "x99", "x999" };
    data = std::move(flower);
    const Base_flower& kind = *data;
    const bool isKnown = kind.id >= One && kind.id <= Cart;
    imgHead->src = isKnown ? "social/flower" + std::string(numbers[size_t(kind.id) - 1]).substr(1) : "item/petal";
    text_flower_number->text = isKnown ? numbers[size_t(kind.id) - 1] : "";
    txtGain->text = "";
    for (const std::string& entry : values::Split(kind.gain))
        txtGain->text += fmt::format("{}{}", txtGain->text.empty() ? "" : "  ", Func::MoneyItemToIcon(entry, 24, "+"));
    const std::string price = Func::MoneyItemToIcon(fmt::format("spar:{}", kind.price), 26, " ");
    txtUp->text = kind.name;
    btnGive->text = kind.id == One ? Language::DebugGet("social/free") : IsFree(kind) ? Language::DebugGet("social/firstfree") : price;
    const bool hasVip = DataPort::user->data->vip >= kind.openVip, isPossible = kind.id != One || CanSendOne(receiver.uid);
    txtInfo->text = !hasVip ? Language::DebugGet(1543, { kind.openVip }) : isPossible ? "" : WhyNone(); // "From VIP {0}"
    txtInfo->Shown(!hasVip || !isPossible);
    btnGive->Shown(hasVip && isPossible);
    objDown->Shown(CanSendOne(receiver.uid) && kind.id == One);
}

void SocialSendFlowerCell::OnClickSend()
{
    if (const auto screen = Above<SocialSendFlowerController>(*this); screen && data)
        screen->Send(data);
}

/// Shows the receiver and the kinds of bouquets, and at which number the player gets the next title.
void SocialSendFlowerController::UpdateUI()
{
    constexpr int32_t socialTitle = 2;
    const auto& user = DataPort::user->data;
    player->Show(RowOf(*data));
    txtFlower->text = std::to_string(data->flower);
    txtSendFlowerNum->text = Language::DebugGet(13043, { OfDay() }); // "Free flowers today: {0}"
    txtSocialNum->text = std::to_string(user->social);
    Ptr<Base_title> next; // the next title that the player can reach, or the last one
    for (const auto& title : DataPort::title->GetBaseTitle.All())
        if (title->type == socialTitle && (!next || next->condition <= user->social))
            next = title;
    txtSocialTitleInfo->text = next ? Language::DebugGet(13047, { next->condition }) : ""; // "Next title at {0} points"
    const auto& flowers = Rows<Base_flower>().All();
    for (size_t i = 0; i < cells.size(); ++i) {
        cells[i]->Shown(i < flowers.size());
        if (i < flowers.size())
            cells[i]->SetContent(flowers[i], *data);
    }
}

/// Updates the window, since the player may have bought a higher VIP level in another one above it.
void SocialSendFlowerController::OnRecordsChanged()
{
    if (data)
        UpdateUI();
}

/// Opens the card of the player who gets the flowers.
void SocialSendFlowerController::click() { TipPort::ViewUserInfoCity(std::to_string(data->uid)); }

void SocialSendFlowerController::OnClickTitle() { MainController::OpenUI(UIViewName::TITLE, { .data = std::string("flower") }); }

void SocialSendFlowerController::Send(const Ptr<Base_flower>& flower)
{
    const auto& user = DataPort::user->data;
    const bool isFree = IsFree(*flower);
    if (user->spar < flower->price && !isFree)
        return OfferPearls();
    if (data->uid == user->uid)
        return TipPort::ViewSys(Language::DebugGet(13088)); // "You can't give flowers to yourself."
    if (flower->price < 1 || isFree)
        return ApiToSend(flower);
    TipPort::ViewAnswer(
        // "Send {1} for {0} pearls?"
        Language::DebugGet(13100, { flower->price, flower->name }), [there = Ref<SocialSendFlowerController>(*this), flower] {
            if (there)
                there->ApiToSend(flower);
        });
}

/// Sends the request, and then shows how many flowers the other player has now.
void SocialSendFlowerController::ApiToSend(const Ptr<Base_flower>& flower)
{
    Request("Social.giveFlower", { { "fid", data->uid }, { "id", flower->id } })
        .Send(*this, [receiver = data](SocialSendFlowerController& screen, const json::object& reply) {
            receiver->flower = values::ParsedInt(reply.at("num"));
            TipPort::ViewSys(Language::DebugGet(13027)); // "It is on its way."
            TipPort::ShowAwards(reply);
            screen.Data(receiver);
        });
}

// ---- Records ----

/// Shows who gave which flowers to whom, and when. For received ones, a button sends some back.
void SocialFlowerRecordCell::UpdateUI()
{
    const auto flower = Rows<Base_flower>().Find(data->flowerid);
    const auto& social = DataPort::social->uSocial;
    const std::string name = data->player ? data->player->name : std::to_string(data->fid);
    if (data->player)
        player->Show(RowOf(*data->player));
    else
        player->Show({ .name = name });
    const std::string flowers = Func::MoneyItemToIcon("flower", 26, "") + " " + (flower ? CountOf(flower->give) : "");
    txtInfo->text = data->isSent ? Language::DebugGet(13066, { Escaped(name) + "  ", flowers }) // "You gave {0}{1}"
                                 : Language::DebugGet(13065, { Escaped(name), flowers }); // "{0} gave you {1}"
    txtTime->text
        = Func::dateFormat("about", Singleton::Instance()->curServerTime() - data->time, /*onlyShowDay=*/false, /*showBefor=*/true);
    const bool isReturned = social && Port_chat::HasPlayer(social->sendflowerfids, std::to_string(data->fid));
    btnGive->Shown(!data->isSent && data->player);
    btnGive->text = Language::DebugGet(isReturned ? 13063 : 13064); // "Sent some back", "Send some back"
    btnGive->grey = isReturned;
}

void SocialFlowerRecordCell::OnFace() { TipPort::ViewUserInfoCity(std::to_string(data->fid)); }

void SocialFlowerRecordCell::OnClickSendFlower()
{
    const auto screen = Above<SocialFlowerRecordController>(*this);
    if (!screen || !MainController::OpenUI(UIViewName::SOCIALSENDFLOWER, { .data = data->player }))
        return;
    WhenClosed(UIViewName::SOCIALSENDFLOWER, [there = Ref<SocialFlowerRecordController>(*screen)] {
        if (there)
            there->Ask(Curtain::Show);
    });
}

void SocialFlowerRecordController::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::social->onValueChanged.Add(*this, &SocialFlowerRecordController::OnSocial);
    DataPort::user->onValueChanged.Add(*this, &SocialFlowerRecordController::UpdateFlower);
}

void SocialFlowerRecordController::OnBeforeShow()
{
    const Any data = GetPinelineData();
    const auto* jump = data.Value<SocialJumpType>();
    tabController->OnSwitchTab(jump && *jump == SocialJumpType::FLOWERRECOEDTWO ? 1 : 0);
    flowers_ = DataPort::user->data->flower;
    news_ = News();
    UpdateFlower();
    Ask(Curtain::Show);
}

void SocialFlowerRecordController::Ask(Curtain curtain)
{
    const auto show = [there = Ref<SocialFlowerRecordController>(*this)] {
        if (!there)
            return;
        there->isLoaded_ = true;
        there->UpdateFlower();
        there->tabController->OnSwitchTab(there->selectTab);
    };
    DataPort::social->GetFlowerLog(show, curtain);
}

void SocialFlowerRecordController::UpdateUI() { OnClickTab(selectTab); }

/// Requests the records again when the player has received flowers. Their red dot changes before the number does.
void SocialFlowerRecordController::AskForNews()
{
    const int32_t flowers = DataPort::user->data->flower;
    const int32_t before = std::exchange(news_, News());
    if (std::exchange(flowers_, flowers) == flowers && (news_ & ~before) == 0)
        return;
    isClick99Red = false;
    LookAgain();
}

/// Requests the records again, but at most once a second.
void SocialFlowerRecordController::LookAgain()
{
    if (pace_.IsTime(*this, "LookAgain"))
        Ask(Curtain::Hide);
}

/// Updates the player's numbers, and requests the records again if there are new flowers.
void SocialFlowerRecordController::UpdateFlower()
{
    if (object->ActiveInScene()) // Flowers that arrive while another window covers this one must stay marked as new.
        AskForNews();
    const auto& user = DataPort::user->data;
    txtHaveFlowerNum->text = std::to_string(user->flower);
    // "Unranked", "Rank {0}"
    txtRank->text = user->flowerRank == 0 ? Language::DebugGet(13061) : Language::DebugGet(13062, { user->flowerRank });
    txtRank->alpha = isLoaded_ || user->flowerRank != 0 ? 1 : 0; // the rank comes with the records
    txtSendNum->text = Language::DebugGet(13060, { OfDay() }); // "Free flowers left: {0}"
}

namespace {

template <class T>
Ptr<SocialFlowerRecordData> EntryOf(const T& flower, bool isSent)
{
    return New<SocialFlowerRecordData>(
        SocialFlowerRecordData { flower.socialFriendInfo, flower.fid, flower.flowerid, flower.time, isSent });
}

}

/// Shows a page of the records, the newest first: small numbers of flowers, large numbers, or those that the player has sent.
void SocialFlowerRecordController::OnClickTab(int32_t tab)
{
    selectTab = tab;
    std::vector<Ptr<SocialFlowerRecordData>> entries;
    if (tab == 2)
        for (const auto& flower : DataPort::social->UserSocialFlowerLog)
            entries.push_back(EntryOf(*flower, /*isSent=*/true));
    else
        for (const auto& flower : DataPort::social->UserSocialFlower)
            if ((flower->flowerid >= Many) == (tab == 1))
                entries.push_back(EntryOf(*flower, /*isSent=*/false));
    std::ranges::stable_sort(entries, std::greater(), [](const auto& entry) { return entry->time; });
    if (isLoaded_ || !entries.empty() || !list->Rows().empty()) // otherwise the list would say too early that there are none
        list->Rows(entries);
    if (tab == 1)
        UpdateFlowerRead();
    UpdateRedMessage();
}

/// Tells the server that the player has seen the large numbers of flowers, if some of them were new.
void SocialFlowerRecordController::UpdateFlowerRead()
{
    if (std::exchange(isClick99Red, true) || !DataPort::redMessage->GetRedStatus(RedMessage::RedType::Flower99))
        return;
    Request("Social.flowerRead").Send(*this, [](SocialFlowerRecordController& screen) { screen.UpdateRedMessage(); });
}

void SocialFlowerRecordController::UpdateRedMessage()
{
    for (const char* key : { "menu/social/flowerRecord/weekAward/get", "menu/social/flowerRecord/weekAward",
             "menu/social/flowerRecord/page99", "menu/social/flowerRecord/page1", "menu/social/flowerRecord" })
        DataPort::redMessage->UpdateMessageByName(key);
}

void SocialFlowerRecordController::OnClickFlowerRank() { TipFlowerRanking::Show(); }
