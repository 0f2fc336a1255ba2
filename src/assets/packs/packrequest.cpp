#include "assets/packs/packrequest.h"

#include "assets/packs/bundlecache.h"
#include "assets/packs/programfiles.h"

#include "platform/digest/digest.h"
#include "platform/workers.h"
#include "platform/world.h"

#include <fmt/format.h>

namespace {

/// A pack, or the reason why it couldn't be read.
struct Result {
    std::shared_ptr<const PackFile> file;
    std::string error;
};

/// Opens a pack and checks its checksums. A good download is moved to its place in the cache, and a damaged one is deleted, so that the
/// next download starts again.
Result ReadPack(const std::string& path, uint64_t offset, const PackRequest::Wanted& wanted, const std::filesystem::path& place)
{
    Result result;
    try {
        const auto file = PackFile::Open(path, offset);
        if ((wanted.crc != 0 && file->Crc() != wanted.crc) || (!wanted.md5.empty() && digest::Md5(file->Bytes()) != wanted.md5))
            throw std::runtime_error("its checksum is wrong");
        if (!place.empty()) {
            std::filesystem::create_directories(place.parent_path());
            std::filesystem::rename(path, place);
        }
        result.file = file;
    } catch (const std::exception& error) {
        result.error = fmt::format("{} is not a valid asset bundle. {}", wanted.name, error.what());
        std::error_code none;
        if (!place.empty())
            std::filesystem::remove(path, none);
    }
    return result;
}

/// Stores a pack from the cache of the first window also in this window's cache, by a hard link, so that it takes no more space. That is
/// safe because nobody ever writes into a file of these caches; each version of a pack is a new file. Fails on file systems without such
/// links.
Result LinkPack(const std::filesystem::path& path, const PackRequest::Wanted& wanted, const std::filesystem::path& place)
{
    const Result result = ReadPack(path, 0, wanted, {});
    std::error_code error;
    if (result.file)
        std::filesystem::create_directories(place.parent_path(), error);
    if (result.file && !error)
        std::filesystem::create_hard_link(path, place, error);
    return error ? Result() : result;
}

/// Copies a pack from the program's folder to the cache if it has the wanted version. It isn't used in place, because the next build of the
/// program would replace it.
Result CopyPack(const std::filesystem::path& path, const PackRequest::Wanted& wanted, const std::filesystem::path& unfinished,
    const std::filesystem::path& place)
{
    std::error_code error;
    const auto disk = std::filesystem::space(unfinished.parent_path(), error);
    if (error || disk.available < uintmax_t(http::keptFree) || !ReadPack(path, 0, wanted, {}).file)
        return {};
    std::filesystem::copy_file(path, unfinished, std::filesystem::copy_options::overwrite_existing, error);
    return error ? Result() : ReadPack(unfinished, 0, wanted, place);
}

}

std::shared_ptr<PackRequest> PackRequest::Of(std::shared_ptr<const PackFile> file)
{
    const auto request = std::make_shared<PackRequest>(nullptr, "memory", Wanted());
    request->TakeFile(std::move(file), "");
    return request;
}

std::shared_ptr<PackRequest> PackRequest::FromFile(World& world, std::string path, uint64_t offset, Wanted wanted)
{
    const auto request = std::make_shared<PackRequest>(&world, path, std::move(wanted));
    request->self_ = request;
    request->Read(std::move(path), offset, /*isDownload=*/false);
    return request;
}

std::shared_ptr<PackRequest> PackRequest::FromWeb(World& world, std::string address, Wanted wanted)
{
    const auto request = std::make_shared<PackRequest>(&world, std::move(address), std::move(wanted));
    request->self_ = request;
    request->isFromWeb_ = true;
    const BundleCache& cache = world.Get<BundleCache>();
    request->isFromCache_ = cache.Has(request->wanted_.name, request->wanted_.version);
    if (request->isFromCache_)
        request->Read(cache.PathOf(request->wanted_.name, request->wanted_.version), 0, /*isDownload=*/false);
    else
        request->LookBeside();
    return request;
}

