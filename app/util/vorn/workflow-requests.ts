/*
 * Sends a wallet session's requests to the VORN API with its bearer token. `requestWorkflow` hands
 * its arguments to `sendWorkflowRequest` and then reads the data out of the response, while the
 * latter resolves to the response itself.
 */
import { assertSessionContext, type VornPublicConfig, type VornWalletSession } from '@nembra/vorn-protocol';
import { readVornApiData, requestVornApi, type VornRequestOptions, type VornResponse } from './api';

type Method = 'GET' | 'POST';

/** Sends a request with the wallet's session, and returns the response's data. */
export async function requestWorkflow(
  config: VornPublicConfig,
  session: VornWalletSession,
  path: `/api/v1/${string}`,
  method: Method,
  body?: object,
  options: VornRequestOptions = {},
  requestId?: string,
): Promise<unknown> {
  return readVornApiData(await sendWorkflowRequest(config, session, path, method, body, options, requestId));
}

export async function sendWorkflowRequest(
  config: VornPublicConfig,
  session: VornWalletSession,
  path: `/api/v1/${string}`,
  method: Method,
  body?: object,
  options: VornRequestOptions = {},
  requestId?: string,
): Promise<VornResponse> {
  // Comes before the token is put into a header: if this throws, the promise rejects and no
  // request is sent.
  assertSessionContext(config, session);
  const headers = getAuthHeaders(session, requestId);
  // Without a body, the request has no `Content-Type` header either.
  if (!body) return requestVornApi(path, { method, headers }, options);
  const init = { method, headers: { ...headers, 'Content-Type': 'application/json' }, body: JSON.stringify(body) };
  return requestVornApi(path, init, options);
}

// With the request id as idempotency key, a repeated creation returns the record of the first one.
function getAuthHeaders({ accessToken }: VornWalletSession, requestId?: string): Record<string, string> {
  const headers = { Accept: 'application/json', Authorization: `Bearer ${accessToken}` };
  // An empty request id counts as none, so no idempotency key is sent for it.
  return requestId ? { ...headers, 'Idempotency-Key': requestId } : headers;
}
