import type { HttpRequest } from '../http';

export type Value = string | number | boolean;
type List = readonly Value[];

/** Parameters in order. A required one ends in "*"; those that are not in the path become the query. */
export type Operation<Parameters extends readonly string[] = readonly string[]> = {
  method: 'GET' | 'POST';
  path: string;
  parameters: Parameters;
  sendsApiKey?: boolean;
};

export type Arguments<Parameters> = Parameters extends readonly [infer First extends string, ...infer Rest]
  ? First extends `${infer Name}*`
    ? [value: ArgumentOf<Name>, ...Arguments<Rest>]
    : [value?: ArgumentOf<First>, ...Arguments<Rest>]
  : [options?: CallOptions];

type ArgumentOf<Name extends string> = Name extends 'providers'
  ? Value | List
  : Name extends 'start' | 'end'
    ? Value | Date
    : Value;

export type CallOptions = Omit<Partial<HttpRequest>, 'url'>;

export type Configuration = { basePath?: string; baseOptions?: CallOptions; apiKey?: string };

/** The path below the service's base URL, and the request's options. */
export type RequestArgs = { url: string; options: CallOptions };

const SENT_AS_HEADER = ['context'];

/** Throws before the request when a required value is missing. */
export function buildRequest(
  name: string,
  { method, path, parameters, sendsApiKey }: Operation,
  given: readonly unknown[],
  { baseOptions, apiKey }: Configuration = {},
): RequestArgs {
  const query = new URLSearchParams();
  const headers: Record<string, string> = {};
  let filledPath = path;
  parameters.forEach((parameter, index) => {
    const key = parameter.replace('*', '');
    const value = given[index];
    if (value === undefined || value === null) {
      if (key !== parameter) throw new TypeError(`${name} needs "${key}"`);
    } else if (path.includes(`{${key}}`)) {
      filledPath = filledPath.replace(`{${key}}`, () => encodeURIComponent(toText(value)));
    } else if (SENT_AS_HEADER.includes(key)) {
      headers[key] = toText(value);
    } else {
      for (const entry of Array.isArray(value) ? value : [value]) query.append(key, toText(entry));
    }
  });
  if (sendsApiKey && apiKey) headers['X-API-Key'] = apiKey;

  const options = given[parameters.length] as CallOptions | undefined;
  const queryText = query.toString();
  return {
    url: queryText ? `${filledPath}?${queryText}` : filledPath,
    options: {
      method,
      ...baseOptions,
      ...options,
      headers: { ...headers, ...baseOptions?.headers, ...options?.headers },
    },
  };
}

const toText = (value: unknown) => (value instanceof Date ? value.toISOString() : String(value));
