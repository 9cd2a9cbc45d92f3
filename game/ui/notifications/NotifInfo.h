// What a short message during a race says. Whoever has one builds it with the setters and hands it to the race's view:
//
//     view->NewNotif(NotifInfoCoin(NotificationType::Coin, 5).SetIconID(0).SetIsBig(true));
//
// Messages wait in queues, so this is a plain value; the derived types only add ways to make one.
#pragma once

#include "engine/data/Fields.h"
#include "engine/picture/Sprite.h"

#include <optional>
#include <string>

namespace flumeway {

enum class NotificationType {
    None = 0,
    Kill = 1,
    Land = 2,
    PerfectLand = 3,
    Coin = 4,
    Gem = 5,
    Shark = 6,
    Collectable = 7,
    StartBoost = 8,
    AirTime = 9,
    PoolLanding = 10,
    SlingshotCritical = 11,
    PowerTierSpeed = 12,
    PowerTierFlying = 13,
    PowerTierShark = 14,
    FlightCoins = 15,
};
ENUM_NAMES(NotificationType, None, Kill, Land, PerfectLand, Coin, Gem, Shark, Collectable, StartBoost, AirTime,
           PoolLanding, SlingshotCritical, PowerTierSpeed, PowerTierFlying, PowerTierShark, FlightCoins)

enum class NotifSide { RIGHT = 0, LEFT = 1 };
ENUM_NAMES(NotifSide, RIGHT, LEFT)

class NotifInfo {
public:
    static constexpr float DefaultHeight = 0.75f;
    explicit NotifInfo(NotificationType type) : Type(type) {}

    NotificationType Type;
    bool IsBig = false, IsLong = false;
    bool IsCentreOnly = false;  // never at the side, nor added to what is there
    int delta = 0;              // of a flight's coins: those of the last pickup

    NotifInfo& SetHeight(float value) {  // share of the screen
        m_Height = engine::Clamp01(value);
        return *this;
    }
    NotifInfo& SetSide(NotifSide value) {
        m_Side = value;
        return *this;
    }
    NotifInfo& SetIconID(int value) {  // in the list of whoever shows it; -1: none
        m_IconId = value;
        return *this;
    }
    NotifInfo& SetIconSprite(engine::Ref<engine::Sprite> value) {
        m_IconSprite = value;
        return *this;
    }
    NotifInfo& SetText(std::string value) {
        m_Text = std::move(value);
        return *this;
    }
    NotifInfo& SetIsBig(bool value) {
        IsBig = value;
        return *this;
    }
    NotifInfo& SetIsLong(bool value) {
        IsLong = value;
        return *this;
    }
    NotifInfo& SetIsCentreOnly(bool value) {
        IsCentreOnly = value;
        return *this;
    }

    float Height() const { return m_Height; }
    NotifSide Side() const { return m_Side; }
    int IconID() const { return m_IconId; }
    engine::Ref<engine::Sprite> IconSprite() const { return m_IconSprite; }
    const std::string& TitleText() const { return m_Text; }
    std::string Text() const {  // with its amount, where it has one
        return m_NbCoin ? m_Text + (*m_NbCoin > 0 ? " +" : "") + std::to_string(*m_NbCoin) : m_Text;
    }
    int Amount() const { return m_NbCoin.value_or(0); }

protected:
    std::optional<int> m_NbCoin;

private:
    NotifSide m_Side = NotifSide::RIGHT;
    float m_Height = DefaultHeight;
    int m_IconId = -1;
    engine::Ref<engine::Sprite> m_IconSprite;  // comes before the number
    std::string m_Text;
};

class NotifInfoCoin : public NotifInfo {
public:
    NotifInfoCoin(NotificationType type, int value) : NotifInfo(type) { m_NbCoin = value; }
};

// The coins of a whole flight so far, and those of the last pickup.
class NotifInfoFlightCoins : public NotifInfoCoin {
public:
    NotifInfoFlightCoins(int flightTotal, int pickupCoins) : NotifInfoCoin(NotificationType::FlightCoins, flightTotal) {
        delta = pickupCoins;
    }
};

}  // namespace flumeway
