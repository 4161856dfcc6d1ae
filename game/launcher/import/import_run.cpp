/*
 * Runs one import in small steps, so that the caller can draw between them. step() returns true
 * while there is more to do and walks through identifying the dump, opening it, starting the
 * import task and stepping that task. Any stage may end the run through stop(), which keeps the
 * closing message and returns false. ok_ is set from the task's result, so a run that ends earlier
 * does not set it.
 */
#include "game/launcher/import/import_run.h"

#include <algorithm>

#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/import/cache/imported_dumps.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using Kind = LauncherStatus::Kind;

/// "world_maps" is shown as "World Maps".
std::string title_of_stage(std::string_view stage) {
    std::string title = lower_case(stage);
    bool starts = true;
    for (char& letter : title) {
        letter = letter == '_' ? ' ' : letter;
        // Only a to z are raised, so digits and bytes of other characters stay as they are.
        if (starts && letter >= 'a' && letter <= 'z') {
            letter = static_cast<char>(letter - 'a' + 'A');
        }
        starts = letter == ' ';
    }
    return title;
}

} // namespace

ImportRun::ImportRun(const Folders& folders, EditionFacts& facts, const RomImport& importers,
                     Job job, Listener listener)
    : folders_(folders),
      facts_(facts),
      importers_(importers),
      job_(std::move(job)),
      listener_(std::move(listener)) {
    listener_.progress(0);
    tell("Verifying cartridge...");
}

void ImportRun::tell(const std::string& title) {
    // Makes the next step() do nothing but return, so the window can show this status before the
    // slow work that it announces.
    unseen_ = true;
    listener_.status({Kind::BUSY, title, text_of_path(job_.file.filename())});
}

bool ImportRun::step() {
    if (std::exchange(unseen_, false)) {
        return true;
    }
    switch (stage_) {
        case Stage::IDENTIFY:
            return identify();
        case Stage::OPEN:
            return open();
        case Stage::BEGIN:
            return begin();
        case Stage::IMPORT:
            return import();
        case Stage::ENDED:
            break;
    }
    return false;
}

bool ImportRun::stop(std::string message) {
    stage_ = Stage::ENDED;
    message_ = std::move(message);
    // Destroys the task, so whatever is needed from it must be copied before stop() is called.
    task_.reset();
    return false;
}

bool ImportRun::identify() {
    // Comes first, since identify() compares the dump with these facts.
    renew_facts(facts_, folders_);
    const RomVerifier::Identification found = RomVerifier::identify(job_.file, facts_);
    if (found.status == RomVerifier::Status::UNKNOWN_ROM) {
        remarks_ = importers_.describe_unknown(job_.file, found);
        return stop(about_unknown(found));
    }
    if (found.status != RomVerifier::Status::OK) {
        return stop(found.message);
    }
    if (!offers(found.id)) {
        return stop(found.title +
                    " is a dev cartridge. Settings > Advanced > Dev cartridges puts "
                    "it on the shelf.");
    }
    // An empty wanted accepts any offered edition. Otherwise the dump must be the very one that
    // was asked for, even if it is valid.
    if (!job_.wanted.empty() && job_.wanted != found.id) {
        return stop("That dump is " + found.title + ", not " +
                    std::string(RomRegistry::title_for(job_.wanted)) + ".");
    }
    id_ = found.id;
    stage_ = Stage::OPEN;
    return true;
}

bool ImportRun::offers(const std::string& id) const {
    return std::ranges::find(job_.offered, id) != job_.offered.end();
}

std::string ImportRun::about_unknown(const RomVerifier::Identification& found) const {
    if (std::ranges::none_of(found.editions, [this](const auto& id) { return offers(id); })) {
        return "Unrecognised ROM (sha1 " + found.sha1 +
               "). All cartridges of its size are dev cartridges, which need Settings > Advanced > "
               "Dev cartridges.";
    }
    return RomVerifier::advice(found, facts_, folders_);
}

bool ImportRun::open() {
    rom_ = RomFile::open_verified(job_.file, facts_);
    // The file is read anew, a step or more after it was identified. Comparing the id catches a
    // file that was exchanged for another edition meanwhile.
    if (!rom_ || rom_->id() != id_) {
        return stop("The verified cartridge could not be read.");
    }
    tell("Checking table layout...");
    stage_ = Stage::BEGIN;
    return true;
}

/// The import checks the layout first, with pauses for the window.
bool ImportRun::begin() {
    // The callback holds this run and the task is given the opened ROM, so the run must stay in
    // place and keep rom_ while the task works.
    task_ = importers_.import_rom(*rom_, [this](const std::string& stage, int done, int total) {
        // A total of 0 has no percentage and would divide by zero, so the bar stays where it was.
        // 3 of 12 gives 25.
        if (total > 0) {
            listener_.progress(100.0 * done / total);
        }
        listener_.status(
            {Kind::BUSY, format_text("%s, %d/%d", title_of_stage(stage).c_str(), done, total)});
    });
    stage_ = Stage::IMPORT;
    return true;
}

bool ImportRun::import() {
    if (task_->step()) {
        return true;
    }
    // A copy, as stop() below destroys the task.
    const Record result = task_->result();
    ok_ = flag_of(result, "ok");
    // Gathered before success is judged, so remarks are kept for a good import as well. They join
    // those already in remarks_.
    for (const char* key : {"also_refused", "facts", "odd"}) {
        for (const Value& line : list_of(result, key)) {
            remarks_.push_back(as_text(line));
        }
    }
    if (ok_) {
        // Remembers the dump's sha1 for this edition, and does so only after a successful import.
        facts_.keep_imported(id_, rom_->sha1());
        return stop(RomImport::ready_message(result));
    }
    // A full disk, for one, is only named in the detail.
    const std::string detail = text_of(result, "detail");
    const std::size_t more = list_of(result, "also_refused").size();
    // The message comes first, then the detail on a line of its own if there is one, then the
    // count of further refusals if it is not 0.
    return stop(
        text_of(result, "message") + (detail.empty() ? "" : "\n" + detail) +
        (more == 0 ? "" : format_text("\nWhat else is wrong is named in the log: %zu.", more)));
}

} // namespace tavrel
