import type { IncomingHttpHeaders } from 'node:http';

/**
 * A back end is what it answers in each of its scenarios. `slow`, `failing`, `silent` and `down` come by themselves:
 * they befall the line, not the answer.
 */
export type Backend = {
  normal: Respond;
  /** The service works and has nothing. */
  empty: Respond;
  /** The service answers what its clients cannot use. */
  wrong: Respond;
  [ownScenario: string]: Respond;
};

export type Respond = (request: BackendRequest) => Answer | Promise<Answer>;

/** `path` is what follows the back end's name: "/" or longer. */
export type BackendRequest = {
  method: string;
  path: string;
  query: Record<string, string>;
  headers: IncomingHttpHeaders;
  body: unknown;
};

/** A body that is a text goes out as it is, anything else as JSON. */
export type Answer = { status?: number; headers?: Record<string, string>; body?: unknown };

/** What a back end may know of the world it stands in. */
export type Surroundings = { worldUrl: string; hasChainStarted(chainId: number): boolean };

export const notFound: Answer = { status: 404, body: { error: 'Not found' } };
