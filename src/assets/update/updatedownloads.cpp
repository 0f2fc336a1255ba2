#include "assets/update/assetbundleupdate.h"

#include "assets/packs/bundlecache.h"
#include "assets/update/updatetestingui.h"
#include "core/languagecoverdata.h"

#include <fmt/format.h>

// The downloads of an updater. All its requests share them, and a running download is shared by all updaters.

namespace {

constexpr size_t mostAtOnce = 50;
constexpr int64_t mostBytesAtOnce = 50 << 20;
constexpr double stalledAfter = 10; // a download without any data for so many seconds has failed
constexpr double shortestPause = 1, longestPause = 30; // seconds between two attempts
constexpr double patience = 15; // seconds after the first failure until a request that isn't `isPatient` fails

/// Returns the size of a pack in bytes, or 0 if the version lists don't contain it.
int64_t SizeOf(const std::string& name)
{
    const auto info = AssetBundleManager::assetInfos.find(name);
    return info == AssetBundleManager::assetInfos.end() ? 0 : info->second.size;
}

}

/// Adds packs to the waiting downloads.
void AssetBundleUpdate::Queue(const Names& missing)
{
    newDownloadFromNetworkSize = 0;
    for (const std::string& name : missing) {
        if (!AssetBundleManager::assetInfos.contains(name))
            continue; // unknown packs can't be downloaded
        if (!downloads_.try_emplace(name, Download { SizeOf(name) }).second)
            continue;
        newDownloadFromNetworkSize += SizeOf(name);
        waiting_.push_back(name);
    }
}

/// Waits until these packs are downloaded. The downloads of all requests run together in IERunDownloads.
Routine AssetBundleUpdate::IEDownloadNetworkAssetBundle(std::string, Names missing)
{
    if (!isInNetDoloading)
        downloading_ = Start(IERunDownloads());
    const auto isComing = [](const AssetBundleUpdate& self, const std::string& name) {
        const auto download = self.downloads_.find(name);
        return download != self.downloads_.end() && !download->second.isDone;
    };
    for (const std::string& name : missing)
        while (isComing(*this, name))
            co_await NextFrame();
}

/// Downloads all waiting packs. Those that fail are tried again, if necessary after the player has been asked.
Routine AssetBundleUpdate::IERunDownloads()
{
    isInNetDoloading = true;
    netProgress = 0;
    currentNetDownloadSize = 0;
    m_State = AssetBundleUpdateState::NetWorkDownload;
    lastSizeTime_ = lastSpeedTime_ = world.clock.Now();
    double firstFailure = std::numeric_limits<double>::max();
    for (;;) {
        MeasureSpeed();
        Fill();
        Collect();
        SumUp();
        const bool isIdle
            = waiting_.empty() && std::ranges::none_of(downloads_, [](const auto& each) { return bool(each.second.request); });
        if (isIdle && errors_.empty())
            break;
        if (isIdle && OnDownloadNetWWWsError) {
            downloadNetErrorWWWs = false;
            OnDownloadNetWWWsError(*this);
            while (!downloadNetErrorWWWs)
                co_await NextFrame();
            downloadNetErrorWWWs = false;
        } else if (isIdle) {
            firstFailure = std::min(firstFailure, world.clock.Now());
            if (!isPatient && world.clock.Now() - firstFailure > patience) {
                m_error = DownloadErrorText();
                break;
            }
            // The pause becomes longer each time, so that a missing file doesn't cause endless requests to the server.
            pause_ = std::clamp(pause_ * 2, shortestPause, longestPause);
            co_await Seconds(pause_);
            DownloadErrorNetWWWs();
        }
        co_await NextFrame();
    }
    pause_ = 0;
    LeaveDownloads();
}

/// Starts as many of the waiting downloads as the limits allow.
void AssetBundleUpdate::Fill()
{
    size_t count = 0;
    int64_t bytes = 0;
    for (const auto& [name, download] : downloads_) {
        count += download.request != nullptr;
        bytes += download.request ? download.size : 0;
    }
    asyncUploadTimeSlice.UpdateTimeSlice();
    while (!asyncUploadTimeSlice.waite() && count < mostAtOnce && !waiting_.empty()) {
        Download& next = downloads_[waiting_.front()];
        if (count > 0 && bytes + next.size >= mostBytesAtOnce)
            break;
        const std::string name = waiting_.front();
        waiting_.pop_front();
        next.request = shared_[name].lock();
        if (!next.request)
            shared_[name] = next.request = AssetBundleManager::Fetch(name);
        ++count;
        bytes += next.size;
    }
}

