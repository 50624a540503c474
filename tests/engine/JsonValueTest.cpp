#include "engine/json/JsonValue.h"
#include <doctest/doctest.h>

TEST_CASE("Our own JSON files may contain comments and trailing commas") {
    const char* text = "// the popup\n{ \"size\": [1, 2,],  // wide\n  \"title\": \"a//b\", }\n// end";
    const JsonValue json = JsonValue::Parse(text, "Popup.json", JsonValue::Dialect::relaxed);
    CHECK(json.ToText() == R"({"size":[1,2],"title":"a//b"})");
    CHECK_THROWS_AS(JsonValue::Parse(text), JsonError);
}

TEST_CASE("A JSON error names the file, the line and the column") {
    CHECK_THROWS_WITH(JsonValue::Parse("{\n  \"a\": 1\n  \"b\": 2 }", "Popup.json"), "Popup.json:3:3: a comma or } was expected");
    const JsonValue json = JsonValue::Parse("{\"a\":\n  [true]}", "Popup.json");
    CHECK_THROWS_WITH(json.Find("a")->Items()[0].Text(), "Popup.json:2:4: a text was expected, not a bool");
}

TEST_CASE("A JSON tree can be changed in place, and keeps its order") {
    JsonValue json = JsonValue::Parse(R"({"z":1,"a":{"b":null}})");
    json["new"] = "text";
    json["z"] = 2.0;
    (*json.Find("a"))["b"] = JsonValue::Array({1, false});
    CHECK(json.Remove("nothing") == false);
    CHECK(json.ToText() == R"({"z":2.0,"a":{"b":[1,false]},"new":"text"})");
    CHECK(json.ToIndentedText() ==
          "{\n  \"z\": 2.0,\n  \"a\": {\n    \"b\": [\n      1,\n      false\n    ]\n  },\n  \"new\": \"text\"\n}");
    CHECK(json == JsonValue::Parse(R"({"new":"text","a":{"b":[1,false]},"z":2})"));
    CHECK(json != JsonValue::Parse(R"({"new":"text","a":{"b":[false,1]},"z":2})"));
    CHECK(json.Remove("a"));
    CHECK(json.Find("a") == nullptr);
}