/// Takes the pack from the cache of the first window or from the program's own folder if one of them has the wanted version, and downloads
/// it otherwise. That avoids traffic to the host, whose connection may be slow.
void PackRequest::LookBeside()
{
    const BundleCache& cache = world_->Get<BundleCache>();
    const auto first = cache.OfFirstWindow(wanted_.name, wanted_.version), beside = world_->Get<ProgramFiles>().Beside(wanted_.name);
    std::error_code none;
    if (wanted_.md5.empty() || !(std::filesystem::is_regular_file(first, none) || std::filesystem::is_regular_file(beside, none)))
        return Download();
    cache.MakeWay(wanted_.name, wanted_.version);
    world_->Get<Workers>().Run(
        [first, beside, wanted = wanted_, unfinished = cache.Unfinished(wanted_.name, wanted_.version),
            place = cache.PathOf(wanted_.name, wanted_.version)] {
            Result linked = LinkPack(first, wanted, place);
            return linked.file ? linked : CopyPack(beside, wanted, unfinished, place);
        },
        [self = self_](Result result) {
            const auto request = self.lock();
            if (request && result.file)
                request->TakeFile(std::move(result.file), "");
            else if (request)
                request->Download();
        });
}

/// Reads and checks a file on another thread. A good download is then moved to its place in the cache.
void PackRequest::Read(std::string path, uint64_t offset, bool isDownload)
{
    const auto place = isDownload ? world_->Get<BundleCache>().PathOf(wanted_.name, wanted_.version) : std::filesystem::path();
    world_->Get<Workers>().Run([=, wanted = wanted_] { return ReadPack(path, offset, wanted, place); },
        [self = self_](Result result) {
            if (const auto request = self.lock())
                request->TakeFile(std::move(result.file), std::move(result.error));
        });
}

/// Ends the request with this pack or error. If a cached file was damaged, tries another source instead.
void PackRequest::TakeFile(std::shared_ptr<const PackFile> file, std::string error)
{
    if (!file && isFromCache_) { // the cached file is damaged, so another source is tried
        isFromCache_ = false;
        world_->Get<BundleCache>().Drop(wanted_.name, wanted_.version);
        return LookBeside();
    }
    file_ = std::move(file);
    error_ = std::move(error);
    isDone_ = true;
}

/// Begins the download, or continues an interrupted one.
void PackRequest::Download()
{
    constexpr int64_t longestList = 64 << 20; // limit in bytes for lists of packs, whose sizes are unknown
    world_->Get<BundleCache>().MakeWay(wanted_.name, wanted_.version);
    transfer_ = world_->Get<http::Client>().Send({ .address = address_,
        .file = world_->Get<BundleCache>().Unfinished(wanted_.name, wanted_.version),
        .isResumed = true,
        .most = wanted_.size > 0 ? wanted_.size : longestList,
        .seconds = 0 });
}

bool PackRequest::IsDone()
{
    if (isDone_ || !transfer_ || !transfer_->IsDone())
        return isDone_;
    const auto transfer = std::exchange(transfer_, nullptr);
    const http::Reply& reply = transfer->Answer();
    hasReply_ = reply.status != 0;
    if (reply.IsGood())
        Read(world_->Get<BundleCache>().Unfinished(wanted_.name, wanted_.version), 0, /*isDownload=*/true);
    else
        TakeFile(nullptr, reply.error.empty() ? fmt::format("HTTP status {}", reply.status) : reply.error);
    return isDone_;
}

float PackRequest::Progress() const { return isDone_ ? 1 : transfer_ ? transfer_->Progress() : hasReply_ ? 1 : 0; }

int64_t PackRequest::Received(int64_t size) const
{
    if (!transfer_)
        return int64_t(Progress() * double(size));
    const int64_t had = transfer_->Total() > 0 ? std::max<int64_t>(0, size - transfer_->Total()) : 0;
    return std::min(size, had + transfer_->Received());
}
