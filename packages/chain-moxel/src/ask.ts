import { withTimeLimit } from '@nembra/controller-host';
import type { Services } from './types';

/** Sends a request to the wallet. */
export const ask = <Result>(method: string, params?: unknown) => moxel.request({ method, params }) as Promise<Result>;

/** The services that the build names, and the currency of the user's prices. */
export const getServices = () => ask<Services>('moxel_getServices');

const LONGEST_ANSWER_MS = 15_000;

/** A service's error answer, with its `body`. */
export class ServiceError extends Error {
  override readonly name = 'ServiceError';

  constructor(
    readonly status: number,
    readonly body: unknown,
  ) {
    super(`A service answered with status ${status}`);
  }
}

/** Returns a service's JSON, or its text. Throws if it takes too long. */
export async function request<Result>(
  url: string,
  init?: { method?: string; body?: string | URLSearchParams; json?: unknown },
) {
  const { json, ...rest } = init ?? {};
  const options = json === undefined ? rest : { method: 'POST', ...rest, body: JSON.stringify(json) };
  const headers: Record<string, string> = json === undefined ? {} : { 'content-type': 'application/json' };
  const answer = fetch(url, { ...options, headers }).then(async (response) => {
    const body = readJson(await response.text());
    if (!response.ok) throw new ServiceError(response.status, body);
    return body as Result;
  });
  return withTimeLimit(answer, LONGEST_ANSWER_MS, () => {
    throw new Error('A service did not answer in time');
  });
}

function readJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
