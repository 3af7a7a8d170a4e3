import { isObject, tryParseJson } from '@nembra/primitives';
import { fetchWithTimeout } from './fetchWithTimeout';
import { getPolymarketEndpoints } from './platform';

/** A request that the proxy passes on to the venue's relayer. */
export type RelayerProxyRequest = {
  path: string;
  method: 'GET' | 'POST';
  query?: Record<string, string>;
  body?: Record<string, unknown>;
};

/** Thrown when the relayer, or the proxy in front of it, refuses a request: nothing was accepted. */
export class RelayerRefusal extends Error {
  override readonly name = 'RelayerRefusal';
}

export async function postRelayerProxy(request: RelayerProxyRequest): Promise<unknown> {
  const { ok, status, text } = await fetchWithTimeout(`${getPolymarketEndpoints().CLOB_RELAYER}/transaction`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(request),
  });
  if (!ok) {
    const message = `Polymarket relayer proxy request failed: ${status} ${text}`;
    throw status < 500 ? new RelayerRefusal(message) : new Error(message);
  }
  if (!text) throw new Error('Polymarket relayer proxy returned an empty response');
  const answer = tryParseJson(text);
  if (answer === undefined) throw new Error('Polymarket relayer proxy returned malformed JSON');
  if (isObject(answer) && typeof answer.error === 'string') throw new RelayerRefusal(answer.error);
  return answer;
}
