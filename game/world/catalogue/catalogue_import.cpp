/*
 * Scans a cartridge's world on a thread of its own and writes the rows into its cache, while the
 * import calls step() until it answers false. The thread queues its progress in scanned_ under
 * mutex_; step() takes the queue and reports it, so the progress callback runs on the caller's
 * thread alone. If the cache cannot be opened nothing is written, and the task still ends.
 */
#include "game/world/catalogue/catalogue_import.h"

#include <future>
#include <mutex>

#include "game/data/game_data.h"
#include "game/world/catalogue/scans.h"

namespace tavrel {
namespace {

class Cataloguing : public ImportTask {
public:
    // The thread gets its own copy of the cache, since the caller's may be gone before it ends.
    Cataloguing(GameLibrary& library, const RomCache& cache, Progress progress)
        : progress_(std::move(progress)),
          work_(std::async(std::launch::async,
                           [this, &library, cache] { catalogue(library, cache); })) {}

    bool step() override {
        constexpr std::chrono::milliseconds PIECE(10);
        // The state of the thread is read before the queue: once it has ended nothing more is
        // queued, so the last step still reports everything. Read afterwards, pieces queued in
        // between would be lost.
        const bool ended = work_.wait_for(PIECE) == std::future_status::ready;
        for (const Scanned& scanned : take_scanned()) {
            if (progress_) {
                progress_("catalogue", scanned.done, scanned.total);
            }
        }
        return !ended;
    }

    const Record& result() const override { return result_; }

private:
    struct Scanned {
        int done, total;
    };

    /// Whatever it cannot store is read again when a game first asks for it.
    void catalogue(GameLibrary& library, RomCache cache) {
        if (const auto data = without_changes(library, cache)) {
            const CheckRows rows = scan_checks(*data, [this](int done, int total) {
                const std::lock_guard lock(mutex_);
                scanned_.push_back({done, total});
            });
            cache.write_json(RomCache::WORLD_CATALOG, rows.to_record());
        }
    }

    std::vector<Scanned> take_scanned() {
        const std::lock_guard lock(mutex_);
        return std::exchange(scanned_, {});
    }

    const Progress progress_;
    const Record result_;
    std::mutex mutex_;
    std::vector<Scanned> scanned_;
    std::future<void> work_; ///< the last member: the others outlive it
};

} // namespace

AfterImport catalogue_import(GameLibrary& library) {
    return [&library](const RomCache& cache, ImportTask::Progress progress) {
        return std::make_unique<Cataloguing>(library, cache, std::move(progress));
    };
}

} // namespace tavrel
