import { createProjectLogger } from '@nembra/controller-host';

export const moxelsLogger = createProjectLogger('moxels');

/** A failure after which the platform goes on. Its text may be a Moxel's own, so it stays among the debug lines. */
export function logError(message: string, error?: unknown): void {
  moxelsLogger(message, error);
}

export function logWarning(message: string, error?: unknown): void {
  moxelsLogger(`Warning: ${message}`, error);
}
