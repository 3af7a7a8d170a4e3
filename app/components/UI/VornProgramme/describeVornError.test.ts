import { ConnectionLostError } from '@nembra/controller-host';
import { VornApiError } from '@nembra/vorn-protocol';
import { expect, it } from 'vitest';
import { VornExchangeError } from '~/util/vorn/exchange';
import { describeVornError } from './describeVornError';

it.each([
  [new VornExchangeError('WRONG_TOKENS', ''), 'nothing was signed or paid'],
  [new VornApiError('', 'QUOTE_USED', 409), 'This price has run out'],
  [new ConnectionLostError('Network request failed'), "VORN isn't answering"],
  // The back end may send any text as its code.
  [new VornApiError('', 'constructor', 500), "VORN isn't answering"],
])('tells what %s means', (error, text) => {
  expect(describeVornError(error)).toContain(text);
});
