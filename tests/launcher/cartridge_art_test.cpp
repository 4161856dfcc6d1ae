/*
 * Tests how a player's own picture for a cartridge is taken over, scaled down or refused, how
 * drawn faces are kept on disk under a stamp, and that the built-in pictures differ. Each test
 * works in a temporary folder of its own or draws in memory. Pictures go in through adopt and come
 * back through texture_for; faces go in through KeptFaces or CartridgePictures and are found again
 * by a later KeptFaces with the same name and stamp. Writing is finished when the writer is
 * destroyed, so the reader has to come after that.
 */
#include "game/launcher/shelf/cartridge_art.h"

#include <gtest/gtest.h>

#include <QBuffer>
#include <QImageReader>
#include <QImageWriter>
#include <thread>

#include "game/core/files/files.h"
#include "game/launcher/shelf/cartridge_picture.h"
#include "game/launcher/shelf/cartridge_pictures.h"
#include "game/launcher/shelf/kept_faces.h"
#include "game/rom/rom_registry.h"

namespace tavrel {
namespace {

struct CartridgeArtTest : testing::Test {
    std::filesystem::path save(QSize size, const char* name, const char* format) {
        QImage image(size, QImage::Format_RGB32);
        image.fill(QColor(200, 40, 10));
        const std::filesystem::path path = folder.path() / name;
        EXPECT_TRUE(image.save(QString::fromStdString(text_of_path(path)), format));
        return path;
    }
    std::filesystem::path save(std::string_view bytes, const char* name) {
        const std::filesystem::path path = folder.path() / name;
        EXPECT_TRUE(write_file(path, bytes).ok);
        return path;
    }

    /// A small file of too many pixels.
    std::filesystem::path huge() {
        // One column more than 8192 by 8192. At one bit for a pixel and in a single colour it
        // packs into a small PNG, so the refusal comes from the pixels and not from the size of
        // the file.
        QImage image(8193, 8192, QImage::Format_Mono);
        image.fill(0);
        const std::filesystem::path path = folder.path() / "huge.png";
        EXPECT_TRUE(image.save(QString::fromStdString(text_of_path(path)), "png"));
        return path;
    }

