// Named stretches of the main thread's work. They cost next to nothing while nobody measures.
//
//     static ProfilerMarker marker("DotsRace.RiderStep");
//     const ProfilerMarker::Scope scope(marker);
#pragma once

#include <string_view>
#include <vector>

namespace engine {

class ProfilerMarker {
public:
    explicit ProfilerMarker(std::string_view name);
    ProfilerMarker(const ProfilerMarker&) = delete;

    std::string_view Name() const { return name; }
    double Seconds() const { return seconds; }  // since the measuring began
    int Count() const { return count; }

    static void Measure(bool on);  // starts anew, or ends
    static const std::vector<ProfilerMarker*>& All();

    class Scope {
    public:
        explicit Scope(ProfilerMarker& marker) : marker(measuring ? &marker : nullptr) {
            if (measuring) start = Now();
        }
        Scope(const Scope&) = delete;
        ~Scope() {
            if (marker) marker->Add(Now() - start);
        }

    private:
        ProfilerMarker* marker;
        double start = 0;
    };

private:
    static double Now();
    void Add(double time) { seconds += time, ++count; }

    static bool measuring;
    std::string_view name;
    double seconds = 0;
    int count = 0;
};

}  // namespace engine
