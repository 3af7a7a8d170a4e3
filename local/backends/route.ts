import { type Answer, type BackendRequest, notFound, type Respond } from './backend';

export type Route = (request: { values: string[]; query: BackendRequest['query'] }) => Answer | Promise<Answer>;

/** Answers GET requests by a client's own table of paths, in which a step that begins with ":" stands for a value. */
export function route<Name extends string>(
  paths: Record<Name, string>,
  routes: { [Key in NoInfer<Name>]?: Route },
): Respond {
  const patterns = Object.entries<string>(paths).map(([name, path]) => ({
    pattern: new RegExp(`^${path.replace(/:\w+/g, '([^/]+)')}$`),
    answer: routes[name as Name],
  }));
  return ({ method, path, query }) => {
    const found = patterns.find(({ pattern }) => pattern.test(path));
    if (method !== 'GET' || !found?.answer) return notFound;
    return found.answer({ values: found.pattern.exec(path)!.slice(1).map(decodeURIComponent), query });
  };
}

export function readList(text: string | undefined): string[] {
  return text ? text.split(',') : [];
}
