import { errorCodes, isObject, type Json, rpcErrors, toErrorMessage } from '@nembra/primitives';
import type { JsonRpcFailure } from './types';

/** Converts an error to the form that is sent. Its stack and other properties are left out. */
export function toFailure(error: unknown): JsonRpcFailure {
  const { code, data } = isObject(error) ? (error as { code?: unknown; data?: unknown }) : {};
  const hasCode = Number.isInteger(code);
  const message = toErrorMessage(error) || rpcErrors.internal().message;
  const failure = { code: hasCode ? Number(code) : errorCodes.rpc.internal, message };
  return hasCode && data !== undefined ? { ...failure, data: data as Json } : failure;
}
