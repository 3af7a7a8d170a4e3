import type { GetDeviceLocales } from './types';

export * from './types';

export const getDeviceLocales: GetDeviceLocales = () => [...(globalThis.navigator?.languages ?? [])];
