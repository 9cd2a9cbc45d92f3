/*
 * Draws the debug windows with Dear ImGui and passes their triangles to Graphics.
 * TakePlatformEvent writes input into ImGui's io; Draw then sets up the frame, runs the window and
 * the overlay, and gives the result to HandOver. What is shown, what is selected and which pages
 * were added live in one `state`; the log lines live apart under a lock, since other threads add
 * to them. Fields are edited through Json: ShowValue writes a value out, lets a widget change it
 * and reads it back.
 */
#include "engine/picture/DebugPages.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/input/Screen.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Window.h"
#include "engine/scene/Scene.h"

#include <SDL2/SDL.h>
#include <imgui/imgui.h>

#include <deque>
#include <mutex>

namespace engine {
namespace {

struct Page {
    std::string name;
    std::function<void()> draw;
};
struct State {
    bool shown = false;
    Ref<Object> selected;
    bool turnToObjects = false;  // to the page that shows what was selected
    std::vector<Page> pages;
    std::function<void()> overlay;
    std::vector<float> frameTimes = std::vector<float>(180);
    size_t next = 0;
};
Static<State> state;

// The last lines of the log, from any thread.
struct Lines {
    std::mutex lock;
    std::deque<Log::Line> all;
    bool isListening = false;
};
// Never deleted, so the reference held by the sink stays good until the process ends.
Lines& TheLines() {
    static auto* const lines = new Lines;
    return *lines;
}
void Listen() {
    Lines& lines = TheLines();
    if (std::exchange(lines.isListening, true)) return;
    Log::AddSink([&lines](const Log::Line& line) {
        const std::scoped_lock guard(lines.lock);
        lines.all.push_back(line);
        if (lines.all.size() > 500) lines.all.pop_front();
    });
}

// What a hand typed into a field either fits or changes nothing.
class Quiet : public ReadContext {
    void Problem(const Json&, std::string_view) override {}
    Object* FindObject(const Json&, std::string_view, const Type*) override { return nullptr; }
};

bool EditNumbers(const char* label, Json& json) {  // a number, or a list of them
    float numbers[4] = {};
    const int count = json.IsArray() ? int(Min(json.Size(), size_t(4))) : 1;
    for (int i = 0; i < count; ++i) numbers[i] = json.IsArray() ? json[size_t(i)].AsSingle() : json.AsSingle();
    if (!ImGui::DragScalarN(label, ImGuiDataType_Float, numbers, count, 0.02f, nullptr, nullptr, "%.3f")) return false;
    // The result keeps the form that came in, so that the type's Read gets what its Write gave: a
    // lone number does not become a list of one.
    if (!json.IsArray()) {
        json = Json(numbers[0]);
        return true;
    }
    json = Json::Array();
    for (int i = 0; i < count; ++i) json.Add(numbers[i]);
    return true;
}

// ShowValue and ShowFields call each other: a record in a field opens as fields of its own.
void ShowFields(const FieldTable& table, void* owner);

// Chooses a widget by the type and by the form the value takes as Json. Records and lists go down
// into their parts and return; the rest ends at the Read below, which runs only after an edit.
void ShowValue(const char* label, const ValueType& type, void* value) {
    using Kind = ValueType::Kind;
    if (const FieldTable* const record = type.Record()) {
        if (!ImGui::TreeNode(label)) return;
        ShowFields(*record, value);
        return ImGui::TreePop();
    }
    if (type.GetKind() == Kind::List && type.ElementType()) {
        const size_t count = type.Count(value);
        // The label alone is the identity, so the node stays open when the count beside it
        // changes.
        if (!ImGui::TreeNode(label, "%s (%zu)", label, count)) return;
        for (size_t i = 0; i < count; ++i)
            ShowValue(std::to_string(i).c_str(), *type.ElementType(), type.Element(value, i));
        return ImGui::TreePop();
    }
    Json json = type.Write(value);
    bool changed = false;
    if (json.IsBoolean()) {
        bool on = json.AsBoolean();
        if ((changed = ImGui::Checkbox(label, &on))) json = Json(on);
    } else if (const EnumTable* const names = type.Enumeration()) {
        // Asked before the plain integers, as the Json of an enumeration holds an integer too.
        const int64_t now = json.AsInteger();
        if (ImGui::BeginCombo(label, std::string(names->NameOf(now)).c_str())) {
            for (const EnumTable::Entry& entry : names->Entries())
                if (ImGui::Selectable(std::string(entry.name).c_str(), entry.value == now))
                    json = Json(entry.value), changed = true;
            ImGui::EndCombo();
        }
    } else if (type.GetKind() == Kind::Integer) {
        int64_t number = json.AsInteger();
        if ((changed = ImGui::DragScalar(label, ImGuiDataType_S64, &number, 0.2f))) json = Json(number);
    } else if (json.IsNumber() || (json.IsArray() && json.Size() <= 4 && json.Size() > 0 && json[0].IsNumber())) {
        changed = EditNumbers(label, json);
    } else if (type.GetKind() == Kind::Text) {
        char text[512] = "";
        // copy adds no ending zero; the array is zeroed and its last byte is left alone.
        json.AsText().copy(text, sizeof text - 1);
        if ((changed = ImGui::InputText(label, text, sizeof text))) json = Json(text);
    } else {
        // Not editable: each object referred to becomes a button that selects it. What stands
        // after ## belongs to the button's identity but is not displayed.
        type.EachReference(value, [&](Object& object) {
            if (ImGui::SmallButton((object.Name() + "##" + label).c_str())) state->selected = &object;
            ImGui::SameLine();
        });
        ImGui::TextWrapped("%s %s", label, json.ToText().c_str());
    }
    Quiet context;
    if (changed) type.Read(json, value, context);
}

void ShowFields(const FieldTable& table, void* owner) {
    for (const Field& field : table.All()) ShowValue(std::string(field.key).c_str(), *field.type, field.address(owner));
}

void ShowFrame() {
    const FrameTimings now = FrameTimings::Latest();
    State& s = *state;
    // Writes at `next`, then plots from the slot after it, which is the oldest: after the first
    // frame slot 0 is new, and the line runs from slot 1 round to slot 0.
    s.frameTimes[s.next++ % s.frameTimes.size()] = Max(now.cpuFrame, 0.0f);
    ImGui::PlotLines("##frames", s.frameTimes.data(), int(s.frameTimes.size()), int(s.next % s.frameTimes.size()),
                     nullptr, 0, 50, {ImGui::GetContentRegionAvail().x, 70});
    ImGui::Text("frame %.1f ms   drawing %.1f   waiting %.1f", double(now.cpuFrame), double(now.cpuRender),
                double(now.presentWait));
    ImGui::Text("%d draw calls   %d triangles", now.drawCalls, now.triangles);
    ImGui::Text("%s", Graphics::DeviceName().c_str());
    if (ImGui::BeginCombo("quality", std::string(Quality::NameOf(Quality::Level())).c_str())) {
        for (int i = 0; i < Quality::Count(); ++i)
            if (ImGui::Selectable(std::string(Quality::NameOf(i)).c_str(), i == Quality::Level())) Quality::SetLevel(i);
        ImGui::EndCombo();
    }
}

void ShowTree(SceneObject& object) {
    const bool isLeaf = object.ChildCount() == 0;
    const ImGuiTreeNodeFlags flags = ImGuiTreeNodeFlags_OpenOnArrow | (isLeaf ? int(ImGuiTreeNodeFlags_Leaf) : 0) |
                                     (state->selected.Get() == &object ? int(ImGuiTreeNodeFlags_Selected) : 0);
    if (!object.IsActiveInTree()) ImGui::PushStyleColor(ImGuiCol_Text, ImGui::GetStyleColorVec4(ImGuiCol_TextDisabled));
    const bool isOpen = ImGui::TreeNodeEx(&object, flags, "%s", object.Name().c_str());
    if (!object.IsActiveInTree()) ImGui::PopStyleColor();
    // Asks about the item drawn last, so it must come before the children. It must also come
    // before the return, or closed nodes could not be selected.
    if (ImGui::IsItemClicked()) state->selected = &object;
    if (!isOpen) return;
    for (int i = 0; i < object.ChildCount(); ++i) ShowTree(*object.Child(i));
    ImGui::TreePop();
}

void ShowSelected();

// The tree above, the fields of what is selected there below.
void ShowObjects() {
    ImGui::BeginChild("tree", {0, ImGui::GetContentRegionAvail().y * 0.45f}, true);
    for (const Scene* const scene : Scenes::All()) {
        if (!ImGui::TreeNodeEx(scene, ImGuiTreeNodeFlags_DefaultOpen, "%s", scene->Name().c_str())) continue;
        for (SceneObject* const root : scene->Roots()) ShowTree(*root);
        ImGui::TreePop();
    }
    ImGui::EndChild();
    ShowSelected();
}

void ShowObject(SceneObject& object) {
    bool isActive = object.IsActive();
    if (ImGui::Checkbox("active", &isActive)) object.SetActive(isActive);
    // Copies, set back only when a widget reports a change. DragFloat3 reads three floats from the
    // address of x, so x, y and z must lie side by side.
    Vector3 position = object.LocalPosition(), euler = object.LocalEuler(), scale = object.LocalScale();
    if (ImGui::DragFloat3("position", &position.x, 0.05f)) object.SetLocalPosition(position);
    if (ImGui::DragFloat3("rotation", &euler.x, 0.5f)) object.SetLocalEuler(euler);
    if (ImGui::DragFloat3("scale", &scale.x, 0.02f)) object.SetLocalScale(scale);
    const std::vector<Component*> components(object.Components().begin(), object.Components().end());
    for (Component* const component : components) {
        // Each component has a box named ##on; the pointer on the ID stack keeps them apart.
        ImGui::PushID(component);
        bool isEnabled = component->IsEnabled();
        if (ImGui::Checkbox("##on", &isEnabled)) component->SetEnabled(isEnabled);
        ImGui::SameLine();
        if (ImGui::TreeNode(std::string(component->GetType().name).c_str())) {
            // ShowFields takes a void pointer, so the cast decides which address arrives.
            // ShowSelected passes an Object pointer too, and the two must agree for the field
            // addresses to be right.
            ShowFields(component->GetType().fields(), static_cast<Object*>(component));
            ImGui::TreePop();
        }
        ImGui::PopID();
    }
}

void ShowSelected() {
    Object* const selected = state->selected.Get();
    if (!selected) return ImGui::TextDisabled("nothing is selected");
    ImGui::Text("%s", selected->Name().c_str());
    if (auto* const object = dynamic_cast<SceneObject*>(selected)) ShowObject(*object);
    else ShowFields(selected->GetType().fields(), selected);
}

void ShowLog() {
    Lines& lines = TheLines();
    // Held while the page is drawn, so a thread that logs meanwhile waits for it.
    const std::scoped_lock guard(lines.lock);
    for (const Log::Line& line : lines.all) {
        const bool isBad = line.level >= LogLevel::Error, isWarning = line.level == LogLevel::Warning;
        const ImVec4 color = isBad       ? ImVec4(1, 0.45f, 0.4f, 1)
                             : isWarning ? ImVec4(1, 0.8f, 0.3f, 1)
                                         : ImVec4(1, 1, 1, 1);
        ImGui::PushStyleColor(ImGuiCol_Text, color);
        ImGui::TextWrapped("%s", line.text.c_str());
        ImGui::PopStyleColor();
    }
    // Follows new lines only if the view is already at the end; whoever scrolled up stays where
    // they are.
    if (ImGui::GetScrollY() >= ImGui::GetScrollMaxY()) ImGui::SetScrollHereY(1);
}

constexpr std::pair<ImGuiKey_, SDL_Scancode> keys[] = {{ImGuiKey_Tab, SDL_SCANCODE_TAB},
                                                       {ImGuiKey_LeftArrow, SDL_SCANCODE_LEFT},
                                                       {ImGuiKey_RightArrow, SDL_SCANCODE_RIGHT},
                                                       {ImGuiKey_UpArrow, SDL_SCANCODE_UP},
                                                       {ImGuiKey_DownArrow, SDL_SCANCODE_DOWN},
                                                       {ImGuiKey_Delete, SDL_SCANCODE_DELETE},
                                                       {ImGuiKey_Backspace, SDL_SCANCODE_BACKSPACE},
                                                       {ImGuiKey_Enter, SDL_SCANCODE_RETURN},
                                                       {ImGuiKey_Escape, SDL_SCANCODE_ESCAPE},
                                                       {ImGuiKey_Home, SDL_SCANCODE_HOME},
                                                       {ImGuiKey_End, SDL_SCANCODE_END}};

Ref<Texture>& Letters() {
    static auto* const letters = new Ref<Texture>;
    return *letters;
}

void Prepare() {
    if (!ImGui::GetCurrentContext()) {
        ImGui::CreateContext();
        ImGui::GetIO().IniFilename = nullptr;
        // KeyMap holds indices into KeysDown, which TakePlatformEvent fills by scancode.
        for (const auto& [key, code] : keys) ImGui::GetIO().KeyMap[key] = code;
        ImGui::GetStyle().WindowRounding = 6;
    }
    if (Letters()) return;
    unsigned char* pixels = nullptr;
    int width = 0, height = 0;
    ImGui::GetIO().Fonts->GetTexDataAsRGBA32(&pixels, &width, &height);
    Letters() = &Texture::Create("debug letters", width, height,
                                 {reinterpret_cast<const Color32*>(pixels), size_t(width) * size_t(height)});
    // Comes back from GetTexID in HandOver, which casts it to a Texture; pages that draw images
    // must pass a Texture pointer as well.
    ImGui::GetIO().Fonts->SetTexID(Letters().Get());
}

ImVec2 PixelAt(int x, int y) {  // the platform counts window points
    int width = 0, height = 0;
    SDL_GetWindowSize(static_cast<SDL_Window*>(Window::Handle()), &width, &height);
    // With 1200 pixels across a window of 400 points the scale is 3, so point 100 becomes pixel
    // 300. The same scale serves for y. Max avoids a division by zero.
    const float scale = float(Screen::Width()) / float(Max(width, 1));
    return {float(x) * scale, float(y) * scale};
}

// Its triangles become flat batches; y grows upwards here.
void HandOver(const ImDrawData& data) {
    static auto* const vertices = new std::vector<FlatVertex>;
    static auto* const indices = new std::vector<uint16_t>;
    const float height = data.DisplaySize.y;
    for (int n = 0; n < data.CmdListsCount; ++n) {
        const ImDrawList& list = *data.CmdLists[n];
        for (const ImDrawCmd& command : list.CmdBuffer) {
            vertices->clear();
            indices->clear();
            const auto first = list.IdxBuffer.begin() + command.IdxOffset, end = first + command.ElemCount;
            // An empty range has no lowest index: min_element would return `end`, which must not
            // be read.
            if (first == end) continue;
            // Commands share one vertex list, so only the span a command uses is copied and its
            // indices are counted from there: 40, 41, 42 become 0, 1, 2.
            const unsigned lowest = *std::min_element(first, end), highest = *std::max_element(first, end);
            for (unsigned i = lowest; i <= highest; ++i) {
                const ImDrawVert& v = list.VtxBuffer[int(i + command.VtxOffset)];
                const ImU32 c = v.col;
                // A colour of 0xFF0000FF splits into 255, 0, 0, 255, opaque red, because ImGui by
                // default keeps red in the lowest byte.
                vertices->push_back({{v.pos.x, height - v.pos.y, 0},
                                     {v.uv.x, v.uv.y},
                                     {int(c & 255), int(c >> 8 & 255), int(c >> 16 & 255), int(c >> 24)},
                                     {}});
            }
            for (auto index = first; index != end; ++index) indices->push_back(uint16_t(*index - lowest));
            const ImVec4 r = command.ClipRect;
            // ClipRect gives left, top, right and bottom, counted from the upper edge; the clip
            // here takes left, bottom, width and height. At a height of 1000, {10, 100, 210, 300}
            // becomes {10, 700, 200, 200}.
            Graphics::DrawOverScreen({.vertices = *vertices,
                                      .indices = *indices,
                                      .texture = static_cast<Texture*>(command.GetTexID()),
                                      .isClipped = true,
                                      .clip = {r.x, height - r.w, r.z - r.x, r.w - r.y}});
        }
    }
}

void ShowWindow() {
    const ImGuiIO& io = ImGui::GetIO();
    const Page own[] = {{"Frame", ShowFrame}, {"Objects", ShowObjects}, {"Log", ShowLog}};
    ImGui::SetNextWindowPos({8, 8}, ImGuiCond_FirstUseEver);
    ImGui::SetNextWindowSize({io.DisplaySize.x * 0.72f, io.DisplaySize.y * 0.5f}, ImGuiCond_FirstUseEver);
    ImGui::SetNextWindowBgAlpha(0.82f);
    // The window's close button clears `shown`. End must follow Begin whatever it returns, while
    // EndTabBar goes only with a tab bar that began.
    if (ImGui::Begin("Flumeway", &state->shown) && ImGui::BeginTabBar("pages")) {
        const auto show = [](const Page& page) {
            // The wish is used up only when the Objects page asks, since && skips the exchange for
            // the others.
            const bool isWanted = page.name == "Objects" && std::exchange(state->turnToObjects, false);
            if (!ImGui::BeginTabItem(page.name.c_str(), nullptr, isWanted ? ImGuiTabItemFlags_SetSelected : 0)) return;
            ImGui::BeginChild("page");
            // A page that throws is logged, and EndChild and EndTabItem still run.
            try {
                page.draw();
            } catch (...) { Log::CurrentException("the debug page " + page.name); }
            ImGui::EndChild();
            ImGui::EndTabItem();
        };
        for (const Page& page : own) show(page);
        // By index and on a copy: a page may call Add while it is drawn, which can move the list
        // or replace the very function that runs.
        for (size_t i = 0; i < state->pages.size(); ++i) show(Page(state->pages[i]));
        ImGui::EndTabBar();
    }
    ImGui::End();
}

}  // namespace

void DebugPages::Show(bool shown) {
    state->shown = shown;
    if (shown) Listen();
}
bool DebugPages::AreShown() { return state->shown; }
void DebugPages::SetOverlay(std::function<void()> draw) { state->overlay = std::move(draw); }
void DebugPages::Select(Ref<Object> object) {
    state->selected = object;
    // The wish waits until the window is next drawn; selecting does not open the pages.
    state->turnToObjects = true;
}
void DebugPages::Add(std::string name, std::function<void()> draw) {
    for (Page& page : state->pages)
        if (page.name == name) return void(page.draw = std::move(draw));
    state->pages.push_back({std::move(name), std::move(draw)});
}

bool DebugPages::TakePlatformEvent(const void* sdlEvent) {
    const SDL_Event& event = *static_cast<const SDL_Event*>(sdlEvent);
    // Comes before the test for a context, which the first Draw creates, so that F1 can open the
    // pages at all.
    if (event.type == SDL_KEYDOWN && event.key.keysym.scancode == SDL_SCANCODE_F1) {
        Show(!AreShown());
        return true;
    }
    if ((!AreShown() && !state->overlay) || !ImGui::GetCurrentContext()) return false;
    ImGuiIO& io = ImGui::GetIO();
    switch (event.type) {
        // ImGui sets WantCaptureMouse in NewFrame, so the answer is that of the last frame and not
        // yet of this position.
        case SDL_MOUSEMOTION: io.MousePos = PixelAt(event.motion.x, event.motion.y); return io.WantCaptureMouse;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            io.MousePos = PixelAt(event.button.x, event.button.y);
            if (event.button.button == SDL_BUTTON_LEFT) io.MouseDown[0] = event.type == SDL_MOUSEBUTTONDOWN;
            return io.WantCaptureMouse;
        case SDL_MOUSEWHEEL: io.MouseWheel += float(event.wheel.y); return io.WantCaptureMouse;
        case SDL_TEXTINPUT: io.AddInputCharactersUTF8(event.text.text); return io.WantTextInput;
        case SDL_KEYDOWN:
        // Key states are stored in any case but claimed only while a text field wants them, so
        // other keys pass on while the pages are open.
        case SDL_KEYUP: io.KeysDown[event.key.keysym.scancode] = event.type == SDL_KEYDOWN; return io.WantTextInput;
        default: return false;
    }
}

void DebugPages::Draw() {
    if ((!state->shown && !state->overlay) || !Graphics::HasDevice()) return;
    Prepare();
    ImGuiIO& io = ImGui::GetIO();
    io.DisplaySize = {float(Screen::Width()), float(Screen::Height())};
    // A width of 540 pixels gives 1 and 1080 gives 2; narrower screens stay at 1.
    io.FontGlobalScale = Max(1.0f, Round(float(Screen::Width()) / 540));
    // ImGui needs a time above zero, even in a frame where none has passed.
    io.DeltaTime = Max(Time::UnscaledDelta(), 1e-4f);
    ImGui::NewFrame();
    if (state->shown) ShowWindow();
    // Called through a copy, so that the overlay may replace itself with SetOverlay while it runs.
    if (const std::function<void()> overlay = state->overlay) overlay();
    ImGui::Render();
    HandOver(*ImGui::GetDrawData());
}

}  // namespace engine
