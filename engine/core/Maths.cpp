// The functions here use only operations that every processor rounds alike (+ - * / and square
// roots in double precision, then one rounding to single), so their results never differ.
// Keep it so: of the system's mathematics library only floor, ceil, nearbyint and fmod, which are exact.
#include "engine/core/Maths.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace engine {

namespace {

constexpr double ExactPi = 3.14159265358979323846;
constexpr double Ln2 = 0.693147180559945309417;
constexpr float NotANumber = std::numeric_limits<float>::quiet_NaN();

struct SineAndCosine {
    double sine, cosine;
};

// Power series on [-45, 45] degrees, error below 1e-11; the quarter turns are put back afterwards.
SineAndCosine SineCosine(double x) {
    // Half of pi in two parts; the first has 33 bits, so that its products with the count are exact.
    constexpr double high = 1.57079632673412561417, low = 6.07710050650619224932e-11;
    // Keeps the count of quarters below 2^20, so that with the 33 bits of `high` its product fits
    // the 53 bits of a double.
    if (std::abs(x) > 1e6) x = std::fmod(x, 2 * ExactPi);
    // The nearest quarter turn, so r is at most about an eighth of a turn. For x = 2 it is 1, r is
    // 0.4292, and case 1 below gives the cosine of r, 0.909, as the sine.
    const double quarters = std::floor(x * (2 / ExactPi) + 0.5);
    const double r = x - quarters * high - quarters * low, s = r * r;
    const double sine =
        r * (1 + s * (-1.0 / 6 + s * (1.0 / 120 + s * (-1.0 / 5040 + s * (1.0 / 362880 - s / 39916800)))));
    const double cosine =
        1 +
        s * (-1.0 / 2 + s * (1.0 / 24 + s * (-1.0 / 720 + s * (1.0 / 40320 + s * (-1.0 / 3628800 + s / 479001600)))));
    // The mask also works for negative counts: -1 becomes 3, the last case.
    switch (static_cast<int>(quarters) & 3) {
        case 0: return {sine, cosine};
        case 1: return {cosine, -sine};
        case 2: return {-sine, -cosine};
        default: return {-cosine, sine};
    }
}

// Sine and cosine of half an angle in degrees.
std::pair<float, float> OfHalf(float degrees) {
    if (degrees == 0) return {0, 1};
    const float half = degrees * DegreesToRadians * 0.5f;
    // Must come before SineCosine, whose cast of the quarters to int is undefined for infinity and
    // NaN.
    if (!std::isfinite(half)) return {NotANumber, NotANumber};
    const auto [sine, cosine] = SineCosine(half);
    return {static_cast<float>(sine), static_cast<float>(cosine)};
}

// Works on the ratio of the smaller side to the larger, in [0, 1], then unfolds the result into
// the right octant. For y = 2, x = -1 the ratio is 0.5 and the angle 0.4636; y being larger makes
// it 1.1071, the negative x makes it 2.0344, and y gives the sign.
double ArcTangent(double y, double x) {
    if (std::isnan(x) || std::isnan(y)) return NotANumber;
    const double ax = std::abs(x), ay = std::abs(y);
    double ratio = std::min(ax, ay) / std::max(ax, ay);
    if (std::isnan(ratio)) ratio = ax == 0 ? 0 : 1;  // both zero, or both infinite

    // atan(t) = atan(c) + atan((t - c) / (1 + t c)) with c in quarters leaves at most 1/8 for the series.
    constexpr double corner[] = {0, 0.244978663126864154, 0.463647609000806116, 0.643501108793284387, ExactPi / 4};
    // The nearest quarter: a ratio of 1 gives 4, the last entry of the table.
    const int i = static_cast<int>(ratio * 4 + 0.5);
    const double c = i * 0.25, r = (ratio - c) / (1 + ratio * c), s = r * r;
    double angle = corner[i] + r * (1 - s * (1.0 / 3 - s * (1.0 / 5 - s * (1.0 / 7 - s * (1.0 / 9 - s / 11)))));

    if (ay > ax) angle = ExactPi / 2 - angle;
    // The sign bit rather than a comparison, so that a minus zero x also counts as the left side.
    if (std::signbit(x)) angle = ExactPi - angle;
    return std::copysign(angle, y);
}

// Splits e^x into 2^n · e^r with r within half of ln 2, where ten terms suffice. For x = 1, n is 1
// and r is 0.3069, giving 2 · 1.3591.
double Exponential(double x) {
    if (std::isnan(x)) return x;
    // Beyond these two limits a float would overflow or round to zero anyway; they also keep the
    // exponent built below in range.
    if (x > 89) return Infinity;
    if (x < -104) return 0;
    const double halvings = std::floor(x / Ln2 + 0.5), r = x - halvings * Ln2;
    double sum = 1;
    for (int i = 10; i > 0; i--) sum = 1 + sum * r / i;
    // Builds the power of two straight from its bits: 1023 is the bias of a double's exponent and
    // 52 the width of its fraction.
    return sum * std::bit_cast<double>((static_cast<int64_t>(halvings) + 1023) << 52);
}

// For finite x above 0.
double Logarithm(double x) {
    // Takes exponent and mantissa from the bits. This needs a normal double, which even the
    // smallest float above 0 becomes when widened.
    const auto bits = std::bit_cast<int64_t>(x);
    int exponent = static_cast<int>(bits >> 52) - 1023;
    double mantissa = std::bit_cast<double>((bits & 0xfffffffffffff) | (int64_t{1023} << 52));
    // Centres the mantissa around 1, so that r stays within about 0.172 and the series converges
    // fast. For x = 3, 1.5 with exponent 1 becomes 0.75 with exponent 2.
    if (mantissa > 1.41421356237) mantissa /= 2, exponent++;
    const double r = (mantissa - 1) / (mantissa + 1), s = r * r;
    double sum = 0;
    // ln m = 2 · (r + r³/3 + r⁵/5 + ...), summed from the smallest term, up to r¹⁷.
    for (int i = 17; i > 0; i -= 2) sum = sum * s + 1.0 / i;
    return exponent * Ln2 + 2 * r * sum;
}

// Casting a value that does not fit is undefined, so the range is tested first; NaN fails both
// comparisons. The upper limit is excluded because 2^31 itself does not fit.
template <typename Number>
int ToInt(Number whole) {
    return whole >= -2147483648.0 && whole < 2147483648.0 ? static_cast<int>(whole) : std::numeric_limits<int>::min();
}

// The axes must be unit length and perpendicular. Each branch yields the quaternion times four
// times one of its components, and Normalized removes that factor. The branches pick a component
// that is not near zero: a half turn about y has a trace of -1, takes the third branch and gives
// {0, 4, 0, 0}.
Quaternion FromAxes(Vector3 right, Vector3 up, Vector3 forward) {
    const float trace = right.x + up.y + forward.z;
    Quaternion q;
    if (trace > 0) {
        q = {up.z - forward.y, forward.x - right.z, right.y - up.x, trace + 1};
    } else if (right.x >= up.y && right.x >= forward.z) {
        q = {1 + right.x - up.y - forward.z, right.y + up.x, forward.x + right.z, up.z - forward.y};
    } else if (up.y >= forward.z) {
        q = {right.y + up.x, 1 + up.y - right.x - forward.z, up.z + forward.y, forward.x - right.z};
    } else {
        q = {forward.x + right.z, up.z + forward.y, 1 + forward.z - right.x - up.y, right.y - up.x};
    }
    return q.Normalized();
}

// A cross product with a nearly parallel vector vanishes, so a steep `unit` is crossed with Right
// instead of Up.
Vector3 AnyPerpendicular(Vector3 unit) {
    return Cross(unit, Abs(unit.y) < 0.9f ? Vector3::Up() : Vector3::Right()).Normalized();
}

}  // namespace

