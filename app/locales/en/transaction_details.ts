export const transactionDetailsTexts = {
  label: { perps_account: 'Perps', predictions_account: 'Predictions' },
} as const;
