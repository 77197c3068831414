/*
 * Carries out web requests with libcurl on one thread of its own and hands the responses back
 * through the main queue. `Start` refuses malformed calls, lets `answer` reply in place of the net
 * if it wants to, and otherwise gives the transfer to the loop. There curl feeds the body to
 * `Take`, which keeps it in memory or writes it to a file, and `Finish` lets go of the handle
 * before `Deliver` posts the response. An abort sets a flag, closes the file and wakes the loop,
 * which ends the transfer. Names are looked up on detached threads, whose results a frame step
 * collects.
 */
#include "engine/net/web.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <netdb.h>

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <mutex>
#include <thread>

#include "engine/core/format.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/main_queue.h"
#include "engine/text/query.h"
#include "engine/text/text.h"

namespace engine {

namespace {

/// Bytes a second: whoever waits for less is better told that it fails. Files are longer than answers.
constexpr long kSlowestAnswer = 200, kSlowestFile = 10'000;
// What HTTP allows in a header's name.
constexpr std::string_view kHeaderLetters =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789!#$%&'*+-.^_`|~";
constexpr long kMostRedirects = 10;
constexpr long kMostConnectionsToAHost = 12;
/// Since its last use. Servers keep a connection for longer.
constexpr long kFreshSeconds = 2;

bool BeginsAlike(std::string_view text, std::string_view start) {
    return text::EqualsIgnoringCase(text.substr(0, start.size()), start);
}

/// Blanks and letters beyond ASCII behind the host, as people write them.
std::string Encoded(const std::string& address) {
    const size_t host = address.find("://");
    const size_t path = host == address.npos ? 0 : std::min(address.find_first_of("/?#", host + 3), address.size());
    std::string encoded = address.substr(0, path);
    for (const char c : std::string_view(address).substr(path)) {
        // A letter beyond ASCII is encoded byte by byte, so one of two bytes in UTF-8 becomes two
        // escapes. A percent sign stays, which keeps an address that is already encoded from being
        // encoded twice.
        const bool isPlain = c != ' ' && uint8_t(c) < 0x80;
        encoded += isPlain ? std::string(1, c) : text::PercentEncode({&c, 1});
    }
    return encoded;
}

/// Why a request must not go out; empty when it may.
std::string Refusal(const WebCall& call) {
    if (!BeginsAlike(call.address, "http://") && !BeginsAlike(call.address, "https://") &&
        !BeginsAlike(call.address, "file:"))
        return "only http, https and file addresses can be asked for";
    // The cast matters where char is signed: bytes beyond ASCII would else be negative and count
    // as control characters.
    if (std::ranges::any_of(call.address, [](char c) { return uint8_t(c) < ' ' || c == 0x7F; }))
        return "the address holds a control character";
    for (const auto& [name, value] : call.headers) {
        if (name.empty() || name.find_first_not_of(kHeaderLetters) != name.npos) return "a header's name is malformed";
        // The length is given because the set holds a null character, at which it would else end.
        // A line break in a value would begin another header.
        if (value.find_first_of(std::string_view("\r\n\0", 3)) != value.npos)
            return Format("the header {} holds a line break", name);
    }
    return {};
}

/// For the log: without what may be secret, and on one line.
std::string Shown(const std::string& address) {
    std::string shown = address.substr(0, address.find_first_of("?#"));
    const size_t host = shown.find("://");
    if (host != shown.npos)
        if (const size_t name = shown.substr(0, shown.find('/', host + 3)).rfind('@');
            name != shown.npos && name > host)
            shown.erase(host + 3, name + 1 - (host + 3));
    std::erase_if(shown, [](char c) { return uint8_t(c) < ' '; });
    return shown;
}

/// The number at which a part of a file begins, from "bytes 100-199/200".
std::optional<int64_t> StartOf(std::string_view contentRange) {
    if (!BeginsAlike(contentRange, "bytes ")) return std::nullopt;
    contentRange.remove_prefix(6);
    int64_t start = 0;
    const auto [end, error] = std::from_chars(contentRange.data(), contentRange.data() + contentRange.size(), start);
    return error == std::errc() ? std::optional(start) : std::nullopt;
}

}  // namespace

// Takes the first header of that name, in whatever case. The view points into this response and
// lasts no longer than its headers; a missing header looks like an empty one.
std::string_view WebResponse::Header(std::string_view name) const {
    for (const auto& [key, value] : headers)
        if (text::EqualsIgnoringCase(key, name)) return value;
    return {};
}

/// A request's state. The thread of the net owns what has no lock and is no atomic, until it posts the response.
struct WebRequest::Transfer {
    WebCall call;
    // In seconds. A `timeout` of 0 sets no limit for the whole request.
    double timeout = 0, connectTimeout = 0, silenceTimeout = 0;
    // Where the body goes; empty keeps it in the response.
    std::string path;
    // How much of the file is there already, when a download goes on from an earlier one.
    int64_t from = 0;
    int64_t most = Web::kUsualAnswer;
    bool connectsOnly = false;

