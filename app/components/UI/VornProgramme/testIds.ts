export const VornProgrammeSelectorsIDs = {
  CONNECTION: 'vorn-connection',
  FAILED: 'vorn-failed',
  PAYMENT: 'vorn-payment',
  LOADING: 'vorn-loading',
} as const;
