#include "assets/loading/loadprogressui.h"

#include "assets/packs/assetbundlemanager.h"
#include "core/globaldata.h"
#include "core/languagecoverdata.h"
#include "platform/media.h"
#include "platform/ui/ui.h"

#include <fmt/format.h>

DESCRIBE(LoadProgressUI, uiDelay, timeForClosingUI, lastLvShow, defaultImgUrl, UnActive)

namespace {

constexpr float placeholder = 0.00001f; // weight of the entry that Begin adds; it is so small that it doesn't affect the progress

const bool isResetKnown = OnFreshStart([] {
    LoadProgressUI::showLoad = true;
    LoadProgressUI::isFirstLoadFight = false;
    LoadProgressUI::RoleLv = 1;
    LoadProgressUI::loadTip.clear();
});

/// Returns a random index.
size_t Chosen(size_t count)
{
    static Random looks { std::random_device()() }; // separate from the world's random numbers, since no rule of the game depends on it
    return looks.Below(count);
}

}

float LoadingProgressInfo::CurrentProcress() const
{
    switch (Type) {
    case ProgressType::Level: return levelAsync ? levelAsync.progress() : 0;
    case ProgressType::Resources: return resourcesRequest.Progress();
    case ProgressType::Custom: return std::clamp(customProgress, 0.f, maxProgress);
    default: return 0;
    }
}

void LoadingProgressInfo::SetCustomProgress(float value, float to, float seconds)
{
    customProgress = std::max(value, customProgress);
    if (to > 0) {
        fromProgress = customProgress;
        targetProgress = std::max(targetProgress, to);
        time = seconds;
    } else if (customProgress > targetProgress) {
        fromProgress = targetProgress = time = -1;
    }
}

void LoadingProgressInfo::Update(const Ptr<LoadingProgressInfo>& info, LoadProgressUI& screen)
{
    LoadingProgressInfo& self = *info;
    if (self.isDone)
        return;
    if (self.Type == ProgressType::Custom && self.targetProgress > 0) {
        const float step
            = self.time > 0 ? (self.targetProgress - self.fromProgress) / self.time * screen.world.clock.Delta() : self.targetProgress;
        self.customProgress = std::min(self.customProgress + step, self.targetProgress);
        if (self.targetProgress - self.customProgress < 1e-5f * self.targetProgress)
            self.customProgress = std::exchange(self.targetProgress, -1.f);
    }
    const float share = self.CurrentProcress() / (self.Type == ProgressType::Custom ? self.maxProgress : 1);
    if (self.onUpdate)
        self.onUpdate(screen, info);
    if (share < 1)
        return;
    self.isDone = true;
    self.onUpdate = nullptr;
    if (const Call call = std::exchange(self.onCompleted, nullptr))
        call(screen, info);
}

std::string LoadingPicture(std::string_view url)
{
    if (const std::string file = fmt::format("icon/loading/{}", url); !media::Find(file).empty())
        return file;
    if (theme::Current().HasBackdrop(url))
        return std::string(url);
    return fmt::format("update{}", 1 + std::hash<std::string_view>()(url) % 4); // "update1" to "update4"
}

void LoadProgressUI::OnCreate()
{
    ImgProgress = Part<Bar>("ImgProgress");
    RectProgressFollow = Part<Widget>("RectProgressFollow");
    hideLoadEffect = Part<Widget>("hideLoadEffect");
    hideLoadObjs = Part<Widget>("hideLoadObjs");
    txtPro = Part<Label>("txtPro");
    txtContent = Part<Label>("txtContent");
    showIcon = Part<Backdrop>("showIcon");
}

/// Chooses a random picture and a random tip, unless the caller has set them.
void LoadProgressUI::OnEnable()
{
    if (showIcon && !defaultImgUrl.empty() && imgUrl.empty()) {
        // the last picture is only for players above a certain level
        const size_t count = defaultImgUrl.size() - (RoleLv <= lastLvShow && defaultImgUrl.size() > 1);
        showIcon->src = LoadingPicture(defaultImgUrl[Chosen(count)]);
        if (acSetIconText)
            acSetIconText();
    }
    if (txtContent && std::exchange(isFirstLoadFight, false))
        txtContent->text = LanguageCoverData::GetCover(167); // "Keep close to the lanterns. The dark is shy of them."
    else if (txtContent && loadInfo.empty())
        txtContent->text = loadTip.empty() ? "" : loadTip[Chosen(loadTip.size())];
    ProcessHideObject();
    OnFrame(); // otherwise the marker would stand for a frame where the last progress ended
}

void LoadProgressUI::OnDisable()
{
    loadInfo.clear();
    imgUrl.clear();
}

/// Moves the marker to the end of the bar's filled part. This is done in each frame, because the width is known only after the layout.
void LoadProgressUI::OnFrame()
{
    if (!RectProgressFollow || !ImgProgress)
        return;
    RectProgressFollow->alpha = ImgProgress->Place().w > 0;
    RectProgressFollow->shift.x = ImgProgress->Place().w * ImgProgress->value;
}

