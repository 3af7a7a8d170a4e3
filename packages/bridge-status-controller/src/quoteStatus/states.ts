/** The progress of a quote's report. These values are stored on phones: never change one. */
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
  // A transaction that a node reported as lost may still be in a block.
  [FinalisedFailed]: [FinalisedSuccess, Completed, Expired],
  [FinalisedSuccess]: [Completed, Expired],
  [Completed]: [],
  [Expired]: [],
};

export const canMove = (from: QuoteStatusState, to: QuoteStatusState): boolean => MOVES[from].includes(to);
export const isFinal = (state: QuoteStatusState): boolean => MOVES[state].length === 0;
