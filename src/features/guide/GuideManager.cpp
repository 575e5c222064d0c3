/*
 * Holds the steps of one chapter and runs one at a time, chosen by the numbers in GuideGameData. A
 * step that ends calls UpdateCurrGuideInfo, which moves the numbers on and starts the next. These
 * calls can nest, as a step may end while it is still starting, so shared pointers keep it alive
 * meanwhile.
 */
#include "features/guide/GuideManager.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/Settings.h"
#include "features/guide/GuideConfig.h"
#include "features/guide/GuideGameData.h"
#include "features/guide/GuideSteps.h"
#include "model/GameData.h"

namespace HotFix_Project {

static GuideGameData& Progress() { return *GameData::Instance().GuideData; }

void GuideManager::InitGuideInfo() {
  GuideGameData& progress = Progress();
  // Comes before the tests, so progress is loaded and an end still owed to the server is sent even
  // when the guide stays silent.
  progress.Init();
  const bool isSilent = HotFix::TheSettings().guide == HotFix::Settings::Guide::Hints;
  if (isSilent || progress.IsGuideDone() || progress.HasSeenEnd()) return;
  Start(GuideConfig::GetGuideChapterInfo(progress.GuideChapterId));
}

void GuideManager::Start(GuideChapter chapter) {
  Stop();
  _guideChapter = std::move(chapter);
  StartStep();
}

void GuideManager::Stop() {
  // The pointer is emptied before Reset, so whatever Reset sets off finds no running step.
  if (auto step = std::exchange(_currGuideInfo, nullptr)) step->Reset();
  _guideChapter.clear();
}

void GuideManager::StartStep() {
  // A negative index becomes a huge unsigned one and fails the range test, which leaves no step
  // running.
  const auto index = static_cast<size_t>(Progress().GuideIndexId);
  _currGuideInfo = index < _guideChapter.size() ? _guideChapter[index] : nullptr;
  if (auto step = _currGuideInfo) step->StartGuide();
}

void GuideManager::UpdateCurrGuideInfo() {
  if (!_currGuideInfo) return;
  GuideGameData& progress = Progress();
  const int32_t nextStep = progress.GuideIndexId + 1, nextChapter = progress.GuideChapterId + 1;
  // In a chapter of three steps, index 1 goes to 2, and index 2 goes to step 0 of the next
  // chapter.
  if (nextStep < std::ssize(_guideChapter)) {
    progress.GuideIndexId = nextStep;
  } else if (nextChapter < GuideConst::GUIDE_CHAPTER_COUNT) {
    progress.UpdateGuideInfo(nextChapter, 0);
    InitGuideForbiddenFunction(nextChapter);
    _guideChapter = GuideConfig::GetGuideChapterInfo(nextChapter);
  } else {
    _currGuideInfo = nullptr;
    _guideChapter.clear();
    if (!progress.IsGuideDone()) progress.SetIsGuideDone(true);
    return;
  }
  StartStep();
}

void GuideManager::UpdateGuideInfo(const std::any& event, GuideTriggerTypeEnum guideType) {
  if (Progress().IsGuideDone()) return;
  auto step = _currGuideInfo;  // which may end by it
  if (step && step->guideType == guideType) step->UpdateGuide(event);
}

void GuideManager::InitGuideForbiddenFunction(int32_t chapterId) {
  // The result replaces the old bits, those from AddGuideForbiddenFunction included. A number
  // outside the chapters forbids nothing.
  const bool isChapter =
      chapterId >= 0 && chapterId <= static_cast<int32_t>(GuideChapterTypeEnum::GUIDE_CHAPTER_5);
  _currGuideForbiddenFunction = isChapter ? GuideConfig::GUIDE_FORBIDDEN_CHAPTER_1 : 0;
}

void GuideManager::RemoveGuideForbiddenFunction(int32_t function) {
  // Only the given bits are cleared: 6 without 2 leaves 4. This comes before the event, so a
  // listener that asks gets the new answer.
  _currGuideForbiddenFunction &= ~function;
  ME_GuideRemoveForbiddenFunction event;
  event.function = function;
  GameFrame::DispatchEvent(event);
}

}  // namespace HotFix_Project