void LoadProgressUI::OnDestroy() { progress_.Stop(); }

/// Shows one of the screen's two decorations, which `showLoad` selects, and hides the other.
void LoadProgressUI::ProcessHideObject()
{
    if (hideLoadEffect)
        hideLoadEffect->Shown(!showLoad);
    if (hideLoadObjs)
        hideLoadObjs->Shown(showLoad);
}

Ptr<LoadingProgressInfo> LoadProgressUI::AddHandle(
    ProgressType type, LoadingProgressInfo::Call update, LoadingProgressInfo::Call completed, float maxProgress)
{
    const auto info = New<LoadingProgressInfo>();
    info->Type = type;
    info->maxProgress = maxProgress;
    info->onUpdate = std::move(update);
    info->onCompleted = std::move(completed);
    progressHandlesList.push_back(info);
    return info;
}

bool LoadProgressUI::StartProgress(float delay) { return StartProgress({}, {}, delay); }

bool LoadProgressUI::StartProgress(
    std::function<void(Ref<LoadProgressUI>, float)> update, std::function<void(Ref<LoadProgressUI>)> completed, float delay)
{
    uiDelay = delay;
    if (isInIEHandleProgress)
        return false;
    CancelLater("UnActive"); // from an earlier use of the screen
    onUpdate = std::move(update);
    if (completed)
        onCompleted = std::move(completed);
    isInIEHandleProgress = true;
    cancel = progressHandlesList.empty();
    if (const auto ui = world.Find<Ui>())
        ui->keys = nullptr; // takes the keyboard focus away from text fields
    startProgressTime = world.clock.RealNow();
    // The routine runs on another object, because the screen itself is inactive at first.
    progress_ = AssetBundleManager::CreateInstance(/*dontDestroyOnLoad=*/true)->object->Start(IEHandleProgress());
    return isInIEHandleProgress;
}

/// Updates the progress in each frame until all work is complete or was cancelled.
Routine LoadProgressUI::IEHandleProgress()
{
    while (!cancel && !Step())
        co_await EndOfFrame();
    Finish();
}

bool LoadProgressUI::Step()
{
    if (world.clock.RealNow() - startProgressTime >= uiDelay && !object->Active())
        object->Active(true);
    float total = 0, sum = 0;
    for (const auto& info : std::vector(progressHandlesList)) {
        total += info->Type == ProgressType::Custom ? info->maxProgress : 1;
        sum += info->CurrentProcress();
        LoadingProgressInfo::Update(info, *this);
    }
    if (total == 0)
        return true;
    const float share = std::clamp(sum / total, 0.f, 1.f);
    SetCurrentProgress(share);
    if (onUpdate)
        onUpdate(*this, share);
    if (share < 1 || m_begin) // between Begin and EndBegin, more work can be added
        return false;
    onUpdate = nullptr;
    if (const auto call = std::exchange(onCompleted, nullptr))
        call(*this);
    return true;
}

/// Ends the use of this screen, and closes it after `timeForClosingUI` seconds.
void LoadProgressUI::Finish()
{
    progressHandlesList.clear();
    isInIEHandleProgress = cancel = false;
    onUpdate = nullptr;
    onCompleted = nullptr;
    if (object->Active() && timeForClosingUI > 0)
        Later(timeForClosingUI, "UnActive");
    else
        UnActive();
}

void LoadProgressUI::UnActive()
{
    object->Active(false);
    timeForClosingUI = 0;
}

void LoadProgressUI::Begin()
{
    if (m_begin)
        return;
    m_begin = true;
    endBegin = false;
    progressHandlesList.clear();
    AddHandle(ProgressType::Custom, {}, {}, placeholder);
    SetCurrentProgress(0);
}

void LoadProgressUI::EndBegin(Ref<GameObject> parent)
{
    if (!m_begin)
        return;
    m_begin = false;
    endBegin = true;
    if (!progressHandlesList.empty())
        progressHandlesList.front()->SetCustomProgress(placeholder);
    if (parent)
        transform->Parent(parent, Placement::KeepLocal);
}

float LoadProgressUI::ProgressTime() const { return isInIEHandleProgress ? float(world.clock.RealNow() - startProgressTime) : 0; }

void LoadProgressUI::SetCurrentProgress(float progress)
{
    const float share = std::clamp(progress, 0.f, 1.f);
    if (ImgProgress)
        ImgProgress->value = share;
    if (txtPro)
        txtPro->text = fmt::format("{:.0f}%", progress * 100);
}

void LoadProgressUI::SetIconImg(const std::string& url)
{
    if (url.empty() || !showIcon)
        return;
    showIcon->src = LoadingPicture(url);
    imgUrl = url;
}

void LoadProgressUI::SetLoadInfo(const std::string& info)
{
    if (info.empty() || !txtContent)
        return;
    txtContent->text = info;
    loadInfo = info;
}

void LoadProgressUI::SetActive(bool isActive, float progress)
{
    if (progress != -1)
        SetCurrentProgress(progress);
    object->Active(isActive);
}
