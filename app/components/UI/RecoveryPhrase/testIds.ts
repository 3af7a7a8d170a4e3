export const SrpInputGridSelectorsIDs = {
  /** The single large field that is shown until the first word is complete. */
  FIRST_INPUT: 'phrase-input-id',
  /** Prefix, followed by the field's index. */
  FIELD: 'seed-phrase-input-',
  ERROR: 'invalid-seed-phrase',
} as const;
