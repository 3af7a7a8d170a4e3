/** The loading layout that a confirmation shows until its request is there. */
export const ConfirmationLoader = {
  /** Nothing but a spinner. */
  Call: 'call',
  CustomAmount: 'customAmount',
  PredictClaim: 'predictClaim',
  Transfer: 'transfer',
} as const;
export type ConfirmationLoader = (typeof ConfirmationLoader)[keyof typeof ConfirmationLoader];

export type ConfirmationParams = {
  loader?: ConfirmationLoader;
  params?: {
    /** The user sends all of a coin, so the amount is whatever the fee leaves. */
    maxValueMode?: boolean;
    /** The payment is one step of what the screen below has begun. Otherwise Activity opens after it. */
    returnsToSource?: boolean;
    /** There is little to decide: the view may be a small one. */
    forceBottomSheet?: boolean;
  };
};
