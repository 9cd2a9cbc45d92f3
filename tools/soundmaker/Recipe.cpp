/*
 * Reads a recipe into a tree of statements and turns their words and options into numbers, curves
 * and note frequencies. ReadRecipe only splits the text; values are parsed when a caller asks for
 * them, and bad ones throw through Fail with file and line. Each option asked for is marked in
 * `read`, and RefuseUnknownOptions later compares those marks with what was written. A curve with
 * untimed points must be stretched to a length before it is evaluated.
 */
#include "tools/soundmaker/Recipe.h"

#include <cmath>
#include <cstdlib>
#include <fstream>
#include <sstream>

namespace soundmaker {
namespace {

// The whole text must be a number: "12x" and an empty text are refused. `number` is overwritten
// even then.
bool ReadNumber(const std::string& text, double& number) {
    char* end = nullptr;
    number = std::strtod(text.c_str(), &end);
    return !text.empty() && *end == 0;
}

Curve ReadCurve(const Statement& statement, const std::string& text, const Statement::Meaning& meaning) {
    std::vector<Curve::Point> points;
    std::stringstream parts(text);
    for (std::string part; std::getline(parts, part, '>');) {
        // The first point begins at 0 unless told otherwise; later ones stay at -1 until Stretch
        // places them.
        Curve::Point point{points.empty() ? 0.0 : -1.0, 0};
        const size_t at = part.find('@');
        if (at != std::string::npos && !ReadNumber(part.substr(at + 1), point.time)) statement.Fail("no time: " + part);
        const std::string value = part.substr(0, at);
        const bool isNumber = ReadNumber(value, point.value);
        if (!isNumber) point.value = meaning(value);
        // `meaning` answers 0 for a name it does not know. A written "0" is a number and passes.
        if (!isNumber && point.value == 0) statement.Fail("unknown value: " + value);
        points.push_back(point);
    }
    if (points.empty()) statement.Fail("no value: " + text);
    return Curve(points);
}

}  // namespace

void Curve::Stretch(double seconds) {
    // The last point needs its time first, since the search below for the next known time stops
    // there at the latest.
    if (points.size() > 1 && points.back().time < 0) points.back().time = seconds;
    for (size_t i = 1; i < points.size(); ++i) {
        if (points[i].time >= 0) continue;
        size_t next = i;
        while (points[next].time < 0) ++next;
        // Points already placed serve as the left neighbour of the next. "1>2>3>4" over 3 s starts
        // as 0, ?, ?, 3: the second gets 0 + 3 / 3 = 1, the third 1 + 2 / 2 = 2.
        points[i].time = points[i - 1].time + (points[next].time - points[i - 1].time) / double(next - i + 1);
    }
}

double Curve::At(double time) const {
    if (points.empty()) return 0;
    for (size_t i = 1; i < points.size(); ++i) {
        if (time >= points[i].time) continue;
        const Point &a = points[i - 1], &b = points[i];
        return a.value + (b.value - a.value) * (time - a.time) / (b.time - a.time);
    }
    return points.back().value;
}

double Curve::RatioAt(double time) const {
    for (size_t i = 1; i < points.size(); ++i) {
        if (time >= points[i].time) continue;
        const Point &a = points[i - 1], &b = points[i];
        // Equal times give equal ratios: from 200 to 800 the middle is 400, not 500. Both values
        // must be above 0.
        return a.value * std::pow(b.value / a.value, (time - a.time) / (b.time - a.time));
    }
    return points.empty() ? 0 : points.back().value;
}

std::string Statement::Text(const std::string& option, const std::string& otherwise) const {
    // Marked even where the option is absent, since asking is what makes a name known.
    read[option] = true;
    const auto found = options.find(option);
    return found == options.end() ? otherwise : found->second;
}

double Statement::Number(const std::string& option, double otherwise) const {
    const std::string text = Text(option, "");
    double number = otherwise;
    if (!text.empty() && !ReadNumber(text, number)) Fail("no number: " + option + "=" + text);
    return number;
}

Curve Statement::CurveOf(const std::string& option, double otherwise, const Meaning& meaning) const {
    const std::string text = Text(option, "");
    return text.empty() ? Curve(otherwise) : ReadCurve(*this, text, meaning);
}

double Statement::NumberWord(size_t index, double otherwise) const {
    double number = otherwise;
    if (index < words.size() && !ReadNumber(words[index], number)) Fail("no number: " + words[index]);
    return number;
}

Curve Statement::CurveWord(size_t index, double otherwise) const {
    return index < words.size() ? ReadCurve(*this, words[index], NoteFrequency) : Curve(otherwise);
}

void Statement::Fail(const std::string& message) const {
    throw std::runtime_error(file + ":" + std::to_string(line) + ": " + message);
}

void Statement::RefuseUnknownOptions() const {
    for (const auto& [option, value] : options)
        if (!read.count(option)) Fail("'" + word + "' has no option '" + option + "'");
    for (const Statement& child : children) child.RefuseUnknownOptions();
}

std::vector<Statement> ReadRecipe(const std::string& file) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error(file + ": cannot be read");
    Statement root;
    // The last entry is the level being filled, as its indent and the parent of its statements.
    std::vector<std::pair<size_t, Statement*>> open = {{0, &root}};  // where each level's children begin
    int number = 0;
    for (std::string text; std::getline(in, text);) {
        ++number;
        const size_t indent = text.find_first_not_of(' ');
        if (indent == std::string::npos) continue;
        Statement statement{.file = file, .line = number};
        std::stringstream words(text);
        // A word that begins with # ends the line as a comment, while the one inside "F#4" does
        // not.
        for (std::string word; words >> word && word[0] != '#';) {
            const size_t equals = word.find('=');
            if (statement.word.empty()) statement.word = word;
            else if (equals == std::string::npos) statement.words.push_back(word);
            else statement.options[word.substr(0, equals)] = word.substr(equals + 1);
        }
        if (statement.word.empty()) continue;
        while (open.back().first > indent) open.pop_back();
        // Deeper levels were closed above. Their pointers lead into this very vector, which may
        // move when it grows, so they must be gone before the push below.
        std::vector<Statement>* level = &open.back().second->children;
        if (indent > open.back().first) {
            if (level->empty()) statement.Fail("indented below nothing");
            open.push_back({indent, &level->back()});
            level = &open.back().second->children;
        }
        level->push_back(std::move(statement));
    }
    return root.children;
}

double NoteFrequency(const std::string& name) {
    static const int steps[] = {9, 11, 0, 2, 4, 5, 7};  // A to G above C
    if (name.size() < 2 || name[0] < 'A' || name[0] > 'G') return 0;
    int semitone = steps[name[0] - 'A'];
    size_t i = 1;
    // Sharps and flats add up, so "F##4" is G4. Exactly one digit must follow, for the octave.
    for (; i < name.size() && (name[i] == '#' || name[i] == 'b'); ++i) semitone += name[i] == '#' ? 1 : -1;
    if (i + 1 != name.size() || name[i] < '0' || name[i] > '9') return 0;
    // Counts semitones from A4 at 440: C4 is 0 - 9 + 0 = -9, about 261.6.
    return 440 * std::pow(2, (semitone - 9 + (name[i] - '0' - 4) * 12) / 12.0);
}

}  // namespace soundmaker
