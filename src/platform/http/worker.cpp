#include "platform/http/worker.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstring>
#include <fstream>

namespace http {

namespace {

constexpr size_t largestBody = 256 << 20; // limit for a reply in memory; longer ones must be downloaded to a file
constexpr std::chrono::milliseconds pause(100); // before a request is sent again that has brought no data

long Milliseconds(double seconds) { return static_cast<long>(seconds * 1000); }

/// Returns the hosts that are reached without a proxy. This machine is always one of them, because for a proxy, "localhost" is the proxy
/// itself.
std::string WithoutProxy()
{
    const char* more = std::getenv("no_proxy");
    return fmt::format("localhost,127.0.0.1,::1,{}", more ? more : "");
}

}

/// One request that is running or waiting, with its libcurl handle.
struct Client::Worker::Job {
    using Clock = std::chrono::steady_clock;

    Job(uint64_t number, Request request, std::shared_ptr<Transfer::Line> line)
        : number(number)
        , request(std::move(request))
        , line(std::move(line))
    {
    }
    ~Job()
    {
        curl_slist_free_all(headers);
        curl_easy_cleanup(handle);
    }

    void Prepare();
    bool IsDownload() const { return !request.file.empty(); }
    /// Opens the file of a download. Returns an empty text, or why the file can't be written.
    std::string OpenFile(bool goesOn);
    bool LeavesRoom() const;
    bool Take(std::string_view data);
    Reply Finish(int result);
    Values Cookies() const;
    int Status() const;
    /// Returns whether a resumed download was complete already. In this case the server refuses the range that begins after the last byte.
    bool HadEverything() const;
    /// Returns whether the connection was interrupted and the request shall be sent again. Then it also updates `reached`, `secondsInVain`
    /// and `next`.
    bool WasCutOff(int result);

    template <class Value>
    void Set(CURLoption option, Value value)
    {
        curl_easy_setopt(handle, option, value);
    }

    uint64_t number;
    Request request;
    std::shared_ptr<Transfer::Line> line;
    Reply reply;
    std::ofstream file;
    int64_t had = 0, size = 0; // size of the file in bytes, before this request and now
    uintmax_t reached = 0; // the largest size of the file so far
    double secondsInVain = 0; // seconds of trying since the file last grew
    Clock::time_point begun, next; // when this try began, and the earliest time for the next one
    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    char reason[CURL_ERROR_SIZE] = {};
};

/// Sets up curl's handle for this request.
void Client::Worker::Job::Prepare()
{
    handle = curl_easy_init();
    Set(CURLOPT_URL, request.address.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    // An encrypted request must not be redirected to an unencrypted address.
    Set(CURLOPT_REDIR_PROTOCOLS_STR, request.address.starts_with("http:") ? "http,https" : "https");
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, 5L);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_NOPROXY, WithoutProxy().c_str());
    Set(CURLOPT_ERRORBUFFER, reason);
    Set(CURLOPT_CONNECTTIMEOUT_MS, Milliseconds(request.connectSeconds));
    Set(CURLOPT_TIMEOUT_MS, Milliseconds(request.seconds));
    Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    Set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(request.idleSeconds));
    // The server may have closed the connection and the packet that says so may be lost. Keepalive packets make the server send it again.
    Set(CURLOPT_TCP_KEEPALIVE, 1L);
    Set(CURLOPT_TCP_KEEPIDLE, 2L);
    Set(CURLOPT_TCP_KEEPINTVL, 2L);
    for (const std::string& header : request.headers)
        headers = curl_slist_append(headers, header.c_str());
    Set(CURLOPT_HTTPHEADER, headers);
    if (!request.post.empty()) {
        Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.post.size()));
        Set(CURLOPT_POSTFIELDS, request.post.c_str());
    }
    if (!request.range.empty())
        Set(CURLOPT_RANGE, request.range.c_str());
    std::error_code none;
    if (!request.file.empty() && request.isResumed && std::filesystem::exists(request.file, none)) {
        had = static_cast<int64_t>(std::filesystem::file_size(request.file, none));
        if (had > 0) // CURLOPT_RESUME_FROM would fail if the server ignores the range and sends the whole file
            Set(CURLOPT_RANGE, fmt::format("{}-", had).c_str());
    }
    Set(CURLOPT_WRITEDATA, this);
    Set(
        CURLOPT_WRITEFUNCTION, +[](char* data, size_t size, size_t count, void* job) {
            return static_cast<Job*>(job)->Take({ data, size * count }) ? size * count : 0;
        });
    Set(CURLOPT_NOPROGRESS, 0L);
    Set(CURLOPT_XFERINFODATA, this);
    Set(
        CURLOPT_XFERINFOFUNCTION, +[](void* job, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
            auto& line = *static_cast<Job*>(job)->line;
            if (total > 0 || line.total == 0) { // a resumed download keeps its progress until the server replies
                line.received = now;
                line.total = total;
            }
            return line.isCancelled ? 1 : 0;
        });
}

