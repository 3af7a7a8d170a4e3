/** The user first types an amount, then reviews the cost. */
export const CustomAmountStage = { AmountInput: 'amountInput', Review: 'review' } as const;
export type CustomAmountStage = (typeof CustomAmountStage)[keyof typeof CustomAmountStage];
