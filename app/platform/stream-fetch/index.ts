import { fetch as expoFetch } from 'expo/fetch';
import type { StreamFetch } from './types';

/** React Native's own `fetch` provides the body only when it is complete. */
export const streamFetch: StreamFetch = (url, { signal, ...init } = {}) =>
  expoFetch(url, { ...init, signal: signal ?? undefined } as Parameters<
    typeof expoFetch
  >[1]) as unknown as Promise<Response>;
