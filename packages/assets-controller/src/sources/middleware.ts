import type { CaipChainId } from '@nembra/primitives';
import { mergeDataResponses } from '../responses';
import type { DataRequest, DataResponse } from '../types';

/** `request` is what is still to serve; all links of one run fill one `response`. */
export type MiddlewareContext = { request: DataRequest; response: DataResponse };

export type Middleware = (
  context: MiddlewareContext,
  next: (context: MiddlewareContext) => Promise<MiddlewareContext>,
) => Promise<MiddlewareContext>;

/** Gives the filled response, and the request for the chains that no link has handled. */
export function runMiddlewares(links: readonly Middleware[], context: MiddlewareContext): Promise<MiddlewareContext> {
  const [link, ...rest] = links;
  return link ? link(context, (handedOn) => runMiddlewares(rest, handedOn)) : Promise.resolve(context);
}

/** Runs links side by side on one context, and hands on the chains that none of them has handled. */
export function createParallelMiddleware(links: readonly Middleware[]): Middleware {
  return async (context, next) => {
    const ends = await Promise.all(links.map((link) => runMiddlewares([link], context)));
    const isLeft = (chainId: CaipChainId) => ends.every(({ request }) => request.chainIds.includes(chainId));
    return next({ ...context, request: { ...context.request, chainIds: context.request.chainIds.filter(isLeft) } });
  };
}

/** Gives each group of chains a run of its own, side by side, so that none waits for another. Hands on what they leave. */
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

/** A link that does something with the response, and takes no chain away. */
export function toLink(work: (context: MiddlewareContext) => Promise<void>): Middleware {
  return async (context, next) => {
    await work(context);
    return next(context);
  };
}
