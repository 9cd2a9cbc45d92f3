// A parser of our own because scene and template problems are reported with the line of each value,
// which the usual libraries forget once they have parsed.
#include "engine/data/Json.h"

#include "engine/core/Numbers.h"
#include "engine/data/JsonWithKinds.h"

#include "engine/core/Format.h"
#include "engine/core/Utf8.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <unordered_map>

namespace engine {

JsonError::JsonError(const std::string& what, int line, int column)
    : std::runtime_error(what + " at line " + std::to_string(line) + ", column " + std::to_string(column)),
      line(line),
      column(column) {}

namespace {

// The places of an object's keys. One with a million keys takes no longer than as many small objects.
class KnownKeys {
public:
    // Below 32 keys a plain search does. From then on the map first catches up with the keys added
    // since the last call: all 32 at once, later only the newest. This holds only while the caller
    // passes the same list each time and does nothing but append to it.
    size_t PlaceOf(const std::string& key, const std::vector<std::string>& keys) {  // their number where it is new
        constexpr size_t Few = 32;
        if (keys.size() < Few) return size_t(std::ranges::find(keys, key) - keys.begin());
        while (places.size() < keys.size()) places.emplace(keys[places.size()], places.size());
        const auto found = places.find(key);
        return found == places.end() ? keys.size() : found->second;
    }

private:
    std::unordered_map<std::string, size_t> places;
};

}  // namespace

// Reads by recursive descent, with `at` on the next unread byte. Lines are counted in SkipSpace
// alone, which is enough because Text refuses a raw newline and no other token can contain one.
// The text is only viewed, so it must outlive the reader, and one reader serves one document.
class JsonReader {
public:
    explicit JsonReader(std::string_view text) : text(text) {}

    Json Document() {
        // A byte order mark is passed over; lineStart moves with it, so columns on the first line
        // still count from 1.
        if (text.starts_with("\xEF\xBB\xBF")) at = lineStart = 3;
        Json value = Value(0);
        SkipSpace();
        if (at < text.size()) Fail("something follows the end");
        return value;
    }

private:
    [[noreturn]] void Fail(const std::string& what) const { throw JsonError(what, line, int(at - lineStart) + 1); }

    void SkipSpace() {
        for (; at < text.size(); ++at) {
            const char c = text[at];
            if (c == '\n') ++line, lineStart = at + 1;
            else if (c != ' ' && c != '\t' && c != '\r') return;
        }
    }
    // Shows the next character that is no space without taking it. At the end of the text it
    // throws, so callers need no check of their own.
    char Next() {
        SkipSpace();
        if (at >= text.size()) Fail("the text ends too early");
        return text[at];
    }
    bool Take(char c) {
        if (Next() != c) return false;
        ++at;
        return true;
    }
    void Expect(char c) {
        if (!Take(c)) Fail(std::string("expected '") + c + "'");
    }

    Json Value(int depth) {
        // The outermost value has depth 0, so 201 levels pass and the next one fails. This bounds
        // the recursion, and with it the stack that a text can use up.
        if (depth > 200) Fail("nested too deeply");
        const char c = Next();
        // Next has skipped the space already, so this is the line where the value begins; an
        // object or list may end many lines below.
        const int startLine = line;
        Json value;
        if (c == '{') {
            ++at;
            value.kind = Json::Kind::Object;
            // Only an empty object may close here. After a comma the loop demands another key, so
            // {"a": 1,} fails; lists do the same with their values.
            if (!Take('}')) {
                KnownKeys known;
                do {
                    if (Next() != '"') Fail("expected a key");
                    std::string key = Text();
                    Expect(':');
                    // With the keys a, b, a the third finds place 0: its value replaces the first
                    // one, and a stays before b.
                    const size_t place = known.PlaceOf(key, value.keys);
                    if (place < value.keys.size()) {  // the last one counts
                        value.elements[place] = Value(depth + 1);
                    } else {
                        // Keys and elements grow together: keys[i] names elements[i], and all
                        // lookups rely on that.
                        value.keys.push_back(std::move(key));
                        value.elements.push_back(Value(depth + 1));
                    }
                } while (Take(','));
                Expect('}');
            }
        } else if (c == '[') {
            ++at;
            value.kind = Json::Kind::Array;
            if (!Take(']')) {
                do value.elements.push_back(Value(depth + 1));
                while (Take(','));
                Expect(']');
            }
        } else if (c == '"') {
            value = Json(Text());
        } else if (c == '-' || (c >= '0' && c <= '9')) {
            value = Number();
        } else if (Word("true")) {
            value = Json(true);
        } else if (Word("false")) {
            value = Json(false);
        } else if (!Word("null")) {
            Fail("expected a value");
        }
        // Set last, because the branches for texts, numbers and words replace the whole value and
        // a line set earlier would be lost.
        value.line = startLine;
        return value;
    }

