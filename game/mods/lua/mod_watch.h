#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace tavrel {

/// Notices a call into a mod that does not come back: a single operation of Lua may take for ever,
/// and no count of steps reaches into it. Nothing can end it either, so a thread that only watches
/// tells whose call it is, and that it has come back after all.
class ModWatch {
public:
    static constexpr std::chrono::milliseconds PATIENCE{4'000};

    /// Called on the watching thread while a call hangs, and on the mods' own when it comes back.
    using Tell = std::function<void(const std::string& mod, bool hangs)>;

    explicit ModWatch(Tell tell, std::chrono::milliseconds patience = PATIENCE);
    ~ModWatch();
    ModWatch(const ModWatch&) = delete;
    ModWatch& operator=(const ModWatch&) = delete;

    /// Lives as long as a call. Calls within calls count one by one. Without a watch it does
    /// nothing.
    class Call {
    public:
        Call(ModWatch* watch, const std::string& mod);
        Call(const Call&) = delete;
        ~Call();

    private:
        ModWatch* const watch_;
    };

private:
    void look();
    void moved(); ///< since it was last looked at

    const Tell tell_;
    const std::chrono::milliseconds patience_;

    std::mutex lock_;
    std::condition_variable ended_;
    bool ending_ = false;
    std::vector<const std::string*> calls_; ///< the mod of each, the innermost last
    int looks_ = 0;                         ///< how often the innermost was seen at work
    std::string hanging_;                   ///< who is told of

    std::thread thread_; ///< the last to begin
};

} // namespace tavrel
