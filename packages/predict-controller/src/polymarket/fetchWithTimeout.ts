/*
 * Sends HTTP requests to Polymarket under one time limit and turns the answers into plain data or
 * errors. A request first passes the platform's permission check, then its body is read in full,
 * and the callers parse the text as JSON.
 */
import { fetchAndRead, RequestTimeoutError } from '@nembra/controller-host';
import { SERVICES_OFF } from '../errors';
import { getPolymarketPlatform, log } from './platform';

export const POLYMARKET_REQUEST_TIMEOUT_MS = 10_000;

/** A response whose body was read in full: a body that stalls counts as a timeout. */
export type PolymarketResponse = {
  ok: boolean;
  status: number;
  statusText: string;
  contentType: string | null;
  text: string;
};

export async function fetchWithTimeout(url: string, init: RequestInit = {}): Promise<PolymarketResponse> {
  // Checked on each call and before any traffic, so a change of permission applies from the next
  // request.
  if (!getPolymarketPlatform().isAllowed()) throw new Error(SERVICES_OFF);
  try {
    // The limit comes after the spread, so `init` cannot replace it. An error status still
    // resolves, with `ok` false, and the caller must check it.
    return await fetchAndRead(url, { ...init, timeoutMs: POLYMARKET_REQUEST_TIMEOUT_MS }, async (response) => ({
      ok: response.ok,
      status: response.status,
      statusText: response.statusText,
      contentType: response.headers.get('content-type'),
      text: await response.text(),
    }));
  } catch (error) {
    // Callers see one fixed message for a timeout, and the original error stays in `cause`.
    if (error instanceof RequestTimeoutError) throw new Error('Polymarket request timeout', { cause: error });
    throw error;
  }
}

/**
 * Ignores `ok`, so the JSON body of an error status is returned too.
 */
export function parseJsonOrThrow({ text, status, contentType }: PolymarketResponse, url: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    // Cut before the whitespace is collapsed, so the snippet has at most 200 characters and stays
    // on one line.
    const bodySnippet = text.slice(0, 200).replace(/\s+/g, ' ');
    log('Polymarket: non-JSON response from endpoint', { url, status, contentType, bodySnippet });
    throw new Error(`Polymarket fetch returned non-JSON (status ${status}) from ${url}: ${bodySnippet}`);
  }
}

/** Returns the body of a successful response, unchecked; rejects with `failure` on any other status. */
export async function requestJson(url: string, failure: string, init?: RequestInit): Promise<unknown> {
  const response = await fetchWithTimeout(url, init);
  if (!response.ok) throw new Error(failure);
  return JSON.parse(response.text);
}
