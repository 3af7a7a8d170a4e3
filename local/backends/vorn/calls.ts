import type { Answer, BackendRequest } from '../backend';
import { Refusal } from './refusal';

export type Call = {
  body: Record<string, unknown>;
  query: Record<string, string>;
  bearer?: string;
  host: string;
  /** The path segments that the pattern marks with ":". */
  values: string[];
};

/** Handlers by method and path below /api/v1, such as "GET /orders/:id". Each returns the `data` of the answer. */
export type Endpoints = Record<string, (call: Call) => unknown>;

/** One page of a list, with the answer's paging fields. */
export class Page {
  constructor(readonly envelope: { data: unknown[]; hasMore: boolean; nextCursor: string | null }) {}
}

/** Answers a request in the back end's format, errors included. */
export async function answer(endpoints: Endpoints, request: BackendRequest): Promise<Answer> {
  try {
    const { method, path, query, headers, body } = request;
    const wanted = `${method} ${/^\/api\/v1(\/.*)/.exec(path)?.[1]}`;
    for (const [pattern, endpoint] of Object.entries(endpoints)) {
      const found = new RegExp(`^${pattern.replace(/:\w+/g, '([^/]+)')}$`).exec(wanted);
      if (!found) continue;
      const bearer = /^Bearer (.+)/.exec(headers.authorization ?? '')?.[1];
      const host = String(headers['x-forwarded-host'] ?? headers.host);
      const values = found.slice(1).map(decodeURIComponent);
      const data = await endpoint({ body: Object(body), query, bearer, host, values });
      return { body: data instanceof Page ? data.envelope : { data } };
    }
    throw new Refusal(404, 'NOT_FOUND');
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return { status: error.status, body: { error: { code: error.code } } };
  }
}
