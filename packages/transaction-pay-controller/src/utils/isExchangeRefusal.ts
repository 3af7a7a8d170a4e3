import { isObject } from '@nembra/primitives';

/**
 * Whether the perpetuals exchange has certainly refused a payment. Android may send a request twice: the exchange then
 * takes the first copy, and refuses the second one because its nonce is used.
 */
export const isExchangeRefusal = (answer: unknown): boolean =>
  isObject(answer) && answer.status === 'err' && !/nonce/i.test(String(answer.response));
