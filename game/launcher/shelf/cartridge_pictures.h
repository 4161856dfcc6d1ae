#pragma once

#include <QObject>
#include <map>
#include <set>
#include <string>

#include "game/launcher/shelf/cartridge_art.h"
#include "game/launcher/shelf/cartridge_picture.h"
#include "game/launcher/shelf/kept_faces.h"

namespace tavrel {

struct CartridgeShell;

/// What cartridges look like, at the size at which they are shown: the user's picture or ours, or
/// the outline of an empty place. Each is drawn once and kept until another size is asked for.
///
/// `width` is that of the cartridge's box. The images reach MARGIN times as far beyond it on all
/// sides, where cartridges cast their shadow.
class CartridgePictures : public QObject {
    Q_OBJECT
public:
    static constexpr double MARGIN = 0.1;

    CartridgePictures(VellCartridgeArt& art, const Folders& folders) : art_(art), kept_(folders) {}

    QImage picture(const std::string& game_id, int width);
    QImage bay(const std::string& game_id, int width, const BayColors& colors, double point);

    /// The user has chosen another picture, or none.
    void forget(const std::string& game_id) { pictures_.erase(game_id); }

    /// Once before every picture, while there is time: draws one that will be needed soon, at the
    /// size that was asked for last, or keeps one for the next start.
    void prepare(const std::vector<std::string>& game_ids);

private:
    void use_width(int width);
    QImage face(const std::string& game_id) const;
    QImage draw(const std::string& game_id);
    std::string drawn_as(const std::string& game_id) const;

    VellCartridgeArt& art_;
    KeptFaces kept_;
    std::set<std::string> unkept_; ///< drawn, and not on the disk yet
    int calm_ = 0;                 ///< pictures since the size has changed
    int width_ = 0;
    std::map<std::string, QImage> pictures_;
    std::map<std::pair<const CartridgeShell*, std::string>, QImage> bays_; // by their colours
};

} // namespace tavrel
