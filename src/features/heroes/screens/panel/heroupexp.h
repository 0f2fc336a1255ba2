#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/cells/commoncell.h"

class AttributeRows;
class ExpBar;
class HeroUpExpController;
struct User_pet;

/// A kind of potion, with the number that the player has. If there are none, a click shows where to get more.
class HeroUpExpBottle : public Box {
public:
    void Show(int32_t item, int32_t count);

    int32_t item = 0, count = 0;

private:
    bool TakesPress() const override { return true; }
    void OnDown(const Touch&) override;
    void OnUp(const Touch&) override;
    void OnClick(const Touch&) override;

    Ref<CommonCell> cell;
    Ref<Widget> objAdd;
    bool wasEmpty_ = false; // whether there were no potions when the button was pressed
};

/// The part of a hero's panel that gives experience potions to the hero: one for each tap, or many while the button is held. The results
/// are shown at once. The potions are sent together when the player pauses or does something else; if the server refuses them, they are
/// restored.
class HeroUpExpController : public Column {
public:
    /// Returns the visible instance, or null.
    static Ref<HeroUpExpController> Instance();

    /// Shows a hero with the experience that the server has stored.
    void SetData(Ptr<User_pet> hero);
    /// Sends potions that weren't sent yet, and calls `then` after the reply, or at once if there are none.
    void HasLvUp(std::function<void()> then, bool isShowTeamLvUp);
    bool HasPending() const { return !used_.empty() || isSending_ || isSaved_; }
    /// Returns the potions that weren't sent yet, with their ids and numbers, such as "1000,1002" and "3,1". The caller must send them with
    /// a request of its own.
    std::pair<std::string, std::string> LvUpItemIdStr();

    // Called by the buttons of the potions
    void Press(HeroUpExpBottle& bottle);
    /// Gives one potion, unless some were given while the button was held.
    void Release(HeroUpExpBottle& bottle);
    /// Offers to buy the potion if the shop sells it, otherwise shows its description.
    void OnOpenGetWay(const HeroUpExpBottle& bottle);

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnBagChanged() { ShowBottles(); }
    void OnRecordsChanged();

    void OneKeyLvUp();
    bool Feed(HeroUpExpBottle& bottle);
    void FeedOn();
    /// Returns the hero's total experience, including potions that weren't sent yet. GetCurLv() is the level that results from it.
    int64_t Total() const;
    int32_t GetCurLv() const;
    /// Returns the highest possible level of heroes, which is that of the player's account.
    static int32_t Highest();
    void OnLevel(int32_t lv);
    void ShowGain(int32_t lv);
    void ShowBottles();
    int32_t Left(int32_t item) const;
    void Send();
    void Answered();
    void GoOn();
    void Refused();
    /// Returns whether the page is still visible. Replies may come after it was closed.
    bool IsOpen() const { return object && Shown(); }

    Ref<ExpBar> expProg;
    Ref<AttributeRows> propertyInfo;
    Ref<Label> txtTipExp;
    Ref<Button> btnOneKey;
    Ref<Widget> potions, levelEffect_;
    std::vector<Ref<HeroUpExpBottle>> expBottles;

    Ptr<User_pet> data, fed_; // the stored hero, and a copy with the potions that weren't sent yet
    std::map<int32_t, int32_t> used_; // number of potions by item, not sent yet
    std::map<int32_t, int32_t> sent_; // number of potions by item in the current request
    std::vector<std::function<void()>> waiting_; // callbacks to call after the reply
    bool isSending_ = false, isShowTeamLvUp_ = true, hasRisen_ = false;
    bool isSaved_ = false; // whether the server has replied, but the account's new level isn't shown until the player does something else
    bool isLeaving_ = false;

    Ref<HeroUpExpBottle> held_;
    double next_ = 0; // time at which the held button gives the next potion
    double saveAt_ = 0;
    bool isHeld_ = false;
    Ref<Widget> clicked_; // the last pressed widget, from which the effect of new experience starts
};
