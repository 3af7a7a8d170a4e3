/**
 * Supplies labels for measuring the login, based on one module-level flag that lasts as long as
 * the loaded JavaScript.
 */
export const LOGIN_APP_START_TYPE = { COLD: 'cold', WARM: 'warm' } as const;
export const LOGIN_CONTENT_STATE = { FILLED: 'filled', EMPTY: 'empty' } as const;
type LoginContentState = (typeof LOGIN_CONTENT_STATE)[keyof typeof LOGIN_CONTENT_STATE];

let wasUnlockTried = false;

/** Warm after the first attempt to unlock, even if that failed. */
export function getLoginAppStartType() {
  return wasUnlockTried ? LOGIN_APP_START_TYPE.WARM : LOGIN_APP_START_TYPE.COLD;
}

/**
 * The flag is read at the call: tags built before `markLoginInteractionCompleted` say cold, later
 * ones warm, so the order of the two calls matters.
 */
export function getLoginPerformanceTags(locked: boolean) {
  return { locked, app_start_type: getLoginAppStartType() };
}

export function getLoginInteractionEndData(content_state: LoginContentState = LOGIN_CONTENT_STATE.FILLED) {
  return { success: true, content_state };
}

export function markLoginInteractionCompleted(): void {
  wasUnlockTried = true;
}

export function resetLoginAppStartTypeForTesting(): void {
  wasUnlockTried = false;
}
