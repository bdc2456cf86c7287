#pragma once

#include "engine/Widget.h"

// What an outside service puts before the player, over the game and across scenes: an advert, a purchase, a login.
class ServiceDialog : public Widget {
 public:
  static constexpr int TimeIsUp = -1;
  struct Question {
    std::string icon, title, text;
    // One button each. Without a window nobody presses, and the first counts after three seconds.
    std::vector<std::string> choices{};
    // After so many seconds the dialog closes by itself and answers TimeIsUp; 0 waits for the player.
    float seconds = 0;
    // Asks for a line of text, with this in it at first.
    std::optional<std::string> typed{};
    // What kind of dialog this is, on a mark at the upper edge; and what the player gets when the time is up.
    std::string mark{}, promise{};
  };
  using OnAnswer = std::function<void(int choice, const std::string& typed)>;
  static void Ask(Question question, OnAnswer onAnswer);
  static bool IsOpen();

  ServiceDialog(Question question, OnAnswer onAnswer) : question(std::move(question)), onAnswer(std::move(onAnswer)) {}
  void OnCreate() override;

 private:
  void Choose(int choice);

  Question question;
  OnAnswer onAnswer;
  Ref<Field> field;
  Ref<Gauge> time;
};
