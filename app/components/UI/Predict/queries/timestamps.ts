export const DAY_IN_MS = 86_400_000;

/** Milliseconds reached this number in 1970, seconds do in the year 2286. */
const FIRST_IN_MS = 10_000_000_000;

/** The venue tells the times of shares in seconds and those of coins in milliseconds. */
export const getTimestampInMs = (timestamp: number) => (timestamp < FIRST_IN_MS ? timestamp * 1000 : timestamp);
export const toTimestampSeconds = (timestamp: number) => Math.floor(getTimestampInMs(timestamp) / 1000);
