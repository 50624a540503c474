#include "foundation/async/Either.h"
#include <doctest/doctest.h>

TEST_CASE("A value is stored on the side that has its type") {
    CHECK(Either<std::string, bool>("text").GetLeft() == "text"); // not converted to `true`
    CHECK(Either<bool, std::string>("text").GetRight() == "text");
    CHECK(Either<std::string, bool>(true).GetRight());
    CHECK(Either<std::exception_ptr, int>(5).IsRight());
    CHECK(Either<std::string, int>().GetRight() == 0);
    CHECK_THROWS_WITH_AS((Either<int, std::string>("a").GetLeft()), "Cannot get left", InvalidOperationError);
    CHECK_THROWS_WITH_AS((Either<int, std::string>(1).GetRight()), "Cannot get right", InvalidOperationError);
}

TEST_CASE("Only the function for the stored side is called") {
    using Price = Either<std::string, int>;
    auto fails = [](const auto&) -> int { throw Error("must not be called"); };
    const Price left("sold out"), right(5);

    CHECK(left.Match<int>([](const std::string& text) { return static_cast<int>(text.size()); }, fails) == 8);
    CHECK(left.MapRight(fails) == left);
    CHECK(right.MapLeft(fails).GetRight() == 5);
    CHECK(right.MapRight([](int price) { return price * 2; }).GetRight() == 10);

    std::string text = "old";
    int price = -1;
    CHECK(right.Result(text, price));
    CHECK(text.empty());
    CHECK(price == 5);
    CHECK(Either<int, int>::Left(1) != Either<int, int>::Right(1));
    CHECK(left.ToString() == "Either(left:sold out)");
}
