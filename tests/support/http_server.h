#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "engine/app/application.h"
#include "engine/core/task.h"

/// A web server on this machine, as well or badly behaved as a test wants it. What it isn't told about is a 404.
///
///     HttpServer server;
///     server.On("/slow", {.body = "hello", .delay = 0.1});
///     const auto response = Await(app, Web::Instance().Get(server.Address("/slow")));
class HttpServer {
public:
    struct Request {
        std::string method;
        std::string path;
        /// Behind the "?", as it came.
        std::string query;
        /// By lower-case name.
        std::map<std::string, std::string> headers;
        std::string body;
    };
    struct Reply {
        /// 0 ends the connection without an answer.
        int status = 200;
        std::string body = {};
        std::vector<std::pair<std::string, std::string>> headers = {};
        /// Seconds before it answers.
        double delay = 0;
        /// Never goes on: before it answers, or with `cut` after so many bytes of the body.
        bool hangs = false;
        /// Ends the connection after so many bytes of the body.
        std::optional<size_t> cut = {};
        /// Seconds between two bytes of the body.
        double dribble = 0;
        /// Sends the body again and again, without saying how long it is.
        bool isEndless = false;
        /// Sends a part when it is asked for one.
        bool knowsRanges = true;
    };
    using Handler = std::function<Reply(const Request&)>;

    HttpServer();
    ~HttpServer();

    int Port() const { return port_; }
    std::string Address(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port_) + path; }

    void On(const std::string& path, Reply reply);
    /// Called on a thread of the server.
    void On(const std::string& path, Handler handler);
    /// Serves the files of a folder below a path.
    void Serve(const std::string& folder, const std::string& below = "/");

    std::vector<Request> Requests() const;
    size_t Count(const std::string& path) const;
    size_t Connections() const { return connections_; }

private:
    void Accept();
    void Talk(int socket);
    Reply ReplyTo(const Request& request);
    bool Send(int socket, const Request& request, Reply reply);
    /// False when the server ends meanwhile.
    bool Wait(double seconds);

    int listener_ = -1;
    int port_ = 0;
    std::atomic<size_t> connections_ = 0;
    mutable std::mutex mutex_;
    std::condition_variable wake_;
    bool ending_ = false;
    std::map<std::string, Handler> handlers_;
    std::map<std::string, std::string> folders_;
    std::vector<Request> requests_;
    std::set<int> sockets_;
    std::vector<std::thread> threads_;
    std::thread acceptor_;
};

/// Steps frames of a length until something is done, for what takes real time. Throws when that is longer than
/// `seconds`.
void StepUntil(engine::Application& app, const std::function<bool()>& isDone, double seconds = 60,
               double frame = 0.001);

template <class T>
T Await(engine::Application& app, const engine::Task<T>& task) {
    StepUntil(app, [&] { return task.IsDone(); });
    return task.Get();
}
