/** The loading layout that a confirmation shows until its request is there. */
export const ConfirmationLoader = {
  /** Only a spinner. */
  Call: 'call',
  CustomAmount: 'customAmount',
  PredictClaim: 'predictClaim',
  Transfer: 'transfer',
} as const;
export type ConfirmationLoader = (typeof ConfirmationLoader)[keyof typeof ConfirmationLoader];

export type ConfirmationParams = {
  loader?: ConfirmationLoader;
  params?: {
    /** The user sends the maximum of a coin, so the amount follows the fee. */
    maxValueMode?: boolean;
    /** The payment is one step of a flow on the screen below, which shows its progress. Otherwise Activity opens. */
    returnsToSource?: boolean;
    /** Asks for a small view, because there is little to decide. */
    forceBottomSheet?: boolean;
  };
};
