/*
 * Asks for more texts than one section holds and for fewer than another does, and expects the
 * composed cartridge to report both.
 */
#include "cartridge_kit/gen2/texts/spoken_texts.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace tavrel {
namespace {

using testing::HasSubstr;

TEST(SpokenTexts, MissingAndForgottenTextsFailTheCartridge) {
    Gen2Kit kit("belvan");
    SpokenTexts services(kit, "services.txt");
    // A section that is too short still yields the number asked for; the fault appears in the
    // message of compose().
    EXPECT_EQ(services.take("elevator", 2).size(), 2u);
    services.take("mart", 1);
    services.close();
    const std::string faults = kit.compose().message;
    EXPECT_THAT(faults, HasSubstr("the section \"elevator\" has too few texts"));
    EXPECT_THAT(faults, HasSubstr("the section \"mart\" has 33 texts, not 1"));
}

} // namespace
} // namespace tavrel
