#pragma once

#include <cstddef>
#include <memory>
#include <tuple>
#include <type_traits>
#include <utility>

namespace tavrel {

/// A value of one of many types, as std::variant holds it. With dozens of types that takes the
/// compiler seconds in every file; this takes none. The value never changes; copies share it.
template <typename... Types>
class OneOf {
public:
    static constexpr std::size_t SIZE = sizeof...(Types);
    template <std::size_t I>
    using Type = std::tuple_element_t<I, std::tuple<Types...>>;

    template <typename T>
    static constexpr bool holds = (std::is_same_v<T, Types> || ...);

    OneOf() : OneOf(Type<0>{}) {}

    template <typename T>
    requires holds<T> OneOf(T value)
        : index_(index_of<T>()), value_(std::make_shared<const T>(std::move(value))) {}

    std::size_t index() const { return index_; }

    /// The value if it is of that type, else null.
    template <typename T>
    const T* as() const {
        return index_ == index_of<T>() ? static_cast<const T*>(value_.get()) : nullptr;
    }

    /// Calls a function that takes any of the types. All must give the same type back.
    template <typename Visitor>
    decltype(auto) visit(Visitor&& visitor) const {
        using Answer = std::invoke_result_t<Visitor, const Type<0>&>;
        static constexpr Answer (*CALLS[])(
            Visitor&, const void*) = {[](Visitor& call, const void* value) -> Answer {
            return call(*static_cast<const Types*>(value));
        }...};
        return CALLS[index_](visitor, value_.get());
    }

private:
    template <typename T>
    static constexpr std::size_t index_of() {
        static_assert(holds<T>);
        constexpr bool SAME[] = {std::is_same_v<T, Types>...};
        std::size_t index = 0;
        while (!SAME[index]) {
            ++index;
        }
        return index;
    }

    std::size_t index_;
    std::shared_ptr<const void> value_;
};

} // namespace tavrel