int Client::Worker::Job::Status() const
{
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int>(status);
}

/// Returns whether a resumed download was complete already. In this case the server refuses the range that begins after the last byte.
bool Client::Worker::Job::HadEverything() const
{
    curl_header* header = nullptr;
    // 416: the range can't be satisfied
    return had > 0 && Status() == 416
        && curl_easy_header(handle, "Content-Range", /*index=*/0, CURLH_HEADER, /*request=*/-1, &header) == CURLHE_OK
        && std::string_view(header->value).ends_with(fmt::format("/{}", had));
}

/// Returns whether to send the request again, as browsers do: a flooded server closes most connections without an answer. Downloads
/// continue as long as the file grows now and then. If the server answers but sends no data, the download is given up sooner.
bool Client::Worker::Job::WasCutOff(int result)
{
    constexpr std::array<int, 4> cuts { CURLE_PARTIAL_FILE, CURLE_GOT_NOTHING, CURLE_SEND_ERROR, CURLE_RECV_ERROR };
    const bool isCut = std::ranges::find(cuts, result) != cuts.end();
    const bool canAskAgain = IsDownload() ? request.isResumed : request.post.empty() && Status() == 0;
    if (!isCut || !canAskAgain || line->isCancelled)
        return false;
    file.close();
    std::error_code none;
    const uintmax_t size = std::filesystem::exists(request.file, none) ? std::filesystem::file_size(request.file, none) : 0;
    const auto now = Clock::now();
    if (size > reached) {
        reached = size;
        secondsInVain = 0;
        return true;
    }
    constexpr int mostAnswers = 5;
    constexpr double longest = 5; // seconds; kept short, because the player is waiting
    next = now + pause;
    secondsInVain += Status() != 0 ? request.idleSeconds / mostAnswers : std::chrono::duration<double>(next - begun).count();
    return secondsInVain < (IsDownload() ? request.idleSeconds : std::min(longest, request.seconds));
}

/// Returns whether the disk has more free space than must stay free. If that is unknown, the download may continue.
bool Client::Worker::Job::LeavesRoom() const
{
    std::error_code unknown;
    const auto disk = std::filesystem::space(std::filesystem::absolute(request.file, unknown).parent_path(), unknown);
    return unknown || disk.available >= uintmax_t(keptFree);
}

std::string Client::Worker::Job::OpenFile(bool goesOn)
{
    std::error_code error;
    if (request.file.has_parent_path())
        std::filesystem::create_directories(request.file.parent_path(), error);
    if (!LeavesRoom())
        return "the disk is almost full";
    file.open(request.file, std::ios::binary | (goesOn ? std::ios::app : std::ios::trunc));
    size = goesOn ? had : 0;
    return file ? "" : fmt::format("cannot write {}: {}", request.file.string(), std::strerror(errno));
}

/// Called for each part of a reply that arrives. Returns false to stop the transfer.
bool Client::Worker::Job::Take(std::string_view data)
{
    if (line->isCancelled)
        return false; // must not write any more, because a new request may already write the same file
    if (!IsDownload() || Status() >= 400) { // error pages aren't written to the file
        if (reply.body.size() + data.size() > largestBody)
            reply.error = "the reply is too long";
        else
            reply.body += data;
        return reply.error.empty();
    }
    if (!file.is_open())
        reply.error = OpenFile(Status() == 206); // 206: the server sends only the missing part
    constexpr int64_t part = 8 << 20; // the free space is checked again after each 8 MB
    const int64_t before = std::exchange(size, size + int64_t(data.size()));
    if (reply.error.empty() && size / part != before / part && !LeavesRoom())
        reply.error = "the disk is almost full";
    if (reply.error.empty() && size > request.most) {
        reply.error = fmt::format("{} is longer than it should be", request.file.string());
        reply.status = Status(); // the status shows the caller that the server has answered, so its list of files may be outdated
        std::error_code ignored;
        std::filesystem::remove(request.file, ignored);
    }
    if (reply.error.empty() && !file.write(data.data(), static_cast<std::streamsize>(data.size())).flush())
        reply.error = fmt::format("cannot write {}: {}", request.file.string(), std::strerror(errno));
    return reply.error.empty();
}

/// Returns the cookies that the server sets.
Values Client::Worker::Job::Cookies() const
{
    Values cookies;
    curl_header* header = nullptr;
    for (size_t i = 0; curl_easy_header(handle, "Set-Cookie", i, CURLH_HEADER, -1, &header) == CURLHE_OK; ++i) {
        const Values cookie = ReadCookies(header->value); // the first value is the cookie, the others are its attributes
        if (!cookie.empty())
            cookies.push_back(cookie.front());
    }
    return cookies;
}

