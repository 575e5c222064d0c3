// Raises a dialog over whatever is on the screen, with all that it is to show:
//
//   ShowDialog<ME_AlertPopup>({.title = "Fog", .content = text, .onOk = [] { ... }});
#pragma once

#include <memory>

#include "Code/Framework/core/GameFrame.h"

namespace HotFix_Project {

template <class Event>
void ShowDialog(typename decltype(Event::openData)::element_type data) {
  Event event;
  event.openData = std::make_shared<decltype(data)>(std::move(data));
  GameFrame::DispatchEvent(event);
}

}  // namespace HotFix_Project
