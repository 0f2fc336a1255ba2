#pragma once

#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;

/// One line of the day's ranking.
struct GameGuessListCellVo {
    int32_t playerNo = 0;
    std::string name;
    int32_t time = 0, awards = 0; // guesses and winnings of today
};

class GameGuessListCell : public UIDataController<GameGuessListCellVo> {
private:
    void UpdateUI() override;

    Ref<Label> txtNo, txtName, txtTime, txtAwards;
};

/// A die. It tumbles through its faces for a while and ends with the one that was thrown.
class GameGuessDiceController : public Box {
public:
    static constexpr double seconds = 1;

    void SetNum(int32_t num);
    void Stop() { SetNum(6); }
    void Play(int32_t num);

private:
    void OnFrame() override;

    Ref<Image> face;
    int32_t num_ = 6;
    double began_ = -1; // -1 while it lies still
};

/// What the panels of a win and of a defeat show.
struct GameGuessResult {
    /// One thing that was won, by the throw or by the player's streak.
    struct Extra {
        std::string award;
        bool isStreak = false;
    };

    explicit GameGuessResult(const json::object& reply);

    bool isWin = false, round = false, keep = false;
    int32_t result = 0, total = 0; // 0: big, 1: small
    std::string awards;
    std::vector<Extra> addAwards;
};

class GameGuessExtraCell : public UIDataController<GameGuessResult::Extra> {
private:
    void UpdateUI() override;

    Ref<CommonCell> item;
    Ref<Label> contTxt;
};

/// Both panels, "GameGuessSucceed" and "GameGuessLose". Their templates differ.
class GameGuessResultPanel : public UIViewController<GameGuessResult> {
private:
    void OnAfterShow() override;
    void UpdateUI() override;

    Ref<Widget> imgRound, imgTarget, bg;
    Ref<Image> imgResult;
    Ref<Label> txtResult;
    Ref<CellItemList> awardList;
    Ref<List> addAwardList;
    std::string sound;
};

/// The guild's game of dice: whoever guesses whether three dice show much or little wins.
class GameGuessController : public UIViewController<> {
public:
    /// Bets on a small throw with -1, and on a big one with anything else.
    void OnClickResult(int32_t value);
    void OnClickAddNum() { IsCanAddNum(); }
    void OnClickBtnOpenHelp();

private:
    void OnCreate() override;
    void OnAfterShow() override;
    void OnBeforeHide() override;
    void OnFilterToggle(bool isOn);
    void Ask();
    void CheckDay();
    int32_t day_ = 0; // when it asked
    void UpdateUI();
    void UpdateGuessList(const json::object& reply);
    void UpdateRedMessage();
    void StopDice();
    void OnBetCallBack(const json::object& reply);
    Routine ThrowDice(json::object reply);
    void OpenResult(const json::object& reply);
    bool IsCanAddNum();
    void BuyGuess();

    Ref<Widget> bonus; // hidden while the guild knows no science for it
    Ref<Label> txtBonus, txtSerialWin, txtLeast, txtBestPlayer, txtBestAward, txtToday;
    std::vector<Ref<Label>> txtAwards; // gold, consCoin, gexp, devote
    Ref<Toggle> filterToggle;
    std::vector<Ref<GameGuessDiceController>> dices;
    Ref<List> guessList;
    ClickGuard guard_ { 1 };
    RoutineHandle throw_;
};
