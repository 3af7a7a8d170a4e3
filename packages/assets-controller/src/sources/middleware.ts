import type { CaipChainId } from '@nembra/primitives';
import { mergeDataResponses } from '../responses';
import type { DataRequest, DataResponse } from '../types';

/** `request` contains what is left to read; all middlewares of a run fill one `response`. */
export type MiddlewareContext = { request: DataRequest; response: DataResponse };

export type Middleware = (
  context: MiddlewareContext,
  next: (context: MiddlewareContext) => Promise<MiddlewareContext>,
) => Promise<MiddlewareContext>;

/** Returns the filled response, and a request for the chains that no middleware has served. */
export function runMiddlewares(links: readonly Middleware[], context: MiddlewareContext): Promise<MiddlewareContext> {
  const [link, ...rest] = links;
  return link ? link(context, (handedOn) => runMiddlewares(rest, handedOn)) : Promise.resolve(context);
}

/** Runs middlewares in parallel on one context, and passes on the chains that none of them has served. */
export function createParallelMiddleware(links: readonly Middleware[]): Middleware {
  return async (context, next) => {
    const ends = await Promise.all(links.map((link) => runMiddlewares([link], context)));
    const isLeft = (chainId: CaipChainId) => ends.every(({ request }) => request.chainIds.includes(chainId));
    return next({ ...context, request: { ...context.request, chainIds: context.request.chainIds.filter(isLeft) } });
  };
}

/**
 * Runs the chain of middlewares for each group of chains in parallel, so that no group waits for another. Passes on
 * the chains that are left.
 */
export function createParallelBalanceMiddleware(
  groups: readonly CaipChainId[][],
  getLinks: (request: DataRequest) => Middleware[],
): Middleware {
  return async ({ request, response }, next) => {
    const runs = groups.map((chainIds) => ({ ...request, chainIds }));
    const ends = await Promise.all(runs.map((run) => runMiddlewares(getLinks(run), { request: run, response: {} })));
    return next({
      request: { ...request, chainIds: ends.flatMap((end) => end.request.chainIds) },
      response: mergeDataResponses(response, ...ends.map((end) => end.response)),
    });
  };
}

/** A middleware that only works on the response, and passes on all chains. */
export function toLink(work: (context: MiddlewareContext) => Promise<void>): Middleware {
  return async (context, next) => {
    await work(context);
    return next(context);
  };
}
