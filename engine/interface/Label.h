// Text on the interface, in any script, from left or right. Sizes are in units of the canvas; measuring
// works without a window.
//
// Markup, unless it is switched off: <b> <i> <u> <size=50%> <size=40> <color=#FFE14A> <color=orange>
// <alpha=#80> <sprite=coin> <link=terms> <br>, each closed with </...>. What is no markup stands as written.
#pragma once

#include "engine/core/Event.h"
#include "engine/interface/Font.h"
#include "engine/interface/Graphic.h"
#include "engine/interface/Layout.h"

#include <initializer_list>

namespace engine {

enum class TextOverflow { Overflow, Ellipsis, Truncate };
ENUM_NAMES(TextOverflow, Overflow, Ellipsis, Truncate)
enum class LetterCase { AsWritten, Upper, Lower };
ENUM_NAMES(LetterCase, AsWritten, Upper, Lower)

struct TextRoom;

// One visible or invisible character of the laid-out text, in the label's own space.
struct TextCharacter {
    int place = 0;   // where it begins in the text, in bytes
    int letter = 0;  // its number in the shown text
    int line = 0;
    bool isVisible = false;  // spaces are not
    float baseline = 0;
    Vector3 corners[4];     // lower left, upper left, upper right, lower right; may be written, see UpdateVertices
    std::string_view link;  // of the <link> around it
};

class Label final : public Graphic, public LayoutSource {
    COMPONENT_TYPE(Label, Graphic)

public:
    const std::string& Text() const { return text; }
    void SetText(std::string value);
    void CopyText(std::string_view value);  // the same, into the room that its last text had
    // With numbers: "{0}" as it is, "{0:2}" with two decimals.
    void SetText(std::string_view pattern, std::initializer_list<float> numbers);

    Ref<Font> GetFont() const { return font; }  // none: the one for running text
    void SetFont(Ref<Font> value);
    Ref<TextStyle> GetStyle() const { return style; }  // outline, shadow, gradient; none: plain
    void SetStyle(Ref<TextStyle> value);
    float FontSize() const { return fontSize; }  // with automatic sizing: the size that was found
    void SetFontSize(float value);
    bool HasAutoSize() const { return autoSize; }  // the largest size from minSize to maxSize that fits
    void SetAutoSize(bool value);
    void SetAutoSizeRange(float min, float max);
    void SetAlignment(Alignment value);
    void SetWrap(bool value);
    TextOverflow Overflow() const { return overflow; }
    void SetOverflow(TextOverflow value);
    void SetMarkup(bool value);       // off for texts that players typed
    void SetRightToLeft(bool value);  // the paragraph's direction; single words find their own
    LetterCase Case() const { return letterCase; }
    void SetCase(LetterCase value);

    Vector2 PreferredSize(float width = Infinity) const;  // when wrapped at that width
    Vector2 TextSize();                                   // of what is laid out now
    int LineCount();
    std::span<TextCharacter> Characters();  // laid out anew where needed
    void UpdateVertices();                  // draws characters where their corners were written, until the text changes
    void ForceMeshUpdate();                 // now, also while inactive
    std::string_view LinkAt(Vector2 local);  // empty where there is none

    Event<Label&> PreRender;              // before each picture for which the text was built anew
    static Event<Label&>& TextChanged();  // after any label's characters were built anew

    LayoutSize Measure(Axis axis) const override;
    Ref<Texture> MainTexture() const override;

protected:
    void BuildMesh(GraphicMesh& mesh) override;
    void OnFieldsRead() override;

private:
    struct Built;
    template <class T, class Value>
    void Set(T& field, Value value, bool shape);
    Built& Shaped() const;
    Built& LaidOut();
    void FindSize(Built& built, Vector2 room);
    void Shorten(Built& built, const TextRoom& room);
    TextRoom RoomFor(float size, float width) const;
    void Announce();
    bool IsMeshStale() const override;

    std::string text;
    Ref<Font> font;
    Ref<TextStyle> style;
    float fontSize = 42, minSize = 18, maxSize = 72;
    float lineSpacing = 0, letterSpacing = 0;  // added to each, as a share of the size
    Alignment alignment = Alignment::Center;
    TextOverflow overflow = TextOverflow::Overflow;
    LetterCase letterCase = LetterCase::AsWritten;
    bool autoSize = false, wrap = true, markup = true, rightToLeft = false;
    mutable std::shared_ptr<Built> built;
};

}  // namespace engine
