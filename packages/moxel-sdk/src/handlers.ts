import type { Json } from '@nembra/primitives';

/** What a handler of a Moxel is called with. `origin` is "nembra" for the wallet itself. */
export type HandlerCall = {
  origin: string;
  request: { id?: string | number | null; method: string; params?: Json };
};
/** Each handler that a Moxel exports. What it gives, or fails with, reaches the caller. */
export type RequestHandler = (call: HandlerCall) => unknown;

/** Through which a Moxel asks. */
export type MoxelProvider = {
  request(request: { method: string; params?: unknown }): Promise<unknown>;
};
