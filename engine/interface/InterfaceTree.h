// Inside the interface: all that is drawn, in order, and what pointers hit. Game code never includes this.
//
// The tree is walked again only after something in it came, went or changed its order. Triangles are put
// together again only where a graphic, its place or its visibility changed; else the last ones are drawn.
#pragma once

#include "engine/interface/Canvas.h"
#include "engine/interface/Graphic.h"

namespace engine {

class Mask;
class RectMask;

class InterfaceTree {
public:
    static void Changed();       // objects or components came, went, or changed their order
    static void RootsChanged();  // what decides over the size of root canvases
    static void FollowScreen();  // gives root canvases a new size where it changed
    static void Add(Canvas& canvas);

    static void Draw();
    static void CollectHits(Vector2 screen, std::vector<Ref<Graphic>>& into, bool frontOnly);

    // Through the camera of a root canvas; without one, screen pixels are the world's units.
    static Ray ScreenRay(const Ref<Canvas>& root, Vector2 screen);
    static Vector2 WorldToScreen(const Ref<Canvas>& root, Vector3 world);

private:
    // What an object means for everything below it: a canvas, a group, or something that cuts.
    struct Scope {
        int parent = -1;
        Ref<RectTransform> rect;
        Ref<Canvas> canvas;
        Ref<CanvasGroup> group;
        Ref<RectMask> window;
        Ref<Mask> shape;
        // Found anew for each picture.
        bool isVisible = true, blocks = true, isClipped = false;
        float alpha = 1;
        Rect clip;  // pixels
        int shapeScope = -1;
    };
    struct Node {
        Ref<Graphic> graphic;
        int scope = 0, cutScope = 0;  // its own object's canvas and group count, its own object's masks don't
        bool isHiddenShape = false;
        int batch = -1;
        bool wasVisible = false;
        uint32_t meshVersion = 0;
        Matrix4 world;
        Color tone;
    };
    struct Batch {
        Ref<Texture> texture;
        Ref<Material> material;
        int cutScope = 0;
        Rect bounds;
        int firstVertex = 0, vertexCount = 0, firstIndex = 0, indexCount = 0;
    };
    struct Unit {  // graphics that are drawn in one go, in the order of the hierarchy
        Ref<Canvas> canvas, root;
        int rank = 0, order = 0, serial = 0;
        std::vector<Node> nodes;
        std::vector<Batch> batches;
        std::vector<FlatVertex> vertices;
        std::vector<uint16_t> indices;
        bool isNew = true;
        bool coversScreen = false;  // something opaque does
    };
    struct State;
    static State& Now();

    static void FollowRoots(bool camerasOnly);
    static void Refresh();  // after a change: the lists
    static void Walk(SceneObject& object, int scope, size_t unit);
    static void EvaluateScopes();
    static void CutByWindow(Scope& scope);
    static void DrawUnit(Unit& unit);
    static bool UpdateNodes(Unit& unit);
    static void PutTogether(Unit& unit);
    static void AddToBatch(Unit& unit, Node& node, const Rect& bounds);
    static void FillBatches(Unit& unit, const Matrix4& toRoot);
    static bool IsOpaque(const Node& node);
    static bool IsInside(const Scope& scope, Vector2 screen);
};

}  // namespace engine
