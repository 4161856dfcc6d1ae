#pragma once

#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "game/core/ports/http_client.h"
#include "game/mods/packages/mod_art.h"
#include "game/mods/packages/mod_catalogue.h"
#include "game/mods/packages/mod_index.h"
#include "game/mods/packages/mod_installer.h"

namespace tavrel {

/// Reads the sources of mods, and downloads what the user asks for: one after the other.
///
/// Without being asked it fetches nothing but lists and icons, and only where a person sits before
/// the screen.
class ModTransfers {
public:
    static constexpr std::size_t MAX_DOWNLOAD_BYTES = std::size_t{96} << 20;

    /// How a message is meant; names colours of the theme.
    enum class Tone { MUTED, ACCENT, WARNING, ERROR };

    struct Parts {
        HttpClient& http;
        VellModIndex& index;
        Gen2ModInstaller& installer;
        VellModArt& art;
        bool may_start_alone = false;

        std::function<void(const std::string& text, Tone tone)> tell;
        std::function<std::vector<Gen2ModCatalogue::Row>()> rows; ///< all that are listed
        std::function<void()> listed;                             ///< another list was read
        std::function<void()> settled;                            ///< nothing is under way any more
        std::function<void()> installed;                          ///< mods must be loaded anew

        /// A new mod lies there, switched off until the user agrees to its code.
        std::function<void(const std::string& id)> arrived;
    };
    explicit ModTransfers(Parts parts) : parts_(std::move(parts)) {}

    /// What the sources offer, by their address: the copies that are there.
    const std::map<std::string, std::vector<ModListing>>& listings() const { return listings_; }
    void read_copies(); ///< lets icons that failed be tried again, too

    bool busy() const { return transfer_.connected() || !to_read_.empty() || !to_update_.empty(); }

    void read(const std::string& feed); ///< after what is under way
    void read_new_sources();            ///< those without a copy, once
    void check_all();

    void download(const Gen2ModCatalogue::Row& row);
    void download_all(const std::vector<Gen2ModCatalogue::Row>& rows);
    std::vector<Gen2ModCatalogue::Row> updates() const;

    void fetch_icons(std::vector<std::string> addresses);

private:
    using Done = std::function<void()>;

    /// False if nothing comes from there. No other transfer may run.
    bool get(const std::string& address, HttpClient::Answer answer);
    void read(const std::string& feed, const Done& then);
    std::string told(const VellModIndex::Feed& list) const;
    void read_next();
    void go_on(); ///< with what was asked for meanwhile
    void download(const Gen2ModCatalogue::Row& row, const std::function<void(bool)>& then);
    void update_next();
    bool install(const Gen2ModCatalogue::Row& row, const Bytes& archive);
    void fetch_next_icon();

    const Parts parts_;
    std::map<std::string, std::vector<ModListing>> listings_;
    Connection transfer_, icon_transfer_;
    std::deque<std::string> to_read_;
    std::set<std::string> read_once_;
    bool checking_ = false;  ///< this run ends by telling what is new
    std::size_t unread_ = 0; ///< sources of this run that did not answer
    std::deque<Gen2ModCatalogue::Row> to_update_;
    int updated_ = 0;
    std::deque<std::string> icons_;
    std::set<std::string> icons_asked_; ///< one that fails waits
    int icons_seen_ = 0, icons_unseen_ = 0;
};

} // namespace tavrel