float Sin(float radians) { return std::isfinite(radians) ? static_cast<float>(SineCosine(radians).sine) : NotANumber; }

float Cos(float radians) {
    return std::isfinite(radians) ? static_cast<float>(SineCosine(radians).cosine) : NotANumber;
}

// The quotient is taken in double, so only one rounding to float takes place.
float Tan(float radians) {
    if (!std::isfinite(radians)) return NotANumber;
    const auto [sine, cosine] = SineCosine(radians);
    return static_cast<float>(sine / cosine);
}

float Atan2(float y, float x) { return static_cast<float>(ArcTangent(y, x)); }

// The angle whose opposite side is x and whose adjacent side is the root of 1 - x². The product
// form keeps the digits that 1 - x · x would lose near ±1. NaN fails the comparison and comes back
// as NaN. Acos swaps the two sides.
float Asin(float x) {
    return Abs(x) <= 1 ? static_cast<float>(ArcTangent(x, std::sqrt((1.0 - x) * (1.0 + x)))) : NotANumber;
}

float Acos(float x) {
    return Abs(x) <= 1 ? static_cast<float>(ArcTangent(std::sqrt((1.0 - x) * (1.0 + x)), x)) : NotANumber;
}

float Exp(float x) { return static_cast<float>(Exponential(x)); }

