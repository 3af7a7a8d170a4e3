export const RAMP_UNSUPPORTED_MODAL_TEST_IDS = {
  MODAL: 'ramp-unsupported-modal',
  CLOSE_BUTTON: 'bottomsheetheader-close-button',
} as const;
export const ELIGIBILITY_FAILED_MODAL_TEST_IDS = {
  MODAL: 'eligibility-failed-modal',
  CLOSE_BUTTON: 'bottomsheetheader-close-button',
} as const;
export const RAMPS_SERVICE_DISRUPTION_MODAL_TEST_IDS = {
  MODAL: 'ramps-service-disruption-modal',
  CLOSE_BUTTON: 'bottomsheetheader-close-button',
} as const;
