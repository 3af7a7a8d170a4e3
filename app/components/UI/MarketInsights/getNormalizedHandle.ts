/** A name on the network, with exactly one "@" before it. */
export const getNormalizedHandle = (author: string): string => `@${author.trim().replace(/^@+/, '')}`;