float Log(float x) {
    // Also true for minus zero. The order of these tests leaves finite positive values for
    // Logarithm.
    if (x == 0) return -Infinity;
    if (!(x > 0)) return NotANumber;
    return x == Infinity ? x : static_cast<float>(Logarithm(x));
}

// Handles the special cases first, then computes e^(exponent · ln |base|) in double and puts the
// sign back. The order of the tests matters: anything to the power 0 and 1 to any power are 1,
// even with NaN.
float Pow(float base, float exponent) {
    if (exponent == 0 || base == 1) return 1;
    if (std::isnan(base) || std::isnan(exponent)) return NotANumber;
    const float size = Abs(base);
    // A base of -1 gives 1. Otherwise a size above 1 with a positive exponent grows without limit,
    // as does a size below 1 with a negative one.
    if (std::isinf(exponent)) return size == 1 ? 1 : (size > 1) == (exponent > 0) ? Infinity : 0;
    const bool whole = std::floor(exponent) == exponent, odd = whole && std::fmod(exponent, 2.0f) != 0;
    // A negative base keeps its sign for odd whole exponents alone: (-2)³ is -8, (-2)² is 4. Minus
    // zero counts as negative here.
    const float sign = std::signbit(base) && odd ? -1.0f : 1.0f;
    // Zero and infinity must be settled before Logarithm, which takes neither. Zero to a negative
    // power and infinity to a positive one are infinite; the other two pairs give zero.
    if (size == 0 || std::isinf(size)) return sign * ((size == 0) == (exponent < 0) ? Infinity : 0.0f);
    if (base < 0 && !whole) return NotANumber;
    return sign * static_cast<float>(Exponential(exponent * Logarithm(size)));
}

// Level at both ends: t = 0.25 becomes 0.0625 · 2.5 = 0.15625.
float SmoothStep(float from, float to, float t) {
    t = Clamp01(t);
    return LerpUnclamped(from, to, t * t * (3 - 2 * t));
}

// nearbyint follows the processor's rounding mode, so halves go to even as long as that mode is
// left at its default.
float Round(float x) { return std::nearbyint(x); }
int RoundToInt(float x) { return ToInt(std::nearbyint(x)); }
int RoundToInt(double x) { return ToInt(std::nearbyint(x)); }
int FloorToInt(float x) { return ToInt(std::floor(x)); }
int CeilToInt(float x) { return ToInt(std::ceil(x)); }

// Rounding down rather than towards zero makes negative values wrap upwards: Repeat(-30, 360) is
// -30 + 360 = 330. A length of 0 gives NaN.
float Repeat(float x, float length) {
    const float rest = x - std::floor(x / length) * length;
    // A tiny negative x, for instance, gives a rest that rounds to `length` itself.
    return rest < 0 || rest >= length ? 0 : rest;  // rounding can reach either end
}

// A triangle wave with period 2 · length: for x = 7 and length 5 the repeat is 7, 2 away from the
// middle, and the result is 3.
float PingPong(float x, float length) { return length - Abs(Repeat(x, length * 2) - length); }

// Returns the target itself once it is within reach, so callers can compare with it exactly.
float MoveTowards(float current, float target, float maxStep) {
    return Abs(target - current) <= maxStep ? target : current + Sign(target - current) * maxStep;
}

bool Approximately(float a, float b) {
    const float smallest = 8 * std::numeric_limits<float>::denorm_min();
    // The exact comparison also makes equal infinities match, whose difference is NaN.
    return a == b || Abs(b - a) < Max(1e-6f * Max(Abs(a), Abs(b)), smallest);
}

// From 350 to 10 the difference of -340 wraps to 20; from 10 to 350 it is 340, which becomes -20.
float DeltaAngle(float current, float target) {
    const float delta = Repeat(target - current, 360);
    return delta > 180 ? delta - 360 : delta;
}

