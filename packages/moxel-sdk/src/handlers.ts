import type { Json } from '@nembra/primitives';

/** The arguments of a Moxel's handler. `origin` is "nembra" for the wallet itself. */
export type HandlerCall = {
  origin: string;
  request: { id?: string | number | null; method: string; params?: Json };
};
/** A handler that a Moxel exports. The caller gets its result or its error. */
export type RequestHandler = (call: HandlerCall) => unknown;

/** Sends a Moxel's requests to the wallet. */
export type MoxelProvider = {
  request(request: { method: string; params?: unknown }): Promise<unknown>;
};
