#include "ui/common/awards/tipawardbox.h"

#include "platform/audio/mixer.h"
#include "platform/world.h"
#include "ui/common/dialogs/tiploader.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/dialogs/tipwindows.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(TipAwardBox, txtInfo, cellAwardList, window, OnClose)
DESCRIBE(TipMonsterAward, cellAwardList, OnClose)
DESCRIBE(TipEggGameAwardsController, listCells, OnClose)

namespace {

Ref<TipAwardBox> instance;

}

void TipAwardBox::Show(const std::string& award, const std::string& info)
{
    if (instance)
        return instance->setData(award, info);
    TipLoader::Make("TipAwardBox", TipPort::tipCanvasTf(), [award, info](Ref<GameObject> made) {
        instance = made->Find<TipAwardBox>();
        instance->setData(award, info);
    });
}

void TipAwardBox::Close()
{
    TipLoader::Cancel("TipAwardBox");
    if (instance)
        instance->OnClose();
}

void TipAwardBox::setData(const std::string& award, const std::string& info)
{
    txtInfo->text = info;
    cellAwardList->setData(award);
    window->scale = glm::vec2(0.6f);
    world.tweens.To(*window, &Widget::scale, glm::vec2(1), 0.25).With(Ease::BackOut);
}

void TipAwardBox::OnClose()
{
    object->Destroy();
    instance = nullptr;
}

void TipMonsterAward::Show(const std::string& awards) { OpenTip("TipMonsterAward", awards, TipPort::tipCanvasTf()); }

void TipMonsterAward::UpdateUI()
{
    world.Get<audio::Mixer>().Play("AwardOpen");
    cellAwardList->OnClickCell = [](Ref<CommonCell>) { }; // a click doesn't open the details
    cellAwardList->setData(Data());
}

void TipMonsterAward::OnClose() { MainController::CloseUI(object->name); }

void TipEggGameAwardsController::OnClose() { MainController::CloseUI(object->name); }

void TipEggGameAwardsController::OnBeforeShow()
{
    world.Get<audio::Mixer>().Play("AwardOpen");
    UIViewController::OnBeforeShow();
}

void TipEggGameAwardsController::UpdateUI() { listCells->setData(Data()); }
