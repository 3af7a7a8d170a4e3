/** Stands for a verdict on a token that was given, and cannot be read. */
export const UNREADABLE_VERDICT = 'Unreadable';
