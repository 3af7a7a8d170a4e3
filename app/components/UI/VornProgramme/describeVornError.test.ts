import { ConnectionLostError } from '@nembra/controller-host';
import { VornApiError } from '@nembra/vorn-protocol';
import { expect, it } from 'vitest';
import { VornExchangeError } from '~/util/vorn/exchange';
import { VornShortfallError } from '~/util/vorn/transactions';
import { describeVornError } from './describeVornError';

const toAmount = (raw: bigint, decimals: number, symbol: string) => ({ raw, decimals, symbol });

it.each([
  [new VornExchangeError('WRONG_TOKENS', ''), 'nothing was signed or paid'],
  [new VornApiError('', 'QUOTE_USED', 409), 'This price has run out'],
  [new VornApiError('', 'UNHEARD_OF', 422), 'VORN has refused this'],
  [
    new VornShortfallError('0x', toAmount(0n, 18, 'VORN'), toAmount(50_000_000n, 6, 'USDT')),
    '50 USDT has left your wallet, and only 0 VORN has come for it.',
  ],
  [new ConnectionLostError('Network request failed'), "VORN isn't answering"],
  // The back end may send any text as its code.
  [new VornApiError('', 'constructor', 500), "VORN isn't answering"],
])('describes %s', (error, text) => {
  expect(describeVornError(error)).toContain(text);
});
