/** A new, unique id. */
export const generatePerpsId = (prefix: string): string => `${prefix}-${crypto.randomUUID()}`;