    // Moves on only when the word matches, so Value can try one word after another. What follows
    // is not looked at: "truex" gives true here and fails at the x, where the caller wants a comma
    // or an end.
    bool Word(std::string_view word) {
        if (text.substr(at, word.size()) != word) return false;
        at += word.size();
        return true;
    }

    // Takes the longest run of characters that numbers are made of and demands that all of it is
    // used, so 1-2 is refused. Without a point or exponent it is tried as an int64_t first;
    // 9223372036854775808 is one too large for that and goes on to become a double.
    Json Number() {
        const size_t end = std::min(text.find_first_not_of("+-0123456789.eE", at), text.size());
        const std::string_view digits = text.substr(at, end - at);
        Json value;
        if (digits.find_first_of(".eE") == std::string_view::npos) {
            int64_t integer = 0;
            const auto read = std::from_chars(digits.data(), digits.data() + digits.size(), integer);
            if (read.ec == std::errc{} && read.ptr == digits.data() + digits.size()) {
                at = end;
                return Json(integer);
            }
        }
        double number = 0;
        const auto read = FromChars(digits.data(), digits.data() + digits.size(), number);
        if (read.ptr != digits.data() + digits.size() || read.ec == std::errc::invalid_argument)
            Fail("a broken number");
        at = end;
        return Json(number);
    }

    unsigned Hex() {
        unsigned code = 0;
        // The length is checked first, as from_chars gets a fixed range of four bytes. Its end
        // pointer then tells whether all four were hex digits.
        if (at + 4 > text.size() ||
            std::from_chars(text.data() + at, text.data() + at + 4, code, 16).ptr != text.data() + at + 4)
            Fail("a broken character code");
        at += 4;
        return code;
    }

    // Starts with `at` on the opening quote and returns with it behind the closing one. Stretches
    // without escapes are copied in one piece.
    std::string Text() {
        std::string out;
        for (++at;;) {
            const size_t stop = text.find_first_of("\"\\\n", at);
            // Stopping at a raw newline reports a forgotten quote on its own line, not at some
            // later quote.
            if (stop == std::string_view::npos || text[stop] == '\n') Fail("a text without an end");
            out += text.substr(at, stop - at);
            at = stop + 1;
            if (text[stop] == '"') return out;
            // Without this, a backslash as the very last character would lead to a read past the
            // end.
            if (at >= text.size()) Fail("a text without an end");
            const char c = text[at++];
            switch (c) {
                case 'n': out += '\n'; break;
                case 't': out += '\t'; break;
                case 'r': out += '\r'; break;
                case 'b': out += '\b'; break;
                case 'f': out += '\f'; break;
                case 'u': {
                    unsigned code = Hex();
                    if (code >= 0xD800 && code < 0xDC00 && text.substr(at, 2) == "\\u") {
                        at += 2;
                        code = 0x10000 + ((code - 0xD800) << 10) + (Hex() - 0xDC00);
                    }
                    Utf8::Append(out, code);
                    break;
                }
                case '"':
                case '\\':
                case '/': out += c; break;
                default: Fail("an unknown escape");
            }
        }
    }

