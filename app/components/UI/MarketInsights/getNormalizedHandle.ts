/** The author's handle with exactly one leading "@". */
export const getNormalizedHandle = (author: string): string => `@${author.trim().replace(/^@+/, '')}`;
