/** How far the report of a quote has come. Stored on people's phones. */
export const QuoteStatusState = {
  Submitted: 'submitted',
  FinalisedSuccess: 'finalised_success',
  FinalisedFailed: 'finalised_failed',
  Completed: 'completed',
  Expired: 'expired',
} as const;
export type QuoteStatusState = (typeof QuoteStatusState)[keyof typeof QuoteStatusState];

const { Submitted, FinalisedSuccess, FinalisedFailed, Completed, Expired } = QuoteStatusState;

const MOVES: Record<QuoteStatusState, readonly QuoteStatusState[]> = {
  [Submitted]: [FinalisedSuccess, FinalisedFailed, Completed, Expired],
  // A node may have called a transaction lost that is in a block after all.
  [FinalisedFailed]: [FinalisedSuccess, Completed, Expired],
  [FinalisedSuccess]: [Completed, Expired],
  [Completed]: [],
  [Expired]: [],
};

export const canMove = (from: QuoteStatusState, to: QuoteStatusState): boolean => MOVES[from].includes(to);
export const isFinal = (state: QuoteStatusState): boolean => MOVES[state].length === 0;
