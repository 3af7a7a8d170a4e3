import { type FetchFunction, fetchAndRead, HttpError } from '@nembra/controller-host';
import { errorCodes, type Json, JsonRpcError, tryParseJson } from '@nembra/primitives';
import * as v from 'valibot';
import { parseUrl } from '../nodeProvider';
import type { NodeRequest } from '../types';
import { classifyRetryReason, type RetryReason } from './classifyRetryReason';

/** The error in the node provider's response when it blocks the user's region. */
export const NODARA_BLOCKED_KEY = 'countryBlocked';
/** The message of the error that the request then throws. */
export const NODARA_BLOCKED_MESSAGE = JSON.stringify({ error: NODARA_BLOCKED_KEY });

/** The endpoint gave no valid answer: a retry or another endpoint may succeed. */
export class RpcEndpointError extends Error {
  override readonly name = 'RpcEndpointError';

  constructor(
    readonly host: string,
    readonly reason: RetryReason,
    readonly httpStatus?: number,
  ) {
    super(`${host} gave no answer (${httpStatus ?? reason})`);
  }
}

const ErrorAnswerSchema = v.object({
  error: v.object({ code: v.number(), message: v.string(), data: v.optional(v.unknown()) }),
});
const ResultAnswerSchema = v.object({ result: v.unknown() });
const BlockedAnswerSchema = v.object({ error: v.literal(NODARA_BLOCKED_KEY) });

/**
 * Sends one request to one endpoint. Throws a `JsonRpcError` when the node answers with an error, and an
 * `RpcEndpointError` when there is no usable answer.
 */
export async function sendRpcRequest(
  url: string,
  { method, params = [] }: NodeRequest,
  { fetchFunction, timeoutMs }: { fetchFunction?: FetchFunction; timeoutMs: number },
): Promise<unknown> {
  const host = parseUrl(url)?.host ?? 'The node';
  const options = {
    method: 'POST',
    headers: { accept: 'application/json', 'content-type': 'application/json' },
    body: JSON.stringify({ id: 1, jsonrpc: '2.0', method, params }),
    fetchFunction,
    timeoutMs,
  };
  try {
    return await fetchAndRead(url, options, async (response) => {
      const body = await response.text();
      return readAnswer(host, response.status, body);
    });
  } catch (error) {
    if (error instanceof JsonRpcError) throw error;
    // The original error may contain the full URL with its key.
    throw new RpcEndpointError(
      host,
      classifyRetryReason(error),
      error instanceof HttpError ? error.httpStatus : undefined,
    );
  }
}

function readAnswer(host: string, status: number, body: string): unknown {
  if (status >= 500 || status === 429) throw new HttpError(status, host);
  if (status >= 400) throw refusal(host, status, body);
  const answer: unknown = JSON.parse(body);
  if (v.is(ErrorAnswerSchema, answer)) throw toJsonRpcError(answer.error);
  if (!v.is(ResultAnswerSchema, answer)) throw new SyntaxError('This is no JSON-RPC answer');
  return answer.result;
}

// The endpoint works but refuses this request, so a retry would fail too.
function refusal(host: string, status: number, body: string): JsonRpcError {
  const answer = tryParseJson(body);
  if (v.is(BlockedAnswerSchema, answer)) {
    return new JsonRpcError(errorCodes.rpc.resourceUnavailable, NODARA_BLOCKED_MESSAGE);
  }
  if (v.is(ErrorAnswerSchema, answer)) return toJsonRpcError(answer.error);
  return new JsonRpcError(errorCodes.rpc.resourceUnavailable, `${host} refused the request with status ${status}`);
}

function toJsonRpcError({ code, message, data }: v.InferOutput<typeof ErrorAnswerSchema>['error']): JsonRpcError {
  return new JsonRpcError(code, message, data as Json | undefined);
}
