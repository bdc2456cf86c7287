// Draws a piece of the town as the game shows it after some seconds, without panels, so that a designer sees the whole
// of it:
//   build/opt/townsheet OUT.png [X Z SIZE [SECONDS [CHAPTER]]]
// X and Z are the point in the middle, in the measure of content/towns, SIZE is half the height of the picture in
// metres. The chapter's own clouds are gone.
#include <unistd.h>

#include "engine/Camera.h"
#include "engine/Model.h"
#include "engine/Screen.h"
#include "map/TownMap.h"
#include "progression/PrestigeHandler.h"
#include "start/Game.h"
#include "town/CloudFunctionality.h"

int main(int count, char** words) {
  if (count < 2 || words[1][0] == '-')
    return fmt::print(stderr, "usage: townsheet OUT.png [X Z SIZE [SECONDS [CHAPTER]]]\n"), 1;
  const auto number = [&](int place, float usual) { return count > place ? std::stof(words[place]) : usual; };
  const Path player = std::filesystem::temp_directory_path() / fmt::format("townsheet-{}", getpid());
  Picture picture;
  {
    Game game({.data = player, .width = 1600, .height = 1400});
    const int chapter = int(number(6, 1));
    PrestigeHandler::SetCurrentPrestigeLevel(chapter - 1);
    game.engine.RunFor(number(5, 5));
    CloudFunctionality::Instance()->BlowAway(chapter);
    game.engine.RunFor(CloudBank::secondsToBlow);
    // The town's own camera gets the season's grass when the town is first drawn.
    DrawWorld(picture);
    const Color grass = Camera::Active()->background;
    const Ref<Camera> camera = game.engine.Scene().Create<Camera>();
    camera->background = grass;
    camera->size = number(4, 260);
    camera->SetPosition({0, 900, 0});
    const Vec3 middle =
        count > 3 ? TownMap::Instance()->roads.FromGrid({number(2, 0), number(3, 0)}) : Vec3{80, 0, -150};
    camera->SetPosition(camera->StandFor(middle));
    DrawWorld(picture);
  }
  std::filesystem::remove_all(player);
  return picture.Save(words[1]) ? 0 : 1;
}
