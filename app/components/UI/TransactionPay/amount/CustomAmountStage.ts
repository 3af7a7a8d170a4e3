/** The user types an amount, and then reads what it costs. */
export const CustomAmountStage = { AmountInput: 'amountInput', Review: 'review' } as const;
export type CustomAmountStage = (typeof CustomAmountStage)[keyof typeof CustomAmountStage];
