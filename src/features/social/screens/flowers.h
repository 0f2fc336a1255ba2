#pragma once

#include "features/social/model/socialport.h"
#include "data/tables/social.h"
#include "platform/ui/list.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/views/pace.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class Countdown;
class TabController;

/// One kind of flower, with what it costs and brings.
class SocialSendFlowerCell : public UIDataController<Base_flower> {
public:
    void SetContent(Ptr<Base_flower> flower, const SocialFriendInfo& receiver);

private:
    void OnClickSend();

    Ref<Image> imgHead;
    Ref<Label> txtUp, text_flower_number, txtInfo, txtGain;
    Ref<Widget> objDown;
    Ref<Button> btnGive;
};

/// Flowers for another player. It opens with a SocialFriendInfo, whose count it keeps up to date.
class SocialSendFlowerController : public UIViewController<SocialFriendInfo> {
public:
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

/// One line of the records: flowers that came, or that the player sent.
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

/// The flowers of the last time: small ones, large ones, and those that the player sent. It opens with a SocialJumpType.
class SocialFlowerRecordController : public UIViewController<> {
public:
    void UpdateUI();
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
    bool isClick99Red = false;
    int32_t flowers_ = 0; // when the records were asked for
    bool hasNews_ = false; // of large ones
    Pace pace_;
};

/// One place of the week's board.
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

/// Who got the most flowers this week, and the prizes for that.
class TipFlowerRanking : public UIViewController<> {
public:
    /// Opens the rankings at their page about flowers.
    static void Show();
    /// The prizes of a place, or null.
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
    int32_t endTime = 0, halfTime = 0, currTime = 0, shown_ = 0;
};
