#include "providers/signals/recording_transition.h"

namespace providers {

const kit::NotifierProvider<RecordingTransitionNotifier> recordingTransitionProvider{
    "recordingTransition", kit::Keep::always};
const kit::Provider<bool> recordingBusyProvider{
    "recordingBusy", [](kit::Ref ref) {
      const auto transition = ref.watch(recordingTransitionProvider);
      return transition && transition != RecordingTransition::unreported;
    }};
const kit::Provider<bool> recordingUiActiveProvider{
    "recordingUiActive", [](kit::Ref ref) {
      const auto transition = ref.watch(recordingTransitionProvider);
      const bool active = ref.watch(recordingActiveProvider);
      return transition ? transition != RecordingTransition::stopping : active;
    }};

}  // namespace providers
