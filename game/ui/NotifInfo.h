// What a short message during a race says. Whoever posts one builds it with the setters, that return it again.
#pragma once

#include "engine/core/Maths.h"

#include <string>

namespace flumeway {

enum class NotificationType {
    None = 0, Kill = 1, Land = 2, PerfectLand = 3, Coin = 4, Gem = 5, Shark = 6, Collectable = 7, StartBoost = 8, AirTime = 9,
    PoolLanding = 10, SlingshotCritical = 11, PowerTierSpeed = 12, PowerTierFlying = 13, PowerTierShark = 14, FlightCoins = 15,
};

class NotifInfo {
public:
    explicit NotifInfo(NotificationType type) : Type(type) {}
    virtual ~NotifInfo() = default;

    const NotificationType Type;
    bool IsBig = false;
    NotifInfo& SetHeight(float value) { m_Height = engine::Clamp01(value); return *this; }  // share of the screen
    NotifInfo& SetIconID(int value) { m_IconId = value; return *this; }
    NotifInfo& SetText(std::string value) { m_Text = std::move(value); return *this; }
    NotifInfo& SetIsBig(bool value) { IsBig = value; return *this; }

    float Height() const { return m_Height; }
    int IconID() const { return m_IconId; }  // -1: none
    const std::string& TitleText() const { return m_Text; }
    virtual std::string Text() const { return m_Text; }
    virtual int Amount() const { return 0; }

private:
    float m_Height = 0.75f;
    int m_IconId = -1;
    std::string m_Text;
};

class NotifInfoCoin : public NotifInfo {
public:
    NotifInfoCoin(NotificationType type, int value) : NotifInfo(type), m_NbCoin(value) {}
    int Amount() const override { return m_NbCoin; }
    std::string Text() const override { return TitleText() + (m_NbCoin > 0 ? " +" : "") + std::to_string(m_NbCoin); }

private:
    int m_NbCoin;
};

// The coins of a whole flight so far, and those of the last pickup.
class NotifInfoFlightCoins final : public NotifInfoCoin {
public:
    NotifInfoFlightCoins(int flightTotal, int pickupCoins) : NotifInfoCoin(NotificationType::FlightCoins, flightTotal), delta(pickupCoins) {}
    const int delta;
};

}  // namespace flumeway