    TaskSource<WebResponse> done;
    // Written while the request runs and read from outside at the same time. `total` is -1 until
    // the length is known, and both it and `received` include the part of a file that was there
    // before.
    std::atomic<int64_t> received = 0, total = -1, sent = 0;
    std::atomic<bool> aborted = false;
    // Weak, as the loop holds its transfers itself and a request may be kept for longer than the
    // loop lives.
    std::weak_ptr<Web::Loop> loop;

    WebResponse response;
    double connectMilliseconds = 0;
    CURL* easy = nullptr;
    // Curl keeps no copy of this list, so it is freed only after the handle.
    curl_slist* headerList = nullptr;
    /// How many times the body went out.
    long posts = 0;
    char errorText[CURL_ERROR_SIZE] = {};

    /// Guards the file, which an abort closes from outside.
    std::mutex fileMutex;
    std::FILE* file = nullptr;

    ~Transfer() { CloseFile(); }

    // The page that comes with a 404, for example, must not replace the file; it ends up in the
    // response's body.
    bool GoesToFile(int status) const { return !path.empty() && status < 300; }

    /// Gives false when it can't go on; `response.error` then says why, unless it was aborted.
    bool Take(int status, std::string_view bytes) {
        const bool goesToFile = GoesToFile(status);
        // A refusal's text is an answer as any other.
        const int64_t allowed = path.empty() || goesToFile ? most : Web::kUsualAnswer;
        // With 900 bytes there and 1000 allowed, 100 more are taken and 101 end the request before
        // any of them is stored.
        if ((goesToFile ? received.load() : int64_t(response.body.size())) + int64_t(bytes.size()) > allowed) {
            response.error = "the server sends more than there is";
            return false;
        }
        if (!goesToFile) {
            response.body += bytes;
        } else {
            const std::lock_guard lock(fileMutex);
            // `Abort` sets the flag before it takes the lock to close the file. Looking at it
            // under the same lock keeps a late piece from opening the file again.
            if (aborted || (!file && !OpenFile(status))) return false;
            if (std::fwrite(bytes.data(), 1, bytes.size(), file) != bytes.size()) {
                response.error = Format("can't write {}: {}", path, std::strerror(errno));
                return false;
            }
        }
        received += int64_t(bytes.size());
        return true;
    }

    // Called with `fileMutex` held, when the first piece arrives. A server that ignores the wish
    // for a part answers 200 with the whole file, which is then written anew from its beginning.
    bool OpenFile(int status) {
        std::error_code error;
        // A file address knows no status for a part.
        const bool isPart = from > 0 && (status == 206 || BeginsAlike(call.address, "file:"));
        if (isPart) {
            if (status == 206 && StartOf(response.Header("Content-Range")) != from) {
                response.error = "the server sent another part of the file than was asked for";
                return false;
            }
            // Appending to a shorter file would join pieces that don't belong together.
            if (const auto size = std::filesystem::file_size(path, error); error || size < uint64_t(from)) {
                response.error = Format("{} is shorter than what a download can go on from", path);
                return false;
            }
            // What lies beyond the starting point is cut off, since the file is opened for
            // appending: of 1500 bytes with `from` at 1000, the last 500 go and come again.
            std::filesystem::resize_file(path, uint64_t(from), error);
            received = from;
        } else {
            const auto folder = std::filesystem::path(path).parent_path();
            if (!folder.empty()) std::filesystem::create_directories(folder, error);
        }
        file = error ? nullptr : std::fopen(path.c_str(), isPart ? "ab" : "wb");
        if (!file) response.error = Format("can't write {}: {}", path, error ? error.message() : std::strerror(errno));
        return file != nullptr;
    }

