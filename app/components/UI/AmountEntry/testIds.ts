export const AmountEntrySelectorsIDs = {
  AMOUNT: 'amount-text',
  CONTINUE_BUTTON: 'amount-continue',
  key: (key: string) => `amount-key-${key}`,
  percent: (percent: number) => `amount-percent-${percent}`,
} as const;
