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

/// The panel of a hero, with its figure and several pages: level, stars, skills, runes and others. For a hero that isn't summoned yet, the
/// argument is an empty record.
class HeroPanel : public UIViewController<User_pet> {
public:
    static Ref<HeroPanel> Instance();

    /// Returns the level of the player's account that the panel shows. Heroes can't have a higher one.
    int32_t nowLv() const;
    /// Shows the stored experience of the hero and of the account.
    void UpdateExpEvent();
    /// Shows additional experience for the account before the server replies: an effect flies from the pressed widget to the account's bar.
    void FlyExperience(const Widget& from, int32_t amount);
    /// To be called with a reply that may contain experience in "addWards": shows it with the same effect. `then` is called when the effect
    /// has arrived, or at once if there is no experience.
    void SetExpValue(const json::object& reply, const Widget& from, std::function<void()> then = {});
    /// Shows new experience of the account with the same effect. `then` is called when the effect has arrived, or when the panel closes.
    void FlyToAccount(const Widget& from, std::function<void()> then);
    /// Plays a short light effect on the figure.
    void Shine();
    /// Shows a level and a power that the hero will have when the server has confirmed them.
    void ShowLevel(int32_t lv, int32_t fight);
    void ShowTab(int32_t index);
    /// Hides or shows the figure, such as while another window shows the same hero.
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
    /// Returns whether a tab is locked. Only the one for awakened skills can be: the hero may have none, or still need a higher level.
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
    std::vector<std::string> pages; // the name of each tab's template
    std::map<std::string, Ref<HeroPanelPage>> made_;
    std::map<int32_t, std::function<void()>> landings_; // the callbacks of FlyToAccount for effects that haven't arrived yet
    int32_t flights_ = 0;
    int32_t answers_ = 0; // the number of times that the account's bar was set to the stored values
    int32_t currIndex = 0, shownLv_ = 0;
    bool isHere_ = false; // whether the hero was summoned when the header was last updated
    int32_t greetedPid_ = 0; // the hero that has greeted last
    double greeted_ = -10;
};
