/** Stands for everybody: no user's id is a row of zeros. */
export const ANALYTICS_ANONYMOUS_ID = '0x0000000000000000';