    /// False when not all of it could be written.
    bool CloseFile() {
        const std::lock_guard lock(fileMutex);
        // The exchange makes a second call do nothing. Closing writes out what is still buffered,
        // so a full disk may show only here.
        return !file || std::fclose(std::exchange(file, nullptr)) == 0;
    }

    void FinishFile() {
        // The file is left as it is after an error, so that a later download can go on from it.
        if (!response.error.empty() || !GoesToFile(response.status)) return;
        // An empty body never came by.
        if (!Take(response.status, {})) {
            // `Take` fails without giving a reason only after an abort.
            if (response.error.empty()) response.error = "aborted";
            return;
        }
        if (!CloseFile()) response.error = Format("can't write {}: {}", path, std::strerror(errno));
    }

    static void Deliver(const std::shared_ptr<Transfer>& transfer) {
        // A failed request keeps nothing but its error, so nobody takes half a body for an answer.
        if (!transfer->response.error.empty()) transfer->response = {.error = std::move(transfer->response.error)};
        // From here on the response belongs to the main queue's side, and the loop must not touch
        // it. The lambda keeps the transfer alive until then.
        MainQueue::Post([transfer] {
            const std::string& error = transfer->response.error;
            if (!error.empty() && !transfer->aborted && !transfer->connectsOnly)
                Log::Warning("{} {}: {}", transfer->call.method, Shown(transfer->call.address), error);
            transfer->done.Finish(std::move(transfer->response));
        });
    }
};

// The base is set up before the member, so the transfer is still there when its task is taken.
WebRequest::WebRequest(std::shared_ptr<Transfer> transfer)
    : Task<WebResponse>(transfer->done.Task()), transfer_(std::move(transfer)) {}

int64_t WebRequest::BytesSoFar() const { return transfer_->received; }
int64_t WebRequest::BytesSent() const { return transfer_->sent; }
std::optional<int64_t> WebRequest::BytesTotal() const {
    const int64_t total = transfer_->total;
    return total < 0 ? std::nullopt : std::optional(total);
}

/// The thread that carries out all requests.
class Web::Loop {
public:
    using Transfer = WebRequest::Transfer;

    Loop() : multi_(curl_multi_init()) {
        curl_multi_setopt(multi_, CURLMOPT_MAX_HOST_CONNECTIONS, kMostConnectionsToAHost);
        thread_ = std::thread([this] { Run(); });
    }
    // The flag must be set before the wake, or the thread could go back to waiting. Only after the
    // join does nobody use the handle that is cleaned up.
    ~Loop() {
        ending_ = true;
        Wake();
        thread_.join();
        curl_multi_cleanup(multi_);
    }

