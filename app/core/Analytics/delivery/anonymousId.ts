/** Replaces the user's id in anonymous events. No real id is all zeros. */
export const ANALYTICS_ANONYMOUS_ID = '0x0000000000000000';
