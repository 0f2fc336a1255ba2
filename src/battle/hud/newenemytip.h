#pragma once

#include "platform/ui/widgets.h"

class HeroModelEnemy;
struct Base_newEnemysTip;

namespace M::Battle::Controller {

/// A window that introduces kinds of enemies that the player hasn't met yet, one per page. The battle is almost stopped while it is open.
/// The component is enabled only during that time.
class NewEnemyTipController : public Component {
public:
    /// For each page, the id of an enemy, and the name of the model to show if it isn't the enemy's own. Closing the window clears the
    /// list.
    using Pages = std::vector<std::pair<std::string, std::string>>;

    /// Opens the window with these pages.
    void Init(const Ptr<Pages>& pages);
    void ButtonClick() { ++currentIndex; }
    /// Closes the window, and forgets the enemies that it has introduced.
    void ButtonClose();
    /// Called for the back key. Shows the next page, or closes the window after the last one.
    void ButtonBack();

private:
    void OnAfterFrame() override;
    void OnDisable() override;
    void ShowPage();

    Ref<HeroModelEnemy> target;
    Ref<Label> typeText, featuresText, skillsText;
    Ref<Button> next, closs;
    Ptr<Pages> newEnemyTip;
    int32_t currentIndex = -1;
    std::string currentEnemy;
};

}
