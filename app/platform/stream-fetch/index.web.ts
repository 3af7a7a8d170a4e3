/*
 * Passes the request to the browser's `fetch`, whose body is already a stream.
 */
import type { StreamFetch } from './types';

export const streamFetch: StreamFetch = (url, init) => fetch(url, init);
