/**
 * Constant test identifiers; `as const` keeps the literal type of each value.
 */
export const VornProgrammeSelectorsIDs = {
  CONNECTION: 'vorn-connection',
  FAILED: 'vorn-failed',
  NOT_LOADED: 'vorn-not-loaded',
  PAYMENT: 'vorn-payment',
  LOADING: 'vorn-loading',
} as const;
