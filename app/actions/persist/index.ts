/** Restores the stored slices. */
export const REHYDRATE = 'persist/REHYDRATE';