/// Updates how much was received, and stores the results of downloads that have ended or receive nothing any more.
void AssetBundleUpdate::Collect()
{
    const bool isStalled = IsStalled();
    for (auto& [name, download] : downloads_) {
        if (!download.request)
            continue;
        if (!download.request->IsDone() && !isStalled) {
            download.received = download.request->Received(download.size);
            continue;
        }
        Settle(name, *std::exchange(download.request, nullptr));
    }
    if (isStalled)
        lastSpeedTime_ = world.clock.Now();
}

/// Stores the result of a download. It was successful only if the pack is in the cache.
void AssetBundleUpdate::Settle(const std::string& name, const PackRequest& request)
{
    Download& download = downloads_[name];
    download.isDone = request.File() != nullptr;
    if (download.isDone) {
        download.received = download.size;
        AssetBundleManager::SetAssetCaching(name);
        world.Get<BundleCache>().DropOtherVersions(name, AssetBundleManager::GetAssetHash128(name));
        return;
    }
    hasReply_ |= request.HasReply();
    errors_[name] = fmt::format("NetworkAsset Failed downloading bundle {} from {}: {}", name, request.Address(), request.Error());
    spdlog::error("{}", errors_[name]);
}

void AssetBundleUpdate::DownloadErrorNetWWWs()
{
    hasReply_ = false;
    lastSize_ = netDownloadSpeed = 0;
    lastSizeTime_ = lastSpeedTime_ = world.clock.Now();
    for (const auto& [name, error] : std::exchange(errors_, {}))
        waiting_.push_back(name);
}

std::string AssetBundleUpdate::DownloadErrorText() const
{
    const std::string full = NoRoom(totalNetDownloadSize - currentNetDownloadSize);
    constexpr int32_t someFailed = 113, noNetwork = 54;
    const int32_t text = hasReply_ ? someFailed : noNetwork;
    const std::string shown = full.empty() ? LanguageCoverData::GetCover(text) : full;
    return shown.empty() ? std::to_string(text) : shown; // if the text is missing, its number is shown instead
}

/// Computes the speed of all downloads together, twice a second.
void AssetBundleUpdate::MeasureSpeed()
{
    const double now = world.clock.Now();
    if (now - lastSizeTime_ <= 0.5)
        return;
    netDownloadSpeed = int64_t(double(currentNetDownloadSize - lastSize_) / (now - lastSizeTime_));
    lastSize_ = currentNetDownloadSize;
    lastSizeTime_ = now;
    if (netDownloadSpeed != 0)
        lastSpeedTime_ = now;
}

/// Returns whether no data has arrived for a while.
bool AssetBundleUpdate::IsStalled() const { return world.clock.Now() - lastSpeedTime_ > stalledAfter; }

/// Sums up all downloads. When new ones are added, the progress continues from its current value instead of falling back.
void AssetBundleUpdate::SumUp()
{
    if (base_.count != downloads_.size())
        base_ = { currentNetDownloadSize, netProgress, downloads_.size() };
    currentNetDownloadSize = totalNetDownloadSize = 0;
    for (const auto& [name, download] : downloads_) {
        currentNetDownloadSize += download.received;
        totalNetDownloadSize += download.size;
    }
    const int64_t left = totalNetDownloadSize - base_.size;
    const double share = left > 0 ? double(currentNetDownloadSize - base_.size) / double(left) : 1;
    netProgress = std::clamp(base_.progress + (1 - base_.progress) * float(share), 0.f, 1.f);
}

/// Forgets all downloads, and closes the window that shows them.
void AssetBundleUpdate::LeaveDownloads()
{
    if (testingNetAssetUI)
        testingNetAssetUI->object->Destroy();
    testingNetAssetUI = nullptr;
    downloads_.clear();
    waiting_.clear();
    errors_.clear();
    base_ = {};
    hasReply_ = false;
    isInNetDoloading = false;
}
