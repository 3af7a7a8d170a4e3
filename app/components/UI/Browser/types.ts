/**
 * The object gives the values at run time, and the type of the same name is the union of those
 * values.
 */
export const ConnectionType = { SECURE: 'secure', UNSECURE: 'unsecure', UNKNOWN: 'unknown' } as const;
export type ConnectionType = (typeof ConnectionType)[keyof typeof ConnectionType];
