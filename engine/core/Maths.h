// Vectors, rotations, matrices and numbers in the game's left-handed space: x right, y up,
// z forward, angles in degrees. Euler angles compose as yaw · pitch · roll and read back in
// [0, 360). Sin, Cos, Pow and the others give the same bits on every processor: tracks and
// races repeat because of them, so race and track code never calls the system's.
#pragma once

#include <cstdint>
#include <limits>
#include <type_traits>
#include <vector>

namespace engine {

inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegreesToRadians = 0.017453292f;
inline constexpr float RadiansToDegrees = 57.29578f;
inline constexpr float Infinity = std::numeric_limits<float>::infinity();

// Numbers. Angles of the first six are in radians.
float Sin(float radians);
float Cos(float radians);
float Tan(float radians);
float Atan2(float y, float x);
float Asin(float x);
float Acos(float x);
float Exp(float x);
float Log(float x);
float Pow(float base, float exponent);
inline float Sqrt(float x) { return __builtin_sqrtf(x); }

template <typename T>
concept Arithmetic = std::is_arithmetic_v<T>;
constexpr auto Min(Arithmetic auto a, Arithmetic auto b) { return b < a ? b : a; }
constexpr auto Max(Arithmetic auto a, Arithmetic auto b) { return a < b ? b : a; }
constexpr auto Clamp(Arithmetic auto x, Arithmetic auto low, Arithmetic auto high) {
    return x < low ? low : x > high ? high : x;
}
constexpr auto Abs(Arithmetic auto x) { return x < 0 ? -x : x; }
constexpr int CappedSum(int a, int b) {  // stays at the limits: for counts that a damaged store may hold
    constexpr int64_t Least = std::numeric_limits<int>::min(), Most = std::numeric_limits<int>::max();
    return int(Clamp(int64_t(a) + b, Least, Most));
}
constexpr float Clamp01(float x) { return Clamp(x, 0.0f, 1.0f); }
constexpr float Sign(float x) { return x < 0 ? -1.0f : 1.0f; }
constexpr float LerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
constexpr float Lerp(float a, float b, float t) { return LerpUnclamped(a, b, Clamp01(t)); }
constexpr float InverseLerp(float a, float b, float x) { return a == b ? 0.0f : Clamp01((x - a) / (b - a)); }
float SmoothStep(float from, float to, float t);
inline float Floor(float x) { return __builtin_floorf(x); }
float Round(float x);     // halves to even
int RoundToInt(float x);  // halves to even; out of range and NaN give the smallest integer
int RoundToInt(double x);
int FloorToInt(float x);
int CeilToInt(float x);
float Repeat(float x, float length);  // in [0, length)
float PingPong(float x, float length);
float MoveTowards(float current, float target, float maxStep);
bool Approximately(float a, float b);  // closer than max(1e-6 of the larger, 8 smallest floats)

// Angles in degrees.
float DeltaAngle(float current, float target);  // shorter way, in (-180, 180]
float LerpAngle(float a, float b, float t);
float MoveTowardsAngle(float current, float target, float maxStep);

// Critically damped; `velocity` is kept by the caller between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed, float deltaTime);
float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float maxSpeed, float deltaTime);

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : x(x), y(y) {}
    constexpr Vector2 operator+(Vector2 b) const { return {x + b.x, y + b.y}; }
    constexpr Vector2 operator-(Vector2 b) const { return {x - b.x, y - b.y}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vector2 operator*(Vector2 b) const { return {x * b.x, y * b.y}; }
    constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
    constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
    constexpr Vector2& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vector2&) const = default;  // exact; see NearlyEqual

    float Length() const { return Sqrt(LengthSquared()); }
    constexpr float LengthSquared() const { return x * x + y * y; }
    Vector2 Normalized() const {  // zero for a length of 1e-5 or less
        const float length = Length();
        return length > 1e-5f ? *this / length : Vector2{};
    }

    static constexpr Vector2 Zero() { return {}; }
    static constexpr Vector2 One() { return {1, 1}; }
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr explicit Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    constexpr Vector3 operator+(Vector3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    constexpr Vector3 operator-(Vector3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vector3 operator*(Vector3 b) const { return {x * b.x, y * b.y, z * b.z}; }
    constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vector3& operator+=(Vector3 b) { return *this = *this + b; }
    constexpr Vector3& operator-=(Vector3 b) { return *this = *this - b; }
    constexpr Vector3& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vector3&) const = default;
    constexpr float& operator[](int i) { return i == 0 ? x : i == 1 ? y : z; }
    constexpr float operator[](int i) const { return i == 0 ? x : i == 1 ? y : z; }

    float Length() const { return Sqrt(LengthSquared()); }
    constexpr float LengthSquared() const { return x * x + y * y + z * z; }
    Vector3 Normalized() const {  // zero for a length of 1e-5 or less
        const float length = Length();
        return length > 1e-5f ? *this / length : Vector3{};
    }
    constexpr Vector2 XY() const { return {x, y}; }
    constexpr Vector2 XZ() const { return {x, z}; }

    static constexpr Vector3 Zero() { return {}; }
    static constexpr Vector3 One() { return {1, 1, 1}; }
    static constexpr Vector3 Right() { return {1, 0, 0}; }
    static constexpr Vector3 Left() { return {-1, 0, 0}; }
    static constexpr Vector3 Up() { return {0, 1, 0}; }
    static constexpr Vector3 Down() { return {0, -1, 0}; }
    static constexpr Vector3 Forward() { return {0, 0, 1}; }
    static constexpr Vector3 Back() { return {0, 0, -1}; }
};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr Vector4() = default;
    constexpr Vector4(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
    constexpr explicit Vector4(Vector3 v, float w = 0) : x(v.x), y(v.y), z(v.z), w(w) {}
    constexpr Vector4 operator+(Vector4 b) const { return {x + b.x, y + b.y, z + b.z, w + b.w}; }
    constexpr Vector4 operator-(Vector4 b) const { return {x - b.x, y - b.y, z - b.z, w - b.w}; }
    constexpr Vector4 operator*(float s) const { return {x * s, y * s, z * s, w * s}; }
    constexpr bool operator==(const Vector4&) const = default;
    constexpr Vector3 XYZ() const { return {x, y, z}; }
};

