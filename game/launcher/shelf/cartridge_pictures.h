#pragma once

#include <QObject>
#include <functional>
#include <map>
#include <set>
#include <string>

#include "game/launcher/shelf/cartridge_art.h"
#include "game/launcher/shelf/cartridge_picture.h"
#include "game/launcher/shelf/kept_faces.h"

namespace tavrel {

/// Off the middle of the shelf a cartridge fades towards the outside.
enum class Fade { NONE, LEFT, RIGHT };

/// What cartridges look like, at the size at which they are shown: the user's picture or ours, or
/// the outline of an empty place. Each is drawn once and kept until another size is asked for.
///
/// `width` is that of the cartridge's box. The images reach beyond it by a margin on all
/// sides, where cartridges cast their shadow.
class CartridgePictures : public QObject {
    Q_OBJECT
public:
    static QSize image_size(int width);
    static QRect box_of(int width); ///< where it lies in the image

    CartridgePictures(VellCartridgeArt& art, const Folders& folders) : art_(art), kept_(folders) {}

    /// How much of a picture's opacity is left at a place across it, from 0 to 1.
    static double share_at(double across, double slot);

    /// Reads the picture of a former start, if there is one, while there is time.
    void fetch(const std::string& game_id, bool empty, Fade fade);

    struct Look {
        int width; ///< that of the cartridge in the middle
        int shown; ///< the same, unless it rests beside the middle
        Fade fade = Fade::NONE;
    };
    QImage picture(const std::string& game_id, const Look& look);
    QImage bay(const std::string& game_id, const Look& look, const BayColors& colors, double point);

    /// The user has chosen another picture, or none.
    void forget(const std::string& game_id);

    /// Once before every picture, while there is time: draws one that will be needed soon, at the
    /// size that was asked for last, or keeps one for the next start.
    void prepare(const std::vector<std::string>& game_ids);

private:
    void use_width(int width);
    QImage face(const std::string& game_id) const;
    QImage draw(const std::string& game_id) const;
    QImage kept_or(const std::string& name, const std::string& drawn_as,
                   const std::function<QImage()>& draw);
    QImage beside(const std::string& name, const std::string& drawn_as, const Look& look,
                  const std::function<QImage()>& large);

    VellCartridgeArt& art_;
    KeptFaces kept_;
    struct Drawn {
        std::string drawn_as;
        QImage image;
    };
    std::map<std::string, Drawn> unkept_; ///< not on the disk yet
    std::set<std::string> asked_;         ///< looked for on the disk
    int calm_ = 0;                        ///< pictures since the size has changed
    int width_ = 0;
    std::map<std::string, QImage> pictures_;
    std::map<std::string, QImage> bays_;
};

} // namespace tavrel
