#include "battle/hud/newenemytip.h"

#include "battle/hud/ingameuimanager.h"
#include "core/timemanager.h"
#include "data/base/dbhandle.h"
#include "data/fights/rows.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/heromodel.h"

DESCRIBE(M::Battle::Controller::NewEnemyTipController, target, typeText, featuresText, skillsText, next, closs, ButtonClick, ButtonClose,
    ButtonBack)

using M::Common::TimeManager;

namespace M::Battle::Controller {

void NewEnemyTipController::Init(const Ptr<Pages>& pages)
{
    newEnemyTip = pages;
    if (currentIndex < 0 || currentIndex >= int32_t(pages->size()))
        currentIndex = 0;
    object->Active(true);
}

void NewEnemyTipController::ButtonClose()
{
    newEnemyTip->clear();
    object->Active(false);
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->SetJoystick(true);
}

void NewEnemyTipController::ButtonBack() { currentIndex + 1 < int32_t(newEnemyTip->size()) ? ButtonClick() : ButtonClose(); }

/// Lets time run normally again.
void NewEnemyTipController::OnDisable()
{
    TimeManager::GameSpeed = 1;
    TimeManager::UpdateRealTimeScale();
}

/// Stops time while new enemies are presented, one per page.
void NewEnemyTipController::OnAfterFrame()
{
    if (!newEnemyTip || newEnemyTip->empty())
        return object->Active(false);
    if (TimeManager::GameSpeed > 0.0001f) {
        TimeManager::GameSpeed = 0.00001f;
        TimeManager::UpdateRealTimeScale();
    }
    const int32_t last = int32_t(newEnemyTip->size()) - 1;
    currentIndex = std::min(currentIndex, last);
    next->Shown(currentIndex < last);
    closs->Shown(currentIndex == last);
    if (const std::string& enemy = (*newEnemyTip)[size_t(currentIndex)].first; !enemy.empty() && enemy != currentEnemy) {
        currentEnemy = enemy;
        ShowPage();
    }
}

/// Shows the current enemy with its model and description.
void NewEnemyTipController::ShowPage()
{
    const auto id = ::values::ParseInt(currentEnemy);
    const auto row = DBH().SelectFirstDB<Base_newEnemysTip>("base_newEnemysTip", "eid = ?", "", { id });
    if (!row)
        return;
    const std::string& model = (*newEnemyTip)[size_t(currentIndex)].second;
    if (const auto enemy = DBH().SelectFirstDB<Base_enemy>("base_enemy", "id = ?", "", { id })) {
        const auto shown = New<Base_enemy>(*enemy);
        if (!model.empty())
            shown->urlSwf = model;
        target->Data(shown);
    }
    typeText->text = row->name;
    featuresText->text = row->info;
    skillsText->text = row->skillInfo;
}

}
