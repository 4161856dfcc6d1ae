#pragma once

#include <map>
#include <string>
#include <vector>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "game/core/picture.h"

namespace tavrel {

/// Pictures that a file of our country draws with a letter for each colour:
///
///     letters .#sdhk         the colours' letters, from 0 on; 0 is clear
///     picture NAME           several stand side by side
///         ..##.. ..##..
///     mirrored NAME          only the left half is drawn
///         ..#
class WidePictures {
public:
    WidePictures(Gen3Kit& kit, const std::string& file);

    /// A picture by name; the cartridge fails if nobody has drawn it.
    const PixelBuffer& at(std::string_view name, std::size_t number = 0) const;
    const std::vector<PixelBuffer>& all(std::string_view name) const;

private:
    void read(const Statement& statement, std::string_view letters);

    Gen3Kit& kit_;
    std::string file_;
    std::map<std::string, std::vector<PixelBuffer>, std::less<>> pictures_;
};

/// Puts a picture over another; clear pixels leave what is there.
void lay_over(PixelBuffer& picture, const PixelBuffer& part, int x, int y);

} // namespace tavrel
