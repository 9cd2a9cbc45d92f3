#include "engine/core/Maths.h"
#include "engine/core/Numbers.h"

#include <bit>
#include <cmath>

namespace engine {
namespace {

constexpr float NaN = std::numeric_limits<float>::quiet_NaN();

// How many single-precision steps `value` is away from the exact result.
double Steps(float value, double exact) {
    const float nearest = static_cast<float>(exact);
    return std::abs(value - exact) / (std::nextafter(std::abs(nearest), Infinity) - std::abs(nearest));
}

TEST(Functions, AreExactToOneStepAndTheSameEverywhere) {
    struct Case {
        const char* name;
        float (*ours)(float);
        double (*exact)(double);
        float from, to;
        uint32_t bits;  // checksum of all results: another value means that races differ between machines
    };
    const Case cases[] = {
        {"Sin", Sin, std::sin, -50, 50, 0x44227f13},   {"Cos", Cos, std::cos, -50, 50, 0x2da2ef17},
        {"Tan", Tan, std::tan, -50, 50, 0xe73238aa},   {"Asin", Asin, std::asin, -1, 1, 0x9d4fa31},
        {"Acos", Acos, std::acos, -1, 1, 0x97bf48e0},  {"Exp", Exp, std::exp, -80, 80, 0xb51c0aaa},
        {"Log", Log, std::log, 1e-6f, 40, 0xeb784c8a},
    };
    for (const Case& c : cases) {
        double worst = 0;
        uint32_t bits = 0;
        for (int i = 0; i <= 100000; i++) {
            const float x = LerpUnclamped(c.from, c.to, static_cast<float>(i) / 100000), y = c.ours(x);
            worst = std::max(worst, Steps(y, c.exact(x)));
            bits = std::rotl(bits, 5) * 31 + std::bit_cast<uint32_t>(y);
        }
        EXPECT_LT(worst, 0.51) << c.name;
        EXPECT_EQ(bits, c.bits) << c.name;
    }
    double worst = 0;
    for (int i = 0; i < 100000; i++) {
        const float a = Sin(i * 1.7f) * 9, b = Cos(i * 2.3f) * 4, base = Abs(a) + 0.01f;
        worst = std::max({worst, Steps(Atan2(a, b), std::atan2(double{a}, double{b})),
                          Steps(Pow(base, b), std::pow(double{base}, double{b}))});
    }
    EXPECT_LT(worst, 0.51);
}

TEST(Functions, TreatSpecialValuesAsUsual) {
    const float values[] = {0,    -0.0f, 1,      -1,    2,      -2,       3,         -3,
                            0.5f, -0.5f, 1e-40f, 3e38f, -3e38f, Infinity, -Infinity, NaN};
    const auto same = [](float a, double exact) {
        const float b = static_cast<float>(exact);
        return std::isnan(a) ? std::isnan(b) : a == b && std::signbit(a) == std::signbit(b);
    };
    for (float a : values) {
        for (float b : values) {
            EXPECT_PRED2(same, Pow(a, b), std::pow(double{a}, double{b})) << a << " to the power of " << b;
            EXPECT_PRED2(same, Atan2(a, b), std::atan2(double{a}, double{b})) << a << ", " << b;
        }
        EXPECT_PRED2(same, Exp(a), std::exp(double{a})) << a;
        EXPECT_PRED2(same, Log(a), std::log(double{a})) << a;
        EXPECT_PRED2(same, Asin(a), std::asin(double{a})) << a;
    }
    EXPECT_TRUE(std::isnan(Sin(Infinity)));
    EXPECT_LE(Abs(Sin(1e30f)), 1);
}

TEST(Numbers, RoundHalvesToEvenAndWrapAround) {
    EXPECT_EQ(RoundToInt(0.5f), 0);
    EXPECT_EQ(RoundToInt(1.5f), 2);
    EXPECT_EQ(RoundToInt(-2.5f), -2);
    for (float x : {3e9f, -3e9f, NaN, Infinity}) EXPECT_EQ(RoundToInt(x), std::numeric_limits<int>::min());
    EXPECT_EQ(CappedSum(std::numeric_limits<int>::max(), 1), std::numeric_limits<int>::max());
    EXPECT_EQ(FloorToInt(-0.1f), -1);
    EXPECT_EQ(Repeat(-1e-9f, 360), 0);
    EXPECT_EQ(Repeat(-30, 360), 330);
    EXPECT_EQ(PingPong(5, 3), 1);
    EXPECT_EQ(DeltaAngle(350, 10), 20);
    EXPECT_EQ(DeltaAngle(0, 180), 180);
    EXPECT_EQ(DeltaAngle(0, -180), 180);
    EXPECT_EQ(LerpAngle(350, 10, 0.25f), 355);
    EXPECT_EQ(MoveTowardsAngle(350, 10, 5), 355);
    EXPECT_TRUE(Approximately(0, 1e-45f));
    EXPECT_TRUE(Approximately(1e6f, 1e6f + 0.5f));
    EXPECT_FALSE(Approximately(1, 1.00001f));
    EXPECT_TRUE(Approximately(Infinity, Infinity));
    EXPECT_FALSE(Approximately(NaN, NaN));
}

TEST(Numbers, SmoothDampReachesItsTargetWithoutOvershooting) {
    float x = 0, velocity = 0;
    for (int i = 0; i < 200; i++) {
        const float next = SmoothDamp(x, 10, velocity, 0.3f, Infinity, 0.02f);
        EXPECT_GE(next, x);
        EXPECT_LE(next, 10);
        x = next;
    }
    EXPECT_NEAR(x, 10, 1e-3f);
    EXPECT_EQ(SmoothDamp(3, 10, velocity, 0.3f, Infinity, 0), 3);
    velocity = 0;
    EXPECT_LE(SmoothDamp(0, 1000, velocity, 0.5f, 20, 0.1f), 2);
    Vector3 speed;
    EXPECT_GT(SmoothDamp({0, 0, 0}, {1, 2, 3}, speed, 0.3f, Infinity, 0.02f).z, 0);
}

TEST(Vectors, HandleTinyAndOppositeOnes) {
    EXPECT_EQ(Vector3(1e-5f, 0, 0).Normalized(), Vector3::Zero());
    EXPECT_EQ(Vector3(0, 1e-4f, 0).Normalized(), Vector3::Up());
    EXPECT_EQ(Angle(Vector3::Zero(), Vector3::Up()), 0);
    EXPECT_EQ(Angle(Vector3::Right(), Vector3::Left()), 180);
    EXPECT_EQ(SignedAngle(Vector3::Forward(), Vector3::Right(), Vector3::Up()), 90);
    EXPECT_EQ(SignedAngle(Vector3::Forward(), Vector3::Left(), Vector3::Up()), -90);
    const Vector3 middle = Slerp(Vector3::Right() * 2, Vector3::Left() * 4, 0.5f);
    EXPECT_NEAR(middle.Length(), 3, 1e-5f);
    EXPECT_NEAR(middle.x, 0, 1e-5f);
    EXPECT_EQ(MoveTowards(Vector3::Zero(), Vector3(0, 3, 4), 2.5f), Vector3(0, 1.5f, 2));
    EXPECT_EQ(ProjectOnPlane({1, 2, 3}, Vector3::Zero()), Vector3(1, 2, 3));
}

TEST(Rotations, ComposeAsYawPitchRollAndReadBackSteadily) {
    for (int i = 0; i < 2000; i++) {
        const Vector3 angles{Repeat(i * 37.3f, 178) - 89, Repeat(i * 61.7f, 360), Repeat(i * 113.9f, 360)};
        const Quaternion q = Quaternion::Euler(angles), composed = Quaternion::AngleAxis(angles.y, Vector3::Up()) *
                                                                   Quaternion::AngleAxis(angles.x, Vector3::Right()) *
                                                                   Quaternion::AngleAxis(angles.z, Vector3::Forward());
        EXPECT_LT(Angle(q, composed), 1e-3f);
        const Vector3 read = q.ToEuler();
        for (int axis = 0; axis < 3; axis++) {
            EXPECT_GE(read[axis], 0);
            EXPECT_LT(read[axis], 360);
            EXPECT_NEAR(DeltaAngle(read[axis], angles[axis]), 0, 0.03f);
        }
        EXPECT_LT(Angle(Quaternion::Euler(read), q), Abs(angles.x) < 89 ? 0.02f : 1.2f);
    }
    EXPECT_EQ(Quaternion::Identity().ToEuler(), Vector3::Zero());
    const Vector3 upwards = Quaternion::Euler(-90, 40, 0).ToEuler();
    EXPECT_NEAR(upwards.x, 270, 0.05f);
    EXPECT_NEAR(upwards.y, 40, 0.05f);
    EXPECT_EQ(upwards.z, 0);
}

TEST(Rotations, LookAndTurn) {
    for (int i = 0; i < 500; i++) {
        const Vector3 forward{Sin(i * 1.3f), Sin(i * 2.9f) * 0.9f, Cos(i * 0.7f)};
        const Vector3 up{Cos(i * 1.1f) * 0.3f, 1, Sin(i * 2.0f) * 0.3f};
        const Quaternion q = Quaternion::LookRotation(forward, up);
        EXPECT_LT(Distance(q * Vector3::Forward(), forward.Normalized()), 1e-5f);
        EXPECT_GT(Dot(q * Vector3::Up(), up), 0);
        EXPECT_NEAR(Dot(q * Vector3::Right(), up), 0, 1e-5f);

        const Quaternion turn = Quaternion::FromTo(forward, up);
        EXPECT_LT(Distance(turn * forward.Normalized(), up.Normalized()), 1e-5f);
        const float angle = Angle(Quaternion::Identity(), q);
        EXPECT_NEAR(Angle(RotateTowards(Quaternion::Identity(), q, 10), q), Max(0, angle - 10), 2e-3f);
        EXPECT_LT(Angle(Slerp(q, turn, 0.5f), Slerp(turn, q, 0.5f)), 1e-3f);
    }
    EXPECT_EQ(Quaternion::LookRotation(Vector3::Zero()), Quaternion::Identity());
    EXPECT_LT(Distance(Quaternion::LookRotation(Vector3::Up()) * Vector3::Forward(), Vector3::Up()), 1e-6f);
    EXPECT_LT(Distance(Quaternion::FromTo(Vector3::Up(), Vector3::Down()) * Vector3::Up(), Vector3::Down()), 1e-6f);
    EXPECT_EQ(YawOnly({1, 0, 0, 0}), Quaternion::Identity());
    EXPECT_LT(Angle(YawOnly(Quaternion::Euler(0, 70, 0)), Quaternion::Euler(0, 70, 0)), 1e-4f);
}

TEST(Matrices, InvertAndProject) {
    const Matrix4 m = Matrix4::Transform({3, -2, 7}, Quaternion::Euler(20, 130, -40), {2, 0.5f, -3});
    const Vector3 p{1, 2, 3};
    const Vector3 moved = Quaternion::Euler(20, 130, -40) * (p * Vector3(2, 0.5f, -3)) + Vector3(3, -2, 7);
    EXPECT_LT(Distance(m.Point(p), moved), 1e-5f);
    EXPECT_LT(Distance(m.AffineInverse().Point(m.Point(p)), p), 1e-5f);
    EXPECT_LT(Distance((m.Inverse() * m).Point(p), p), 1e-5f);
    EXPECT_EQ(Matrix4::Transform({}, {}, {1, 0, 1}).Inverse(), Matrix4());

    const Matrix4 view = Matrix4::Perspective(60, 2, 0.5f, 100);
    const Vector4 near = view * Vector4(0, 0, 0.5f, 1), far = view * Vector4(0, 0, 100, 1);
    EXPECT_NEAR(near.z / near.w, -1, 1e-5f);
    EXPECT_NEAR(far.z / far.w, 1, 1e-5f);
    EXPECT_GT((view * Vector4(1, 0, 5, 1)).x, 0);
    EXPECT_EQ(Matrix4::Orthographic(-2, 4, 0, 1, 0, 10) * Vector4(4, 1, 10, 1), Vector4(1, 1, 1, 1));

    const Matrix4 quarter = Matrix4::Transform({5, 0, 0}, Quaternion::Euler(0, 90, 0), {1, 1, 1});
    const Bounds box = Bounds{{0, 0, 0}, {1, 2, 3}}.Transformed(quarter);
    EXPECT_LT(Distance(box.extents, {3, 2, 1}), 1e-5f);
    EXPECT_TRUE(box.Intersects({{8.5f, 0, 0}, {1, 0, 0}}));
    EXPECT_NEAR(box.DistanceSquared({10, 0, 0}), 4, 1e-4f);
    float enter = 0;
    EXPECT_TRUE(Plane::Through({0, 2, 0}, Vector3::Up()).Raycast({{0, 5, 0}, {0, -1, 0}}, enter));
    EXPECT_EQ(enter, 3);
}

TEST(Curves, FollowTheirTangentsAndWeights) {
    EXPECT_EQ(Curve().Evaluate(1), 0);
    EXPECT_EQ(Curve::Constant(4).Evaluate(9), 4);
    const Curve line = Curve::Linear(1, 10, 3, 20);
    EXPECT_NEAR(line.Evaluate(1.5f), 12.5f, 1e-5f);
    EXPECT_EQ(line.Evaluate(-5), 10);
    EXPECT_EQ(line.Evaluate(5), 20);
    const Curve ease = Curve::EaseInOut(0, 0, 1, 1);
    for (float t = 0; t <= 1; t += 0.1f) EXPECT_NEAR(ease.Evaluate(t), SmoothStep(0, 1, t), 1e-6f);

    const Curve steps({{0, 1, 0, Infinity}, {1, 2, 0, 0}});
    EXPECT_EQ(steps.Evaluate(0.99f), 1);
    EXPECT_EQ(steps.Evaluate(1), 2);

    // With weights of one third nothing changes; with heavy ones the curve stays flat for longer.
    const auto weighted = [](float w) { return Curve({{0, 0, 0, 0, w, w, true}, {1, 1, 0, 0, w, w, true}}); };
    EXPECT_NEAR(weighted(1.0f / 3).Evaluate(0.2f), ease.Evaluate(0.2f), 1e-5f);
    EXPECT_LT(weighted(0.9f).Evaluate(0.2f), ease.Evaluate(0.2f) * 0.5f);
    EXPECT_NEAR(weighted(0.9f).Evaluate(0.5f), 0.5f, 1e-5f);

    const Curve smooth = Curve::Smooth({{0, 0}, {1, 0.1f}, {2, 3}, {3, 3}, {4, 1}});
    for (float t = 0; t < 2.9f; t += 0.05f) EXPECT_LE(smooth.Evaluate(t), smooth.Evaluate(t + 0.05f) + 1e-6f);
    EXPECT_EQ(Curve::Smooth({{1, 5}}).Evaluate(0), 5);

    const Gradient gradient{{{Color::Black(), 0}, {Color::White(), 1}}, {{0, 0.5f}, {1, 1}}};
    EXPECT_NEAR(gradient.Evaluate(0.75f).r, 0.75f, 1e-6f);
    EXPECT_NEAR(gradient.Evaluate(0.75f).a, 0.5f, 1e-6f);
    EXPECT_EQ(Gradient().Evaluate(0.3f), Color::White());
}

// Half-way cases and the ends of the range go wrong first where somebody rounds twice.
TEST(Numbers, AreReadToTheLastBit) {
    const std::string zeros(900, '0');
    const auto expect = [](const std::string& text, auto wanted, std::errc problem = {}, size_t left = 0) {
        auto value = wanted;
        value = 7;
        const auto read = FromChars(text.data(), text.data() + text.size(), value);
        EXPECT_EQ(value, problem == std::errc() ? wanted : 7) << text;
        EXPECT_EQ(read.ec, problem) << text;
        EXPECT_EQ(size_t(text.data() + text.size() - read.ptr), left) << text;
    };
    expect("-12.5e1", -125.0);
    expect("0.1", 0.1);
    expect("0.1", 0.1f);
    expect("2.5em", 2.5f, {}, 2);
    expect("9007199254740993", 9007199254740992.0);
    expect("9007199254740993." + zeros + "1", 9007199254740994.0);
    expect("16777217", 16777216.0f);
    expect("16777217.00000000000001", 16777218.0f);
    expect("4.9406564584124654e-324", std::numeric_limits<double>::denorm_min());
    expect("1.7976931348623157e308", std::numeric_limits<double>::max());
    expect("1.7976931348623159e308", 0.0, std::errc::result_out_of_range);
    expect("1e-400", 0.0, std::errc::result_out_of_range);
    for (const std::string text : {"", "-", ".", "+1", "inf", "nan"})
        expect(text, 0.0, std::errc::invalid_argument, text.size());
}

}  // namespace
}  // namespace engine
