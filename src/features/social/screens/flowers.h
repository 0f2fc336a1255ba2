#pragma once

#include "data/social/port.h"
#include "data/social/rows.h"
#include "platform/ui/list.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/views/pace.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class Countdown;
class TabController;

/// One kind of flowers, with its price and effect.
class SocialSendFlowerCell : public UIDataController<Base_flower> {
public:
    /// Shows one kind of bouquet with its price, or why the player can't send it.
    void SetContent(Ptr<Base_flower> flower, const SocialFriendInfo& receiver);

private:
    void OnClickSend();

    Ref<Image> imgHead;
    Ref<Label> txtUp, text_flower_number, txtInfo, txtGain;
    Ref<Widget> objDown;
    Ref<Button> btnGive;
};

/// The window in which the player sends flowers to another player. It is opened with a SocialFriendInfo, whose number of flowers it
/// updates.
class SocialSendFlowerController : public UIViewController<SocialFriendInfo> {
public:
    /// Sends flowers. If they cost pearls, the player has to confirm the price first.
    void Send(const Ptr<Base_flower>& flower);

private:
    void UpdateUI() override;
    void OnRecordsChanged() override;
    void ApiToSend(const Ptr<Base_flower>& flower);
    void click();
    void OnClickTitle();

    Ref<PlayerRow> player;
    Ref<Label> txtFlower, txtSendFlowerNum, txtSocialNum, txtSocialTitleInfo;
    std::vector<Ref<SocialSendFlowerCell>> cells;
};

/// An entry in the records: flowers that the player has received or sent.
struct SocialFlowerRecordData {
    Ptr<SocialFriendInfo> player;
    int32_t fid = 0, flowerid = 0, time = 0;
    bool isSent = false;
};

class SocialFlowerRecordCell : public UIDataController<SocialFlowerRecordData> {
private:
    void UpdateUI() override;
    void OnClickSendFlower();
    void OnFace();

    Ref<PlayerRow> player;
    Ref<Label> txtInfo, txtTime;
    Ref<Button> btnGive;
};

/// The records of flowers, with a page for small numbers, one for large numbers, and one for those that the player has sent. The window is
/// opened with a SocialJumpType.
class SocialFlowerRecordController : public UIViewController<> {
public:
    void UpdateUI();
    /// Requests the records of flowers, and then shows the selected page.
    void Ask(Curtain curtain);

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnClickTab(int32_t tab);
    void OnSocial() { UpdateFlower(); }
    void AskForNews();
    void LookAgain();
    void UpdateFlower();
    void UpdateFlowerRead();
    void UpdateRedMessage();
    void OnClickFlowerRank();

    Ref<List> list;
    Ref<Label> txtSendNum, txtHaveFlowerNum, txtRank;
    Ref<TabController> tabController;
    int32_t selectTab = 0;
    bool isClick99Red = false, isLoaded_ = false; // isLoaded_: the records have arrived
    int32_t flowers_ = 0; // the player's number of flowers when the records were last requested
    int32_t news_ = 0; // which red dots for new flowers were on at that time
    Pace pace_;
};

/// One place of the weekly ranking.
struct FlowerRankingVo {
    int32_t rank = 0, getNum = 0;
    std::string name;
};

class FlowerRankingCell : public UIDataController<FlowerRankingVo> {
private:
    void UpdateUI() override;

    Ref<RankMark> rank;
    Ref<Label> txtName, txtGetNum;
    Ref<CommonCell> cell;
};

/// The weekly ranking of players by received flowers, and its prizes.
class TipFlowerRanking : public UIViewController<> {
public:
    /// Opens the screen with all rankings at the page for flowers.
    static void Show();
    /// Returns the row with the prizes of a place, or null.
    static Ptr<Base_flower_ranking> getLayerBuyRankVO(int32_t place);

private:
    void OnBeforeShow() override;
    void OnFrame() override;
    void Take(const json::object& reply);
    void updataUI();
    void OnClickGetBox();

    Ref<List> list;
    Ref<Label> txt_time, txt_rank, txt_getNum, txt_tip;
    Ref<CommonCell> cellCurr, cellWeek;
    Ref<Widget> layoutPrize;
    Ref<Button> btn_get;
    /// Times in seconds: when the week ends, when the ranking is requested next, when the last request was sent, and the second for which
    /// the remaining time was last shown.
    int32_t endTime = 0, halfTime = 0, currTime = 0, shown_ = 0;
};