/// Completes the reply when the transfer has ended. `result` is libcurl's error code.
Reply Client::Worker::Job::Finish(int result)
{
    reply.cookies = Cookies();
    if (result == CURLE_OK && HadEverything())
        return { .status = 206 }; // the file was complete before
    if (result == CURLE_OK)
        reply.status = Status();
    else if (reply.error.empty())
        reply.error = *reason ? reason : curl_easy_strerror(static_cast<CURLcode>(result));
    const bool isEmptyFile = result == CURLE_OK && reply.status < 300 && !request.file.empty() && !file.is_open(); // Take wasn't called
    if (isEmptyFile)
        reply.error = OpenFile(reply.status == 206);
    file.close();
    // the partial file is longer than the server's, so it isn't part of it; delete it, and the next download starts anew
    if (had > 0 && reply.status == 416) {
        std::error_code none;
        std::filesystem::remove(request.file, none);
    }
    return std::move(reply);
}

Client::Worker::Worker(Finished finished)
    : finished_(std::move(finished))
{
    static const bool isReady = curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
    if (!isReady)
        throw std::runtime_error("libcurl does not start");
    multi_ = curl_multi_init();
    thread_ = std::thread([this] { Run(); });
}

Client::Worker::~Worker()
{
    {
        const std::scoped_lock lock(mutex_);
        isEnding_ = true;
    }
    curl_multi_wakeup(multi_);
    thread_.join();
    for (const auto& [handle, job] : jobs_)
        curl_multi_remove_handle(multi_, handle);
    jobs_.clear();
    curl_multi_cleanup(multi_);
}

void Client::Worker::Add(uint64_t number, Request request, std::shared_ptr<Transfer::Line> line)
{
    {
        const std::scoped_lock lock(mutex_);
        added_.push_back(std::make_unique<Job>(number, std::move(request), std::move(line)));
    }
    curl_multi_wakeup(multi_);
}

/// The main function of the thread: runs the transfers until the client is destroyed.
void Client::Worker::Run()
{
    for (;;) {
        {
            const std::scoped_lock lock(mutex_);
            if (isEnding_)
                return;
        }
        TakeNew();
        int running = 0, left = 0;
        curl_multi_perform(multi_, &running);
        while (const CURLMsg* message = curl_multi_info_read(multi_, &left))
            if (message->msg == CURLMSG_DONE)
                End(message->easy_handle, message->data.result);
        BeginWaiting();
        curl_multi_poll(multi_, nullptr, 0, waiting_.empty() ? 1000 : int(pause.count()), nullptr);
    }
}

/// Takes over the requests that the game's thread has added.
void Client::Worker::TakeNew()
{
    {
        const std::scoped_lock lock(mutex_);
        std::ranges::move(added_, std::back_inserter(waiting_));
        added_.clear();
    }
    BeginWaiting();
}

/// Starts waiting requests. An update requests hundreds of files, but servers cut off clients with many connections, so only a few
/// downloads run at once. Other requests start immediately. Several devices may share the connections that a server allows, so End adjusts
/// the number of downloads for this device.
void Client::Worker::BeginWaiting()
{
    ptrdiff_t downloads = std::ranges::count_if(jobs_, [](const auto& each) { return each.second->IsDownload(); });
    const auto now = Job::Clock::now();
    std::vector<std::unique_ptr<Job>> later;
    for (auto& job : std::exchange(waiting_, {})) {
        if (job->next > now || (job->IsDownload() && ++downloads > mostDownloads_)) {
            later.push_back(std::move(job));
            continue;
        }
        job->begun = now;
        job->Prepare();
        CURL* handle = job->handle;
        jobs_[handle] = std::move(job);
        curl_multi_add_handle(multi_, handle);
    }
    waiting_ = std::move(later);
}

/// Called when a transfer has ended. If the connection was interrupted, the request is sent again later.
void Client::Worker::End(CURL* handle, int result)
{
    curl_multi_remove_handle(multi_, handle);
    const auto job = std::move(jobs_.extract(handle).mapped());
    if (job->WasCutOff(result)) {
        if (job->IsDownload()) // the line may be too slow for so many downloads at once
            mostDownloads_ = std::max<ptrdiff_t>(1, mostDownloads_ / 2);
        auto again = std::make_unique<Job>(job->number, std::move(job->request), job->line);
        again->reached = job->reached;
        again->secondsInVain = job->secondsInVain;
        again->next = job->next; // the time of the next attempt
        waiting_.insert(waiting_.begin(), std::move(again));
        return;
    }
    if (job->IsDownload() && result == CURLE_OK)
        mostDownloads_ = std::min(mostAtOnce, mostDownloads_ + 1);
    finished_(job->number, job->Finish(result));
}

}