constexpr Vector2 operator*(float s, Vector2 v) { return v * s; }
constexpr Vector3 operator*(float s, Vector3 v) { return v * s; }
constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(Vector2 a, Vector2 b) { return (b - a).Length(); }
inline float Distance(Vector3 a, Vector3 b) { return (b - a).Length(); }
constexpr Vector2 LerpUnclamped(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
constexpr Vector3 LerpUnclamped(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) { return LerpUnclamped(a, b, Clamp01(t)); }
constexpr Vector3 Lerp(Vector3 a, Vector3 b, float t) { return LerpUnclamped(a, b, Clamp01(t)); }
constexpr Vector3 Min(Vector3 a, Vector3 b) { return {Min(a.x, b.x), Min(a.y, b.y), Min(a.z, b.z)}; }
constexpr Vector3 Max(Vector3 a, Vector3 b) { return {Max(a.x, b.x), Max(a.y, b.y), Max(a.z, b.z)}; }
Vector2 MoveTowards(Vector2 current, Vector2 target, float maxStep);
Vector3 MoveTowards(Vector3 current, Vector3 target, float maxStep);
Vector3 Slerp(Vector3 a, Vector3 b, float t);
Vector3 Reflect(Vector3 direction, Vector3 normal);
Vector3 Project(Vector3 v, Vector3 onto);
Vector3 ProjectOnPlane(Vector3 v, Vector3 planeNormal);
Vector3 ClampLength(Vector3 v, float maxLength);
Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime, float maxSpeed,
                   float deltaTime);
float Angle(Vector2 from, Vector2 to);  // degrees, 0 when the product of lengths is below 1e-15
float Angle(Vector3 from, Vector3 to);
float SignedAngle(Vector3 from, Vector3 to, Vector3 axis);  // positive turns right about up
bool NearlyEqual(Vector2 a, Vector2 b);                     // squared distance below 1e-10
bool NearlyEqual(Vector3 a, Vector3 b);

struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    constexpr Quaternion() = default;
    constexpr Quaternion(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
    constexpr bool operator==(const Quaternion&) const = default;
    constexpr Quaternion operator*(Quaternion b) const {
        return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z,
                w * b.z + z * b.w + x * b.y - y * b.x, w * b.w - x * b.x - y * b.y - z * b.z};
    }
    constexpr Vector3 operator*(Vector3 v) const {
        const Vector3 axis{x, y, z};
        const Vector3 t = Cross(axis, v) * 2.0f;
        return v + t * w + Cross(axis, t);
    }

    // Where it turns the axes to: the same as the products with them, in a third of the steps.
    constexpr Vector3 Right() const {
        return {1 + (y * (-2 * y) - z * (2 * z)), 2 * z * w + x * (2 * y), x * (2 * z) - 2 * y * w};
    }
    constexpr Vector3 Up() const {
        return {y * (2 * x) - 2 * z * w, 1 + (z * (-2 * z) - x * (2 * x)), 2 * x * w + y * (2 * z)};
    }
    constexpr Vector3 Forward() const {
        return {2 * y * w + z * (2 * x), z * (2 * y) - 2 * x * w, 1 + (x * (-2 * x) - y * (2 * y))};
    }

    constexpr float LengthSquared() const { return x * x + y * y + z * z + w * w; }
    Quaternion Normalized() const {  // identity for a length near zero
        const float length = Sqrt(LengthSquared());
        return length > 1e-9f ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion{};
    }
    constexpr Quaternion Inverse() const {
        const float square = LengthSquared();
        return square > 0 ? Quaternion{-x / square, -y / square, -z / square, w / square} : Quaternion{};
    }
    Vector3 ToEuler() const;  // pitch, yaw, roll, each in [0, 360)

    static constexpr Quaternion Identity() { return {}; }
    static Quaternion Euler(float pitch, float yaw, float roll);
    static Quaternion Euler(Vector3 angles) { return Euler(angles.x, angles.y, angles.z); }
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    static Quaternion FromTo(Vector3 from, Vector3 to);
    // z along `forward`, y as near to `up` as it can; identity for a zero forward. An `up` along
    // `forward` says nothing: the shortest turn from the z axis is taken then.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up());
};

constexpr float Dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
float Angle(Quaternion a, Quaternion b);
Quaternion Lerp(Quaternion a, Quaternion b, float t);   // normalised, shorter way, clamped
Quaternion Slerp(Quaternion a, Quaternion b, float t);  // shorter way, clamped
Quaternion SlerpUnclamped(Quaternion a, Quaternion b, float t);
Quaternion RotateTowards(Quaternion from, Quaternion to, float maxDegrees);
bool NearlyEqual(Quaternion a, Quaternion b);  // dot above 0.999999
Quaternion YawOnly(Quaternion q);              // the turn about the vertical alone; identity when there is none

// A place and a turn, without scale.
struct Pose {
    Vector3 position;
    Quaternion rotation;

    constexpr bool operator==(const Pose&) const = default;
    constexpr Pose operator*(const Pose& b) const { return {Point(b.position), rotation * b.rotation}; }
    constexpr Vector3 Point(Vector3 p) const { return position + rotation * p; }
    Vector3 LocalPoint(Vector3 p) const { return rotation.Inverse() * (p - position); }
    Pose Inverse() const { return {LocalPoint({}), rotation.Inverse()}; }
};

// Column vectors; m[column * 4 + row], as shaders expect.
struct Matrix4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    bool operator==(const Matrix4&) const = default;
    Matrix4 operator*(const Matrix4& b) const;
    Vector4 operator*(Vector4 v) const;
    Vector3 Point(Vector3 p) const { return Direction(p) + Position(); }  // as a place: moved, no perspective
    Vector3 Direction(Vector3 d) const { return Column(0) * d.x + Column(1) * d.y + Column(2) * d.z; }  // not moved
    // Both give the identity when there is none. The second is quicker; for matrices made of moves, turns and scales.
    Matrix4 Inverse() const;
    Matrix4 AffineInverse() const;
    Vector3 Position() const { return {m[12], m[13], m[14]}; }
    Vector3 Column(int i) const { return {m[i * 4], m[i * 4 + 1], m[i * 4 + 2]}; }

    static Matrix4 Transform(Vector3 position, Quaternion rotation, Vector3 scale);
    static Matrix4 Perspective(float verticalDegrees, float aspect, float near, float far);  // z from -1 to 1
    static Matrix4 Orthographic(float left, float right, float bottom, float top, float near, float far);
};

inline Matrix4 Matrix4::operator*(const Matrix4& b) const {
    using Four = float __attribute__((vector_size(16)));
    Four columns[4];
    __builtin_memcpy(columns, m, sizeof m);
    Matrix4 result;
    for (int i = 0; i < 16; i += 4) {
        const Four sum =
            columns[0] * b.m[i] + columns[1] * b.m[i + 1] + columns[2] * b.m[i + 2] + columns[3] * b.m[i + 3];
        __builtin_memcpy(result.m + i, &sum, sizeof sum);
    }
    return result;
}

