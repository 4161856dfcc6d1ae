/*
 * Turns what the mod host, the followed sources and the user's clicks amount to into rows,
 * messages and questions for the mods page. list() builds rows_ for lookups and groups_ for the
 * page from the same catalogue. An action finds its row, perhaps puts a question sheet before the
 * user, lets the installer, the host or transfers_ do the work, then reloads and reports. A reload
 * rebuilds rows_ and wipes the status line, so actions keep a copy of their row and tell their
 * outcome last. Transfers answer through the callbacks given in the constructor.
 */
#include "game/launcher/mods/mods_model.h"

#include <algorithm>
#include <map>

#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/launcher/look/qt_text.h"
#include "game/mods/packages/mod_refusal.h"

namespace tavrel {

namespace {

using Action = Gen2ModCatalogue::Action;
using Tone = ModTransfers::Tone;

// Indexed by the number of a Tone, so the order must follow that enum: MUTED, ACCENT, WARNING,
// ERROR.
constexpr const char* TONES[] = {"muted", "accentInk", "warning", "error"};
// Indexed by what action_for() returns, so a new or moved Gen2ModCatalogue::Action needs the same
// change here.
constexpr const char* ACTIONS[] = {"download", "replace", "update", "remove"};

/// "lamp  1.0.0  1.1.0 available"
std::string version_line(const Gen2ModCatalogue::Row& row) {
    const std::string line = row.id + (row.version.empty() ? "" : "  " + row.version);
    // A row can be present without being installed: its files lie there but the mod did not load.
    // With the id "lamp" and no version that gives "lamp  Installed, not loaded".
    if (!row.installed()) {
        return line + (row.present ? "  Installed, not loaded" : "  Not installed");
    }
    // The listing is read here without a test, so UPDATE_AVAILABLE may come only with a row that
    // has one.
    return row.update == ModUpdate::UPDATE_AVAILABLE
               ? line + "  " + row.listing->version + " available"
           : row.update == ModUpdate::INSTALLED_IS_NEWER ? line + "  newer than this source"
                                                         : line;
}

/// The name of a mod's folder, which a refused one is called by.
std::string folder_of(const Record& refusal) {
    // A directory such as "mods/lamp" gives "lamp". A refusal without a directory falls back to
    // its id, which passes through filename() unchanged as long as it holds no separator, and then
    // to "?".
    return text_of_path(
        path_of(text_of(refusal, "directory", text_of(refusal, "id", "?"))).filename());
}

/// Whether it is why a mod isn't loaded, and not only something that the mod has tried in vain.
bool is_of_whole_mod(const Value& refusal) {
    return has(as_record(refusal), "directory");
}

/// All that was refused. Why a mod isn't loaded comes first, or its patches would hide it.
List refused_by(const Gen2ModHost& host) {
    // Sorts a copy, so the host keeps its own order. The partition is stable: within both halves
    // refusals stay in the order in which they were noted.
    List refused = host.failures();
    std::stable_partition(refused.begin(), refused.end(), is_of_whole_mod);
    return refused;
}

} // namespace

// transfers_ keeps references to index_, installer_ and art_, so the header must declare those
// three before it. The callbacks capture this and reach members that are built later still, so
// they may run only once construction is over. No row exists until list() is first called.
ModsModel::ModsModel(Parts parts)
    : parts_(std::move(parts)),
      transfers_({.http = parts_.http,
                  .index = index_,
                  .installer = installer_,
                  .art = art_,
                  .may_start_alone = parts_.player_launch,
                  .tell = [this](const std::string& text, Tone tone) { tell(text, tone); },
                  .rows = [this] { return rows_; },
                  .listed = [this] { list(); },
                  .settled =
                      [this] {
                          // The page hears of busy through statusChanged and of updates through
                          // changed, so the end of a run needs both.
                          Q_EMIT changed();
                          Q_EMIT statusChanged();
                      },
                  .installed = [this] { reload(); },
                  .arrived =
                      [this](const std::string& id) {
                          // Works only if the new mod is already in rows_; otherwise nothing is
                          // asked. The row is copied because the pointer dies when the list is
                          // next built.
                          if (const Row* const row = find(qt(id))) {
                              ask_to_run(Row(*row));
                          }
                      }}) {
    transfers_.read_copies();
}

// Clears the status line, so a caller with something to say must tell it after this, not before.
void ModsModel::refresh() {
    transfers_.read_copies();
    tell("", Tone::MUTED);
    list();
}

// Rebuilds rows_ from nothing, which leaves pointers from find() dangling. It doesn't touch the
// status line, unlike refresh().
void ModsModel::list() {
    groups_.clear();
    rows_.clear();
    // shown() fills this again through icon_of() while the rows are built, so it must be emptied
    // before the loop and handed on after it.
    missing_icons_.clear();
    for (const Gen2ModCatalogue::Group& group : Gen2ModCatalogue::groups(
             parts_.host.found(), index_.followed(), transfers_.listings(),
             parts_.host.present_ids(), parts_.host.state, installer_.origins.all())) {
        QVariantList rows;
        for (const Row& row : group.rows) {
            rows.push_back(shown(row));
            rows_.push_back(row);
        }
        groups_.push_back(QVariantMap{{"label", qt(group.source.label)}, {"rows", rows}});
    }
    Q_EMIT changed();
    transfers_.fetch_icons(missing_icons_);
}

// The installed mod's own icon goes first, then the stored copy of the one its source lists. With
// neither, the result is empty and the address is noted for fetching, if art_ wants it.
QString ModsModel::icon_of(const Row& row) {
    SharedPicture picture =
        row.manifest ? art_.icon_texture(VellModArt::icon_path(*row.manifest)) : nullptr;
    const std::string address = row.listing ? row.listing->icon : std::string();
    if (!picture) {
        picture = art_.cached_icon(address);
    }
    if (!picture) {
        if (art_.wants_fetch(address)) {
            missing_icons_.push_back(address);
        }
        return {};
    }
    // Keyed by picture and not by mod, so rows that share one picture share its text, and
    // rebuilding the list doesn't encode it again. An empty entry is one that was just made by
    // this lookup.
    QString& url = icons_[picture];
    if (!url.isEmpty()) {
        return url;
    }
    const Bytes png = parts_.images.encode_png(*picture);
    const QByteArray bytes(reinterpret_cast<const char*>(png.data()),
                           static_cast<qsizetype>(png.size()));
    // The picture travels inside the address itself, so the page needs no file or image provider
    // to show it.
    url = "data:image/png;base64," + QString::fromLatin1(bytes.toBase64());
    return url;
}

// These keys are what the page reads, and mod() starts from the same map. Not const, because
// icon_of() fills icons_ and missing_icons_.
QVariantMap ModsModel::shown(const Row& row) {
    return {{"id", qt(row.id)},
            {"name", qt(row.name)},
            {"line", qt(version_line(row))},
            {"icon", icon_of(row)},
            {"source", qt(row.source_label)},
            {"installed", row.installed()},
            {"enabled", row.enabled},
            {"present", row.present},
            {"reason", reason_of(row)},
            {"listed", row.listing.has_value()},
            {"action", ACTIONS[static_cast<int>(Gen2ModCatalogue::action_for(row))]}};
}

/// Why it is not loaded; empty for one that is, or was never meant to be.
QString ModsModel::reason_of(const Row& row) const {
    if (!row.present) {
        return {};
    }
    const std::string folder = row.folder(); // two may hold mods of one id
    for (const Value& value : refused_by(parts_.host)) {
        const Record& refusal = as_record(value);
        // A refusal of the whole mod is matched by folder, the others by id. If "lamp" and
        // "lamp-old" both hold the id "lamp", a refused directory "mods/lamp-old" explains only
        // the row in that folder. The first match wins, which is why refused_by() puts whole mods
        // in front.
        if (folder_of(refusal) == (is_of_whole_mod(value) ? folder : row.id)) {
            return qt(VellModRefusal::text(refusal));
        }
    }
    return {};
}

// Null if no row has this id. The pointer leads into rows_ and holds only until the next list(),
// which reload() and refresh() also call.
const ModsModel::Row* ModsModel::find(const QString& id) const {
    const auto row = std::ranges::find(rows_, id.toStdString(), &Row::id);
    return row == rows_.end() ? nullptr : &*row;
}

/// Two mods that change everything refuse each other a thousand rows: nobody reads those here, and
/// the page would take seconds.
QVariantList ModsModel::refusals(bool running) const {
    constexpr int MOST_OF_ONE = 20;
    QVariantList list;
    std::map<std::string, int> counts;
    const auto add = [&](const std::string& name, const std::string& text) {
        list.push_back(QVariantMap{{"name", qt(name)}, {"text", qt(text)}});
    };
    for (const Value& value : refused_by(parts_.host)) {
        const Record& refusal = as_record(value);
        // The order of the tests matters: a refusal from the other group, or one of a whole mod,
        // is not counted, and the latter is shown whatever the count. Counting goes on past the
        // limit, so that the rest can be told.
        if (parts_.session.is_of_running_mod(refusal) == running &&
            (is_of_whole_mod(value) || ++counts[folder_of(refusal)] <= MOST_OF_ONE)) {
            add(folder_of(refusal), VellModRefusal::text(refusal));
        }
    }
    // With 23 refusals of one mod, 20 are shown above and this adds "The log lists 3 more." These
    // lines come last, sorted by name.
    for (const auto& [name, count] : counts) {
        if (count > MOST_OF_ONE) {
            add(name, "The log lists " + std::to_string(count - MOST_OF_ONE) + " more.");
        }
    }
    return list;
}

QString ModsModel::folder() const {
    return qt(text_of_path(parts_.folders.user / "mods"));
}

// Replaces the message before it; an empty text clears the line. An error is heard as well as
// seen.
void ModsModel::tell(const std::string& text, Tone tone) {
    status_ = qt(text);
    tone_ = TONES[static_cast<int>(tone)];
    if (tone == Tone::ERROR) {
        parts_.play_sound("error");
    }
    Q_EMIT statusChanged();
}

// Success leaves the earlier message standing. The signal goes out either way, so that a control
// whose change was refused falls back to the real value. groups_ is not rebuilt here.
void ModsModel::tell(const Result& result) {
    if (!result) {
        tell(VellModRefusal::text(result), Tone::ERROR);
    }
    Q_EMIT changed(); // the page shows what really holds
}

/// What is switched, put in or taken out counts at once.
void ModsModel::reload() {
    // The session must load first, since the list is made from what the host has found by then.
    parts_.session.reload_mods();
    refresh();
}

// The list

void ModsModel::update() {
    // One button serves both steps: with nothing newer known it asks the sources, and with
    // something known it installs that. The signal at the end lets the page read busy again.
    const std::vector<Row> updates = transfers_.updates();
    if (updates.empty()) {
        transfers_.check_all();
    } else {
        ask_to_replace(updates,
                       [this](const std::vector<Row>& rows) { transfers_.download_all(rows); });
    }
    Q_EMIT statusChanged();
}

void ModsModel::download(const QString& id) {
    if (const Row* const row = find(id)) {
        // A single row either takes over or it doesn't, so the callback gets exactly this one and
        // front() is there.
        ask_to_replace({*row},
                       [this](const std::vector<Row>& rows) { transfers_.download(rows.front()); });
    }
    Q_EMIT statusChanged();
}

/// Before a source replaces what is not known to be its own, the user agrees.
void ModsModel::ask_to_replace(const std::vector<Row>& rows, const Download& download) {
    // Without a row that takes over, the callback runs at once with all rows. The same happens
    // while a transfer is under way.
    if (transfers_.busy() || std::ranges::none_of(rows, &Row::takes_over)) {
        download(rows);
        return;
    }
    std::vector<QuestionSheet::Text> texts;
    std::vector<Row> own;
    for (const Row& row : rows) {
        if (row.takes_over()) {
            texts.push_back({row.name + " is from " + source_of(row) + ". The one from " +
                             row.source_label + " would replace it" +
                             (row.enabled ? " and run at once." : ".")});
        } else {
            own.push_back(row);
        }
    }
    // The answer comes later, when rows_ may have been rebuilt, so the buttons hold copies of the
    // rows and of the callback.
    std::vector<QuestionSheet::Button> actions = {
        {"Replace", "download", Gen2LauncherTheme::DANGER, [this, download, rows] {
             download(rows);
             Q_EMIT statusChanged();
         }}};
    // Of three updates with one that takes over, "Replace" downloads three and this button two. If
    // all take over, there are no others and the button is left out.
    if (!own.empty()) {
        actions.push_back(
            {"Update only the others", "", Gen2LauncherTheme::NEUTRAL, [this, download, own] {
                 download(own);
                 Q_EMIT statusChanged();
             }});
    }
    // Braced initialisers run from left to right: the title reads texts.size() before texts is
    // moved away. Swapping the two would break the title.
    parts_.ask(std::make_unique<QuestionSheet>(
        QuestionSheet::Content{.title = texts.size() == 1 ? "Replace mod" : "Replace mods",
                               .texts = std::move(texts),
                               .actions = std::move(actions),
                               .careful = true}));
}

// A source that is no longer followed has no label to look up, so its bare address is shown.
std::string ModsModel::source_of(const Row& row) const {
    if (row.origin.feed.empty()) {
        return "a file or an unknown source";
    }
    for (const VellModIndex::Source& source : index_.followed()) {
        if (source.feed == row.origin.feed) {
            return source.label;
        }
    }
    return row.origin.feed;
}

void ModsModel::enable(const QString& id, bool on) {
    const Row* const found = find(id);
    if (!found) {
        return;
    }
    // Copied because switch_mod() reloads, which destroys the row that found points to.
    const Row row = *found;
    if (on && row.awaits_consent()) {
        ask_to_run(row);
        Q_EMIT changed(); // it is off till then
        return;
    }
    switch_mod(row, on);
}

/// It comes when a download ends, perhaps in the middle of something else: a stray press leaves the
/// mod off.
void ModsModel::ask_to_run(const Row& row) {
    // The button keeps its own copy of the row, as the list may change before the user answers.
    parts_.ask(std::make_unique<QuestionSheet>(QuestionSheet::Content{
        .title = "Run " + row.name + "?",
        .texts = {{"It comes from " + source_of(row) +
                   ", and its code has not run here yet. It is installed and switched off."}},
        .actions = {{"Leave it off", "", Gen2LauncherTheme::NEUTRAL, [] {}},
                    {"Switch it on", "check", Gen2LauncherTheme::PRIMARY,
                     [this, row] { switch_mod(row, true); }}}}));
}

/// Whoever switches a downloaded mod on agrees to it; unless that is noted, it stays off.
void ModsModel::switch_mod(const Row& row, bool on) {
    // The row must not be an element of rows_: reload() clears those, and the name is still read
    // after it. The agreement is set on a copy and counts only once it is stored.
    ModOrigin origin = row.origin;
    origin.agreed = true;
    // Agreement is stored before the switch is set. If storing fails, set_enabled() isn't reached
    // and the mod stays off. Switching off, or switching on a mod that awaits no consent, stores
    // no agreement.
    if ((on && row.awaits_consent() && !installer_.origins.store(row.id, origin)) ||
        !parts_.host.state.set_enabled(row.id, on)) {
        tell("That switch could not be written to " + text_of_path(parts_.host.state.path()) + ".",
             Tone::ERROR);
        Q_EMIT changed();
        return;
    }
    reload();
    tell(row.name + " is " + (on ? "on." : "off."), Tone::MUTED);
}

void ModsModel::remove(const QString& id) {
    const Row* const found = find(id);
    if (!found) {
        return;
    }
    const Row row = *found;
    // Only a removal that can't be undone is asked about; any other happens at once.
    if (!row.removal_is_permanent()) {
        take_out(row);
        return;
    }
    parts_.ask(std::make_unique<QuestionSheet>(QuestionSheet::Content{
        .title = "Delete mod",
        .texts = {{row.name + " is from " + source_of(row) + ". Deleting it cannot be undone."}},
        .actions = {{"Delete", "trash", Gen2LauncherTheme::DANGER, [this, row] { take_out(row); }}},
        .careful = true}));
}

// Needs a row that outlives reload(), as the name is used afterwards. The folder goes along with
// the id because two folders may hold mods of one id.
void ModsModel::take_out(const Row& row) {
    if (!installer_.uninstall(row.id, row.folder())) {
        tell(row.name + " could not be removed.", Tone::ERROR);
        Q_EMIT changed();
        return;
    }
    reload();
    tell(row.name + " was removed.", Tone::MUTED);
    // Sent after the reload, so whoever listens finds a list without the mod.
    Q_EMIT removed();
}

// Sources

QVariantList ModsModel::sources() const {
    QVariantList list;
    for (const VellModIndex::Source& source : index_.followed()) {
        const VellModIndex::Feed copy = index_.cached_feed(source.feed);
        const std::size_t count = copy.entries.size();
        // A copy with one entry reads "1 mod", an empty one "0 mods"; without a copy the count is
        // not used.
        const std::string line = copy ? std::to_string(count) + (count == 1 ? " mod" : " mods") +
                                            "  read " + VellModIndex::age_text(copy.age) + " ago"
                                      : "Not read yet";
        list.push_back(QVariantMap{{"feed", qt(source.feed)},
                                   {"label", qt(source.label)},
                                   {"line", qt(line)},
                                   {"own", index_.is_built_in_source(source.feed)}});
    }
    return list;
}

bool ModsModel::follow(const QString& typed) {
    const auto followed = index_.follow(typed.toStdString());
    if (!followed) {
        tell(followed);
        return false;
    }
    refresh();
    tell("Following " + followed.source.label + ".", Tone::MUTED);
    // Reading starts last, so that what it tells is not overwritten by the line above.
    transfers_.read(followed.source.feed);
    return true;
}

void ModsModel::unfollow(const QString& feed) {
    if (const Result dropped = index_.unfollow(feed.toStdString()); !dropped) {
        tell(dropped);
        return;
    }
    // The list is built from the sources followed now, so it must be made again after one is
    // dropped.
    refresh();
    tell("Stopped following that source.", Tone::MUTED);
}

// One mod

void ModsModel::show(const QString& id) {
    // Only the id is kept; mod() looks the row up whenever the page reads it. A mod that has left
    // the list thus gives an empty map and no stale data.
    shown_ = id.toStdString();
    Q_EMIT changed();
}

QVariantMap ModsModel::mod() const {
    const Row* const row = find(qt(shown_));
    if (!row) {
        return {};
    }
    // Starts from the map that list() made, which already holds the icon, then adds what only the
    // page of one mod needs.
    QVariantMap mod;
    for (const QVariant& group : groups_) {
        for (const QVariant& listed : group.toMap()["rows"].toList()) {
            if (listed.toMap()["id"] == qt(shown_)) {
                mod = listed.toMap();
            }
        }
    }
    // An installed mod speaks for itself through its manifest; the source's word is used only
    // without one. With neither there are no titles.
    const auto titles = row->manifest  ? row->manifest->game_titles()
                        : row->listing ? VellModManifest::titles_for(row->listing->games)
                                       : std::vector<std::string>();
    mod["have"] = qt(row->manifest  ? row->manifest->version
                     : row->present ? "installed, not loaded"
                                    : "Not installed");
    mod["offered"] = qt(!row->listing                   ? ""
                        : row->listing->version.empty() ? "no version given"
                                                        : row->listing->version);
    mod["games"] = qt(join_texts(titles, ", "));
    mod["description"] = row->listing ? qt(row->listing->description) : QString();
    mod["permanent"] = row->removal_is_permanent();

    const ModViews::Surfaces view = parts_.host.view_registry.view_surfaces(row->id);
    // Empty for a mod that isn't installed or brings no view.
    mod["view"] = row->installed() && view.world && view.battle ? "Overworld and battle"
                  : row->installed() && view.world              ? "Overworld only"
                  : row->installed() && view.battle             ? "Battle only"
                                                                : "";
    mod["viewOn"] = parts_.host.view_registry.selected_view() == row->id;
    QVariantList settings;
    for (const ModSettings::Setting& setting : parts_.host.setting_rows.options(row->id)) {
        // Indexed by the setting's kind, so the order must follow ModSettings::Kind.
        constexpr const char* KINDS[] = {"ladder", "number", "button"};
        QVariantList labels;
        for (const std::string& label : setting.labels) {
            labels.push_back(qt(label));
        }
        settings.push_back(QVariantMap{{"key", qt(setting.key)},
                                       {"label", qt(setting.label)},
                                       {"kind", KINDS[static_cast<int>(setting.kind)]},
                                       {"labels", labels},
                                       {"index", setting.index},
                                       {"number", setting.number},
                                       {"from", setting.minimum},
                                       {"to", setting.maximum},
                                       {"step", setting.step},
                                       {"press", qt(setting.press_label)}});
    }
    mod["settings"] = settings;
    return mod;
}

// What value means depends on the kind: for a number 30 is the number itself, for the others it is
// a position among the choices. A key that the shown mod doesn't have is ignored without a
// message.
void ModsModel::choose(const QString& key, int value) {
    ModSettingRows& rows = parts_.host.setting_rows;
    const auto settings = rows.options(shown_);
    const auto setting = std::ranges::find(settings, key.toStdString(), &ModSettings::Setting::key);
    if (setting != settings.end()) {
        tell(setting->kind == ModSettings::Kind::NUMBER
                 ? rows.set_option(shown_, setting->key, value)
                 : rows.set_option_index(shown_, setting->key, value));
    }
}

void ModsModel::press(const QString& key) {
    tell(parts_.host.setting_rows.press_option(shown_, key.toStdString()));
}

void ModsModel::useView(bool on) {
    // Switching a view off means selecting the built-in one, so some view stays selected.
    tell(parts_.host.view_registry.select_view(on ? shown_ : std::string(ModViews::BUILT_IN)));
}

} // namespace tavrel
