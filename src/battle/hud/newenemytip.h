#pragma once

#include "platform/ui/widgets.h"

class HeroModelEnemy;
struct Base_newEnemysTip;

namespace M::Battle::Controller {

/// Introduces kinds of enemies that the player hasn't met yet, a page for each. The battle all but stands still meanwhile. It is there only
/// while it shows.
class NewEnemyTipController : public Component {
public:
    /// Pairs of an enemy's id and, if it isn't the enemy's own, the name of the model that stands for it. Closing empties the list.
    using Pages = std::vector<std::pair<std::string, std::string>>;

    void Init(const Ptr<Pages>& pages);
    void ButtonClick() { ++currentIndex; }
    void ButtonClose();
    /// The back key turns the page, and closes the last one.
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
