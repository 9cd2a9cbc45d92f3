// The text of a recipe as a tree of statements: one a line, nested by indentation. Reading an
// option marks it as known, so that a misspelt one is an error with file and line.
#pragma once

#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

namespace soundmaker {

// "200>800@0.1>300": begins at 200, is 800 after 0.1 s and 300 at the end. Points without a time
// spread evenly between their neighbours.
class Curve {
public:
    Curve() = default;
    Curve(double constant) : points{{0, constant}} {}
    struct Point {
        double time;  // seconds; negative: not yet known
        double value;
    };
    explicit Curve(std::vector<Point> points) : points(std::move(points)) {}

    void Stretch(double seconds);       // gives every point its time; before the first At
    double At(double time) const;       // straight lines
    double RatioAt(double time) const;  // even ratios, for frequencies
    double First() const { return points.empty() ? 0 : points.front().value; }

private:
    std::vector<Point> points;
};

double NoteFrequency(const std::string& name);  // "F#4"; 0 where the text is no note

struct Statement {
    std::string file;
    int line = 0;
    std::string word;                // what it says first
    std::vector<std::string> words;  // what follows, without the options
    std::vector<Statement> children;

    bool Has(const std::string& option) const { return options.count(option) > 0; }
    std::string Text(const std::string& option, const std::string& otherwise) const;
    double Number(const std::string& option, double otherwise) const;
    // Numbers, or names that `meaning` gives a value above 0.
    using Meaning = std::function<double(const std::string&)>;
    Curve CurveOf(const std::string& option, double otherwise, const Meaning& meaning = NoteFrequency) const;
    double NumberWord(size_t index, double otherwise) const;
    Curve CurveWord(size_t index, double otherwise) const;
    [[noreturn]] void Fail(const std::string& message) const;
    void RefuseUnknownOptions() const;  // after everything has been read once

    std::map<std::string, std::string> options;
    mutable std::map<std::string, bool> read;
};

std::vector<Statement> ReadRecipe(const std::string& file);

}  // namespace soundmaker
