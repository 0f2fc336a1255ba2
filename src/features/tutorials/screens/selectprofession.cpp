#include "features/tutorials/screens/selectprofession.h"

#include "core/above/teach.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/equipment/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/rows.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "game/quietmusic.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"

static constexpr auto choice = "choice of a career";

/// Raises the music to its earlier volume again, then destroys itself.
class MusicReturns : public Component {
private:
    void OnFrame() override
    {
        constexpr float growth = 0.6f; // change of the volume per second
        auto& music = world.Get<QuietMusic>();
        music.Factor(choice, std::min(1.f, music.Factor(choice) + growth * world.clock.Delta()));
        if (music.Factor(choice) >= 1)
            Destroy();
    }
};
DESCRIBE(MusicReturns)

DESCRIBE(SelectProfessionCell, img_light_select, img_profession, text_profession_name)
DESCRIBE(
    SelectProfession, careers, text_pro, text_info, img_pro, img_Array_star, gift, heroModel, btnClose, SetInfoAndStar, toApi, OnClickClose)

void SelectProfessionCell::UpdateUI()
{
    img_profession->src = "func/" + data->weapon;
    text_profession_name->text = data->name;
    img_light_select->Shown(isChosen);
}

void SelectProfession::OnBeforeShow()
{
    quiet_.Release();
    quiet_ = Hold(*this, [&music = world.Get<QuietMusic>()] {
        if (const auto main = MainController::instance())
            main->object->Add<MusicReturns>();
        else
            music.Factor(choice, 1);
    });
    world.Get<audio::Mixer>().Play("HeroCalled");
    shown_.clear();
    std::ranges::copy_if(Base_career::ListBase(), std::back_inserter(shown_), [](const auto& row) { return row->isShow != 0; });
    careers->Rows(shown_);
    heroModel->Data(DataPort::pet->GetRoleMain());
    btnClose->Shown(!TeachStepManage::IsTeach());
    if (!shown_.empty())
        SetInfoAndStar(0);
}

/// Lowers the music gradually while the screen is open.
void SelectProfession::OnFrame()
{
    constexpr float low = 0.5f, fall = 0.9f; // change of the volume per second
    auto& music = world.Get<QuietMusic>();
    if (music.Factor(choice) > low)
        music.Factor(choice, std::max(low, music.Factor(choice) - fall * world.clock.Delta()));
}

/// Chooses the career in this row, and shows its description and its first equipment.
void SelectProfession::SetInfoAndStar(int32_t row)
{
    const Ptr<Base_career> career = shown_.at(size_t(row));
    if (career->id == 0) // This career doesn't exist yet.
        return TipPort::ViewSys(M::Language::DebugGet(14024)); // "Coming soon"
    currSelect = career;
    careers->Chosen(row);
    text_pro->text = career->name;
    text_info->text = career->info;
    img_pro->src = "func/" + career->weapon;
    for (size_t i = 0; i < img_Array_star.size(); ++i)
        img_Array_star[i]->grey = int32_t(i) >= career->star;
    gift->setData(career->gift);
    const std::vector<std::string> gifts = values::Split(career->gift);
    const auto weapon = gifts.empty() ? nullptr : CommonCellData(gifts[0]).originData.Record<Base_equip>();
    if (weapon)
        heroModel->SetEquip(weapon);
}

/// Sends the chosen career to the server, which gives the player its weapon.
void SelectProfession::toApi()
{
    if (!currSelect)
        return;
    Request("Copy.getaward", { { "id", currSelect->id } }).Finishes().Send(*this, [](SelectProfession&, const json::object& reply) {
        Teach::StepNext(-1, -1); // continues the tutorial, whatever it waits for
        TipPort::ShowAwards(reply);
        MainController::CloseUI("SelectProfession");
    });
}

/// The player can close the screen and choose later, since the choice is final. Not during the tutorial, which waits for the choice.
void SelectProfession::OnClickClose()
{
    if (!TeachStepManage::IsTeach())
        MainController::CloseUI("SelectProfession");
}