    void Add(std::shared_ptr<Transfer> transfer) {
        // Counted before it is queued, so `IsBusy` has no gap between the two. `Finish` counts
        // down only after the response is posted.
        ++underWay_;
        {
            const std::lock_guard lock(mutex_);
            added_.push_back(std::move(transfer));
        }
        Wake();
    }
    // Curl allows this call from other threads. One that comes before the poll makes the next poll
    // return at once, so it isn't lost.
    void Wake() { curl_multi_wakeup(multi_); }
    bool IsBusy() const { return underWay_ > 0; }

private:
    // Each round takes in new transfers, ends aborted ones, lets curl work, finishes what is done
    // and then sleeps. The handles are used on this thread alone, which is why `Add` only queues.
    void Run() {
        while (!ending_) {
            std::vector<std::shared_ptr<Transfer>> added;
            {
                const std::lock_guard lock(mutex_);
                added.swap(added_);
            }
            for (auto& transfer : added) {
                SetUp(*transfer);
                curl_multi_add_handle(multi_, transfer->easy);
                active_.push_back(std::move(transfer));
            }
            // Backwards, because `Finish` erases from the list: what moves up has been looked at
            // already.
            for (size_t i = active_.size(); i-- > 0;)
                if (active_[i]->aborted) Finish(active_[i], CURLE_ABORTED_BY_CALLBACK);

            int count = 0;
            curl_multi_perform(multi_, &count);
            while (const CURLMsg* message = curl_multi_info_read(multi_, &count)) {
                // Copied, since the message doesn't outlive the removal of its handle in `Finish`.
                const CURLcode result = message->data.result;
                const auto isIt = [&](const auto& transfer) { return transfer->easy == message->easy_handle; };
                Finish(*std::ranges::find_if(active_, isIt), result);
            }
            // Returns when a connection has something to do, when curl has a timeout of its own to
            // see to, or on a wake; the minute is only the upper bound.
            curl_multi_poll(multi_, nullptr, 0, 60'000, nullptr);
        }
        // What is still under way at the end is dropped without a response.
        for (const auto& transfer : active_) Release(*transfer);
        active_.clear();
    }

    static void SetUp(Transfer& transfer) {
        CURL* const easy = transfer.easy = curl_easy_init();
        const WebCall& call = transfer.call;
        // At least 1, since 0 would mean curl's own default or no limit: 0.0004 seconds become 1
        // millisecond.
        const auto milliseconds = [](double seconds) { return std::max(1L, long(seconds * 1000)); };
        // Curl copies strings like this one, so the temporary may go. It doesn't copy the post's
        // body or the header list, which therefore live in the transfer.
        curl_easy_setopt(easy, CURLOPT_URL, Encoded(call.address).c_str());
        curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https,file");
        // Without file, so that a server can't lead a request on to a file of this machine.
        curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(easy, CURLOPT_MAXREDIRS, kMostRedirects);
        curl_easy_setopt(easy, CURLOPT_SSL_VERIFYPEER, 1L);
        curl_easy_setopt(easy, CURLOPT_SSL_VERIFYHOST, 2L);
        // Curl may else use signals for its timeouts, which don't go together with several
        // threads.
        curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
        // A name that is still being resolved must not hold up the other requests when this one is aborted.
        curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);
        curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT_MS, milliseconds(transfer.connectTimeout));
        if (transfer.timeout > 0) curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, milliseconds(transfer.timeout));
        // Ends a transfer that stays below this speed for the time set next, so a long download
        // may take as long as it likes while it moves.
        curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT, transfer.path.empty() ? kSlowestAnswer : kSlowestFile);
        curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, std::max(1L, long(transfer.silenceTimeout)));
        curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, transfer.errorText);
        curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &OnBody);
        curl_easy_setopt(easy, CURLOPT_WRITEDATA, &transfer);
        curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &OnHeader);
        curl_easy_setopt(easy, CURLOPT_HEADERDATA, &transfer);
        if (transfer.connectsOnly) {
            curl_easy_setopt(easy, CURLOPT_CONNECT_ONLY, 1L);
            // A connection that is open already would leave nothing to measure, and through a
            // proxy the time would be that of the way to the proxy. The empty name switches off
            // the proxies from the environment too.
            curl_easy_setopt(easy, CURLOPT_FRESH_CONNECT, 1L);
            curl_easy_setopt(easy, CURLOPT_PROXY, "");
        }
        if (call.method == "HEAD") curl_easy_setopt(easy, CURLOPT_NOBODY, 1L);
        if (call.method == "POST") {
            curl_easy_setopt(easy, CURLOPT_POST, 1L);
            // With the size given, a body may hold null bytes.
            curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(call.body.size()));
            curl_easy_setopt(easy, CURLOPT_POSTFIELDS, call.body.data());
            // Curl reports no progress unless this is switched off.
            curl_easy_setopt(easy, CURLOPT_NOPROGRESS, 0L);
            curl_easy_setopt(easy, CURLOPT_XFERINFOFUNCTION, &OnProgress);
            curl_easy_setopt(easy, CURLOPT_XFERINFODATA, &transfer);
            // When a kept connection dies, the library sends the request again by itself, though the server may have
            // taken it. One that is used all the time is unlikely to die, and is the only kind that a post goes over.
            curl_easy_setopt(easy, CURLOPT_MAXAGE_CONN, kFreshSeconds);
            curl_easy_setopt(easy, CURLOPT_PREREQFUNCTION, &OnPost);
            curl_easy_setopt(easy, CURLOPT_PREREQDATA, &transfer);
            // Else a large body waits for a word of the server that many never give.
            transfer.headerList = curl_slist_append(transfer.headerList, "Expect:");
        }
        // For a start of 1000 this asks for "1000-", all from byte 1000 to the end.
        if (transfer.from > 0) curl_easy_setopt(easy, CURLOPT_RANGE, Format("{}-", transfer.from).c_str());
        for (const auto& [name, value] : call.headers) {
            // Curl takes "Name:" without a value as the wish to leave that header out. The
            // semicolon makes it send an empty one.
            const std::string line = value.empty() ? name + ";" : name + ": " + value;
            transfer.headerList = curl_slist_append(transfer.headerList, line.c_str());
        }
        curl_easy_setopt(easy, CURLOPT_HTTPHEADER, transfer.headerList);
    }

    // A file address has no status of its own and counts as 200, so what follows can treat it as a
    // web answer that went well.
    static int StatusOf(const Transfer& transfer) {
        long status = 0;
        curl_easy_getinfo(transfer.easy, CURLINFO_RESPONSE_CODE, &status);
        return status == 0 && BeginsAlike(transfer.call.address, "file:") ? 200 : int(status);
    }

    /// Each redirect posts once more, to another address.
    static int OnPost(void* context, char*, char*, int, int) {
        Transfer& transfer = *static_cast<Transfer*>(context);
        long redirects = 0;
        curl_easy_getinfo(transfer.easy, CURLINFO_REDIRECT_COUNT, &redirects);
        // The first time, 0 posts against 0 redirects may go. A repeat without a redirect has 1
        // against 0 and is stopped; after one redirect it is 1 against 1, which may go again.
        if (transfer.posts++ <= redirects) return CURL_PREREQFUNC_OK;
        transfer.response.error = "the connection ended without an answer";
        return CURL_PREREQFUNC_ABORT;
    }

    static int OnProgress(void* context, curl_off_t, curl_off_t, curl_off_t, curl_off_t sent) {
        static_cast<Transfer*>(context)->sent = sent;
        // Anything but 0 would end the transfer.
        return 0;
    }

    static size_t OnHeader(char* data, size_t, size_t size, void* context) {
        auto& headers = static_cast<Transfer*>(context)->response.headers;
        // An exception must not pass through curl, which is C. Returning less than the size makes
        // curl end the transfer.
        try {
            const std::string_view line(data, size);
            const size_t colon = line.find(':');
            // Each reply on the way to the last one begins afresh.
            if (line.starts_with("HTTP/"))
                headers.clear();
            else if (colon != line.npos && colon > 0)
                headers.emplace_back(line.substr(0, colon), text::Trim(line.substr(colon + 1)));
            return size;
        } catch (...) {
            // The request then ends with an error.
            return 0;
        }
    }

    static size_t OnBody(char* data, size_t, size_t size, void* context) {
        Transfer& transfer = *static_cast<Transfer*>(context);
        // Of a file, the head alone comes this way too.
        if (transfer.call.method == "HEAD") return size;
        try {
            // Curl reports this as a failed write, but `Finish` keeps the reason that `Take` has
            // left.
            if (!transfer.Take(StatusOf(transfer), {data, size})) return 0;
        } catch (...) {
            // The request then ends with an error.
            return 0;
        }
        if (transfer.total < 0) {
            curl_off_t length = -1;
            curl_easy_getinfo(transfer.easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
            // The length counts only what this answer brings. With 1000 bytes there before, 500 to
            // come and a first piece of 100, `received` is 1100 by now, and the total is 500 +
            // 1100 - 100 = 1500.
            if (length >= 0) transfer.total = length + transfer.received - int64_t(size);
        }
        return size;
    }

    void Finish(const std::shared_ptr<Transfer>& finished, CURLcode result) {
        // A copy of its own: the reference may point into `active_`, where the entry is erased
        // below.
        const std::shared_ptr<Transfer> transfer = finished;
        WebResponse& response = transfer->response;
        // Comes first, as an abort can also show up as a failed write, which would be a misleading
        // reason.
        if (transfer->aborted) {
            response.error = "aborted";
        } else if (result != CURLE_OK) {
            // What the callbacks noted says more than curl's general words for a stopped transfer.
            if (response.error.empty())
                response.error = *transfer->errorText ? transfer->errorText : curl_easy_strerror(result);
        } else {
            response.status = StatusOf(*transfer);
            curl_off_t connected = 0, resolved = 0;
            curl_easy_getinfo(transfer->easy, CURLINFO_CONNECT_TIME_T, &connected);
            curl_easy_getinfo(transfer->easy, CURLINFO_NAMELOOKUP_TIME_T, &resolved);
            // Both times count from the start, in microseconds: 45,000 until connected less 15,000
            // for the name gives 30 milliseconds.
            transfer->connectMilliseconds = double(connected - resolved) / 1000;
            transfer->FinishFile();
        }
        // Has to come after the questions to the handle above, and before `Deliver`, which gives
        // the transfer away.
        Release(*transfer);
        std::erase(active_, transfer);
        Transfer::Deliver(transfer);
        --underWay_;
    }

    // The handle leaves the loop's set before it is destroyed, as curl demands. After a success
    // the file is closed already; here it is closed for those that failed.
    void Release(Transfer& transfer) {
        curl_multi_remove_handle(multi_, transfer.easy);
        curl_easy_cleanup(std::exchange(transfer.easy, nullptr));
        curl_slist_free_all(std::exchange(transfer.headerList, nullptr));
        transfer.CloseFile();
    }

    CURLM* const multi_;
    std::vector<std::shared_ptr<Transfer>> active_;
    std::mutex mutex_;
    std::vector<std::shared_ptr<Transfer>> added_;
    std::atomic<int> underWay_ = 0;
    std::atomic<bool> ending_ = false;
    // Declared last, so all that `Run` uses is there when the thread begins.
    std::thread thread_;
};