float LerpAngle(float a, float b, float t) { return a + DeltaAngle(a, b) * Clamp01(t); }

// On the way the result is not wrapped: from 350 towards 10 by 15 gives 365. On arrival it is
// `target` as given.
float MoveTowardsAngle(float current, float target, float maxStep) {
    const float delta = DeltaAngle(current, target);
    return Abs(delta) <= maxStep ? target : MoveTowards(current, current + delta, maxStep);
}

// Runs the vector version along x, so both share one formula and one overshoot test.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed, float deltaTime) {
    Vector3 speed{velocity, 0};
    const Vector3 result = SmoothDamp({current, 0}, {target, 0}, speed, smoothTime, maxSpeed, deltaTime);
    velocity = speed.x;
    return result.x;
}

float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float maxSpeed, float deltaTime) {
    // Aims at the turn of `target` nearest to `current`, so the result can leave [0, 360): from
    // 350 to 10 it heads for 370.
    return SmoothDamp(current, current + DeltaAngle(current, target), velocity, smoothTime, maxSpeed, deltaTime);
}

Vector2 MoveTowards(Vector2 current, Vector2 target, float maxStep) {
    return MoveTowards(Vector3(current), Vector3(target), maxStep).XY();
}

Vector3 MoveTowards(Vector3 current, Vector3 target, float maxStep) {
    const Vector3 way = target - current;
    const float distance = way.Length();
    // The test for zero matters when maxStep is negative, as it would otherwise divide by zero.
    return distance == 0 || distance <= maxStep ? target : current + way * (maxStep / distance);
}

// Turns the direction along the arc and blends the length separately: halfway from (2, 0, 0) to
// (0, 4, 0) lies at 45 degrees with length 3. Vectors too short to have a direction are blended in
// a straight line.
Vector3 Slerp(Vector3 a, Vector3 b, float t) {
    t = Clamp01(t);
    const Vector3 from = a.Normalized(), to = b.Normalized();
    if (from == Vector3{} || to == Vector3{}) return Lerp(a, b, t);
    const Vector3 direction = SlerpUnclamped({}, Quaternion::FromTo(from, to), t) * from;
    return direction * LerpUnclamped(a.Length(), b.Length(), t);
}

// `normal` must have unit length, or the part taken away is scaled by its square.
Vector3 Reflect(Vector3 direction, Vector3 normal) { return direction - normal * (2 * Dot(direction, normal)); }

// Dividing by the squared length lets `onto` have any length; one near zero gives zero, so
// ProjectOnPlane then returns v unchanged.
Vector3 Project(Vector3 v, Vector3 onto) {
    const float square = onto.LengthSquared();
    return square < 1e-15f ? Vector3{} : onto * (Dot(v, onto) / square);
}

Vector3 ProjectOnPlane(Vector3 v, Vector3 planeNormal) { return v - Project(v, planeNormal); }

Vector3 ClampLength(Vector3 v, float maxLength) {
    const float length = v.Length();
    return length > maxLength ? v * (maxLength / length) : v;
}

Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime, float maxSpeed,
                   float deltaTime) {
    // Without a positive time step, NaN included, neither position nor velocity changes.
    if (!(deltaTime > 0)) return current;
    // Keeps the rate finite when smoothTime is zero or negative.
    smoothTime = Max(0.0001f, smoothTime);
    const float rate = 2 / smoothTime, x = rate * deltaTime;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);  // close to e^-x, and never above 1
    // A distant target is treated as one at most maxSpeed · smoothTime away, which limits the
    // speed.
    const Vector3 offset = ClampLength(current - target, maxSpeed * smoothTime);
    const Vector3 change = (velocity + offset * rate) * deltaTime;
    // From 10 to 0 at rest, with smoothTime 1, maxSpeed 100 and a step of 0.1: rate 2, decay
    // 0.819, offset 10 and change 2 give 12 · 0.819 = 9.83, and the velocity becomes -4 · 0.819 =
    // -3.28.
    const Vector3 result = current - offset + (offset + change) * decay;
    // Positive when the result lies beyond the target as seen from `current`; the motion then ends
    // there at rest.
    if (Dot(target - current, result - target) > 0) {  // would overshoot
        velocity = {};
        return target;
    }
    velocity = (velocity - change * rate) * decay;
    return result;
}

