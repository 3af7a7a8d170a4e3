/** In milliseconds. An animation shows what has happened, and must never make the user wait. */
export const AnimationDuration = {
  Immediately: 0,
  Quickly: 100,
  Fast: 150,
  Promptly: 200,
  Regularly: 250,
} as const;
