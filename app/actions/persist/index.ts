/** What the last run has left comes back. */
export const REHYDRATE = 'persist/REHYDRATE';
