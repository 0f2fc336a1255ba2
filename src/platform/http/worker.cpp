#include "platform/http/worker.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <array>
#include <chrono>
#include <cstring>
#include <fstream>

namespace http {

namespace {

constexpr size_t largestBody = 256 << 20; // more belongs into a file
constexpr std::chrono::milliseconds pause(100); // before the next try, after one that has brought nothing

long Milliseconds(double seconds) { return static_cast<long>(seconds * 1000); }

/// Requests to this machine never go through a proxy; it would not know which machine is meant.
std::string WithoutProxy()
{
    const char* more = std::getenv("no_proxy");
    return fmt::format("localhost,127.0.0.1,::1,{}", more ? more : "");
}

}

/// One request on its way, with its libcurl handle.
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
    /// Empty, or why the download cannot be written.
    std::string OpenFile(bool goesOn);
    bool LeavesRoom() const;
    bool Take(std::string_view data);
    Reply Finish(int result);
    Values Cookies() const;
    int Status() const;
    /// Whether the file was complete already. The server tells so by refusing to send what follows its last byte.
    bool HadEverything() const;
    /// Whether it was cut off, and is worth another try. Then `reached`, `secondsInVain` and `next` are up to date.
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
    int64_t had = 0, size = 0; // of the file: before, and now
    uintmax_t reached = 0; // the largest size of the file so far
    double secondsInVain = 0; // of trying, since the file last grew
    Clock::time_point begun, next; // when this try began, and when another one makes sense
    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    char reason[CURL_ERROR_SIZE] = {};
};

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
    // If the server has closed the connection, the packet that says so may have got lost. Keepalive packets make it answer again.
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
        if (had > 0) // libcurl's own way to resume fails where a server sends everything again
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

bool Client::Worker::Job::HadEverything() const
{
    curl_header* header = nullptr;
    return had > 0 && Status() == 416 && curl_easy_header(handle, "Content-Range", 0, CURLH_HEADER, -1, &header) == CURLHE_OK
        && std::string_view(header->value).ends_with(fmt::format("/{}", had));
}

/// A server that is flooded with requests cuts off most of them without an answer. So those are sent again, as browsers do. Downloads go
/// on as long as the file grows now and then. A server that answers but sends no data is given up sooner.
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
    constexpr double longest = 5; // seconds; a player waits for the answer
    next = now + pause;
    secondsInVain += Status() != 0 ? request.idleSeconds / mostAnswers : std::chrono::duration<double>(next - begun).count();
    return secondsInVain < (IsDownload() ? request.idleSeconds : std::min(longest, request.seconds));
}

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

bool Client::Worker::Job::Take(std::string_view data)
{
    if (line->isCancelled)
        return false; // another request may write the same file by now
    if (!IsDownload() || Status() >= 400) {
        if (reply.body.size() + data.size() > largestBody)
            reply.error = "the reply is too long";
        else
            reply.body += data;
        return reply.error.empty();
    }
    if (!file.is_open())
        reply.error = OpenFile(Status() == 206);
    constexpr int64_t part = 8 << 20;
    const int64_t before = std::exchange(size, size + int64_t(data.size()));
    if (reply.error.empty() && size / part != before / part && !LeavesRoom())
        reply.error = "the disk is almost full";
    if (reply.error.empty() && size > request.most) {
        reply.error = fmt::format("{} is longer than it should be", request.file.string());
        reply.status = Status(); // the server has answered: whoever asked may need newer lists
        std::error_code ignored;
        std::filesystem::remove(request.file, ignored);
    }
    if (reply.error.empty() && !file.write(data.data(), static_cast<std::streamsize>(data.size())).flush())
        reply.error = fmt::format("cannot write {}: {}", request.file.string(), std::strerror(errno));
    return reply.error.empty();
}

Values Client::Worker::Job::Cookies() const
{
    Values cookies;
    curl_header* header = nullptr;
    for (size_t i = 0; curl_easy_header(handle, "Set-Cookie", i, CURLH_HEADER, -1, &header) == CURLHE_OK; ++i) {
        const Values cookie = ReadCookies(header->value); // what follows the first one are its attributes
        if (!cookie.empty())
            cookies.push_back(cookie.front());
    }
    return cookies;
}

Reply Client::Worker::Job::Finish(int result)
{
    reply.cookies = Cookies();
    if (result == CURLE_OK && HadEverything())
        return { .status = 206 };
    if (result == CURLE_OK)
        reply.status = Status();
    else if (reply.error.empty())
        reply.error = *reason ? reason : curl_easy_strerror(static_cast<CURLcode>(result));
    const bool isEmptyFile = result == CURLE_OK && reply.status < 300 && !request.file.empty() && !file.is_open();
    if (isEmptyFile)
        reply.error = OpenFile(reply.status == 206);
    file.close();
    if (had > 0 && reply.status == 416) { // the partial file is longer than the server's, so it is another one: the next try begins anew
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

void Client::Worker::TakeNew()
{
    {
        const std::scoped_lock lock(mutex_);
        std::ranges::move(added_, std::back_inserter(waiting_));
        added_.clear();
    }
    BeginWaiting();
}

/// An update asks for hundreds of files, but servers cut off whoever holds many connections. So downloads wait for each other, and nothing
/// else waits for them. Several devices may share what a server allows: `End` finds out how many connections are left for this one.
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

void Client::Worker::End(CURL* handle, int result)
{
    curl_multi_remove_handle(multi_, handle);
    const auto job = std::move(jobs_.extract(handle).mapped());
    if (job->WasCutOff(result)) {
        if (job->IsDownload())
            mostDownloads_ = std::max<ptrdiff_t>(1, mostDownloads_ / 2);
        auto next = std::make_unique<Job>(job->number, std::move(job->request), job->line);
        next->reached = job->reached;
        next->secondsInVain = job->secondsInVain;
        next->next = job->next;
        waiting_.insert(waiting_.begin(), std::move(next));
        return;
    }
    if (job->IsDownload() && result == CURLE_OK)
        mostDownloads_ = std::min(mostAtOnce, mostDownloads_ + 1);
    finished_(job->number, job->Finish(result));
}

}
