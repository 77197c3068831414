/*
 * Answers HTTP on the loopback address with plain sockets, one thread for accepting and one for
 * each connection. A connection's thread parses requests out of its buffer, records them, looks
 * for a handler, then for a folder, and sends the reply as badly as it asks for. The mutex guards
 * the tables, the recorded requests, the open sockets and the end flag, but isn't held while a
 * handler runs or bytes are sent. Delays in a reply go through Wait, so the destructor can wake
 * them before it joins the threads.
 */
#include "tests/support/http_server.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <sstream>
#include <stdexcept>

HttpServer::HttpServer() {
    listener_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    // The port is left at 0, so the system picks a free one, and getsockname reads back which.
    // Servers of tests that run side by side don't collide.
    if (bind(listener_, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listener_, 64) != 0 ||
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size) != 0)
        throw std::runtime_error("the test server can't listen");
    port_ = ntohs(address.sin_port);
    acceptor_ = std::thread([this] { Accept(); });
}

HttpServer::~HttpServer() {
    {
        // The flag and the shutdowns come under one lock, so a connection is either in sockets_
        // already or is turned away by Accept. Shutting down makes blocked accept and recv calls
        // return while the descriptors stay reserved.
        const std::lock_guard lock(mutex_);
        ending_ = true;
        shutdown(listener_, SHUT_RDWR);
        for (const int socket : sockets_) shutdown(socket, SHUT_RDWR);
        wake_.notify_all();
    }
    // The acceptor goes first, since it alone adds to threads_. The lock is free by now: each
    // connection's thread needs it to take its socket out.
    acceptor_.join();
    for (std::thread& thread : threads_) thread.join();
    close(listener_);
}

void HttpServer::On(const std::string& path, Reply reply) {
    On(path, [reply = std::move(reply)](const Request&) { return reply; });
}
void HttpServer::On(const std::string& path, Handler handler) {
    const std::lock_guard lock(mutex_);
    handlers_[path] = std::move(handler);
}
void HttpServer::Serve(const std::string& folder, const std::string& below) {
    const std::lock_guard lock(mutex_);
    folders_[below] = folder;
}

std::vector<HttpServer::Request> HttpServer::Requests() const {
    const std::lock_guard lock(mutex_);
    return requests_;
}
size_t HttpServer::Count(const std::string& path) const {
    const std::lock_guard lock(mutex_);
    return size_t(std::ranges::count(requests_, path, &Request::path));
}

// True after the full time, false as soon as the server ends, also when it ended before the wait.
// Wait(0) is a mere look at the flag.
bool HttpServer::Wait(double seconds) {
    std::unique_lock lock(mutex_);
    return !wake_.wait_for(lock, std::chrono::duration<double>(seconds), [&] { return ending_; });
}

void HttpServer::Accept() {
    for (;;) {
        const int socket = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
        const std::lock_guard lock(mutex_);
        if (ending_ || socket < 0) {
            if (socket >= 0) close(socket);
            return;
        }
        const int on = 1;
        setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        ++connections_;
        sockets_.insert(socket);
        threads_.emplace_back([this, socket] {
            Talk(socket);
            // Erased and closed under one lock: otherwise the destructor could shut down a number
            // that the system has given to something else by then.
            const std::lock_guard inner(mutex_);
            sockets_.erase(socket);
            close(socket);
        });
    }
}

void HttpServer::Talk(int socket) {
    std::string received;
    const auto readMore = [&] {
        char bytes[16384];
        const ssize_t count = recv(socket, bytes, sizeof bytes, 0);
        if (count > 0) received.append(bytes, size_t(count));
        return count > 0;
    };
    for (;;) {
        size_t end = 0;
        while ((end = received.find("\r\n\r\n")) == received.npos)
            if (!readMore()) return;
        std::istringstream head(received.substr(0, end));
        // What follows the head stays in the buffer, be it the body or the next request on the
        // same connection.
        received.erase(0, end + 4);

        Request request;
        std::string version, line;
        head >> request.method >> request.path >> version;
        std::getline(head, line);
        while (std::getline(head, line)) {
            const size_t colon = line.find(':');
            std::string name = line.substr(0, colon);
            std::ranges::transform(name, name.begin(), [](char c) { return char(std::tolower(uint8_t(c))); });
            const size_t value = line.find_first_not_of(' ', colon + 1);
            request.headers[name] =
                value == line.npos ? "" : line.substr(value, line.find_last_not_of("\r ") + 1 - value);
        }
        if (const size_t mark = request.path.find('?'); mark != request.path.npos) {
            request.query = request.path.substr(mark + 1);
            request.path.resize(mark);
        }
        if (const auto length = request.headers.find("content-length"); length != request.headers.end()) {
            const size_t size = std::stoul(length->second);
            while (received.size() < size)
                if (!readMore()) return;
            request.body = received.substr(0, size);
            received.erase(0, size);
        }
        {
            // Recorded before the reply goes out, so a test that has its answer finds the request
            // in Requests.
            const std::lock_guard lock(mutex_);
            requests_.push_back(request);
        }
        if (!Send(socket, request, ReplyTo(request))) return;
    }
}

