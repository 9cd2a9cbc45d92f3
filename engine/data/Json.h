// A JSON document in memory. Objects keep the order of their keys; a single-precision number is
// written in its shortest single form (0.1, not 0.10000000149). Parsing reports line and column.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

class JsonError : public std::runtime_error {
public:
    JsonError(const std::string& what, int line, int column);
    int line, column;
};

class Json {
public:
    enum class Kind : uint8_t { Null, Boolean, Integer, Single, Double, Text, Array, Object };
    using Member = std::pair<std::string, Json>;

    Json() = default;
    Json(std::nullptr_t) {}
    Json(bool value) : kind(Kind::Boolean), integer(value) {}
    Json(int value) : kind(Kind::Integer), integer(value) {}
    Json(unsigned value) : kind(Kind::Integer), integer(value) {}
    Json(int64_t value) : kind(Kind::Integer), integer(value) {}
    Json(float value) : kind(Kind::Single), number(value) {}
    Json(double value) : kind(Kind::Double), number(value) {}
    Json(std::string value) : kind(Kind::Text), text(std::move(value)) {}
    Json(std::string_view value) : kind(Kind::Text), text(value) {}
    Json(const char* value) : kind(Kind::Text), text(value) {}
    static Json Array(std::vector<Json> elements = {});
    static Json Object(std::vector<Member> members = {});

    static Json Parse(std::string_view text);  // throws JsonError
    std::string ToText(bool indented = false) const;

    Kind GetKind() const { return kind; }
    bool IsNull() const { return kind == Kind::Null; }
    bool IsBoolean() const { return kind == Kind::Boolean; }
    bool IsInteger() const { return kind == Kind::Integer; }
    bool IsNumber() const { return kind == Kind::Integer || kind == Kind::Single || kind == Kind::Double; }
    bool IsText() const { return kind == Kind::Text; }
    bool IsArray() const { return kind == Kind::Array; }
    bool IsObject() const { return kind == Kind::Object; }

    // The value, or the given one where the kind is another.
    bool AsBoolean(bool otherwise = false) const { return IsBoolean() ? integer != 0 : otherwise; }
    int64_t AsInteger(int64_t otherwise = 0) const;  // numbers with a fraction are cut
    double AsNumber(double otherwise = 0) const;
    float AsSingle(float otherwise = 0) const { return float(AsNumber(otherwise)); }
    const std::string& AsText() const;  // empty where it is none
    std::string AsText(std::string_view otherwise) const { return IsText() ? text : std::string(otherwise); }

    const std::vector<Json>& Elements() const { return elements; }  // of an array, or an object's values
    const std::vector<std::string>& Keys() const { return keys; }
    size_t Size() const { return elements.size(); }
    bool Has(std::string_view key) const { return Find(key) != nullptr; }
    const Json* Find(std::string_view key) const;
    const Json& operator[](std::string_view key) const;  // null where there is none
    const Json& operator[](size_t index) const;
    Json& Set(std::string_view key, Json value);  // keeps the key's place; returns the stored value
    void Remove(std::string_view key);
    void Add(Json value);

    int Line() const { return line; }  // where it stood in the parsed text, from 1; 0 when made in memory

    bool operator==(const Json& other) const;

private:
    Kind kind = Kind::Null;
    int line = 0;
    union {
        int64_t integer = 0;
        double number;
    };
    std::string text;
    std::vector<std::string> keys;  // of an object, beside `elements`
    std::vector<Json> elements;

    friend class JsonReader;
};

}  // namespace engine