inline Matrix4 Matrix4::Transform(Vector3 position, Quaternion rotation, Vector3 scale) {
    const Vector3 x = rotation.Right() * scale.x, y = rotation.Up() * scale.y, z = rotation.Forward() * scale.z;
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

struct Color {
    float r = 0, g = 0, b = 0, a = 1;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
    constexpr bool operator==(const Color&) const = default;
    constexpr Color operator*(Color c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }
    static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
        return {float(rgb >> 16 & 255) / 255.0f, float(rgb >> 8 & 255) / 255.0f, float(rgb & 255) / 255.0f, alpha};
    }
};
constexpr Color Lerp(Color a, Color b, float t) {
    t = Clamp01(t);
    return {LerpUnclamped(a.r, b.r, t), LerpUnclamped(a.g, b.g, t), LerpUnclamped(a.b, b.b, t),
            LerpUnclamped(a.a, b.a, t)};
}

// Lower left corner and size; y grows upwards.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr bool operator==(const Rect&) const = default;
    constexpr float Right() const { return x + width; }
    constexpr float Top() const { return y + height; }
    constexpr Vector2 Center() const { return {x + width * 0.5f, y + height * 0.5f}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr bool Contains(Vector2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
    constexpr bool Overlaps(const Rect& b) const {
        return b.Right() > x && b.x < Right() && b.Top() > y && b.y < Top();
    }
};

struct Bounds {
    Vector3 center, extents;  // extents are half the size

    bool operator==(const Bounds&) const = default;
    constexpr Vector3 Min() const { return center - extents; }
    constexpr Vector3 Max() const { return center + extents; }
    constexpr Vector3 Size() const { return extents * 2.0f; }
    bool Contains(Vector3 p) const;
    bool Intersects(const Bounds& b) const;
    void Encapsulate(Vector3 p);
    void Encapsulate(const Bounds& b);
    Vector3 ClosestPoint(Vector3 p) const;
    float DistanceSquared(Vector3 p) const;
    Bounds Transformed(const Matrix4& matrix) const;  // the box around the turned box

    static constexpr Bounds FromMinMax(Vector3 min, Vector3 max) { return {(min + max) * 0.5f, (max - min) * 0.5f}; }
};

struct Ray {
    Vector3 origin, direction;
    constexpr Vector3 At(float distance) const { return origin + direction * distance; }
};

struct Plane {
    Vector3 normal{0, 1, 0};
    float distance = 0;  // normal · p + distance = 0

    static Plane Through(Vector3 point, Vector3 normal);
    float DistanceTo(Vector3 p) const { return Dot(normal, p) + distance; }
    bool Raycast(const Ray& ray, float& enter) const;  // false when parallel or behind
};

// A keyed curve with tangents; holds its end values outside its keys. An infinite tangent
// between two keys holds the earlier value until the later key. Weights are shares of the
// time between two keys and count only where `weighted` is set.
class Curve {
public:
    struct Key {
        float time = 0, value = 0, inTangent = 0, outTangent = 0;
        float inWeight = 1.0f / 3, outWeight = 1.0f / 3;
        bool weighted = false;
        bool operator==(const Key&) const = default;
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys);
    static Curve Linear(float fromTime, float fromValue, float toTime, float toValue);
    static Curve EaseInOut(float fromTime, float fromValue, float toTime, float toValue);
    static Curve Constant(float value);
    static Curve Smooth(std::vector<Vector2> points);  // tangents chosen so that it neither overshoots nor kinks

    float Evaluate(float time) const;  // 0 without keys
    const std::vector<Key>& Keys() const { return keys; }
    float Duration() const { return keys.empty() ? 0 : keys.back().time; }
    bool operator==(const Curve&) const = default;

private:
    std::vector<Key> keys;  // by rising time
};

struct Gradient {
    struct ColorKey {
        Color color;
        float time = 0;
        bool operator==(const ColorKey&) const = default;
    };
    struct AlphaKey {
        float alpha = 1, time = 0;
        bool operator==(const AlphaKey&) const = default;
    };
    std::vector<ColorKey> colorKeys;
    std::vector<AlphaKey> alphaKeys;

    Color Evaluate(float time) const;  // white without keys
    bool operator==(const Gradient&) const = default;
};

// The smooth curve from one value to another that leaves and arrives with these tangents; t from 0 to 1.
template <class T>
constexpr T HermiteAt(T from, T fromTangent, T to, T toTangent, float t) {
    const float square = t * t, cube = square * t;
    return from * (2 * cube - 3 * square + 1) + fromTangent * (cube - 2 * square + t) + to * (3 * square - 2 * cube) +
           toTangent * (cube - square);
}

}  // namespace engine
