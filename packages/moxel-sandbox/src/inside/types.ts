/** Sends a message to the wallet, on one of its two streams. */
export type Send = (stream: 'command' | 'jsonRpc', data: unknown) => void;

export type Command = { id?: number | string; method: string; params?: unknown };
export type Failure = { code: number; message: string; data?: unknown };
