// Four numbers that are worked on at once. Each lane gives the same bits as a plain float would.
#pragma once

#include "engine/core/Maths.h"

namespace engine {

using Float4 = float __attribute__((vector_size(16)));
using Int4 = int32_t __attribute__((vector_size(16)));  // also the outcome of a comparison: -1 where it holds

inline Float4 Min(Float4 a, Float4 b) { return a < b ? a : b; }
inline Float4 Max(Float4 a, Float4 b) { return a > b ? a : b; }
inline Float4 Splat(float x) { return Float4{x, x, x, x}; }

inline Float4 Sqrt(Float4 x) {
#ifdef __SSE2__
    return __builtin_ia32_sqrtps(x);
#else
    return Float4{Sqrt(x[0]), Sqrt(x[1]), Sqrt(x[2]), Sqrt(x[3])};
#endif
}

// Bit i is set where lane i holds.
inline int Bits(Int4 holds) {
#ifdef __SSE2__
    return __builtin_ia32_movmskps(reinterpret_cast<Float4>(holds));
#else
    return (holds[0] & 1) | (holds[1] & 2) | (holds[2] & 4) | (holds[3] & 8);
#endif
}

struct Vector3x4 {
    Float4 x, y, z;

    static Vector3x4 All(Vector3 v) { return {Splat(v.x), Splat(v.y), Splat(v.z)}; }
    Vector3 operator[](int lane) const { return {x[lane], y[lane], z[lane]}; }
    Vector3x4 operator+(const Vector3x4& b) const { return {x + b.x, y + b.y, z + b.z}; }
    Vector3x4 operator-(const Vector3x4& b) const { return {x - b.x, y - b.y, z - b.z}; }
    Vector3x4 operator*(Float4 s) const { return {x * s, y * s, z * s}; }
};

inline Float4 Dot(const Vector3x4& a, const Vector3x4& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vector3x4 Cross(const Vector3x4& a, const Vector3x4& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline Vector3x4 Select(Int4 holds, const Vector3x4& a, const Vector3x4& b) {
    return {holds ? a.x : b.x, holds ? a.y : b.y, holds ? a.z : b.z};
}

}  // namespace engine
