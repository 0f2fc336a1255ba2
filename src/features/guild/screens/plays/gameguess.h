#pragma once

#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;

/// A player in the ranking of the day.
struct GameGuessListCellVo {
    int32_t playerNo = 0;
    std::string name;
    int32_t time = 0, awards = 0; // the number of today's guesses, and what the player has won today
};

class GameGuessListCell : public UIDataController<GameGuessListCellVo> {
private:
    void UpdateUI() override;

    Ref<Label> txtNo, txtName, txtTime, txtAwards;
};

/// A rolling die. It shows random faces for a while and stops with the one that the server has sent.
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
    double began_ = -1; // time at which the die began to roll; -1 while it isn't rolling
};

/// The result of a guess, as it is shown after a win or a defeat.
struct GameGuessResult {
    /// An additional award, for this throw or for several wins in a row.
    struct Extra {
        std::string award;
        bool isStreak = false;
    };

    explicit GameGuessResult(const json::object& reply);

    /// round: the dice show the same number; keep: there is an additional award for wins in a row
    bool isWin = false, round = false, keep = false;
    int32_t result = 0, total = 0; // result: 0 if the dice show a high sum, 1 for a low one; total: that sum
    std::string awards;
    std::vector<Extra> addAwards;
};

class GameGuessExtraCell : public UIDataController<GameGuessResult::Extra> {
private:
    void UpdateUI() override;

    Ref<CommonCell> item;
    Ref<Label> contTxt;
};

/// The window after a guess. There are two templates: "GameGuessSucceed" for a win and "GameGuessLose" for a defeat.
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

/// The guild's dice game: the player guesses whether three dice will show a high or a low sum.
class GameGuessController : public UIViewController<> {
public:
    /// Guesses a low sum if `value` is -1, otherwise a high one.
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
    int32_t day_ = 0; // the day of the last request, to notice midnight
    void UpdateUI();
    void UpdateGuessList(const json::object& reply);
    void UpdateRedMessage();
    void StopDice();
    void OnBetCallBack(const json::object& reply);
    Routine ThrowDice(json::object reply);
    void OpenResult(const json::object& reply);
    bool IsCanAddNum();
    void BuyGuess();

    Ref<Widget> bonus; // the bonus from a field of the guild's research; hidden if the guild doesn't have that field
    Ref<Label> txtBonus, txtSerialWin, txtLeast, txtBestPlayer, txtBestAward, txtToday;
    std::vector<Ref<Label>> txtAwards; // labels for gold, consCoin (guild coins), gexp (the guild's experience) and devote
    Ref<Toggle> filterToggle;
    std::vector<Ref<GameGuessDiceController>> dices;
    Ref<List> guessList;
    ClickGuard guard_ { 1 };
    RoutineHandle throw_;
};
