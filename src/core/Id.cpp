/*
 * Makes random version 4 UUIDs from a generator in the process. The system's random source is
 * asked only to seed it, once per thread.
 */
#include "core/Id.h"

#include <QRandomGenerator>
#include <random>

namespace vardel {

static std::mt19937_64 seeded()
{
    std::array<quint32, 16> numbers;
    QRandomGenerator::system()->fillRange(numbers.data(), qsizetype(numbers.size()));
    std::seed_seq seed(numbers.begin(), numbers.end());
    return std::mt19937_64(seed);
}

QUuid newId()
{
    // One generator per thread needs no lock.
    thread_local std::mt19937_64 random = seeded();
    const quint64 first = random(), second = random();
    const auto byteOf = [second](int place) { return uchar(second >> (8 * place)); };
    return {
        uint(first >> 32),
        ushort(first >> 16),
        ushort((first & 0x0fff) | 0x4000), // version 4: random
        uchar((byteOf(7) & 0x3f) | 0x80),
        byteOf(6),
        byteOf(5),
        byteOf(4),
        byteOf(3),
        byteOf(2),
        byteOf(1),
        byteOf(0)};
}

} // namespace vardel
