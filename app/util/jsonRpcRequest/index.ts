/*
 * Sends one JSON-RPC 2.0 call by POST and returns its bare result as unknown, so the caller must
 * check its type. A reply that is not an object, or that carries an error, becomes an exception.
 */
import { fetchAndRead } from '@nembra/controller-host';
import { isObject } from '@nembra/primitives';

const TIMEOUT_MS = 10_000;

export async function jsonRpcRequest(
  rpcUrl: string,
  method: string,
  params: unknown = [],
  { headers }: { headers?: Record<string, string> } = {},
): Promise<unknown> {
  const answer = await fetchAndRead(
    rpcUrl,
    {
      method: 'POST',
      cache: 'default',
      headers: { 'Content-Type': 'application/json', ...headers },
      body: JSON.stringify({ id: Date.now().toString(), jsonrpc: '2.0', method, params }),
      timeoutMs: TIMEOUT_MS,
    },
    (response) => response.json() as Promise<unknown>,
  );
  if (!isObject(answer) || Array.isArray(answer)) {
    throw new Error(`RPC endpoint ${rpcUrl} returned non-object response.`);
  }
  const { error, result } = answer;
  // An error with a text message is wrapped in an Error; any other truthy one is thrown as
  // received.
  if (error) throw isObject(error) && typeof error.message === 'string' ? new Error(error.message) : error;
  return result;
}
