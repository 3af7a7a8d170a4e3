/*
 * Copies the browser's read-only list of languages, or returns an empty list without a
 * `navigator`.
 */
import type { GetDeviceLocales } from './types';

export type { GetDeviceLocales } from './types';

export const getDeviceLocales: GetDeviceLocales = () => [...(globalThis.navigator?.languages ?? [])];
