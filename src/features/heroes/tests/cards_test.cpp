#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"
#include "ui/common/heroes/heroiconlist.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/heroes/trialcard.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"

namespace {

class HeroCardsTestPanel : public UIViewController<> {
public:
    Ref<HeroIconList> faces;
    Ref<ShiLian_CardCell> trial;
    Ref<HeroPetCardInfo> portrait;
};

constexpr const char* views = R"xml(<UIView name="HeroCardsTest" class="HeroCardsTestPanel" look="page">
  <Row gap="20"><HeroIconList id="faces"/><ShiLian_CardCell id="trial"/><HeroPetCardInfo id="portrait"/></Row>
</UIView>)xml";

}

DESCRIBE(HeroCardsTestPanel, faces, trial, portrait)

/// Templates of other features can contain hero cards.
TEST_F(PortsTest, HeroesAreShownAndChosen)
{
    static const bool isLoaded = (templates.LoadText("herocards.xml", views), true);
    (void)isLoaded;
    AnswerRequestsOf("known");
    Enter("known");
    UIViewSwitcher::LoadToState(UIController::Canvas(), "HeroCardsTest", ViewState::Show);
    client.Pass(0.5);
    const auto panel = UIViewManager::FindPanel("HeroCardsTest")->object->Find<HeroCardsTestPanel>();

    std::vector<Ptr<HeroIconList_VO>> faces;
    for (const auto& hero : DataPort::pet->GetAllUserPetCalled(false))
        faces.push_back(New<HeroIconList_VO>(hero));
    faces[0]->isSelect = true;
    int32_t chosen = 0;
    panel->faces->setData(faces, [&](const Ptr<HeroIconList_VO>& face) { chosen = face->pet->pid; });
    panel->trial->Show(New<ShiLian_CardCellVO>(ShiLian_CardCellVO { faces[1]->pet }));
    panel->portrait->Data(faces[1]->pet->BasePet());
    client.Pass(0.1);
    const auto cells = panel->faces->object->FindAll<HeroIconList_Cell>();
    ASSERT_EQ(cells.size(), faces.size());
    client.ui->Click(*cells[0]);
    EXPECT_EQ(chosen, 0) << "it is chosen already";
    client.ui->Click(*cells[3]);
    EXPECT_EQ(chosen, faces[3]->pet->pid);
    EXPECT_TRUE(panel->trial->Card()->Shown());
    panel->trial->Show(New<ShiLian_CardCellVO>(ShiLian_CardCellVO { .isTitle = true }));
    EXPECT_FALSE(panel->trial->Card()->Shown());
}
