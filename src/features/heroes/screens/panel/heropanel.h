#pragma once

#include "ui/common/heroes/heropanelpage.h"

class AccountBar;
class HeroModel;
class HeroPetHeadList;
class QualityImage;
class RedNodeController;
class Sparks;
class StarImageV2;
class TabController;
struct User_pet;

/// One hero: how it looks and what it can do, page by page. A hero that isn't with the player yet comes as an empty record.
class HeroPanel : public UIViewController<User_pet> {
public:
    static Ref<HeroPanel> Instance();

    /// The level of the player's account as it shows. No hero can have more.
    int32_t nowLv() const;
    /// Shows the experience of the hero and the account as the server knows it.
    void UpdateExpEvent();
    /// Ahead of the server's answer: experience for the account flies up from what was pressed.
    void FlyExperience(const Widget& from, int32_t amount);
    /// After a reply with "addWards" that may have brought some; `then` runs when it has arrived, or at once.
    void SetExpValue(const json::object& reply, const Widget& from, std::function<void()> then = {});
    /// After something that always brings the account experience. `then` runs when it has arrived, or when the panel closes.
    void FlyToAccount(const Widget& from, std::function<void()> then);
    /// Light falls on the figure for a moment.
    void Shine();
    /// Shows the level and the power that the hero is about to reach.
    void ShowLevel(int32_t lv, int32_t fight);
    void ShowTab(int32_t index);
    /// Hides the figure while something else stands in its place.
    void IsShowHideMode(bool isShown);

private:
    void OnCreate() override;
    void UpdateUI() override;
    void UpdateUINull() override;
    void OnAfterHide() override;
    void ShowHeads();
    void ShowHeader();
    void OnSelect(const Ptr<User_pet>& hero);
    void Select(const Ptr<User_pet>& hero);
    void OnRecordsChanged() override;
    void OnClickBtn(int32_t index);
    void ShowDots();
    void OnLoadModel();
    void Greet();
    void OnClickHero();
    void Land(int32_t flight);
    void Fly(const Widget& from, std::function<void()> arrived);
    /// The page of awakened skills, while the hero's level is too low for it.
    bool IsLocked(int32_t index) const;
    void ShowAwake(int32_t lv);
    void ClickAwakeLock();
    void OnClickHeads();
    void OnClickPrevious();
    void OnClickNext();
    void OnClickGetRoad();
    void OnClickEvolution();

    Ref<HeroModel> heroModel;
    Ref<HeroPetHeadList> heads;
    Ref<AccountBar> account;
    Ref<TabController> tabs;
    Ref<Widget> pagePlace, flight, rankBack;
    Ref<Label> awakeLock, txtName, txtCareer, txtFight, txtRank;
    Ref<Button> btnPrevious, btnNext;
    Ref<QualityImage> quality;
    Ref<StarImageV2> stars;
    Ref<Image> imgHeroType, imgCareer;
    std::vector<Ref<RedNodeController>> dots;
    std::vector<std::string> pages; // the template of each tab's page
    std::map<std::string, Ref<HeroPanelPage>> made_;
    std::map<int32_t, std::function<void()>> landings_; // what follows each flight that is under way
    int32_t flights_ = 0;
    int32_t answers_ = 0; // how often the account was set to what the server says
    int32_t currIndex = 0, shownLv_ = 0;
    bool isHere_ = false; // whether the hero was with the player when the header was drawn
    int32_t greetedPid_ = 0; // who greeted last
    double greeted_ = -10;
};
