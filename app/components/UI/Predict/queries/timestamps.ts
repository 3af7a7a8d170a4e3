export const DAY_IN_MS = 86_400_000;

/** Larger numbers are milliseconds: in seconds, this is the year 2286. */
const FIRST_IN_MS = 10_000_000_000;

/** The venue's times are in seconds for shares, and in milliseconds for coins. */
export const getTimestampInMs = (timestamp: number) => (timestamp < FIRST_IN_MS ? timestamp * 1000 : timestamp);
export const toTimestampSeconds = (timestamp: number) => Math.floor(getTimestampInMs(timestamp) / 1000);