    // The order counts: folders and art are made from the members above them, and on destruction
    // the folder goes last, after art has let go of it.
    TemporaryFolder folder;
    Folders folders = folder.folders();
    VellCartridgeArt art{folders};
};

TEST_F(CartridgeArtTest, KeepsPicturesNoLargerThanTheShelfNeeds) {
    struct Case {
        QSize source, stored;
        const char* format;
    };
    // The width is cut to 1201 and the height follows, rounded down but at least 1: 3000 * 1201 /
    // 4000 = 900.75 gives 900, 10 * 1201 / 1202 = 9.99 gives 9, and 2 * 1201 / 4000 = 0.6 gives 1.
    // A picture of exactly 1201 stays as it is.
    const Case cases[] = {
        {{4000, 3000}, {1201, 900}, "jpeg"},
        {{1201, 1201}, {1201, 1201}, "png"},
        {{1202, 10}, {1201, 9}, "webp"},
        {{4000, 2}, {1201, 1}, "png"},
    };
    for (const Case& c : cases) {
        // The name lies about the format: the content decides.
        ASSERT_TRUE(art.adopt("belvan", save(c.source, "picture.jpg", c.format)).ok);
        EXPECT_TRUE(art.has_custom_art("belvan"));
        const QImage stored = art.texture_for("belvan");
        EXPECT_EQ(stored.size(), c.stored);
        // The top row is the one row that even the flattest picture has. The colour may be off by
        // 3, since JPEG and WebP do not keep it exactly.
        const QColor colour = stored.pixelColor(stored.width() / 2, 0);
        EXPECT_NEAR(colour.red(), 200, 3);
        EXPECT_EQ(colour.alpha(), 255);
    }
    EXPECT_TRUE(art.revert("belvan"));
    EXPECT_FALSE(art.has_custom_art("belvan"));
    // Nothing is left to take back the second time.
    EXPECT_FALSE(art.revert("belvan"));
    EXPECT_TRUE(art.texture_for("belvan").isNull());
}

TEST_F(CartridgeArtTest, ARefusalLeavesTheOldPictureAlone) {
    ASSERT_TRUE(art.adopt("belvan", save({8, 8}, "own.png", "png")).ok);
    // Half a file still begins with a proper header, so looking at the header alone would let it
    // pass. It has to be decoded to find out that the rest is lost.
    const auto half = [this](const char* format) {
        const std::string whole = *read_text_file(save({400, 300}, "whole", format));
        return save(whole.substr(0, whole.size() / 2), format);
    };

    // The last file is one byte longer than 12 MiB and holds nothing but zeros. It is no image
    // either, so the reason expected shows that the length is judged before the content.
    const struct {
        const char* reason;
        std::filesystem::path source;
    } cases[] = {
        {"missing_file", folder.path() / "nothing.png"},
        {"not_an_image", save("", "empty.png")},
        {"not_an_image", save("RIFFxxxxWAVE", "sound.webp")},
        {"not_an_image", save("A picture of a heron", "heron.png")},
        {"not_an_image", half("png")},
        {"not_an_image", half("jpeg")},
        {"not_an_image", half("webp")},
        {"image_too_large", huge()},
        {"file_too_large", save(std::string((12 << 20) + 1, '\0'), "long.png")},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(art.adopt("belvan", c.source).reason, c.reason) << c.source;
        EXPECT_EQ(art.texture_for("belvan").size(), QSize(8, 8));
    }
    // The picture itself is good here; the empty id is what gets refused.
    EXPECT_EQ(art.adopt("", folder.path() / "own.png").reason, "unknown_cartridge");
    EXPECT_EQ(VellCartridgeArt::refusal_text("unwritable_directory"),
              "That picture could not be used.");
}

TEST_F(CartridgeArtTest, RefusesAFileThatWouldTakeForever) {
    QImage image(6000, 4600, QImage::Format_RGB32);
    image.fill(Qt::white);
    QByteArray jpeg;
    QBuffer buffer(&jpeg);
    QImageWriter writer(&buffer, "jpeg");
    // Progressive writing spreads the picture over several scans, so a usual file already has more
    // than one, and that must not be held against it.
    writer.setProgressiveScanWrite(true);
    ASSERT_TRUE(writer.write(image));
    save({jpeg.constData(), static_cast<std::size_t>(jpeg.size())}, "usual.jpg");
    EXPECT_TRUE(art.adopt("belvan", folder.path() / "usual.jpg"));
    // The bytes ff da begin a scan in a JPEG. These stand behind the end of the picture, where a
    // decoder does not come, so they must not be counted.
    const QByteArray film = QByteArray("\xff\xda").repeated(1000); // behind a phone's moving photo
    save((jpeg + film).toStdString(), "moving.jpg");
    EXPECT_TRUE(art.adopt("belvan", folder.path() / "moving.jpg"));
    // The last scan, without the two bytes that end the file, is put in another 1000 times. The
    // file stays well-formed enough to keep a decoder going over 6000 by 4600 pixels again and
    // again, though neither its size in pixels nor its opening differs from the usual one.
    const qsizetype scan = jpeg.lastIndexOf("\xff\xda");
    jpeg.insert(scan, jpeg.mid(scan, jpeg.size() - 2 - scan).repeated(1000));
    save({jpeg.constData(), static_cast<std::size_t>(jpeg.size())}, "hostile.jpg");
    EXPECT_EQ(art.adopt("belvan", folder.path() / "hostile.jpg").reason, "image_too_large");

    // Elsewhere the same bytes mean nothing.
    const std::filesystem::path plain = save({4000, 4000}, "plain.png", "png");
    std::string png = *read_text_file(plain);
    for (int i = 0; i < 1000; ++i) {
        png += "\xff\xda";
    }
    EXPECT_TRUE(art.adopt("belvan", save(png, "harmless.png")));
}

TEST(KeptFaces, AreTakenOnlyAsTheyWereDrawn) {
    const TemporaryFolder folder;
    QImage face(30, 40, QImage::Format_ARGB32_Premultiplied);
    face.fill(QColor(10, 20, 30, 40));
    EXPECT_TRUE(KeptFaces(folder.folders()).read("belvan", "30").isNull());
    EXPECT_TRUE(
        KeptFaces(folder.folders()).write("belvan", "30", face)); // it ends with its writing
    KeptFaces later(folder.folders());
    EXPECT_EQ(later.read("belvan", "30"), face);
    later.fetch("belvan");
    // Another stamp finds nothing, but asking for it must not cost the kept face: after the next
    // fetch "30" is found again.
    EXPECT_TRUE(later.read("belvan", "31").isNull());
    later.fetch("belvan");
    EXPECT_EQ(later.read("belvan", "30"), face);
    EXPECT_TRUE(later.read("belvan", "31").isNull());
    // The pixels alone are 30 * 40 * 4 = 4800 bytes. A file cut to 50 has to give no picture
    // rather than part of one.
    std::filesystem::resize_file(folder.path() / "cartridge_faces/belvan", 50);
    EXPECT_TRUE(later.read("belvan", "30").isNull());
}

TEST(KeptFaces, KnowAChangedFileByMoreThanItsTime) {
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.path() / "tarsel.png";
    EXPECT_EQ(KeptFaces::stamp_of(file), "none");
    write_file(file, "one");
    const std::string stamp = KeptFaces::stamp_of(file);
    const auto time = std::filesystem::last_write_time(file);
    write_file(file, "another");
    // The old time is put back, so the stamps can differ only by something else about the file,
    // such as its length of 3 and then 7 bytes.
    std::filesystem::last_write_time(file, time);
    EXPECT_NE(KeptFaces::stamp_of(file), stamp);
}

TEST_F(CartridgeArtTest, TheNextStartFindsThePicturesOfTheRestingShelf) {
    const CartridgePictures::Look beside{100, 60, Fade::LEFT};
    const BayColors resting{Qt::white, Qt::gray, Qt::gray}, lit{Qt::blue, Qt::gray, Qt::gray};
    QImage cartridge, bay;
    {
        CartridgePictures pictures(art, folders);
        cartridge = pictures.picture("belvan", beside);
        bay = pictures.bay("ostrin", beside, resting, 1);
        // If lit and resting bays looked alike, finding the right one later would prove nothing.
        EXPECT_NE(pictures.bay("ostrin", beside, lit, 1), bay);
        const auto kept = [&] { return entries_of(folder.path() / "cartridge_faces").size(); };
        // The faces are written over time while prepare is called again and again. The loop ends
        // at four entries, or after 5000 rounds of at least a millisecond, so a failure cannot
        // hang the test.
        for (int tick = 0; tick < 5000 && kept() < 4; ++tick) {
            pictures.prepare({});
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    } // it ends with its writing
    KeptFaces later(folders);
    // The name takes its ending from Fade::LEFT, and the stamp holds what the face was drawn from:
    // 100 and 60 of the look, and "none" for a picture file that does not exist. For the bay it
    // holds the last argument, 1, and the colours with alpha first: white is ffffffff, gray
    // ffa0a0a4. Whoever changes the stamps must change these strings too.
    EXPECT_EQ(later.read("belvan_left", "100/none/60"), cartridge);
    EXPECT_EQ(later.read("upright_bay_left", "100/1/ffffffff/ffa0a0a4/60"), bay);
    EXPECT_EQ(cartridge.size(), CartridgePictures::image_size(60));
}

TEST(CartridgePicture, EveryEditionHasItsOwn) {
    std::vector<QImage> seen;
    for (const Edition& edition : RomRegistry::editions()) {
        const QImage picture = cartridge_picture(edition.id, 200);
        ASSERT_EQ(picture.width(), 200) << edition.id;
        const QColor middle = picture.pixelColor(100, picture.height() / 2);
        EXPECT_EQ(middle.alpha(), 255) << edition.id;
        // Images compare by their pixels, so two editions sharing one drawing would be caught
        // here.
        EXPECT_EQ(std::ranges::count(seen, picture), 0) << edition.id;
        seen.push_back(picture);
    }
    EXPECT_TRUE(cartridge_picture("nobody", 200).isNull());
}

} // namespace
} // namespace tavrel
