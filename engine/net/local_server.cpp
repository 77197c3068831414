/*
 * Runs a helper program and keeps it alive. `Listen` opens a loopback socket once and makes the
 * address with its secret, and `Spawn` hands that socket and a pipe to a new process. `Watch`
 * notices a death and calls `Start` again, with the same socket and address, until too many quick
 * deaths in a row make `GiveUp` final.
 */
#include "engine/net/local_server.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <signal.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <random>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/files/program_folder.h"

extern char** environ;

namespace engine {

namespace {

constexpr int kSocket = 3;
/// One that dies sooner has never worked.
constexpr double kShortLife = 5;
constexpr int kMostQuickDeaths = 3;

void Close(int& descriptor) {
    if (descriptor >= 0) close(descriptor);
    descriptor = -1;
}

}  // namespace

LocalServer::LocalServer(const std::string& name) : program_(ProgramFolder() + "/" + name) {}

LocalServer::~LocalServer() {
    Close(life_);
    // Signalling process 0 would hit this program's whole group. The wait afterwards lets the
    // system forget the dead child.
    if (process_ > 0) {
        kill(process_, SIGKILL);
        waitpid(process_, nullptr, 0);
    }
    Close(listener_);
}

bool LocalServer::Start() {
    if (hasGivenUp_) return false;
    if (process_ > 0) return true;
    if (access(program_.c_str(), X_OK) != 0)
        GiveUp("it isn't there");
    else if (!Listen() || !Spawn())
        GiveUp(std::strerror(errno));
    return !hasGivenUp_;
}

void LocalServer::Watch() {
    if (process_ <= 0 || waitpid(process_, nullptr, WNOHANG) != process_) return;
    // Cleared before `Start`, which takes a positive number for a running program.
    process_ = 0;
    Close(life_);
    // Deaths after 2 and 3 seconds count 2; one after a minute sets the count back to 0.
    quickDeaths_ = Clock::Instance().SinceStart() < started_ + kShortLife ? quickDeaths_ + 1 : 0;
    if (quickDeaths_ >= kMostQuickDeaths) return GiveUp("it ends at once each time");
    Log::Warning("{} has died and is started again", program_);
    Start();
}

void LocalServer::GiveUp(const std::string& why) {
    hasGivenUp_ = true;
    Close(listener_);
    address_.clear();
    Log::Warning("{} can't be used: {}", program_, why);
}

bool LocalServer::Listen() {
    if (listener_ >= 0) return true;
    listener_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (listener_ < 0) return false;
    // Connections take this over. Short answers would else wait for the other side's receipt.
    const int yes = 1;
    setsockopt(listener_, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    // The port stays 0, so the system picks a free one, which `getsockname` then tells.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* const plain = reinterpret_cast<sockaddr*>(&address);
    if (bind(listener_, plain, size) != 0 || listen(listener_, SOMAXCONN) != 0 ||
        getsockname(listener_, plain, &size) != 0)
        return false;
    std::random_device random;
    for (int i = 0; i < 4; ++i) secret_ += Format("{:08x}", random());
    address_ = Format("http://127.0.0.1:{}/{}", ntohs(address.sin_port), secret_);
    return true;
}

bool LocalServer::Spawn() {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return false;
    // The program must not inherit this end: with a copy of its own, its input would never end.
    life_ = ends[1];
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    // The copies lose the close-on-exec mark, the originals keep it. The pipe goes first, since
    // its end may itself be descriptor 3, which the next step overwrites.
    posix_spawn_file_actions_adddup2(&actions, ends[0], STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&actions, listener_, kSocket);
    posix_spawn_file_actions_addclosefrom_np(&actions, kSocket + 1);
    char* const arguments[] = {program_.data(), nullptr};
    const std::string first = secret_ + "\n";
    // The short line fits into the pipe, so it can be written before anybody reads.
    const bool isTold = write(life_, first.data(), first.size()) == ssize_t(first.size());
    const int error = !isTold ? EIO : posix_spawn(&process_, program_.c_str(), &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    Close(ends[0]);
    started_ = Clock::Instance().SinceStart();
    if (error == 0) return true;
    process_ = 0;
    Close(life_);
    // posix_spawn returns its error instead of setting errno, where `Start` looks for it.
    errno = error;
    return false;
}

}  // namespace engine
