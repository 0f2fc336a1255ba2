#include "features/tutorials/screens/selectprofession.h"

#include "data/base/rows.h"
#include "data/tables/equipment.h"
#include "data/tables/heroes.h"
#include "data/tables/language.h"
#include "features/heroes/model/petport.h"
#include "data/ports/dataport.h"
#include "features/tutorials/model/teach.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"

/// Lets the music grow to a volume again, within two seconds.
class MusicReturns : public Component {
public:
    float volume = 1;

private:
    void OnFrame() override
    {
        constexpr float seconds = 2, growth = 0.6f; // a second
        auto& mixer = world.Get<audio::Mixer>();
        passed_ += world.clock.Delta();
        mixer.ListVolume(passed_ < seconds ? std::min(volume, mixer.ListVolume() + growth * world.clock.Delta()) : volume);
        if (passed_ >= seconds)
            Destroy();
    }

    float passed_ = 0;
};
DESCRIBE(MusicReturns)

DESCRIBE(SelectProfessionCell, img_light_select, img_profession, text_profession_name)
DESCRIBE(SelectProfession, careers, text_pro, text_info, img_pro, img_Array_star, gift, heroModel, btn_ok, SetInfoAndStar, toApi)

void SelectProfessionCell::UpdateUI()
{
    img_profession->src = "func/" + data->weapon;
    text_profession_name->text = data->name;
    img_light_select->Shown(isChosen);
}

void SelectProfession::OnBeforeShow()
{
    auto& mixer = world.Get<audio::Mixer>();
    quiet_.Release();
    low_ = 0.5f * mixer.ListVolume();
    quiet_ = Hold(*this, [&mixer, volume = mixer.ListVolume()] {
        if (const auto main = MainController::instance())
            main->object->Add<MusicReturns>()->volume = volume;
        else
            mixer.ListVolume(volume);
    });
    mixer.Play("HeroCalled");
    shown_.clear();
    std::ranges::copy_if(Base_career::ListBase(), std::back_inserter(shown_), [](const auto& row) { return row->isShow != 0; });
    careers->Rows(shown_);
    heroModel->Data(DataPort::pet->GetRoleMain());
    if (!shown_.empty())
        SetInfoAndStar(0);
}

void SelectProfession::OnFrame()
{
    constexpr float fall = 0.9f; // a second
    auto& mixer = world.Get<audio::Mixer>();
    if (mixer.ListVolume() > low_)
        mixer.ListVolume(std::max(low_, mixer.ListVolume() - fall * world.clock.Delta()));
}

void SelectProfession::SetInfoAndStar(int32_t row)
{
    const Ptr<Base_career> career = shown_.at(size_t(row));
    if (career->id == 0) // still to come
        return TipPort::ViewSys(M::Language::DebugGet("敬请期待"));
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

void SelectProfession::toApi()
{
    if (!currSelect)
        return;
    Request("Copy.getaward", { { "id", currSelect->id } })
        .Locks(btn_ok)
        .Finishes()
        .Send(*this, [](SelectProfession&, const json::object& reply) {
            Teach::StepNext(-1, -1);
            TipPort::ShowAwards(reply);
            MainController::CloseUI("SelectProfession", true);
        });
}