// May be called from another thread than the net's. Once it returns nothing more is written to the
// file, though the request itself ends a little later, when the loop sees the flag.
void WebRequest::Abort() const {
    transfer_->aborted = true;
    transfer_->CloseFile();
    if (const auto loop = transfer_->loop.lock()) loop->Wake();
}

struct Web::Lookup {
    /// What the thread works on. It may outlast the application, so it touches nothing else.
    struct Search {
        std::string host;
        std::vector<std::string> addresses;
        std::atomic<bool> isDone = false;
        void Run();
    };
    // Shared with the thread, which may still be at work when the lookup is gone.
    std::shared_ptr<Search> search;
    TaskSource<std::vector<std::string>> done;
};

void Web::Lookup::Search::Run() {
    addrinfo* found = nullptr;
    addrinfo hints{};
    // Without a type of socket the system would list each address once for every type.
    hints.ai_socktype = SOCK_STREAM;
    if (!host.empty() && getaddrinfo(host.c_str(), nullptr, &hints, &found) == 0) {
        for (const addrinfo* info = found; info; info = info->ai_next) {
            char text[NI_MAXHOST];
            // Asks for the address in digits, so no name server is troubled again.
            if (getnameinfo(info->ai_addr, info->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0)
                addresses.emplace_back(text);
        }
        freeaddrinfo(found);
    }
    // Set last: whoever sees it may read the addresses, which the thread doesn't touch any more. A
    // failed search is done too, with an empty list.
    isDone = true;
}

Web::Web() { curl_global_init(CURL_GLOBAL_DEFAULT); }
Web::~Web() = default;

void Web::Begin() {
    loop_ = std::make_shared<Loop>();
    FrameSteps::Add(FramePhase::Finished, Bind<&Web::FinishLookups>(this));
    FrameSteps::Add(FramePhase::End, Bind<&Web::End>(this));
}

void Web::End() { loop_.reset(); }
bool Web::IsBusy() const { return loop_ && loop_->IsBusy(); }

WebRequest Web::Start(std::shared_ptr<WebRequest::Transfer> transfer) {
    // An attempt that does nothing but connect may use its whole time for that.
    transfer->connectTimeout = transfer->connectsOnly ? transfer->timeout : connectTimeout;
    transfer->silenceTimeout = silenceTimeout;
    transfer->loop = loop_;
    // Made before the transfer is moved on to the loop, and returned even for a refused call,
    // whose error then comes the usual way.
    WebRequest request(transfer);
    transfer->response.error = Refusal(transfer->call);
    std::optional<WebResponse> given;
    // May give nothing, and then the request goes out to the net.
    if (transfer->response.error.empty() && answer) given = answer(transfer->call);
    if (given) {
        // Taken out of the response and put in through `Take`, so that limits and files work as
        // they do for the net. Left in, it would be counted and stored twice.
        const std::string body = std::exchange(given->body, {});
        transfer->response = std::move(*given);
        transfer->total = int64_t(body.size());
        if (transfer->response.error.empty() && transfer->Take(transfer->response.status, body)) transfer->FinishFile();
    }
    if (given || !transfer->response.error.empty())
        WebRequest::Transfer::Deliver(transfer);
    else if (loop_)
        loop_->Add(std::move(transfer));
    return request;
}

WebRequest Web::Get(std::string address, WebHeaders headers, double timeout, int64_t most) {
    // An empty path keeps the body in memory.
    return Download(std::move(address), {}, 0, std::move(headers), timeout, most);
}

WebRequest Web::Head(std::string address, WebHeaders headers, double timeout) {
    auto transfer = std::make_shared<WebRequest::Transfer>();
    transfer->call = {"HEAD", std::move(address), std::move(headers), {}};
    transfer->timeout = timeout;
    return Start(std::move(transfer));
}

WebRequest Web::Post(std::string address, std::string bytes, WebHeaders headers, double timeout) {
    const auto isType = [](const auto& header) { return text::EqualsIgnoringCase(header.first, "Content-Type"); };
    // Curl would else call the bytes a form.
    if (std::ranges::none_of(headers, isType)) headers.emplace_back("Content-Type", "application/octet-stream");
    auto transfer = std::make_shared<WebRequest::Transfer>();
    transfer->call = {"POST", std::move(address), std::move(headers), std::move(bytes)};
    transfer->timeout = timeout;
    return Start(std::move(transfer));
}

WebRequest Web::PostForm(std::string address, const WebHeaders& fields, WebHeaders headers, double timeout) {
    headers.emplace_back("Content-Type", "application/x-www-form-urlencoded");
    return Post(std::move(address), text::ToQuery(fields), std::move(headers), timeout);
}

WebRequest Web::Download(std::string address, std::string path, int64_t from, WebHeaders headers, double timeout,
                         int64_t most) {
    auto transfer = std::make_shared<WebRequest::Transfer>();
    transfer->call = {"GET", std::move(address), std::move(headers), {}};
    transfer->timeout = timeout;
    transfer->path = std::move(path);
    transfer->from = from;
    // For a download that goes on, this limits the whole file: with 1000 bytes there and 1500
    // allowed, 500 may still come.
    transfer->most = most;
    return Start(std::move(transfer));
}

Task<std::vector<std::string>> Web::Resolve(std::string host) {
    const auto search = std::make_shared<Lookup::Search>();
    search->host = std::move(host);
    // Kept here until `FinishLookups` finds the search done; the thread itself never finishes a
    // task.
    lookups_.push_back({search, {}});
    // The system may take long over it and can't be stopped; nothing must wait for that when the application ends.
    std::thread([search] { search->Run(); }).detach();
    return lookups_.back().done.Task();
}

void Web::FinishLookups() {
    // Taken out of the list first, since whoever waits for a result may call `Resolve` again and
    // so change `lookups_` in the middle of the loop.
    std::vector<Lookup> done;
    std::erase_if(lookups_, [&](const Lookup& lookup) {
        if (!lookup.search->isDone) return false;
        done.push_back(lookup);
        return true;
    });
    for (const Lookup& lookup : done) lookup.done.Finish(std::move(lookup.search->addresses));
}

Task<std::optional<double>> Web::Connect(std::string host, int port, double timeout) {
    const auto transfer = std::make_shared<WebRequest::Transfer>();
    // Another character could make more than a host of it.
    const bool isHost = !host.empty() && host.find_first_of("/?#@\\[] ") == host.npos;
    if (host.contains(':')) host = "[" + host + "]";
    // The empty address of a bad host is refused in `Start`, so it ends in nothing like a failed
    // connection.
    transfer->call = {"CONNECT", isHost ? Format("http://{}:{}", host, port) : "", {}, {}};
    transfer->timeout = timeout;
    transfer->connectsOnly = true;
    const WebResponse response = co_await Start(transfer);
    if (!response.error.empty()) co_return std::nullopt;
    // Still readable, as this function holds the transfer as well. The time for looking up the
    // name isn't in it.
    co_return transfer->connectMilliseconds;
}

}  // namespace engine
