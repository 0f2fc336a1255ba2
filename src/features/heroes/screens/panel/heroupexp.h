#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/cells/commoncell.h"

class AttributeRows;
class ExpBar;
class HeroUpExpController;
struct User_pet;

/// A kind of potion: how many are left, or where there are more.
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
    bool wasEmpty_ = false; // when the finger came down
};

/// Feeds potions to a hero: one with each tap, many while a finger stays. All that shows is worked out here at once; the
/// potions are sent together when the player rests or goes on to something else. What the server refuses comes back.
class HeroUpExpController : public Column {
public:
    /// The one on the screen, or null.
    static Ref<HeroUpExpController> Instance();

    void SetData(Ptr<User_pet> hero);
    /// Sends what was fed, then goes on: at once when there is nothing to send.
    void HasLvUp(std::function<void()> then, bool isShowTeamLvUp);
    bool HasPending() const { return !used_.empty() || isSending_ || isSaved_; }
    /// The potions of the fed list as other requests carry it along: "1000,1002" and "3,1". They are on their way then.
    std::pair<std::string, std::string> LvUpItemIdStr();

    // Potions tell what fingers do.
    void Press(HeroUpExpBottle& bottle);
    void Release(HeroUpExpBottle& bottle);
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
    /// All the experience it ever got, with what it is fed now, and the level that makes.
    int64_t Total() const;
    int32_t GetCurLv() const;
    /// The player's own level, as the panel shows it: no hero has more.
    static int32_t Highest();
    void OnLevel(int32_t lv);
    void ShowGain(int32_t lv);
    void ShowBottles();
    int32_t Left(int32_t item) const;
    void Send();
    void Answered();
    void GoOn();
    void Refused();
    /// Answers may also come when the page has closed for good.
    bool IsOpen() const { return object && Shown(); }

    Ref<ExpBar> expProg;
    Ref<AttributeRows> propertyInfo;
    Ref<Label> txtTipExp;
    Ref<Button> btnOneKey;
    Ref<Widget> potions, levelEffect_;
    std::vector<Ref<HeroUpExpBottle>> expBottles;

    Ptr<User_pet> data, fed_; // the hero, and a copy with what it was fed
    std::map<int32_t, int32_t> used_; // potions by item, not sent yet
    std::map<int32_t, int32_t> sent_; // on their way
    std::vector<std::function<void()>> waiting_; // for the answer
    bool isSending_ = false, isShowTeamLvUp_ = true, hasRisen_ = false;
    bool isSaved_ = false; // the server has answered, but what follows waits until the player goes on
    bool isLeaving_ = false;

    Ref<HeroUpExpBottle> held_;
    double next_ = 0; // when a held potion feeds again
    double saveAt_ = 0;
    bool isHeld_ = false;
    Ref<Widget> clicked_; // where gained experience flies from
};
