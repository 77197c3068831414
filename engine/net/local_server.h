#pragma once

#include <sys/types.h>

#include <string>

namespace engine {

/// A program of ours that answers web requests of this one, on this machine only. It runs as long as this object and is
/// started again when it dies.
///
/// It finds its listening socket at descriptor 3, open before the program runs: a request that comes too early waits
/// for it, also while it starts again. The first line of its standard input is a secret: other programs of this machine
/// reach the socket too, and only paths below that word are ours. It must end when its standard input does.
class LocalServer {
public:
    /// A program beside this one. Nothing is started yet.
    explicit LocalServer(const std::string& name);
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;

    /// Starts it, if it isn't running. False, and logged once, when it isn't there or dies at once each time.
    bool Start();
    /// Once a frame: starts a dead one again.
    void Watch();

    /// As in "http://127.0.0.1:40123/secret"; empty when there is none.
    const std::string& Address() const { return address_; }
    /// 0 while none runs.
    pid_t Process() const { return process_; }

private:
    bool Listen();
    bool Spawn();
    void GiveUp(const std::string& why);

    std::string program_, secret_, address_;
    int listener_ = -1;
    /// Closing it ends the program, whatever becomes of this one.
    int life_ = -1;
    pid_t process_ = 0;
    double started_ = 0;
    int quickDeaths_ = 0;
    bool hasGivenUp_ = false;
};

}  // namespace engine
