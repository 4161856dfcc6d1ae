/*
 * Turns shapes, given as a few numbers, into masks. Shape::mask makes points in the drawing's own
 * coordinates, smoothed where the kind is round, and then sends them through the view. Closed
 * outlines are filled row by row, lines are walked pixel by pixel, and limbs become a chain of
 * discs. The numbers are read without a test of their count, so is_sound must hold before mask is
 * called.
 */
#include "cartridge_kit/sketch/shape.h"

#include <cmath>

namespace tavrel {

namespace {

struct Direction {
    double x, y;
};

/// Cosine and sine, from sums and products only: every machine must draw the same pixels.
Direction direction(double degrees) {
    constexpr double RADIANS = 3.14159265358979323846 / 180;
    // The nearest quarter turn is split off, which leaves 45 degrees at most, where short series
    // are exact enough. 100 degrees gives whole = 1 and a rest of 10, and case 1 returns -sin 10
    // and cos 10.
    const double whole = std::floor(degrees / 90 + 0.5);
    const double a = (degrees - whole * 90) * RADIANS, b = a * a;
    const double cosine = 1 - b / 2 * (1 - b / 12 * (1 - b / 30 * (1 - b / 56)));
    const double sine = a * (1 - b / 6 * (1 - b / 20 * (1 - b / 42)));
    // The lowest two bits fit negative turns as well: -1 & 3 is 3.
    switch (static_cast<int>(whole) & 3) {
        case 0:
            return {cosine, sine};
        case 1:
            return {-sine, cosine};
        case 2:
            return {-cosine, -sine};
        default:
            return {sine, -cosine};
    }
}

/// A point of a curve that passes through b and c, coming from a and going to d.
double between(double a, double b, double c, double d, double t) {
    // A Catmull-Rom curve: t = 0 gives b and t = 1 gives c, so neighbouring spans meet, and with
    // the same slope.
    return b + t / 2 * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
}

/// Points close together on a curve through rows of `width` numbers, of which the first two are a
/// place.
std::vector<double> smooth(const std::vector<double>& numbers, std::size_t width, bool closed,
                           int steps) {
    const std::size_t count = numbers.size() / width;
    std::vector<double> result;
    const auto at = [&](std::size_t row, std::size_t column) {
        return numbers[row * width + column];
    };
    const std::size_t spans = closed ? count : count - 1;
    for (std::size_t span = 0; span < spans; ++span) {
        // An open curve has nothing beyond its ends, so the end point stands in for its own
        // neighbour.
        const std::size_t before = closed ? (span + count - 1) % count : span - (span > 0);
        const std::size_t next = (span + 1) % count;
        const std::size_t after = closed ? (span + 2) % count : std::min(span + 2, count - 1);
        // The last point of a span is left to the next one. An open line of 3 points with 12 steps
        // gives 24 points and the appended end, 25 in all.
        for (int step = 0; step < steps; ++step) {
            for (std::size_t column = 0; column < width; ++column) {
                result.push_back(between(at(before, column), at(span, column), at(next, column),
                                         at(after, column), static_cast<double>(step) / steps));
            }
        }
    }
    if (!closed) {
        result.insert(result.end(), numbers.end() - static_cast<std::ptrdiff_t>(width),
                      numbers.end());
    }
    return result;
}

/// The pixels of a row whose centres lie between two places.
void fill_row(Mask& mask, int row, double from, double to) {
    // A centre exactly on `from` counts and one on `to` does not, so spans that meet share no
    // pixel. From 2 to 5 gives first = 2 and last = 4.
    const int first = std::max(0, static_cast<int>(std::ceil(from - 0.5)));
    const int last = std::min(Mask::SIDE - 1, static_cast<int>(std::ceil(to - 0.5)) - 1);
    for (int x = first; x <= last; ++x) {
        mask.set(x, row);
    }
}

Mask filled(const std::vector<Spot>& outline) {
    struct Crossing {
        double x;
        int turn;
    };
    Mask mask;
    std::vector<Crossing> crossings;
    for (int row = 0; row < Mask::SIDE; ++row) {
        const double y = row + 0.5;
        crossings.clear();
        for (std::size_t i = 0; i < outline.size(); ++i) {
            const Spot a = outline[i], b = outline[(i + 1) % outline.size()];
            // An end on the row's centre counts as above it, so an outline that passes through a
            // corner there crosses once. Level sides fail the test, so the division is not by 0.
            if ((a.y <= y) != (b.y <= y)) {
                crossings.push_back(
                    {a.x + (y - a.y) / (b.y - a.y) * (b.x - a.x), a.y <= y ? 1 : -1});
            }
        }
        std::ranges::sort(crossings, {}, &Crossing::x);
        int turns = 0;
        // Filled wherever the turns do not cancel out, so a place that the outline goes round
        // twice is filled too.
        for (std::size_t i = 0; i + 1 < crossings.size(); ++i) {
            turns += crossings[i].turn;
            if (turns != 0) {
                fill_row(mask, row, crossings[i].x, crossings[i + 1].x);
            }
        }
    }
    return mask;
}

void fill_disc(Mask& mask, Spot centre, double radius) {
    const int first = std::max(0, static_cast<int>(std::floor(centre.y - radius)));
    const int last = std::min(Mask::SIDE - 1, static_cast<int>(std::ceil(centre.y + radius)));
    for (int row = first; row <= last; ++row) {
        const double up = row + 0.5 - centre.y, square = radius * radius - up * up;
        if (square > 0) {
            fill_row(mask, row, centre.x - std::sqrt(square), centre.x + std::sqrt(square));
        }
    }
}

/// A line without corners: of three pixels round a corner the middle one is left out.
Mask thin_line(const std::vector<Spot>& points) {
    std::vector<std::pair<int, int>> pixels;
    for (std::size_t i = 0; i + 1 < points.size(); ++i) {
        const Spot a = points[i], b = points[i + 1];
        // More than four samples for each pixel of the longer direction, so none is jumped over.
        // The 1 keeps two equal points from dividing by 0.
        const int steps =
            1 + static_cast<int>(4 * std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)));
        for (int step = 0; step <= steps; ++step) {
            const double t = static_cast<double>(step) / steps;
            const std::pair pixel(static_cast<int>(std::floor(a.x + t * (b.x - a.x))),
                                  static_cast<int>(std::floor(a.y + t * (b.y - a.y))));
            if (pixels.empty() || pixels.back() != pixel) {
                pixels.push_back(pixel);
            }
        }
    }
    Mask mask;
    for (std::size_t i = 0; i < pixels.size(); ++i) {
        // If the pixels before and after touch at a corner, this one is not needed: of (3, 3), (4,
        // 3), (4, 4) the second is skipped. The ends of the line stay.
        if (i > 0 && i + 1 < pixels.size() &&
            std::abs(pixels[i - 1].first - pixels[i + 1].first) == 1 &&
            std::abs(pixels[i - 1].second - pixels[i + 1].second) == 1) {
            ++i;
        }
        mask.set(pixels[i].first, pixels[i].second);
    }
    return mask;
}

} // namespace