float Angle(Vector2 from, Vector2 to) { return Angle(Vector3(from), Vector3(to)); }

float Angle(Vector3 from, Vector3 to) {
    const float lengths = Sqrt(from.LengthSquared() * to.LengthSquared());
    // Rounding can push the cosine just past 1, where Acos would give NaN.
    return lengths < 1e-15f ? 0 : Acos(Clamp(Dot(from, to) / lengths, -1, 1)) * RadiansToDegrees;
}

// Sign(0) is 1, so opposite vectors give +180. Forward to Right about Up is +90.
float SignedAngle(Vector3 from, Vector3 to, Vector3 axis) { return Angle(from, to) * Sign(Dot(axis, Cross(from, to))); }

bool NearlyEqual(Vector2 a, Vector2 b) { return (b - a).LengthSquared() < 1e-10f; }
bool NearlyEqual(Vector3 a, Vector3 b) { return (b - a).LengthSquared() < 1e-10f; }

Vector3 Quaternion::ToEuler() const {
    const Vector3 right = Right(), up = Up(), forward = Forward();
    const float s = Clamp(-forward.y, -1, 1);
    // Begins about 0.8 degrees from straight up or down, where both arguments of the usual arc
    // tangents shrink towards zero. Written so that NaN takes this way too.
    const bool vertical = !(Abs(s) < 0.9999f);  // yaw and roll are one turn there: all of it is read as yaw
    const float yaw = !vertical ? Atan2(forward.x, forward.z) : Atan2(s > 0 ? up.x : -up.x, right.x);
    const float roll = vertical ? 0 : Atan2(right.y, up.y);
    // Asin gives -90 to 90, so looking up by 30 degrees reads as 330.
    return {Repeat(Asin(s) * RadiansToDegrees, 360), Repeat(yaw * RadiansToDegrees, 360),
            Repeat(roll * RadiansToDegrees, 360)};
}

// The product of the three single turns multiplied out: a vector is rolled first, then pitched,
// then yawed.
Quaternion Quaternion::Euler(float pitch, float yaw, float roll) {
    const auto [sx, cx] = OfHalf(pitch);
    const auto [sy, cy] = OfHalf(yaw);
    const auto [sz, cz] = OfHalf(roll);
    return {sx * cy * cz + cx * sy * sz, cx * sy * cz - sx * cy * sz, cx * cy * sz - sx * sy * cz,
            cx * cy * cz + sx * sy * sz};
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    const Vector3 unit = axis.Normalized();
    // Without a direction to turn about, the result is the identity.
    if (unit == Vector3{}) return {};
    const auto [sine, cosine] = OfHalf(degrees);
    const Vector3 v = unit * sine;
    return {v.x, v.y, v.z, cosine};
}

Quaternion Quaternion::FromTo(Vector3 from, Vector3 to) {
    const Vector3 a = from.Normalized(), b = to.Normalized();
    if (a == Vector3{} || b == Vector3{}) return {};
    const float dot = Dot(a, b);
    // For opposite vectors the cross product vanishes, and any perpendicular axis serves for the
    // half turn.
    if (dot < -0.999999f) {
        const Vector3 axis = AnyPerpendicular(a);
        return {axis.x, axis.y, axis.z, 0};
    }
    const Vector3 axis = Cross(a, b);
    // Cross product and 1 + dot are the half-angle quaternion times a common factor, so no
    // trigonometry is needed. Right to Up gives {0, 0, 1, 1}, normalised to 90 degrees about z.
    return Quaternion{axis.x, axis.y, axis.z, 1 + dot}.Normalized();
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    const Vector3 z = forward.Normalized();
    if (z == Vector3{}) return {};
    const Vector3 x = Cross(up.Normalized(), z).Normalized();
    // `up` is only a hint: y is computed anew as z × x, so that the three axes are perpendicular
    // as FromAxes needs.
    return x == Vector3{} ? FromTo(Vector3::Forward(), z) : FromAxes(x, Cross(z, x), z);
}

float Angle(Quaternion a, Quaternion b) {
    const Quaternion turn = b * a.Inverse();
    // The absolute value treats q and -q as the same turn, so the angle stays within 180. The arc
    // tangent remains accurate for small angles, where an arc cosine would not.
    return 2 * Atan2(Vector3{turn.x, turn.y, turn.z}.Length(), Abs(turn.w)) * RadiansToDegrees;
}

