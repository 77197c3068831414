#pragma once

#include <map>
#include <string>

namespace engine {

/// Small settings that survive restarts, in one file of the persistent folder. Each set is written before the frame ends.
class Preferences {
public:
    static Preferences& Instance();
    void Begin();
    ~Preferences();

    int GetInt(const std::string& name, int otherwise = 0) const;
    void SetInt(const std::string& name, int value);
    std::string GetText(const std::string& name, const std::string& otherwise = {}) const;
    void SetText(const std::string& name, const std::string& value);
    bool Has(const std::string& name) const;
    void Remove(const std::string& name);
    void Save();

private:
    std::map<std::string, std::string> values_;
    bool changed_ = false;
};

/// Credentials, in the system's key ring. Where there is none a secret lives for the run only, and never in a file.
class Secrets {
public:
    static Secrets& Instance();

    /// Empty when there is none.
    std::string Get(const std::string& name);
    void Set(const std::string& name, const std::string& secret);
    void Remove(const std::string& name);

private:
    std::map<std::string, std::string> held_;
};

}  // namespace engine
