#include "smallcells.h"

#include "assets/assetbundletrack.h"
#include "data/tables/language.h"
#include "data/tables/levels.h"
#include "maintop.h"

DESCRIBE(OneStar)
DESCRIBE(QualityImage, Quality)
DESCRIBE(QualityDropDown, btnOpen, objList, ClickSelect, OnClickOpen, OnClickQuality)
DESCRIBE(OpenFuncLvUpCell, img, txt_name, txt_info, txt_info2)
DESCRIBE(ShotScreen, btnShare, EventShotStart, EventShotEnd, Click)

std::function<void()> ShotScreen::save;

void OneStar::setStarType(int32_t type, int32_t value)
{
    src = "ui/star";
    const bool isSpecial = type != TYPE_NORMAL && (value == 1 || value == 2);
    tint = theme::Color::Read(!isSpecial ? "brass" : type == TYPE_SILVER ? "steel" : "gold");
    alpha = isSpecial && value == 1 ? 0.6f : 1;
}

namespace {

constexpr std::array<const char*, 7> letters { "D", "C", "B", "A", "S", "SS", "SSR" };

}

void QualityImage::Quality(int32_t quality)
{
    quality_ = std::min(quality, int32_t(letters.size()) - 1);
    Shown(quality_ >= 0);
    if (quality_ < 0)
        return;
    text = letters[size_t(quality_)];
    color = fmt::format("q{0}*1.5 q{0}", quality_);
}

/// Every showing begins with all of them.
void QualityDropDown::OnEnable()
{
    quality_ = -1;
    objList->Shown(false);
    ShowChoice();
    if (const auto bar = MainTop::instances())
        bar->SetDefaltSort();
}

void QualityDropDown::ShowChoice()
{
    btnOpen->text = quality_ < 0 ? M::Language::DebugGet(109) : letters[size_t(quality_)];
}

void QualityDropDown::OnClickOpen() { objList->Shown(!objList->object->Active()); }

void QualityDropDown::OnClickQuality(int32_t quality)
{
    if (std::exchange(quality_, quality) == quality)
        return;
    objList->Shown(false);
    ShowChoice();
    ClickSelect(quality);
}

void OpenFuncLvUpCell::setData(const Base_openFunc& rule)
{
    txt_name->text = rule.name2;
    txt_info->text = rule.info;
    txt_info2->text = rule.OpenInfoTipMain();
    AssetBundleTrack::GetSetImageSprite(img, "icon/func", rule.ico);
}

void ShotScreen::Click() { Start(ShotPic()); }

Routine ShotScreen::ShotPic()
{
    if (!EventShotStart.Bindings().empty())
        EventShotStart();
    btnShare->alpha = 0;
    co_await EndOfFrame(); // this frame was drawn before the button went
    co_await EndOfFrame();
    Guard(this, "a picture of the screen", [] {
        if (save)
            save();
    });
    btnShare->alpha = 1;
    if (!EventShotEnd.Bindings().empty())
        EventShotEnd();
}
