#pragma once

#include "app/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "net/RestAPI.h"

// Questions to the player. Which ones, the configuration says: in plain words, or with the id of a text
// ("feedback.city"), which each player reads in their own language.

struct CFeedbackResponse {
  int id = 0;
  std::string que;
  std::string ans;  // the place of the chosen option, from 0, or what was written
  RECORD(id, que, ans)
};

// Body of POST "/user/submit_feedback_form": one for each question, in their order.
struct CFeedbackResponseData {
  std::vector<CFeedbackResponse> formData;
  RECORD(formData)
};

// Asks whether the player has a minute.
class FeedBackPopup : public Component {
 public:
  // At home, once.
  static void AskSoon();
  // After some of them it is due again.
  static void CountOnlineWin();
  TEMPLATE_FIELDS(feedbackBtn, title, infoText)

 private:
  void OnCreate() override;
  void openFeedback();
  Ref<Button> feedbackBtn;
  Ref<::Text> title, infoText;
};

class feedbackForm : public Component {
 public:
  // What a row reports; empty for an answer that was taken back.
  void SetAnswer(int question, const std::string& answer);

  TEMPLATE_FIELDS(rows, title, SubmitBtn, CloseBtn, row)

 private:
  void OnCreate() override;
  void checkSubmitBtn_Status();
  void submitFeedBack();
  static void OnSent(const CRestResponse& reply);
  void OnRefused(const CRestErrorResponse& reply);
  void closeFeedbackForm();

  Ref<SceneObject> rows;
  Ref<::Text> title;
  Ref<Button> SubmitBtn, CloseBtn;
  std::string row;  // the template of a question
  CFeedbackResponseData m_FeedbackResponseData;
  std::vector<bool> isCompulsory;
  bool isSending = false;
};

// One question with its options, or a field to write into.
class FeedbackQstOption : public Component {
 public:
  void SetInfo(int number, const CFeedbackForm& question, feedbackForm& form);

  TEMPLATE_FIELDS(qustionNum, qustionText, FiveOptions, ThreeOptions, FeedB_Message)

 private:
  void SetOptions(SceneObject& group);
  void checkMessage(std::string message);
  void SayItIsEmpty();

  Ref<::Text> qustionNum, qustionText;
  Ref<SceneObject> FiveOptions, ThreeOptions;
  Ref<InputField> FeedB_Message;
  Ref<feedbackForm> form;
  int QustId = 0;  // its place in the form, from 0
};
