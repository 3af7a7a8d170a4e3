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
