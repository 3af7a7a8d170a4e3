/** The verdict of a token whose security data can't be read. */
export const UNREADABLE_VERDICT = 'Unreadable';
