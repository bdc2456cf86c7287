#include <gtest/gtest.h>

#include "engine/Camera.h"
#include "engine/Engine.h"
#include "engine/Model.h"
#include "engine/SolidModel.h"

static std::string ProblemIn(const std::string& text) {
  try {
    SolidModel::Parse(text, "models/shed.model");
  } catch (const std::exception& problem) {
    return problem.what();
  }
  return "";
}

TEST(SolidModelTest, SaysWhatIsWrongAndWhere) {
  EXPECT_EQ(ProblemIn("box red 1 2\n"), "models/shed.model: line 1: the line ends too early");
  EXPECT_EQ(ProblemIn("# a shed\nbox red 1 tall 3"), "models/shed.model: line 2: expected a number, found tall");
  EXPECT_EQ(ProblemIn("sphere red 1 1 1"), "models/shed.model: line 1: unknown solid sphere");
  EXPECT_EQ(ProblemIn("group door at 0 0 0\nbox red 1 1 1"), "models/shed.model: line 2: a group has no end");
}

TEST(SolidModelTest, PartsMoveHideAndTakeColours) {
  const SolidModel model = SolidModel::Parse("box red 1 1 1\ngroup lid at 0 1 0\nbox blue 1 1 1\nend", "bin");
  ModelLook look;
  look.parts.resize(model.parts.size());
  const size_t lid = size_t(model.FindPart("lid"));
  FaceList faces;
  BuildFaces(model, look, Pose(), faces);
  EXPECT_FLOAT_EQ(faces.bounds.max.y, 2);
  look.parts[lid].offset = {0, 3, 0};
  faces.Clear();
  BuildFaces(model, look, Pose(), faces);
  EXPECT_FLOAT_EQ(faces.bounds.max.y, 5);
  look.parts[lid].isShown = false;
  faces.Clear();
  BuildFaces(model, look, Pose(), faces);
  EXPECT_FLOAT_EQ(faces.bounds.max.y, 1);
}

TEST(SolidModelTest, UsesOthersInItsOwnColoursAndWithoutWhatItHides) {
  const std::string use = "use bin1 at 0 1 0 paint bin #102030 paint binlid #102030";
  FaceList full, emptied;
  BuildFaces(SolidModel::Parse(use, "full"), {}, Pose(), full);
  BuildFaces(SolidModel::Parse(use + " hide garbage", "emptied"), {}, Pose(), emptied);
  EXPECT_GT(full.bounds.max.y, 2.2f);
  EXPECT_FLOAT_EQ(emptied.bounds.max.y, 2.05f);
  for (const Face& face : emptied.faces) EXPECT_GT(face.color.b, 2 * face.color.r);
}

static size_t CountFaces(const std::string& text, Vec3 scale = {1, 1, 1}) {
  FaceList faces;
  BuildFaces(SolidModel::Parse(text + " noshadow", "thing"), {}, Pose::From({}, {}, scale), faces);
  return faces.faces.size();
}

TEST(SolidModelTest, NothingIsHollow) {
  EXPECT_EQ(CountFaces("group log turn 90 0 0\ncylinder red 1 2 noshadow\nend"),
            CountFaces("group log turn -90 0 0\ncylinder red 1 2 noshadow\nend"));
  // The far side of a steep roof is out of sight, that of a flat one isn't.
  EXPECT_EQ(CountFaces("gable red 2 2 2"), 1);
  EXPECT_EQ(CountFaces("gable red 2 2 2", {1, 0.2f, 1}), 2);
}

// What is far outside isn't built, but a tall chimney or its shadow may still reach in.
TEST(SolidModelTest, NothingIsMissingAtTheRimOfThePicture) {
  Engine engine{{.width = 160, .height = 160}};
  const Ref<Camera> camera = engine.Scene().Create<Camera>();
  camera->SetPosition({0, 200, 0});
  camera->size = 15;
  const Vec3 middle = camera->Focus();
  const Ref<Model> plant = engine.Scene().Create<Model>("incinerator");
  int seen = 0;
  for (int angle = 0; angle < 360; angle += 30) {
    for (float distance = 10; distance < 100; distance += 10) {
      plant->SetPosition(middle + Vec3{std::cos(Radians(float(angle))), 0, std::sin(Radians(float(angle)))} * distance);
      Picture drawn, wanted;
      DrawWorld(drawn);
      Raster raster;
      raster.Begin(camera->CurrentView());
      raster.Add(plant->Faces());
      raster.End(wanted, camera->background);
      ASSERT_EQ(drawn.pixels, wanted.pixels) << angle << " " << distance;
      seen += raster.FaceCount() > 0;
    }
  }
  EXPECT_GT(seen, 30);
  EXPECT_LT(seen, 90);
}
