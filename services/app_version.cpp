/*
 * Derives the project's web addresses from the repository's, which of_build() takes from the
 * build's configuration. What cannot be formed comes out as an empty string.
 */
#include "services/app_version.h"

namespace tavrel {

namespace {

constexpr std::string_view SCHEME = "https://";

std::string below(const std::string& page, std::string_view path) {
    return page.empty() ? std::string() : page + std::string(path);
}

/// What a packager typed, if it is an https address; without a slash at its end.
std::string address(std::string_view text) {
    // The slashes go first, as below() appends paths that begin with one.
    while (text.ends_with('/')) {
        text.remove_suffix(1);
    }
    return text.starts_with(SCHEME) ? std::string(text) : std::string();
}

} // namespace

std::string ProjectAddresses::issues() const {
    return below(repository, "/issues/new");
}

std::string ProjectAddresses::releases_page() const {
    return below(repository, "/releases");
}

std::string ProjectAddresses::releases_api() const {
    // The search begins behind the scheme, so the slash it finds ends the host: HOST/OWNER/NAME
    // becomes api.HOST/repos/OWNER/NAME/releases/latest.
    const std::size_t path = repository.find('/', SCHEME.size());
    return repository.starts_with(SCHEME) && path != std::string::npos
               ? "https://api." + repository.substr(SCHEME.size(), path - SCHEME.size()) +
                     "/repos" + repository.substr(path) + "/releases/latest"
               : std::string();
}

ProjectAddresses ProjectAddresses::of_build() {
    return {address(TAVREL_REPOSITORY), address(TAVREL_CHAT), address(TAVREL_MODS)};
}

} // namespace tavrel
