#pragma once

#include "data/social/port.h"
#include "data/social/ranktype.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/ranklist.h"

class Countdown;
class HeroModel;
class TabController;

/// A row of a ranking, read from the server's reply.
struct RankingVo {
    RankingVo() = default;
    RankingVo(const json::object& row, Rank::RankType type);

    SocialFriendInfo player;
    std::string point = "0", copy2Name;
};

/// The screen with the rankings of players by power, arena, level, flowers and stages. It is opened with a Rank::RankType.
class RankingController : public UIViewController<> {
public:
    Any LeftWith() const override { return type; }

private:
    void OnBeforeShow() override;
    void OnRecordsChanged() override;
    void loadHero();
    void selectTab(int32_t tab);
    void GetData();
    void ServerCb(const json::object& reply);
    Ptr<RankOfList> Mine() const;
    void OnSelectCell(const Ptr<RankOfList>& picked);
    void SetSelectedContent(const json::object& reply);
    bool IsByPower() const;
    bool IsOfAll() const;
    std::string PowerName() const;
    std::string ValueOf(const RankingVo& row) const;

    void OnClickAddFriend();
    void OnClickSendFlower();
    void OnClickCard();
    void OnClickPrizes();

    Ref<TabController> tabController;
    Ref<RankList> ranks;
    Ref<HeroModel> heroModel, ownModel;
    Ref<Image> img_role;
    Ref<Label> txt_name;
    Ref<Label> txtSelectName, BigtxtLv, txtCareer, txtSelectFight, txtFlowerTime;
    Ref<Countdown> flowerTime;
    Ref<Widget> objPets;
    Ref<Button> btnAddFriend, btnSendFlower;
    Ref<Widget> btnPrizes;

    Rank::RankType type = Rank::RankType::Fight;
    Ptr<RankingVo> selectData;
    /// The player's own place, and the numbers of the last request and of the last one that was answered.
    int32_t myRank = 0, asked_ = 0, answered_ = 0;
};
