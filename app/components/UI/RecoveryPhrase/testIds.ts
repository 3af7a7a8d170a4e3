export const SrpInputGridSelectorsIDs = {
  /** The one large field, before the first word is finished. */
  FIRST_INPUT: 'phrase-input-id',
  /** The field's index follows. */
  FIELD: 'seed-phrase-input-',
  ERROR: 'invalid-seed-phrase',
} as const;
