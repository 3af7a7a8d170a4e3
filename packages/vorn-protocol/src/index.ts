/** The ABI of the programme's tokens. */
export * from './abis';
/** Checks the public configuration whole, or one of its parts. */
export * from './config/parsePublicConfig';
export * from './config/payment';
/** Computes from the configuration: routes, amounts to pay, settlement data and prices. */
export * from './config/pricing';
export * from './config/teamRules';
export type * from './config/types';
/** Reads one field of an answer, or fails with its label. */
export * from './fields';
/** The rules of the referral tree, and a wallet's place in it. */
export * from './referral';
/** Checks the session that a sign-in or a renewal gives. */
export * from './session';
/** Refuses every text to be signed that is not this wallet's sign-in to this back end. */
export * from './signInMessage';
/** What the back end calls the steps of orders and redemptions. */
export * from './statuses';
/** The forms that a wallet signs for the programme, and the check of one that the back end hands out. */
export * from './typedData';
export * from './VornApiError';
