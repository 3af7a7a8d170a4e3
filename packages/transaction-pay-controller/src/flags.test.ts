import { TransactionType } from '@nembra/transaction-controller';
import { describe, expect, it } from 'vitest';
import {
  getFeatureFlags,
  getHyperliquidActivationFeeConfig,
  getPayStrategiesConfig,
  getSlippage,
  getStablecoins,
  getStrategyOrder,
} from './flags';
import type { TransactionPayControllerMessenger } from './types';

const services = { relayUrl: 'https://relay', acrossUrl: 'https://across', intentsUrl: 'https://intents' };
const withFlags = (remoteFeatureFlags: object) =>
  ({
    call: (action: string) => (action.startsWith('Remote') ? { remoteFeatureFlags } : services),
  }) as unknown as TransactionPayControllerMessenger;

describe('orders the strategies by the flags', () => {
  const token = '0xabcdef0000000000000000000000000000000001';
  const overrides = {
    default: { chains: { '0x1': ['server'] }, default: ['across'] },
    transactionTypes: {
      perpsDeposit: { tokens: { '0xA4B1': { [token.toUpperCase().replace('X', 'x')]: ['across', 'relay'] } } },
      predictDeposit: { default: ['relay'], tokens: { '0x1': { [token]: [] } } },
      simpleSend: { default: ['across'] },
    },
  };
  const flags = {
    confirmations_pay: { payStrategies: { across: { enabled: true } }, strategyOverrides: overrides },
    confirmations_pay_extended: { payStrategies: { server: { enabled: true } } },
  };
  const withoutAcross = { ...flags, confirmations_pay: { strategyOverrides: overrides } };

  it.each([
    ['is money alone where a payment method is chosen', flags, '0x1', undefined, 'card', ['fiat']],
    [
      'follows the token, however it is written',
      flags,
      '0xa4b1',
      TransactionType.perpsDeposit,
      '',
      ['across', 'relay'],
    ],
    [
      'takes the chain of all types before the default of one',
      flags,
      '0x1',
      TransactionType.predictDeposit,
      '',
      ['server'],
    ],
    ['takes the default of a type before that of all', flags, '0x89', TransactionType.predictDeposit, '', ['relay']],
    ['stays empty where all that it names is off', withoutAcross, '0x89', TransactionType.simpleSend, '', []],
    ['has a default', {}, '0x1', undefined, '', ['relay']],
    [
      'survives nonsense',
      { confirmations_pay: { strategyOrder: 7, strategyOverrides: [3] } },
      '0x1',
      undefined,
      '',
      ['relay'],
    ],
  ] as const)('%s', (_, given, chainId, type, method, order) => {
    expect(getStrategyOrder(withFlags(given), chainId, token, type, method)).toEqual(order);
  });
});

it('reads single settings with their defaults', () => {
  const messenger = withFlags({
    confirmations_pay: {
      relayFallbackGas: { estimate: '70000' },
      slippage: 0.01,
      slippageTokens: { '0xA4B1': { '0xABcd': 0 } },
      payStrategies: { across: { apiBase: 'https://other' } },
    },
    confirmations_pay_post_quote: {
      default: { hyperliquidActivationFee: { enabled: true, amountUsd: 2 } },
      overrides: { perpsWithdraw: { hyperliquidActivationFee: { enabled: true, amountUsd: '3' } } },
    },
    stableTokens: { '0xA4B1': ['0xABcd'], '0x1': 'none' },
  });
  expect(getFeatureFlags(messenger)).toMatchObject({
    relayFallbackGas: { estimate: 70_000 },
    relayQuoteUrl: 'https://relay/quote',
    slippage: 0.01,
  });
  expect(getPayStrategiesConfig(messenger)).toMatchObject({
    across: { apiBase: 'https://other', enabled: false },
    relay: { enabled: true },
    server: { baseUrl: 'https://intents', enabled: false, pollingInterval: 2000 },
  });
  expect(getSlippage(messenger, '0xa4b1', '0xabCD')).toBe(0);
  expect(getSlippage(messenger, '0x1', '0xabcd')).toBe(0.01);
  expect(getHyperliquidActivationFeeConfig(messenger)).toEqual({ enabled: true, amountUsd: 2 });
  expect(getHyperliquidActivationFeeConfig(messenger, 'perpsWithdraw')).toEqual({ enabled: true, amountUsd: 1 });
  expect(getStablecoins(messenger)).toEqual({ '0xa4b1': ['0xabcd'] });
});