HttpServer::Reply HttpServer::ReplyTo(const Request& request) {
    Handler handler;
    std::string file;
    {
        const std::lock_guard lock(mutex_);
        // The handler is copied here and called without the lock, so it may itself use On or
        // Requests.
        if (const auto found = handlers_.find(request.path); found != handlers_.end()) handler = found->second;
        // The map is sorted, so among the prefixes that fit, the longest comes last and wins: for
        // "/a/b.txt", "/a/" beats "/" and gives the folder's "b.txt".
        for (const auto& [below, folder] : folders_)
            if (request.path.starts_with(below)) file = folder + "/" + request.path.substr(below.size());
    }
    if (handler) return handler(request);
    std::ifstream stream(file, std::ios::binary);
    std::ostringstream content;
    if (file.empty() || file.find("..") != file.npos || !(content << stream.rdbuf()))
        return {.status = 404, .body = "there is no " + request.path};
    return {.body = content.str()};
}

bool HttpServer::Send(int socket, const Request& request, Reply reply) {
    if (!Wait(reply.delay)) return false;
    if (reply.hangs && !reply.cut) return Wait(1e6);
    if (reply.status == 0) return false;

    const auto range = request.headers.find("range");
    size_t first = 0, last = 0;
    if (reply.status == 200 && reply.knowsRanges && range != request.headers.end() &&
        std::sscanf(range->second.c_str(), "bytes=%zu-%zu", &first, &last) >= 1) {
        // For "bytes=2-5" of ten bytes this sends four, as "bytes 2-5/10". "bytes=4-" leaves last
        // at 0, which is taken for an open end, so bytes 4 to 9 go out.
        const size_t size = reply.body.size();
        if (first >= size) {
            reply = {.status = 416, .headers = {{"Content-Range", "bytes */" + std::to_string(size)}}};
        } else {
            last = last ? std::min(last, size - 1) : size - 1;
            reply.status = 206;
            reply.body = reply.body.substr(first, last + 1 - first);
            reply.headers.emplace_back("Content-Range", "bytes " + std::to_string(first) + "-" + std::to_string(last) +
                                                            "/" + std::to_string(size));
        }
    }

    std::string message = "HTTP/1.1 " + std::to_string(reply.status) + " Status\r\n";
    for (const auto& [name, value] : reply.headers) message += name + ": " + value + "\r\n";
    message += reply.isEndless ? "Connection: close\r\n\r\n"
                               : "Content-Length: " + std::to_string(reply.body.size()) + "\r\n\r\n";
    if (reply.dribble > 0 || reply.isEndless) {
        // With MSG_NOSIGNAL a client that has gone gives an error here instead of a SIGPIPE, which
        // would end the test program.
        const auto send = [&](std::string_view bytes) {
            return ::send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL) == ssize_t(bytes.size());
        };
        bool goesOn = send(message);
        while (goesOn && reply.isEndless) goesOn = Wait(0) && send(reply.body);
        for (size_t i = 0; goesOn && i < reply.body.size(); ++i)
            goesOn = send({&reply.body[i], 1}) && Wait(reply.dribble);
        return goesOn;
    }
    // Content-Length tells the full size even so, for HEAD and for a cut alike: "hello" with a cut
    // of 2 promises five bytes and sends "he".
    if (request.method != "HEAD") message += reply.body.substr(0, reply.cut.value_or(reply.body.npos));

    for (size_t sent = 0; sent < message.size();) {
        const ssize_t count = send(socket, message.data() + sent, message.size() - sent, MSG_NOSIGNAL);
        if (count <= 0) return false;
        sent += size_t(count);
    }
    if (reply.hangs) Wait(1e6);
    if (reply.cut) shutdown(socket, SHUT_RDWR);
    return !reply.cut;
}

void StepUntil(engine::Application& app, const std::function<bool()>& isDone, double seconds, double frame) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    // A busy machine gets longer: it must have had its turns, too.
    const double turns = seconds * 100;
    // Gives up only when both limits are past. 60 seconds mean 6000 turns: at 2 ms a turn they are
    // over after 12 s and the clock decides; at 20 ms they take 120 s and the turns decide.
    for (int turn = 0; !isDone(); ++turn) {
        if (turn > turns && std::chrono::steady_clock::now() > end)
            throw std::runtime_error("what the test waits for doesn't come");
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        app.Step(frame);
    }
}
