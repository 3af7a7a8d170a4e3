/** Gives a response whose body can be read while it still comes. */
export type StreamFetch = (url: string, init?: RequestInit) => Promise<Response>;