    std::string_view text;
    size_t at = 0, lineStart = 0;
    int line = 1;
};

Json Json::Parse(std::string_view text) { return JsonReader(text).Document(); }

Json Json::Array(std::vector<Json> elements) {
    Json json;
    json.kind = Kind::Array;
    json.elements = std::move(elements);
    return json;
}
Json Json::Object(std::vector<Member> members) {
    Json json;
    json.kind = Kind::Object;
    // Goes through Set so that the last of several members with one key counts, as it does in
    // parsed text.
    for (Member& member : members) json.Set(member.first, std::move(member.second));
    return json;
}

int64_t Json::AsInteger(int64_t otherwise) const {
    if (IsInteger()) return integer;
    if (!IsNumber() || !std::isfinite(number)) return otherwise;
    // Converting a double beyond the range of int64_t is undefined, so large ones are cut off
    // first: 1e19 gives INT64_MAX. Others lose their fraction towards zero: -2.9 gives -2.
    return number >= 9.2e18 ? INT64_MAX : number <= -9.2e18 ? INT64_MIN : int64_t(number);
}
double Json::AsNumber(double otherwise) const {
    return IsInteger() ? double(integer) : IsNumber() ? number : otherwise;
}
const std::string& Json::AsText() const {
    static const std::string none;
    return IsText() ? text : none;
}

// The pointer leads into the elements, so adding or removing any may leave it dangling.
const Json* Json::Find(std::string_view key) const {
    for (size_t i = 0; i < keys.size(); ++i)
        if (keys[i] == key) return &elements[i];
    return nullptr;
}
// Stands in for whatever is absent. It has no keys or elements itself, so json["a"]["b"] works
// without a check in between.
static const Json nothing{};
const Json& Json::operator[](std::string_view key) const {
    const Json* const found = Find(key);
    return found ? *found : nothing;
}
const Json& Json::operator[](size_t index) const { return index < elements.size() ? elements[index] : nothing; }

// A value of another kind loses what it held and becomes an object. An existing key keeps its
// place and a new one goes to the end. The reference returned lasts only until elements are next
// added or removed.
Json& Json::Set(std::string_view key, Json value) {
    if (kind != Kind::Object) *this = Object();
    for (size_t i = 0; i < keys.size(); ++i)
        if (keys[i] == key) return elements[i] = std::move(value);
    keys.emplace_back(key);
    return elements.emplace_back(std::move(value));
}
void Json::Remove(std::string_view key) {
    for (size_t i = 0; i < keys.size(); ++i) {
        if (keys[i] != key) continue;
        // Both lists lose the same place, or later keys would name the wrong elements. One match
        // is enough, as Set and the reader keep keys unique.
        keys.erase(keys.begin() + ptrdiff_t(i));
        elements.erase(elements.begin() + ptrdiff_t(i));
        return;
    }
}
void Json::Add(Json value) {
    if (kind != Kind::Array) *this = Array();
    elements.push_back(std::move(value));
}

bool Json::operator==(const Json& other) const {
    if (IsNumber() && other.IsNumber()) {
        // Two integers are compared exactly, since as doubles 9007199254740992 and
        // 9007199254740993 would be equal. In mixed pairs 1 equals 1.0.
        return IsInteger() && other.IsInteger() ? integer == other.integer : AsNumber() == other.AsNumber();
    }
    // Keys are compared in order, so objects with the same members in another order differ. The
    // line takes no part.
    return kind == other.kind && (kind != Kind::Boolean || integer == other.integer) && text == other.text &&
           keys == other.keys && elements == other.elements;
}

namespace {

void WriteText(std::string& out, std::string_view text) {
    out += '"';
    for (const char c : text) {
        switch (c) {
            case '"': out += "\\\""; break;
            case '\\': out += "\\\\"; break;
            case '\n': out += "\\n"; break;
            case '\t': out += "\\t"; break;
            case '\r': out += "\\r"; break;
            default:
                if (uint8_t(c) < 0x20) {
                    static const char digits[] = "0123456789abcdef";
                    out += "\\u00";
                    out += digits[c >> 4 & 15];
                    out += digits[c & 15];
                } else {
                    out += c;
                }
        }
    }
    out += '"';
}

void WriteFraction(std::string& out, const Json& json, bool showsKind) {
    const size_t start = out.size();
    if (!std::isfinite(json.AsNumber())) out += "0";  // JSON has no word for it
    else out += json.GetKind() == Json::Kind::Single ? ToText(json.AsSingle()) : ToText(json.AsNumber());
    // Searches from `start`, as a point written earlier into `out` says nothing about this number.
    // The added ".0" makes 2 into 2.0, which the reader takes for a double instead of an integer.
    if (showsKind && out.find_first_of(".eE", start) == std::string::npos) out += ".0";
}

void Write(std::string& out, const Json& json, int indent, bool showsKinds) {  // indent < 0: on one line
    const auto newLine = [&](int depth) {
        if (indent >= 0) out += '\n', out.append(size_t(depth) * 2, ' ');
    };
    switch (json.GetKind()) {
        case Json::Kind::Null: out += "null"; return;
        case Json::Kind::Boolean: out += json.AsBoolean() ? "true" : "false"; return;
        case Json::Kind::Integer: out += std::to_string(json.AsInteger()); return;
        case Json::Kind::Single:
        case Json::Kind::Double: WriteFraction(out, json, showsKinds); return;
        case Json::Kind::Text: WriteText(out, json.AsText()); return;
        default: break;
    }
    const bool object = json.IsObject();
    // Short lists of plain values stay on their line.
    const bool flat = !object && std::none_of(json.Elements().begin(), json.Elements().end(),
                                              [](const Json& e) { return e.IsObject() || e.IsArray(); });
    out += object ? '{' : '[';
    for (size_t i = 0; i < json.Size(); ++i) {
        // A list of plain values gives [1, 2] when indented and [1,2] on one line.
        if (i > 0) out += flat && indent >= 0 ? ", " : ",";
        if (!flat) newLine(indent + 1);
        if (object) {
            WriteText(out, json.Keys()[i]);
            out += indent >= 0 ? ": " : ":";
        }
        // The -1 is passed down unchanged; counting it up would make it 0 and start breaking lines
        // inside.
        Write(out, json[i], indent >= 0 ? indent + 1 : -1, showsKinds);
    }
    // Empty objects and lists stay {} and []; otherwise the closing bracket goes back to the depth
    // of the opening line.
    if (json.Size() > 0 && !flat) newLine(indent);
    out += object ? '}' : ']';
}

}  // namespace

std::string Json::ToText(bool indented) const {
    std::string out;
    Write(out, *this, indented ? 0 : -1, false);
    return out;
}

std::string ToTextWithKinds(const Json& json) {
    std::string out;
    Write(out, json, -1, true);
    return out;
}

}  // namespace engine
