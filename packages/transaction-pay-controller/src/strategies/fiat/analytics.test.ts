/*
 * Checks that payment method ids and bought assets are reduced to common codes and hex chain ids.
 */
import { expect, it } from 'vitest';
import { getNembraPayFiatChainTarget, normalizeNembraPayPaymentMethod } from './analytics';

it.each([
  ['/payments/Apple-Pay', 'apple_pay'],
  ['SEPA-BANK-TRANSFER', 'bank_transfer'],
  ['revolut_pay', 'rev_pay'],
  ['/payments/new-method/', 'new_method'],
  [undefined, undefined],
])('the payment method %s is reported as %s', (id, code) => {
  expect(normalizeNembraPayPaymentMethod(id)).toBe(code);
});

// 42161 is 0xa4b1 in hex, and upper-case hex is lowered. The Solana id has no EVM chain number, so
// it gives undefined.
it.each([
  [{ chainId: '42161' }, '0xa4b1'],
  [{ chainId: '0xA4B1' }, '0xa4b1'],
  [{ caipAssetId: 'eip155:1/slip44:60' }, '0x1'],
  [{ caipAssetId: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp/slip44:501' }, undefined],
])('%o was bought on %s', (bought, chainId) => {
  expect(getNembraPayFiatChainTarget(bought)).toBe(chainId);
});
