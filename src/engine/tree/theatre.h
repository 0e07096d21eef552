#pragma once

#include "engine/tree/node.h"

// What happens on a stage, in the order of a frame:
//   pass_time(theatre, …)   stage.cpp     steps, tasks, timers
//   settle(theatre)         settle.cpp    brings all that follows up to date
//   describe(theatre)       describe.cpp  asks the pictures, and notes in the nodes what differs
//   lay_out(theatre)        layout.cpp    gives places and sizes to what differs
//   parts_seen(theatre)     glass.cpp     where each part lies on the glass, in drawing order
//   frame_of(theatre)       glass.cpp     what the canvas draws
namespace engine::inside {

struct SeenPart {
  Node* node;
  Affine place;  // from its units to the glass; place.inverse()(point on the glass) is a point in the part
  Colour tint;   // alpha included
  int layer = 0, order = 0;
  int clip = -1;  // which of the frame's clips
  bool enabled = true, ghost = false;
};

// What a picture was told before everything was laid out. When it turns out wrong, the pictures are asked
// again.
struct Answer {
  std::shared_ptr<Root> widget;  // asked for its size, or
  std::shared_ptr<Name> name;    // for its place
  Rect told;
};

struct Hands;
struct Theatre : std::enable_shared_from_this<Theatre> {
  struct Usher;  // listens for the stage
  struct Mention {
    Node* slot;
    Root* widget;
    bool shown;
  };

  Theatre(Stage& stage, Vec glass, std::shared_ptr<Palette> palette);
  void close();

  Stage& stage;
  const std::shared_ptr<Palette> shared_palette;
  Palette& palette = *shared_palette;
  std::function<Part()> picture;
  std::shared_ptr<Root> root = std::make_shared<Root>();
  std::unique_ptr<Own<Usher>> usher;

  Seconds time = 0, since_step = 0;  // of the game

  bool settling = false, closed = false;
  long pass = 0;                            // in which the pictures are asked
  const Root* asking = nullptr;             // whose picture just now
  std::vector<Mention> mentions;            // in this pass
  std::vector<Answer> answers;              // likewise
  std::vector<std::shared_ptr<Node>> gone;  // likewise; a touch may still look at them until all is laid out

  std::vector<std::shared_ptr<Root>> cast;  // all widgets on the stage, what holds others first
  long casts = 0;                           // how often it was gathered
  std::vector<SeenPart> parts;
  long parts_made = 0;  // how often
  Frame frame;
  bool has_particles = false;

  // What has to be made anew, because something on which it depends has changed
  bool pictures_stale = false;  // they are asked in the next frame
  bool cast_stale = true, parts_stale = true, frame_stale = true;

  const std::shared_ptr<Hands> hands;  // see touch.h

  // When the pictures were asked last
  uint64_t happened = 0;    // the core's count
  bool shows_time = false;  // one of them wanted to know it, so each frame may differ
  Edges safe;

  long asked = 0, painted = 0, arranged = 0;  // for tests and benchmarks
};

// Brings everything up to date: pictures, places, who is on the stage. Whoever asks for a size or a place
// calls it first. Within a picture it does nothing; what was answered there is checked afterwards.
void settle(Theatre&);
void settle_all();  // every stage, for a widget that asks before it has been on one
inline std::vector<Theatre*> theatres;
inline Theatre* settling_now = nullptr;  // whose pictures are being asked
void leave(Root&);                       // tells the widget, when it was on the stage

void describe(Theatre&);
void unhang(Node& slot);  // takes its widget out of it
void lay_out(Theatre&);
void measure_look(Node&, Palette&);  // after the look has changed

// All visible parts, from the lowest to the uppermost. Good until anything is called that may change a field.
const std::vector<SeenPart>& parts_seen(Theatre&);
const std::vector<SeenPart>& parts_laid_out(Theatre&);            // the same, without asking the pictures
const SeenPart* find(const std::vector<SeenPart>&, const Node*);  // null: not seen
const SeenPart* part_that_says(Theatre&, std::string_view text);  // the uppermost that is seen; null: none
Rect seen_of(const Theatre&, const SeenPart&);                    // what no list cuts off, on the glass
void advance_particles(Theatre&, Seconds game);
const Frame& frame_of(Theatre&);  // of what was settled before

// The node has to be laid out again. The second: and what lies beside it, too.
void make_stale(Node&);
void make_neighbours_stale(Node&);

Theatre* theatre_of(const Node&);  // null: off the stage
bool is_seen(const Node&);         // neither it nor what it lies in is hidden
bool is_enabled(const Node&);      // likewise
Affine place_of(const Node&);      // on the glass, as it was laid out last
Rect box_of(const Name&);          // nowhere when it names nothing that is seen
Vec scrolled(Node&);  // how far its content is moved, held within what there is to see, as is its field

}  // namespace engine::inside
