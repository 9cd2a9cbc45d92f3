// What cards look like: a picture and a model for each view id,
// which several cards may share, and an icon for each kind.
#pragma once

#include "engine/picture/Sprite.h"
#include "game/meta/cards/CardSettings.h"

namespace flumeway {

struct ViewSettings {
    std::string _id;
    CardType _type = CardType::Character;  // follows from the list in which it stands
    engine::Ref<engine::Sprite> _preview;
    engine::Ref<engine::Sprite> _face;       // riders alone have one
    engine::Ref<engine::SceneObject> _view;  // a template; currencies have none

    const std::string& Id() const { return _id; }
    CardType Type() const { return _type; }
    engine::Ref<engine::Sprite> Preview() const { return _preview; }
    engine::Ref<engine::Sprite> Face() const { return _face; }
    engine::Ref<engine::SceneObject> View() const { return _view; }
    static const engine::FieldTable& Fields();
};

struct CardTypeSprite {
    CardType _cardType = CardType::Character;
    engine::Ref<engine::Sprite> _cardTypeSprite;
    static const engine::FieldTable& Fields();
};

class ViewConfiguration : public engine::DataAsset {
    OBJECT_TYPE(ViewConfiguration, engine::DataAsset)

public:
    const std::vector<ViewSettings>* GetViewSettings(CardType type) const;              // null for what is no kind
    const ViewSettings* GetViewSettings(CardType type, std::string_view viewId) const;  // may be null
    engine::Ref<engine::Sprite> GetCardTypeSprite(CardType type) const;                 // may be none

protected:
    void OnLoaded() override;

private:
    std::vector<CardTypeSprite> _cardTypeSprites;
    std::vector<ViewSettings> _characters, _floaties, _gliders, _currencies, _noAds;
};

}  // namespace flumeway
