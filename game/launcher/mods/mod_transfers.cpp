/*
 * Reads lists of mods from their sources, downloads and installs mods, and fetches their icons.
 * Lists and archives share one transfer and wait in queues of their own; icons have a second
 * transfer. A queue moves on by callback: when an answer has been dealt with, its entry leaves the
 * front and the next one starts, until the queue is empty and settled() is told. So a step that
 * did not call its `then` would stall everything behind it.
 */
#include "game/launcher/mods/mod_transfers.h"

#include <algorithm>
#include <utility>

#include "game/core/text.h"
#include "game/mods/packages/mod_refusal.h"

namespace tavrel {

namespace {

constexpr int OK = 200;

const char* plural(std::size_t count) {
    return count == 1 ? "" : "s";
}

} // namespace

// Fills the listings from the copies kept by the index, without asking the network. A source with
// no usable copy gets no entry, which read_new_sources takes as a reason to read it. Icons that
// were asked for before may be asked for again.
void ModTransfers::read_copies() {
    icons_asked_.clear();
    listings_.clear();
    for (const VellModIndex::Source& source : parts_.index.followed()) {
        if (VellModIndex::Feed copy = parts_.index.cached_feed(source.feed)) {
            listings_[source.feed] = std::move(copy.entries);
        }
    }
}

// Starts the shared transfer and says whether it is under way. After false the caller has to carry
// on by itself, as both callers do by calling `then`.
bool ModTransfers::get(const std::string& address, HttpClient::Answer answer) {
    if (!VellModIndex::is_downloadable(address)) {
        parts_.tell("That address is not an https URL.", Tone::ERROR);
        return false;
    }
    transfer_ =
        parts_.http.get({.address = address, .max_bytes = MAX_DOWNLOAD_BYTES, .max_seconds = 600},
                        [this, answer = std::move(answer)](const HttpAnswer& got) {
                            // Released before the answer runs, because the answer may start the
                            // next transfer, which is kept in the same member.
                            transfer_.release();
                            answer(got);
                        });
    if (!transfer_.connected()) {
        parts_.tell("Could not reach " + address + ".", Tone::ERROR);
    }
    return transfer_.connected();
}

// Sources

void ModTransfers::read(const std::string& feed) {
    // Asked before the feed joins the queue: if something is running already, its end leads to
    // this feed, and a second start would disturb it.
    const bool idle = !busy();
    // The feed being read stays at the front until it is done, so it is found here too and not
    // queued twice.
    if (std::ranges::find(to_read_, feed) == to_read_.end()) {
        to_read_.push_back(feed);
    }
    if (idle) {
        read_next();
    }
}

// Follows a single download. Sources that were asked for in the meantime are read now, as they had
// to wait for the transfer.
void ModTransfers::go_on() {
    if (to_read_.empty()) {
        parts_.settled();
    } else {
        read_next();
    }
}

// Reads one source and calls `then` once, whichever way it ends: no longer followed, answered, or
// not even started.
void ModTransfers::read(const std::string& feed, const Done& then) {
    parts_.tell("Reading " + feed + "...", Tone::MUTED);
    const bool started = get(feed, [this, feed, then](const HttpAnswer& got) {
        const auto followed = parts_.index.followed();
        if (std::ranges::find(followed, feed, &VellModIndex::Source::feed) == followed.end()) {
            then(); // nobody wants it any more
            return;
        }
        const bool arrived = got.ok && got.status == OK;
        // The index gets either the text or the problem, the other being empty. After a failure it
        // may still return a list, marked as stale, from the copy it saved.
        const VellModIndex::Feed list = parts_.index.receive_feed(
            feed, arrived ? sound_text(text_of_bytes(got.body)) : "",
            arrived ? "" : format_text("That source could not be read (HTTP %d).", got.status));
        // A stale list counts as unread although it is shown, so a check cannot claim that
        // everything is up to date on the strength of an old copy.
        unread_ += !list || list.stale ? 1 : 0;
        if (!list) {
            parts_.tell(list.detail, Tone::ERROR);
        } else {
            listings_[feed] = list.entries;
            parts_.listed();
            if (list.stale) {
                parts_.tell(list.problem + " Showing the copy saved " +
                                VellModIndex::age_text(list.age) + " ago.",
                            Tone::WARNING);
            } else {
                parts_.tell(told(list), Tone::MUTED);
            }
        }
        then();
    });
    if (!started) {
        ++unread_;
        then();
    }
}

// Words the message after a list has been read. The installed versions are gathered first, to
// count which entries are newer.
std::string ModTransfers::told(const VellModIndex::Feed& list) const {
    std::map<std::string, std::string> installed;
    for (const Gen2ModCatalogue::Row& row : parts_.rows()) {
        if (row.manifest) {
            // The row's own verdict goes first: a mod judged up to date enters with the listing's
            // version, even where its manifest names another.
            installed[row.id] =
                row.update == ModUpdate::UP_TO_DATE ? row.listing->version : row.manifest->version;
        }
    }
    const std::size_t count = list.entries.size();
    const int newer = VellModIndex::update_count(list.entries, installed);
    return format_text("%s lists %zu mod%s.", list.name.empty() ? "That source" : list.name.c_str(),
                       count, plural(count)) +
           (newer > 0 ? format_text("  %d can be updated.", newer) : "");
}

void ModTransfers::read_new_sources() {
    if (busy() || !parts_.may_start_alone) {
        return;
    }
    for (const VellModIndex::Source& source : parts_.index.followed()) {
        // A source is tried on its own initiative once. The insertion fails the second time, so
        // one that cannot be reached is not asked again and again; check_all and read() still ask
        // it.
        if (!listings_.contains(source.feed) && read_once_.insert(source.feed).second) {
            to_read_.push_back(source.feed);
        }
    }
    if (!to_read_.empty()) {
        read_next();
    }
}

void ModTransfers::check_all() {
    if (busy()) {
        return;
    }
    for (const VellModIndex::Source& source : parts_.index.followed()) {
        to_read_.push_back(source.feed);
        // Marked as read, so that read_new_sources does not ask again for those that fail now.
        read_once_.insert(source.feed);
    }
    if (to_read_.empty()) {
        parts_.tell("There is no source to ask. Add one under Sources.", Tone::MUTED);
        return;
    }
    // Tells read_next to sum up at the end; unread_ counts from here for that message.
    checking_ = true;
    unread_ = 0;
    parts_.tell("Checking mod sources for updates...", Tone::MUTED);
    read_next();
}

// Reads the queue to its end, one source after the other, then reports. A failed source does not
// stop the rest.
void ModTransfers::read_next() {
    if (!to_read_.empty()) {
        const std::string feed = to_read_.front();
        read(feed, [this] {
            to_read_.pop_front();
            read_next();
        });
        return;
    }
    parts_.settled();
    // The summary belongs to check_all. After other reads the message about the source itself
    // stays in view.
    if (!std::exchange(checking_, false)) {
        return;
    }
    const std::size_t count = updates().size();
    const std::string unread =
        unread_ > 0 ? format_text("%zu source%s could not be read.", unread_, plural(unread_)) : "";
    if (count > 0) {
        // Gives "1 mod update is available" or "2 mod updates are available", with the unread
        // sources after it, if there are some.
        parts_.tell(
            format_text("%zu mod update%s available. Choose its download button to install.", count,
                        count == 1 ? " is" : "s are") +
                (unread.empty() ? "" : "  " + unread),
            Tone::ACCENT);
    } else if (!unread.empty()) {
        parts_.tell(unread, Tone::WARNING);
    } else {
        parts_.tell("All installed mods are up to date.", Tone::MUTED);
    }
}

// Downloads

std::vector<Gen2ModCatalogue::Row> ModTransfers::updates() const {
    // Starts from all rows and keeps those with a listing whose action is UPDATE or REPLACE; mods
    // that are merely on offer do not count.
    std::vector<Gen2ModCatalogue::Row> rows = parts_.rows();
    std::erase_if(rows, [](const Gen2ModCatalogue::Row& row) {
        const auto action = Gen2ModCatalogue::action_for(row);
        return !row.listing || (action != Gen2ModCatalogue::Action::UPDATE &&
                                action != Gen2ModCatalogue::Action::REPLACE);
    });
    return rows;
}

void ModTransfers::download(const Gen2ModCatalogue::Row& row) {
    // A request that comes while something else runs is dropped, not queued.
    if (!busy()) {
        download(row, [this](bool) { go_on(); });
    }
}

// Calls `then` with true only if the mod was installed; a missing address, a failed transfer and a
// refused archive all give false.
void ModTransfers::download(const Gen2ModCatalogue::Row& row,
                            const std::function<void(bool)>& then) {
    const std::string address = row.listing ? row.listing->download : std::string();
    if (!VellModIndex::is_downloadable(address)) {
        parts_.tell(row.name + " has no download in its source.", Tone::ERROR);
        then(false);
        return;
    }
    parts_.tell("Downloading " + row.name + "...", Tone::MUTED);
    // The row is copied into the answer, which may come after the caller's row is gone.
    const bool started = get(address, [this, row, then](const HttpAnswer& got) {
        const bool arrived = got.ok && got.status == OK;
        if (!arrived) {
            parts_.tell(
                format_text("%s could not be downloaded (HTTP %d).", row.name.c_str(), got.status),
                Tone::ERROR);
        }
        then(arrived && install(row, got.body));
    });
    if (!started) {
        then(false);
    }
}

bool ModTransfers::install(const Gen2ModCatalogue::Row& row, const Bytes& archive) {
    // Whoever lets a source replace a mod that is on has agreed to what runs then.
    const ModOrigin known = parts_.installer.origins.of(row.id);
    // Consent given earlier holds only for the same source. With a new source it takes a row that
    // takes over a mod which is switched on.
    const ModOrigin origin{
        .feed = row.feed,
        .offered = row.listing->version,
        .agreed = (known.agreed && known.feed == row.feed) || (row.takes_over() && row.enabled)};
    const auto installed = parts_.installer.install_bytes(archive, row.present, row.id, origin);
    if (!installed) {
        parts_.tell(row.name + " was not installed: " + VellModRefusal::text(installed),
                    Tone::ERROR);
        return false;
    }
    parts_.installed();
    parts_.tell("Installed " + installed.name + ".", Tone::ACCENT);
    // `row` still describes the state before the installation. So arrived() is told of mods that
    // were not there before and that nobody has agreed to yet; an update passes quietly.
    if (!origin.agreed && !row.installed()) {
        parts_.arrived(installed.id);
    }
    return true;
}

void ModTransfers::download_all(const std::vector<Gen2ModCatalogue::Row>& rows) {
    if (busy()) {
        return;
    }
    // Copied, since the list the rows came from may change while the downloads run. An empty list
    // ends here without a message.
    to_update_.assign(rows.begin(), rows.end());
    updated_ = 0;
    if (!to_update_.empty()) {
        update_next();
    }
}

// Installs the waiting rows one by one. One that fails is skipped and not counted: of three with
// one failure, the end says "Updated 2 mods."
void ModTransfers::update_next() {
    if (!to_update_.empty()) {
        // A copy, as the entry is removed from the queue before the next step.
        const Gen2ModCatalogue::Row row = to_update_.front();
        download(row, [this](bool done) {
            updated_ += done ? 1 : 0;
            to_update_.pop_front();
            update_next();
        });
        return;
    }
    parts_.settled();
    const int count = std::exchange(updated_, 0);
    if (count > 0) {
        parts_.tell(format_text("Updated %d mod%s.", count, plural(count)), Tone::ACCENT);
    } else {
        parts_.tell("No mod update could be installed.", Tone::ERROR);
    }
    // Sources asked for during the updates were only queued, so their reading has to be started
    // here.
    if (!to_read_.empty()) {
        read_next();
    }
}

// Icons

void ModTransfers::fetch_icons(std::vector<std::string> addresses) {
    // Replaces the icons still waiting; the one on its way is not stopped, and its answer goes on
    // with the new list.
    icons_.assign(addresses.begin(), addresses.end());
    fetch_next_icon();
}

void ModTransfers::fetch_next_icon() {
    // Ends as soon as a transfer is under way, so icons come one at a time. If one cannot be
    // started, the loop tries the next address.
    while (parts_.may_start_alone && !icon_transfer_.connected() && !icons_.empty()) {
        const std::string address = icons_.front();
        icons_.pop_front();
        // An address is asked for once until read_copies clears the set, so broken icons are not
        // fetched over and over.
        if (!icons_asked_.insert(address).second) {
            continue;
        }
        icon_transfer_ = parts_.http.get(
            {.address = address, .max_bytes = VellModArt::MAX_ICON_BYTES},
            [this, address](const HttpAnswer& got) {
                icon_transfer_.release();
                // Adds 1 if all of it holds. The order matters: an icon is put into the cache only
                // after its bytes have proved to be a picture.
                icons_unseen_ += got.ok && got.status == OK &&
                                 parts_.art.icon_texture_from_bytes(got.body) &&
                                 parts_.art.cache_icon(address, got.body);
                // Comes before the test below, which needs to know whether another icon is on its
                // way.
                fetch_next_icon();
                // The whole list is shown anew: for each of hundreds, that would stop the window.
                if (icons_unseen_ > (icon_transfer_.connected() ? icons_seen_ : 0)) {
                    // While more are coming, the new icons must outnumber those already shown: the
                    // list is renewed after 1, 3, 7 and 15 icons, and once more at the end for the
                    // rest.
                    icons_seen_ += std::exchange(icons_unseen_, 0);
                    parts_.listed();
                }
            });
    }
}

} // namespace tavrel
