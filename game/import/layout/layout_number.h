#pragma once

#include <array>
#include <cstddef>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace tavrel {

class LayoutNumber;

/// Which numbers of a layout were read last, and which texts the dump did not have. While one
/// listens, it hears of all that happens in its thread: so a check that fails can be told with the
/// facts that it went by, and no check names them itself.
class LayoutReads {
public:
    /// Listens as long as it lives, in place of whoever did before.
    class Listening {
    public:
        explicit Listening(LayoutReads& reads);
        ~Listening();
        Listening(const Listening&) = delete;
        Listening& operator=(const Listening&) = delete;

    private:
        LayoutReads* before_;
    };

    void forget();

    /// Each of them once, the last one first. Those that were copied before may be gone.
    std::vector<const LayoutNumber*> numbers() const;
    const std::vector<std::string>& texts() const { return texts_; }

    /// The dump reads differently than a fact says, which is named by its path.
    static void tell_text(std::string_view path);

private:
    friend class LayoutNumber;
    static constexpr std::size_t KEPT = 64;

    static inline thread_local LayoutReads* listener_ = nullptr;

    std::array<const LayoutNumber*, KEPT> numbers_{};
    std::size_t count_ = 0;
    const LayoutNumber* last_ = nullptr;
    std::vector<std::string> texts_;
};

/// A number of a layout: an int that can be heard. It begins as -1, which means "absent".
class LayoutNumber {
public:
    constexpr LayoutNumber() = default;
    constexpr explicit LayoutNumber(int number) : number_(number) {}
    constexpr LayoutNumber(const LayoutNumber& other) : number_(int{other}) {}
    constexpr ~LayoutNumber() = default;

    constexpr LayoutNumber& operator=(const LayoutNumber& other) = default;
    constexpr LayoutNumber& operator=(int number) {
        number_ = number;
        return *this;
    }

    constexpr operator int() const {
        if (!std::is_constant_evaluated()) {
            tell();
        }
        return number_;
    }

private:
    void tell() const {
        LayoutReads* reads = LayoutReads::listener_;
        if (reads && reads->last_ != this) { // a loop over one pushes no others out
            reads->last_ = this;
            reads->numbers_[reads->count_++ % LayoutReads::KEPT] = this;
        }
    }

    int number_ = -1;
};

} // namespace tavrel