Quaternion Lerp(Quaternion a, Quaternion b, float t) {
    t = Clamp01(t);
    // q and -q are the same turn; flipping the sign of b's share takes the shorter way.
    const float s = Dot(a, b) < 0 ? -t : t, r = 1 - t;
    return Quaternion{a.x * r + b.x * s, a.y * r + b.y * s, a.z * r + b.z * s, a.w * r + b.w * s}.Normalized();
}

Quaternion Slerp(Quaternion a, Quaternion b, float t) { return SlerpUnclamped(a, b, Clamp01(t)); }

Quaternion SlerpUnclamped(Quaternion a, Quaternion b, float t) {
    float dot = Dot(a, b);
    if (dot < 0) b = {-b.x, -b.y, -b.z, -b.w}, dot = -dot;
    float r = 1 - t, s = t;
    // Closer than this the sine nears zero, and plain linear weights are accurate enough. At 90
    // degrees apart and t = 0.5 both weights are sin 22.5 / sin 45 = 0.541.
    if (dot < 0.9999f) {
        const float angle = Acos(dot), sine = Sin(angle);
        r = Sin(r * angle) / sine;
        s = Sin(s * angle) / sine;
    }
    return Quaternion{a.x * r + b.x * s, a.y * r + b.y * s, a.z * r + b.z * s, a.w * r + b.w * s}.Normalized();
}

Quaternion RotateTowards(Quaternion from, Quaternion to, float maxDegrees) {
    const float angle = Angle(from, to);
    // Also covers an angle of zero, before the division. With 90 degrees to go and 30 allowed, t
    // is a third.
    return angle <= maxDegrees ? to : SlerpUnclamped(from, to, maxDegrees / angle);
}

// For unit quaternions this means less than about 0.16 degrees apart.
bool NearlyEqual(Quaternion a, Quaternion b) { return Dot(a, b) > 0.999999f; }

Quaternion YawOnly(Quaternion q) { return Quaternion{0, q.y, 0, q.w}.Normalized(); }

Vector4 Matrix4::operator*(Vector4 v) const {
    return {m[0] * v.x + m[4] * v.y + m[8] * v.z + m[12] * v.w, m[1] * v.x + m[5] * v.y + m[9] * v.z + m[13] * v.w,
            m[2] * v.x + m[6] * v.y + m[10] * v.z + m[14] * v.w, m[3] * v.x + m[7] * v.y + m[11] * v.z + m[15] * v.w};
}

// Sets the identity beside the matrix and reduces the left half to the identity; the right half is
// then the inverse.
Matrix4 Matrix4::Inverse() const {
    // Gauss-Jordan in double precision, largest pivot first.
    double a[4][8] = {};
    for (int row = 0; row < 4; row++) {
        for (int column = 0; column < 4; column++) a[row][column] = m[column * 4 + row];
        a[row][4 + row] = 1;
    }
    for (int i = 0; i < 4; i++) {
        int pivot = i;
        for (int row = i + 1; row < 4; row++) {
            if (std::abs(a[row][i]) > std::abs(a[pivot][i])) pivot = row;
        }
        // No usable pivot means no inverse. The negated comparison catches NaN as well.
        if (!(std::abs(a[pivot][i]) > 1e-30)) return {};
        std::swap(a[i], a[pivot]);
        const double scale = 1 / a[i][i];
        for (double& x : a[i]) x *= scale;
        for (int row = 0; row < 4; row++) {
            // Copied first, because the loop below overwrites a[row][i].
            const double factor = a[row][i];
            if (row == i || factor == 0) continue;
            for (int column = 0; column < 8; column++) a[row][column] -= factor * a[i][column];
        }
    }
    Matrix4 result;
    for (int row = 0; row < 4; row++) {
        for (int column = 0; column < 4; column++) result.m[column * 4 + row] = static_cast<float>(a[row][4 + column]);
    }
    return result;
}

