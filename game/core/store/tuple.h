/*
 * Gives one to five items a plain aggregate each, with public fields instead of a get function.
 * Other counts only meet the declared primary template and don't compile.
 */
#pragma once

#include <utility>

namespace game {

/// Up to five items of any types: `Tuple<std::string, int>{"coin", 3}.Item2`.
template <class... Items>
struct Tuple;

template <class A>
struct Tuple<A> {
    A Item1;
};
template <class A, class B>
struct Tuple<A, B> {
    A Item1;
    B Item2;
};
template <class A, class B, class C>
struct Tuple<A, B, C> {
    A Item1;
    B Item2;
    C Item3;
};
template <class A, class B, class C, class D>
struct Tuple<A, B, C, D> {
    A Item1;
    B Item2;
    C Item3;
    D Item4;
};
template <class A, class B, class C, class D, class E>
struct Tuple<A, B, C, D, E> {
    A Item1;
    B Item2;
    C Item3;
    D Item4;
    E Item5;
};

// Deduces the item types by value, so a reference argument is stored as its own copy.
template <class... Items>
Tuple<Items...> CreateTuple(Items... items) {
    return {std::move(items)...};
}

}  // namespace game
