// Understands what players say. The game starts it with a listening socket at descriptor 3 and a secret as the first
// line of its standard input, which begins the path of each request. It ends when its standard input does.

#include <httplib.h>
#include <unistd.h>

#include <cstdio>
#include <thread>

#include "recognizer/decoder.h"
#include "recognizer/sessions.h"

namespace {

using httplib::Request;
using httplib::Response;
using recognizer::Json;
using recognizer::Refusal;

constexpr int kSocket = 3;
// A connection keeps its thread for as long as it is kept alive, so 24 are served at once and
// others wait. A body may have up to 1,048,576 bytes.
constexpr size_t kThreads = 24, kMostBytes = 1 << 20;

// Derives from the library's server to reach its protected socket. Requests run on several threads
// at once and share the one Sessions, which must outlive this.
class Server : public httplib::Server {
public:
    Server(recognizer::Sessions& sessions, const std::string& secret) : sessions_(sessions) {
        // Stands in for binding: listen_after_bind() then accepts on the descriptor that was
        // handed over.
        svr_sock_ = kSocket;
        new_task_queue = [] { return new httplib::ThreadPool(kThreads); };
        set_payload_max_length(kMostBytes);
        set_keep_alive_max_count(1000);
        Post("/" + secret + "/api", Answering(&Server::Manage));
        Post("/" + secret + "/recognize", Answering(&Server::Recognize));
    }

private:
    using Answer = Json (Server::*)(const Request&);

    // Wraps a method so that what it returns becomes the JSON body. A Refusal sets its own status,
    // and JSON that is malformed, lacks a key or has a wrong type gives 400.
    Handler Answering(Answer answer) {
        return [this, answer](const Request& request, Response& response) {
            Json body;
            try {
                body = (this->*answer)(request);
            } catch (const Refusal& refusal) {
                response.status = refusal.status;
                body = {{"message", refusal.what()}};
            } catch (const Json::exception& error) {
                response.status = 400;
                body = {{"message", error.what()}};
            }
            // Replaces invalid UTF-8, which an error message may quote from the request. By
            // default dump() would throw here, outside the try.
            response.set_content(body.dump(-1, ' ', false, Json::error_handler_t::replace), "application/json");
        };
    }

    Json Manage(const Request& request) {
        const Json body = Json::parse(request.body);
        const std::string type = body.at("type");
        if (type == "create-recognizer") return {{"recognizer-id", sessions_.Create(body)}};
        if (type != "delete-recognizer") throw Refusal(400, "no such request");
        sessions_.Delete(body.at("recognizer-id"));
        return Json::object();
    }

    // A missing header reads as an empty string, so a request without an event type ends in the
    // 400. "clear-audio-queue" is accepted and changes nothing.
    Json Recognize(const Request& request) {
        const std::string event = request.get_header_value("event-type"),
                          id = request.get_header_value("recognizer-id");
        if (event == "get-result") return sessions_.Result(id);
        if (event == "streaming-audio")
            sessions_.Hear(id, request.body);
        else if (event == "end-session")
            sessions_.End(id);
        else if (event != "clear-audio-queue")
            throw Refusal(400, "no such event");
        return Json::object();
    }

    recognizer::Sessions& sessions_;
};

// Stops at the newline, which is dropped, or when input ends or fails. Unbuffered single bytes
// leave the rest for EndWithTheGame.
std::string ReadSecret() {
    std::string secret;
    for (char c = 0; read(STDIN_FILENO, &c, 1) > 0 && c != '\n';) secret += c;
    return secret;
}

// Discards whatever still arrives and blocks until input ends. _exit runs no destructors, as other
// threads may be in the middle of a request.
void EndWithTheGame() {
    char byte = 0;
    while (read(STDIN_FILENO, &byte, 1) > 0) {
    }
    _exit(0);
}

}  // namespace

int main() {
    const std::string secret = ReadSecret();
    // Only after the secret is read, since both take bytes from the same descriptor.
    std::thread(&EndWithTheGame).detach();
    try {
        recognizer::SilenceReports();
        const recognizer::Words words;
        recognizer::Sessions sessions(words);
        // Blocks while serving.
        return Server(sessions, secret).listen_after_bind() ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "recognizer: %s\n", error.what());
        return 1;
    }
}