// The rows of the inverse are cross products of the columns divided by the volume they span. For a
// scale of 2, y × z is (4, 0, 0) and the volume 8, so the first row is (0.5, 0, 0). The bottom row
// is taken to be 0, 0, 0, 1.
Matrix4 Matrix4::AffineInverse() const {
    const Vector3 x = Column(0), y = Column(1), z = Column(2), yz = Cross(y, z), zx = Cross(z, x), xy = Cross(x, y);
    const float volume = Dot(x, yz);
    if (volume == 0) return {};
    const Vector3 rows[] = {yz / volume, zx / volume, xy / volume};
    Matrix4 result;
    for (int row = 0; row < 3; row++) {
        for (int column = 0; column < 3; column++) result.m[column * 4 + row] = rows[row][column];
        // Undoes the move after the turn and scale: minus the inverse applied to the position.
        result.m[12 + row] = -Dot(rows[row], Position());
    }
    return result;
}

Matrix4 Matrix4::Perspective(float verticalDegrees, float aspect, float near, float far) {
    const float scale = 1 / Tan(verticalDegrees * DegreesToRadians * 0.5f), depth = far - near;
    // w receives the depth z, by which the result is later divided. With near 1 and far 3, clip z
    // is 2z - 3: -1 / 1 = -1 at the near plane and 3 / 3 = 1 at the far one.
    return {{scale / aspect, 0, 0, 0, 0, scale, 0, 0, 0, 0, (far + near) / depth, 1, 0, 0, -2 * far * near / depth, 0}};
}

Matrix4 Matrix4::Orthographic(float left, float right, float bottom, float top, float near, float far) {
    const float width = right - left, height = top - bottom, depth = far - near;
    return {{2 / width, 0, 0, 0, 0, 2 / height, 0, 0, 0, 0, 2 / depth, 0, -(right + left) / width,
             -(top + bottom) / height, -(far + near) / depth, 1}};
}

bool Bounds::Contains(Vector3 p) const {
    const Vector3 d = p - center;
    return Abs(d.x) <= extents.x && Abs(d.y) <= extents.y && Abs(d.z) <= extents.z;
}

// Growing one box by the other's extents reduces the test to a point; boxes that merely touch
// count as intersecting.
bool Bounds::Intersects(const Bounds& b) const { return Bounds{center, extents + b.extents}.Contains(b.center); }

// A default Bounds is the point at the origin, so growing one keeps the origin inside; start from
// the first point instead.
void Bounds::Encapsulate(Vector3 p) { *this = FromMinMax(engine::Min(Min(), p), engine::Max(Max(), p)); }

void Bounds::Encapsulate(const Bounds& b) {
    *this = FromMinMax(engine::Min(Min(), b.Min()), engine::Max(Max(), b.Max()));
}

// A point inside is its own closest point, so DistanceSquared is 0 there.
Vector3 Bounds::ClosestPoint(Vector3 p) const { return engine::Min(engine::Max(p, Min()), Max()); }

float Bounds::DistanceSquared(Vector3 p) const { return (p - ClosestPoint(p)).LengthSquared(); }

// Absolute values add up the reach of the three turned half-axes: a box with extents of 1 turned
// 45 degrees about y reaches 0.707 + 0.707 = 1.414 along x and z.
Bounds Bounds::Transformed(const Matrix4& matrix) const {
    const auto size = [](Vector3 v) { return Vector3{Abs(v.x), Abs(v.y), Abs(v.z)}; };
    return {matrix.Point(center), size(matrix.Column(0)) * extents.x + size(matrix.Column(1)) * extents.y +
                                      size(matrix.Column(2)) * extents.z};
}

Plane Plane::Through(Vector3 point, Vector3 normal) {
    const Vector3 unit = normal.Normalized();
    return {unit, -Dot(unit, point)};
}

bool Plane::Raycast(const Ray& ray, float& enter) const {
    const float speed = Dot(ray.direction, normal), height = DistanceTo(ray.origin);
    // Counted in lengths of ray.direction, to be used with Ray::At. Ten above the ground with
    // direction (0, -2, 0) gives 5. A negative value for a plane behind is still written.
    enter = Abs(speed) < 1e-12f ? 0 : -height / speed;
    return enter > 0;
}

