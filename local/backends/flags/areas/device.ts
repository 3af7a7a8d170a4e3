/**
 * Switches on the single flag for syncing an added device.
 */
export const deviceFlags = { addDeviceSyncEnabled: true };
