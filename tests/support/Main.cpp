// The start of every test program. The loop logs what goes wrong and goes on, which is right for players; here an error
// or exception in the log fails the test, unless a LogCapture has seen it.
#include "engine/core/Log.h"

#include <gmock/gmock.h>

namespace {

class FailsOnLoggedFaults : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        const engine::Log::Faults faults = engine::Log::TakeFaults();
        if (faults.count) ADD_FAILURE() << faults.count << " errors were logged; the first: " << faults.first.front();
    }
};

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new FailsOnLoggedFaults);
    // A temporary folder of its own, so that two runs on one machine never meet.
    std::string scratch = testing::TempDir() + "flumeway-tests-XXXXXX";
    if (!mkdtemp(scratch.data())) return std::perror(scratch.c_str()), 1;
    std::filesystem::permissions(scratch, std::filesystem::perms(0755));  // some tests become another user
    setenv("TEST_TMPDIR", (scratch + "/").c_str(), 1);
    const int code = RUN_ALL_TESTS();
    std::error_code ignored;
    std::filesystem::remove_all(scratch, ignored);
    return code;
}
