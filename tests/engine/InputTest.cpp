#include <gtest/gtest.h>

#include "engine/Input.h"

TEST(Input, AQuickTapIsSeenInTwoFrames) {
  Input::Clear();
  Input::TouchDown(0, {10, 10});
  Input::TouchMove(0, {12, 10});
  Input::TouchUp(0, {12, 10});
  Input::Step();
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_FALSE(Input::Touches()[0].IsOver());
  EXPECT_EQ(Input::Touches()[0].position, (Vec2{12, 10}));
  Input::Step();
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_TRUE(Input::Touches()[0].IsOver());
  Input::Step();
  EXPECT_TRUE(Input::Touches().empty());
}
