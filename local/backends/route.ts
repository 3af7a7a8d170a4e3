import { type Answer, type BackendRequest, notFound, type Respond } from './backend';

/** `values` are the path segments that the pattern marks with ":". */
export type Route = (request: BackendRequest & { values: string[] }) => Answer | Promise<Answer>;

/** Routes requests by method and path, such as "POST /orders/:id/cancel". The first match answers. */
export function endpoints(routes: Record<string, Route | undefined>): Respond {
  const patterns = Object.entries(routes).map(([call, answer]) => ({
    pattern: new RegExp(`^${call.replace(/:\w+/g, '([^/]+)')}$`),
    answer,
  }));
  return (request) => {
    const call = `${request.method} ${request.path}`;
    const found = patterns.find(({ pattern }) => pattern.test(call));
    if (!found?.answer) return notFound;
    return found.answer({ ...request, values: found.pattern.exec(call)!.slice(1).map(decodeURIComponent) });
  };
}

/** Routes GET requests by the paths that the wallet's client uses. */
export function route<Name extends string>(
  paths: Record<Name, string>,
  routes: { [Key in NoInfer<Name>]?: Route },
): Respond {
  return endpoints(
    Object.fromEntries(Object.entries<string>(paths).map(([name, path]) => [`GET ${path}`, routes[name as Name]])),
  );
}

export function readList(text: string | undefined): string[] {
  return text ? text.split(',') : [];
}
