const loadedAt = Date.now();
const origin = Math.round(globalThis.performance?.timeOrigin ?? 0);

/** When the app's process was launched, in milliseconds since the epoch. */
export const Performance = {
  // Some systems count from the start of the phone, not of the app.
  appLaunchTime: loadedAt - origin < 60_000 ? origin : loadedAt,
};
