export const amountEntryTexts = {
  percent: '{{percent}}%',
  max: 'Max',
  delete_digit: 'Delete the last digit',
  decimal_mark: 'Decimal mark',
  continue: 'Continue',
} as const;
