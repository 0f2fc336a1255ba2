#pragma once

#include "assets/packs/packfile.h"

#include "platform/fwd.h"
#include "platform/http/client.h"

/// A pack on its way into memory: read from a file, or taken from the cache, or else copied or downloaded into it. Files are read
/// and checked on another thread. Letting go of it ends the work.
class PackRequest {
public:
    /// What its maker knows of a pack. Empty digests and a `crc` of 0 are not checked.
    struct Wanted {
        std::string name;
        std::string version; // the cache keeps it under this one
        uint32_t crc = 0;
        std::string md5;
        int64_t size = 0; // 0 for a list of packs
    };

    static std::shared_ptr<PackRequest> FromFile(World& world, std::string path, uint64_t offset, Wanted wanted);
    static std::shared_ptr<PackRequest> FromWeb(World& world, std::string address, Wanted wanted);
    /// One that is in memory already.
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

    /// Continues the work, and returns whether it is done. Must be called until then.
    bool IsDone();
    /// 0 to 1.
    float Progress() const;
    /// Of a pack of that many bytes, those that are here. A download that goes on counts what it had.
    int64_t Received(int64_t size) const;
    /// When it is done: the pack, or why there is none.
    const std::shared_ptr<const PackFile>& File() const { return file_; }
    const std::string& Error() const { return error_; }
    /// Returns whether the server replied to the download. If there is no pack all the same, it is missing there or another version.
    bool HasReply() const { return hasReply_; }

    /// Where it comes from, for messages.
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
    std::weak_ptr<PackRequest> self_; // for the other thread's answer
    std::shared_ptr<http::Transfer> transfer_;
    std::shared_ptr<const PackFile> file_;
    std::string error_;
    bool isDone_ = false, isFromWeb_ = false, isFromCache_ = false, hasReply_ = false;
};
