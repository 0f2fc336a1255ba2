/*
 * Turns game data into what small widgets show: tints for stars, letters for qualities and texts
 * for unlock conditions. It also takes the screenshot, in a routine that changes the screen, waits
 * for the end of a frame, saves the picture and then brings the button back.
 */
#include "ui/framework/cells/smallcells.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/notices.h"
#include "core/application.h"
#include "data/base/dbhandle.h"
#include "data/missions/rows.h"
#include "data/texts/language.h"
#include "data/unlocks/rows.h"
#include "platform/store/folder.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "sdk/vessikarsdk.h"
#include "ui/framework/views/uicontroller.h"

#include <fmt/format.h>

DESCRIBE(OneStar)
DESCRIBE(QualityImage, Quality)
DESCRIBE(OpenFuncLvUpCell, titleObj, img, txt_name, txt_info, txt_info2)
DESCRIBE(ShotScreen, watermark, btnShare, EventShotStart, EventShotEnd, Click)

void OneStar::setStarType(int32_t type, int32_t value)
{
    src = "ui/star";
    // A silver star with value 1 is steel at 0.6 opacity, while one with value 3 falls back to
    // full brass.
    const bool isSpecial = type != TYPE_NORMAL && (value == 1 || value == 2);
    tint = theme::Color::Read(!isSpecial ? "brass" : type == TYPE_SILVER ? "steel" : "gold");
    alpha = isSpecial && value == 1 ? 0.6f : 1;
}

namespace {

constexpr std::array<const char*, 7> letters { "D", "C", "B", "A", "S", "SS", "SSR" };

}

void QualityImage::Quality(int32_t quality)
{
    // Qualities past the table are held at its last entry, so 9 shows "SSR" just as 6 does.
    // Negative ones stay negative and hide the label.
    quality_ = std::min(quality, int32_t(letters.size()) - 1);
    Shown(quality_ >= 0);
    if (quality_ < 0)
        return;
    text = letters[size_t(quality_)];
    color = fmt::format("q{0}*1.5 q{0}", quality_);
}

namespace {

/// Returns the text that says when a feature will be unlocked.
std::string Condition(const Base_openFunc& rule)
{
    // A rule of another type whose mission id is 0 is treated as a level rule. If the mission has
    // no row, the text stays empty.
    if (rule.openType != Base_openFunc::ByLevel && rule.mid != 0)
        return DBH().GetBaseData<Base_mission>(rule.mid) ? M::Language::DebugGet(19008, { int64_t(rule.lv) }) : ""; // "Finish the main…"
    return rule.lv < 1 ? "" : M::Language::DebugGet(400, { int64_t(rule.lv) }); // "Opens at level {0}."
}

}

void OpenFuncLvUpCell::setData(const Base_openFunc& rule, bool isShowTitle)
{
    titleObj->Shown(isShowTitle);
    txt_name->text = rule.name2;
    txt_info->text = rule.info;
    txt_info2->text = Condition(rule);
    AssetBundleTrack::GetSetImageSprite(img, "icon/func", rule.ico);
}

// On Android, the phone's gallery finds pictures in this folder.
std::filesystem::path ShotScreen::File() const
{
#if defined(__ANDROID__)
    return "/sdcard/DCIM/GamePhoto/share.png";
#else
    return world.Get<store::Folder>().Path() / "image" / "share.png";
#endif
}

void ShotScreen::Click() { Start(ShotPic()); }

/// Takes a screenshot with the logo. The button, and elements that the screen hides, aren't visible in it.
Routine ShotScreen::ShotPic()
{
    if (!EventShotStart.Bindings().empty())
        EventShotStart();
    // The button is hidden and the logo added before the wait, so the frame that ends there
    // already has both changes.
    btnShare->Shown(false);
    const Ref<GameObject> mark = watermark.empty() ? nullptr : templates.Make(watermark, world, UIController::CanvasFront());
    co_await EndOfFrame();
    Guard(this, "a picture of the screen", [&] { Save(); });
    if (mark)
        mark->Destroy();
    btnShare->Shown(true);
    if (!EventShotEnd.Bindings().empty())
        EventShotEnd();
}

void ShotScreen::Save() const
{
    const auto& takePicture = world.Get<Application>().takePicture;
    // Without a function for taking pictures, nothing is saved, shared or announced.
    if (!takePicture)
        return;
    const auto file = File();
    // The folder has to exist before the picture is written. An existing one is no error.
    std::filesystem::create_directories(file.parent_path());
    takePicture(file);
    VessikarSDK::shareImage(file);
#if defined(__ANDROID__)
    above::notices->Say(M::Language::DebugGet(88140)); // "The picture is saved."
#else
    above::notices->Say(M::Language::DebugGet("framework/saved", { file.string() }));
#endif
}