View View::turned(double degrees, Spot centre) const {
    const Direction to = direction(degrees);
    // The centre goes to the origin, where the turn happens, and is put back. As y grows
    // downwards, positive degrees turn clockwise.
    return moved(-centre.x, -centre.y).then({to.x, -to.y, to.y, to.x, centre.x, centre.y});
}

View View::then(const View& next) const {
    // The offset is a point that `next` still has to treat. The rest is a matrix product with
    // `next` on the left, so the order of views matters.
    const Spot corner = next({x_, y_});
    return {next.xx_ * xx_ + next.xy_ * yx_,
            next.xx_ * xy_ + next.xy_ * yy_,
            next.yx_ * xx_ + next.yy_ * yx_,
            next.yx_ * xy_ + next.yy_ * yy_,
            corner.x,
            corner.y};
}

double View::scale() const {
    // The root of how much areas grow: a zoom of 2 makes them 4 times as large and gives 2. A
    // mirror makes the difference negative, so its sign is dropped.
    return std::sqrt(std::abs(xx_ * yy_ - xy_ * yx_));
}

bool Shape::is_sound() const {
    const std::size_t count = numbers.size();
    switch (kind) {
        case Kind::OVAL:
            return count == 4 || count == 5;
        case Kind::CURVE:
        case Kind::CORNERS:
            return count >= 6 && count % 2 == 0;
        case Kind::LIMB:
            return count >= 6 && count % 3 == 0;
        case Kind::LINE:
            return count >= 4 && count % 2 == 0;
    }
    return false;
}

Mask Shape::mask(const View& view) const {
    std::vector<Spot> points;
    const auto add_points = [&](const std::vector<double>& places) {
        for (std::size_t i = 0; i + 1 < places.size(); i += 2) {
            points.push_back(view({places[i], places[i + 1]}));
        }
    };
    switch (kind) {
        case Kind::OVAL: {
            constexpr int STEPS = 48;
            // The oval is turned round its own centre before the view treats it.
            const View turned = View().turned(numbers.size() > 4 ? numbers[4] : 0, start());
            for (int step = 0; step < STEPS; ++step) {
                const Direction to = direction(step * 360.0 / STEPS);
                points.push_back(
                    view(turned({numbers[0] + numbers[2] * to.x, numbers[1] + numbers[3] * to.y})));
            }
            return filled(points);
        }
        case Kind::CURVE:
            add_points(smooth(numbers, 2, true, 12));
            return filled(points);
        case Kind::CORNERS:
            add_points(numbers);
            return filled(points);
        case Kind::LINE:
            add_points(smooth(numbers, 2, false, 12));
            return thin_line(points);
        case Kind::LIMB:
            break;
    }
    Mask mask;
    // The radius is the third column and is smoothed along with the place. The view treats just
    // places, so the radius is scaled separately.
    const std::vector<double> band = smooth(numbers, 3, false, 64);
    for (std::size_t i = 0; i + 2 < band.size(); i += 3) {
        fill_disc(mask, view({band[i], band[i + 1]}), band[i + 2] * view.scale());
    }
    return mask;
}

} // namespace tavrel
