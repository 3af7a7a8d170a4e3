/** The loading layout that a confirmation shows until its request is there. */
export const ConfirmationLoader = {
  CustomAmount: 'customAmount',
  PredictClaim: 'predictClaim',
  Transfer: 'transfer',
} as const;
export type ConfirmationLoader = (typeof ConfirmationLoader)[keyof typeof ConfirmationLoader];

export type ConfirmationParams = {
  loader?: ConfirmationLoader;
  /** `maxValueMode`: the user sends all of a coin, so the amount is whatever the fee leaves. */
  params?: { maxValueMode?: boolean };
};
