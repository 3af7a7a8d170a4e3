/**
 * Test ids of the steps screen; rows count from zero, so step(2) is the third.
 */
export const HardwareStepsSelectorsIDs = {
  CONTAINER: 'hardware-steps',
  CANCEL_BUTTON: 'hardware-steps-cancel-button',
  CLOSE_BUTTON: 'hardware-steps-close-button',
  RETRY_BUTTON: 'hardware-steps-retry-button',
  step: (index: number) => `hardware-steps-step-${index}`,
} as const;
