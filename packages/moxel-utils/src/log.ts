import { createProjectLogger } from '@nembra/controller-host';

export const moxelsLogger = createProjectLogger('moxels');

/** Logs a failure that the platform survives. The text may come from a Moxel, so it is only a debug message. */
export function logError(message: string, error?: unknown): void {
  moxelsLogger(message, error);
}

export function logWarning(message: string, error?: unknown): void {
  moxelsLogger(`Warning: ${message}`, error);
}
