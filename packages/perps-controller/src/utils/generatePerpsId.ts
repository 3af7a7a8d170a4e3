/** A new id that nobody else gives. */
export const generatePerpsId = (prefix: string): string => `${prefix}-${crypto.randomUUID()}`;
