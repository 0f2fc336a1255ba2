#pragma once

#include "assets/packs/packfile.h"

#include "platform/fwd.h"
#include "platform/http/client.h"

/// Loads a pack into memory: from a file, from the cache, or by copying or downloading it into the cache first. Files are read and checked
/// on another thread. Destroying the request cancels it.
class PackRequest {
public:
    /// What is known about the pack. An empty `md5` and a `crc` of 0 aren't checked.
    struct Wanted {
        std::string name;
        std::string version; // the version under which the cache stores the pack
        uint32_t crc = 0;
        std::string md5;
        int64_t size = 0; // 0 if it is a list of packs
    };

    static std::shared_ptr<PackRequest> FromFile(World& world, std::string path, uint64_t offset, Wanted wanted);
    /// Takes a pack from the cache, or copies or downloads it there first.
    static std::shared_ptr<PackRequest> FromWeb(World& world, std::string address, Wanted wanted);
    /// Returns a completed request for a pack that is already in memory.
    static std::shared_ptr<PackRequest> Of(std::shared_ptr<const PackFile> file);

    PackRequest(World* world, std::string address, Wanted wanted)
        : world_(world)
        , address_(std::move(address))
        , wanted_(std::move(wanted))
    {
    }
    ~PackRequest()
    {
        if (transfer_)
            transfer_->Cancel();
    }

    /// Continues the work, and returns whether it is done. Must be called in every frame until then.
    bool IsDone();
    /// Returns the progress from 0 to 1.
    float Progress() const;
    /// Returns how many bytes of the pack are available, given its size. If an interrupted download was continued, its earlier part counts
    /// as well.
    int64_t Received(int64_t size) const;
    /// After the end: the pack, or the reason why it couldn't be loaded.
    const std::shared_ptr<const PackFile>& File() const { return file_; }
    const std::string& Error() const { return error_; }
    /// Returns whether the server replied to the download. If there is still no pack, the server has none or another version.
    bool HasReply() const { return hasReply_; }

    /// Returns the source of the pack for messages.
    std::string Address() const { return http::WithoutValues(address_); }
    bool IsFromWeb() const { return isFromWeb_; }

private:
    void Read(std::string path, uint64_t offset, bool isDownload);
    void TakeFile(std::shared_ptr<const PackFile> file, std::string error);
    void LookBeside();
    void Download();

    World* world_;
    std::string address_;
    Wanted wanted_;
    std::weak_ptr<PackRequest> self_; // lets the thread that reads the file deliver its result only if this request still exists
    std::shared_ptr<http::Transfer> transfer_;
    std::shared_ptr<const PackFile> file_;
    std::string error_;
    bool isDone_ = false, isFromWeb_ = false, isFromCache_ = false, hasReply_ = false;
};
