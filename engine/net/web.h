#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/instances.h"
#include "engine/core/task.h"

namespace engine {

using WebHeaders = std::vector<std::pair<std::string, std::string>>;

/// What came of a request. A server's refusal is a reply like any other, with a status of 400 or more and a body to
/// read.
struct WebResponse {
    int status = 0;
    WebHeaders headers = {};
    std::string body = {};
    /// Why there is no whole reply, and then nothing else is here; empty when there is one.
    std::string error = {};

    /// A reply that holds what was asked for.
    bool IsGood() const { return error.empty() && status < 300; }
    /// Letter case is ignored; empty when there is none.
    std::string_view Header(std::string_view name) const;
};

/// What a request asks for.
struct WebCall {
    std::string method;
    std::string address;
    WebHeaders headers;
    std::string body;
};

/// A request under way, which is also the task of its response. Dropping it lets go of it, and the request runs on.
class WebRequest : public Task<WebResponse> {
public:
    /// Of the response's body, with what a resumed download had before.
    int64_t BytesSoFar() const;
    /// Of the body that is posted.
    int64_t BytesSent() const;
    /// None as long as it isn't known.
    std::optional<int64_t> BytesTotal() const;
    /// The task then finishes with an error. A download's file is closed when this returns. Once the request has ended
    /// it changes nothing.
    void Abort() const;

private:
    friend class Web;
    struct Transfer;
    explicit WebRequest(std::shared_ptr<Transfer> transfer);
    std::shared_ptr<Transfer> transfer_;
};

/// Requests to http, https and file addresses. They never finish inside the call that starts them, but in a frame's
/// step for posted work. Connections are reused, cookies are not kept, redirects are followed a few times and never to
/// a file. A post that got no answer is not sent again: the server may have taken it.
///
/// What can't be sent (another kind of address, a line break in a header) finishes with an error, as does what takes
/// longer than `timeout` seconds in all; 0 sets no limit for as long as bytes arrive at some pace.
///
/// No reply may be longer than `most` bytes; it then ends with an error.
class Web {
public:
    /// More than any answer needs that isn't a file.
    static constexpr int64_t kUsualAnswer = 8 << 20;

    static Web& Instance() { return Single<Web>(); }
    Web();
    ~Web();
    void Begin();

    WebRequest Get(std::string address, WebHeaders headers = {}, double timeout = 0, int64_t most = kUsualAnswer);
    WebRequest Head(std::string address, WebHeaders headers = {}, double timeout = 0);
    WebRequest Post(std::string address, std::string bytes, WebHeaders headers = {}, double timeout = 0);
    /// Sends names and values as a form does, in this order.
    WebRequest PostForm(std::string address, const WebHeaders& fields, WebHeaders headers = {}, double timeout = 0);
    /// Writes the body to a file. With `from` it asks for what follows so many bytes of the file that is there; a
    /// server that can't do so sends all, and the file begins afresh. A refusal leaves the file alone; its body is in
    /// the response. After an error the file holds what had come.
    WebRequest Download(std::string address, std::string path, int64_t from = 0, WebHeaders headers = {},
                        double timeout = 0, int64_t most = INT64_MAX);

    /// The addresses of a host; empty when there are none.
    Task<std::vector<std::string>> Resolve(std::string host);
    /// Milliseconds that a connection to the host took; none when there was none within `timeout` seconds.
    Task<std::optional<double>> Connect(std::string host, int port, double timeout);

    /// Is a request under way?
    bool IsBusy() const;

    /// Answers in place of the net, for tests. Where it gives none, the request goes out.
    std::function<std::optional<WebResponse>(const WebCall&)> answer;

    /// Seconds until a connection must stand, and for which hardly a byte need arrive.
    double connectTimeout = 15;
    double silenceTimeout = 30;

private:
    friend class WebRequest;
    class Loop;
    struct Lookup;

    WebRequest Start(std::shared_ptr<WebRequest::Transfer> transfer);
    void FinishLookups();
    void End();

    std::shared_ptr<Loop> loop_;
    std::vector<Lookup> lookups_;
};

}  // namespace engine
