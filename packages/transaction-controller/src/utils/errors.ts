import type { Json } from '@nembra/primitives';
import type { TransactionError } from '../types';

/** A mined transaction that was reverted. Its fee is spent all the same. */
export class TransactionRevertedError extends Error {
  override readonly name = 'TransactionRevertedError';

  constructor(
    message: string,
    readonly revert?: Json,
  ) {
    super(message);
  }
}

/** The part of an error that is stored with a record. */
export function normalizeTransactionError(error: unknown): TransactionError {
  const { name, message, code, data } = toErrorFields(error);
  return {
    name: typeof name === 'string' ? name : 'Error',
    message: typeof message === 'string' ? message : String(error),
    ...((typeof code === 'string' || typeof code === 'number') && { code }),
    ...(isJson(data) && { rpc: data }),
  };
}

export function messageOf(error: unknown): string {
  return normalizeTransactionError(error).message;
}

function toErrorFields(error: unknown): Record<string, unknown> {
  return typeof error === 'object' && error !== null ? (error as Record<string, unknown>) : {};
}

function isJson(value: unknown): value is Json {
  if (value === undefined) return false;
  try {
    return JSON.stringify(value) !== undefined;
  } catch {
    return false;
  }
}
