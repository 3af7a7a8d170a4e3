import type { Middleware } from '@nembra/json-rpc-engine';
import { isObject } from '@nembra/primitives';

/** The fields of a transaction or a log filter that nodes accept. */
const PERMITTED_KEYS = [
  'from',
  'to',
  'value',
  'data',
  'input',
  'gas',
  'gasPrice',
  'nonce',
  'fromBlock',
  'toBlock',
  'blockHash',
  'address',
  'topics',
];
const BLOCK_TAGS: readonly unknown[] = ['latest', 'pending', 'earliest', 'finalized', 'safe'];

/** Converts the parameters for a node to the form that every node understands. */
export function createSanitizationMiddleware(): Middleware {
  return (request, _response, next) => {
    const { params } = request;
    if (Array.isArray(params) && isObject(params[0]) && !Array.isArray(params[0])) {
      request.params = [sanitizeTransactionParams(params[0]), ...params.slice(1)];
    }
    next();
  };
}

function sanitizeTransactionParams(record: Record<string, unknown>): Record<string, unknown> {
  return Object.fromEntries(
    PERMITTED_KEYS.filter((key) => key in record).map((key) => {
      const value = record[key];
      return [key, Array.isArray(value) ? value.map(sanitizeValue) : sanitizeValue(value)];
    }),
  );
}

function sanitizeValue(value: unknown): unknown {
  if (typeof value !== 'string' || BLOCK_TAGS.includes(value)) return value;
  const text = value.toLowerCase();
  return text.startsWith('0x') ? text : `0x${text}`;
}
