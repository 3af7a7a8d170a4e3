/** Milliseconds. Movement explains what happened; nothing has to be waited for. */
export const AnimationDuration = {
  Immediately: 0,
  Quickly: 100,
  Fast: 150,
  Promptly: 200,
  Regularly: 250,
} as const;