Curve::Curve(std::vector<Key> keys) : keys(std::move(keys)) {
    // Stable, so keys at the same time keep their given order; Evaluate starts from the last of
    // them, which makes a jump.
    std::stable_sort(this->keys.begin(), this->keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
}

Curve Curve::Linear(float fromTime, float fromValue, float toTime, float toValue) {
    const float slope = fromTime == toTime ? 0 : (toValue - fromValue) / (toTime - fromTime);
    return Curve({{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}});
}

Curve Curve::EaseInOut(float fromTime, float fromValue, float toTime, float toValue) {
    // Both keys keep their default tangents of zero, so the curve leaves and arrives level.
    return Curve({{fromTime, fromValue}, {toTime, toValue}});
}

Curve Curve::Constant(float value) { return Curve({{0, value}}); }

Curve Curve::Smooth(std::vector<Vector2> points) {
    std::stable_sort(points.begin(), points.end(), [](Vector2 a, Vector2 b) { return a.x < b.x; });
    const int count = static_cast<int>(points.size());
    const auto slope = [&](int i) {
        // Too few points for a stretch gives 0, which covers a single point; at either end the
        // clamped indices below use the one adjoining stretch for both slopes.
        if (i < 0 || i + 1 >= count) return 0.0f;
        const Vector2 way = points[i + 1] - points[i];
        return way.x > 0 ? way.y / way.x : 0.0f;
    };
    std::vector<Key> keys;
    for (int i = 0; i < count; i++) {
        // The harmonic mean of both slopes keeps a rising stretch rising; at a turning point the curve is level.
        const float before = slope(Max(i - 1, 0)), after = slope(Min(i, count - 2));
        // Slopes of 1 and 3 give 6 / 4 = 1.5, nearer to the flatter one. The product test also
        // prevents a division by zero.
        const float tangent = before * after > 0 ? 2 * before * after / (before + after) : 0;
        keys.push_back({points[i].x, points[i].y, tangent, tangent});
    }
    return Curve(std::move(keys));
}

float Curve::Evaluate(float time) const {
    if (keys.empty()) return 0;
    // Negated so that NaN gives the first value instead of reaching the search.
    if (!(time > keys.front().time)) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    const auto later =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
    // Both exist because the ends were handled above, and b.time is greater than the given time,
    // so the length is not zero.
    const Key &a = *(later - 1), &b = *later;
    const float length = b.time - a.time, t = (time - a.time) / length;
    if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;

    // Both are one cubic: heights at 0, out, 1 - in and 1 of the way; thirds make the way itself even.
    const float out = a.weighted ? a.outWeight : 1.0f / 3, in = b.weighted ? b.inWeight : 1.0f / 3;
    // A Bézier cubic whose first height is 0, so that term is left out.
    const auto cubic = [](float p1, float p2, float p3, float u) {  // from 0
        const float r = 1 - u;
        return u * (3 * r * (r * p1 + u * p2) + u * u * p3);
    };
    float u = t;
    if (a.weighted || b.weighted) {
        float low = 0, high = 1;
        // Weights bend time as well, so u is found by bisection: 24 halvings narrow it to about
        // 6e-8. This relies on time rising with u, which weights from 0 to 1 ensure.
        for (int i = 0; i < 24; i++) {
            u = (low + high) * 0.5f;
            (cubic(out, 1 - in, 1, u) < t ? low : high) = u;
        }
    }
    const float rise = b.value - a.value;
    // A tangent times the length and its weight is the height of the control point next to its
    // key.
    return a.value + cubic(a.outTangent * length * out, rise - b.inTangent * length * in, rise, u);
}

Color Gradient::Evaluate(float time) const {
    // The two keys around `time` and the way between them.
    const auto between = [time](const auto& keys, auto mix) {
        // Expects the keys by rising time; nothing here sorts them. Outside the keys the nearest
        // end value holds.
        size_t later = 0;
        while (later < keys.size() && keys[later].time <= time) later++;
        if (later == 0) return mix(keys.front(), keys.front(), 0.0f);
        if (later == keys.size()) return mix(keys.back(), keys.back(), 0.0f);
        const auto &a = keys[later - 1], &b = keys[later];
        // a.time is at most `time` and b.time is above it, so the divisor is positive.
        return mix(a, b, (time - a.time) / (b.time - a.time));
    };
    Color result = Color::White();
    if (!colorKeys.empty()) {
        result = between(colorKeys, [](const auto& a, const auto& b, float t) { return Lerp(a.color, b.color, t); });
    }
    // Comes after the colours, which overwrite alpha as well; without alpha keys the colour keys'
    // own alpha stays.
    if (!alphaKeys.empty()) {
        result.a = between(alphaKeys, [](const auto& a, const auto& b, float t) { return Lerp(a.alpha, b.alpha, t); });
    }
    return result;
}

}  // namespace engine
