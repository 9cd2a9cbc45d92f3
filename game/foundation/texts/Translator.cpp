/*
 * Puts the translation into the label and then freezes the font size that automatic sizing finds
 * for it. Translate sets the text and subscribes to PreRender; OnPreRenderText unsubscribes, fixes
 * the size and sets isFitted, which tells the next Translate to turn automatic sizing on again.
 */
#include "game/foundation/texts/Translator.h"

#include "game/foundation/texts/Localization.h"

namespace flumeway {

using namespace engine;

FIELDS(Translator, key, _atStart, _onEnable)

Ref<Label> Translator::TextMesh() {
    // Looked up on first use and then kept; while there is no label, each call looks again.
    if (!_textMesh) _textMesh = GetComponent<Label>();
    return _textMesh;
}

void Translator::OnEnable() {
    if (_onEnable) Translate();
}
void Translator::OnStart() {
    if (_atStart) Translate();
}

void Translator::Translate(std::string_view languageCode, bool forceAutoSize) {
    const Ref<Label> label = TextMesh();
    if (!label) return;
    // The fixed size was found for the previous text, so the new one has to be measured afresh.
    if (std::exchange(isFitted, false)) label->SetAutoSize(true);
    if (forceAutoSize && !label->HasAutoSize()) {
        const float designedSize = label->FontSize();
        // The design is the upper limit, so a text can shrink but not grow: a size of 40 gives the
        // range 18 to 40, a size of 12 gives 12 to 12.
        label->SetAutoSizeRange(Min(designedSize, 18.0f), designedSize);
        label->SetAutoSize(true);
    }
    label->SetText(Localization::GetTranslation(key, languageCode));
    if (!label->HasAutoSize()) return;
    // Removing first keeps a single subscription when the text changes twice before it is drawn.
    label->PreRender.Remove(this, &Translator::OnPreRenderText);
    label->PreRender.Add(this, &Translator::OnPreRenderText);
}

void Translator::UpdateRightToLeft() {
    const bool isRightToLeft = Localization::IsRightToLeftLanguage();
    TextMesh()->SetAlignment(isRightToLeft ? Alignment::Right : Alignment::Left);
    TextMesh()->SetRightToLeft(isRightToLeft);
}

void Translator::OnPreRenderText(Label& label) {
    label.PreRender.Remove(this, &Translator::OnPreRenderText);
    // A group shares out its room by what the labels ask for: a fixed, smaller size would be given less than it fits.
    const Ref<SceneObject> parent = Owner().Parent();
    // Automatic sizing stays on here and isFitted stays false, so the next Translate has nothing
    // to undo.
    if (parent && parent->GetComponent<LineLayoutGroup>()) return;
    const float found = label.FontSize();
    label.SetAutoSize(false);
    label.SetFontSize(found);
    isFitted = true;
}

}  // namespace flumeway
