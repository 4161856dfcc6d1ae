#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/launcher/import/launcher_status.h"
#include "game/rom/edition_facts.h"
#include "game/rom/rom_import.h"
#include "game/rom/rom_verifier.h"

namespace tavrel {

/// A chosen file on its way to a cartridge: identified, checked, imported. Call step() before each
/// picture of the display until it answers false; no step keeps the window waiting for long.
class ImportRun {
public:
    struct Job {
        std::filesystem::path file;
        std::vector<std::string> offered; ///< the editions on the shelf
        std::string wanted;               ///< the only edition that will do; empty: any
    };

    /// What the user sees of it.
    struct Listener {
        std::function<void(const LauncherStatus&)> status;
        std::function<void(double percent)> progress;
    };

    /// Everything handed in must live longer. The first status is told at once. The facts are read
    /// anew: whoever shares them goes on with what their files say now.
    ImportRun(const Folders& folders, EditionFacts& facts, const RomImport& importers, Job job,
              Listener listener);

    bool step();

    /// After the last step.
    bool ok() const { return ok_; }
    const std::string& message() const { return message_; } ///< one line for the user, either way
    const std::string& game_id() const { return id_; }      ///< what was imported

    /// What else refuses the dump, the header of an unknown one, all that is wrong with the
    /// edition's facts, and what looks odd: lines for the log.
    const std::vector<std::string>& remarks() const { return remarks_; }

private:
    enum class Stage { IDENTIFY, OPEN, BEGIN, IMPORT, ENDED };

    void tell(const std::string& title);
    bool stop(std::string message);
    bool identify();
    bool open();
    bool begin();
    bool import();
    bool offers(const std::string& id) const; ///< it is on the shelf
    std::string about_unknown(const RomVerifier::Identification& found) const;

    const Folders& folders_;
    EditionFacts& facts_;
    const RomImport& importers_;
    const Job job_;
    const Listener listener_;
    Stage stage_ = Stage::IDENTIFY;
    bool unseen_ = true; // the window has not shown yet what comes next
    std::optional<RomFile> rom_;
    std::unique_ptr<ImportTask> task_;
    bool ok_ = false;
    std::string message_, id_;
    std::vector<std::string> remarks_;
};

} // namespace tavrel
