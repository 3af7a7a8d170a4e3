/** Fetches a response whose body can be read while it is still arriving. */
export type StreamFetch = (url: string, init?: RequestInit) => Promise<Response>;
