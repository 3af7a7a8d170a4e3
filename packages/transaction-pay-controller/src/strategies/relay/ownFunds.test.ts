import { encodeFunctionData, parseAbi } from 'viem';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { POLYGON_PUSD_ADDRESS, POLYGON_USDCE_ADDRESS } from '../../constants';
import type { TransactionPayControllerMessenger, TransactionPayQuote } from '../../types';
import { findRecentKravoVaultDeposit, padAddress } from './kravo';
import {
  encodeApprove,
  encodeUnwrap,
  encodeWrap,
  POLYMARKET_COLLATERAL_OFFRAMP_POLYGON,
  POLYMARKET_COLLATERAL_ONRAMP_POLYGON,
  submitPolymarketWithdraw,
  sweepPolymarketDepositWallet,
} from './polymarket';

const eoa = '0x00000000000000000000000000000000000000a1';
const depositWallet = '0x00000000000000000000000000000000000000d1';
const provider = '0x00000000000000000000000000000000000000c1';

const request = vi.fn(async (_call: { method: string; params: unknown[] }): Promise<unknown> => '0x0');
const submitBatch = vi.fn(async (_batch: unknown) => ({ sourceHash: '0xabc' }));
const answers: Record<string, (...args: never[]) => unknown> = {
  'TransactionPayController:getServices': () => ({ kusdAddresses: {} }),
  'NetworkController:findNetworkClientIdByChainId': () => 'node',
  'NetworkController:getNetworkConfigurationByChainId': () => undefined,
  'NetworkController:getNetworkClientById': () => ({ provider: { request } }),
  'RemoteFeatureFlagController:getState': () => ({ remoteFeatureFlags: {} }),
  'TransactionPayController:polymarketGetDepositWalletAddress': async () => depositWallet,
  'TransactionPayController:polymarketSubmitDepositWalletBatch': submitBatch as never,
};
const messenger = {
  call: (action: string, ...args: never[]) => answers[action]!(...args),
} as unknown as TransactionPayControllerMessenger;

afterEach(() => vi.clearAllMocks());

describe('the deposit wallet of the prediction market', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  const transfer = encodeFunctionData({
    abi: parseAbi(['function transfer(address recipient, uint256 amount)']),
    args: [provider, 5n],
  });
  const quoteOf = (kind: string) =>
    ({
      original: { steps: [{ id: 'deposit', kind, items: [{ data: { data: transfer } }] }] },
      sourceAmount: { raw: '5' },
    }) as unknown as TransactionPayQuote<{ steps: { id: string; kind: string; items: { data: unknown }[] }[] }>;

  it('unwraps the input and sends it directly to the provider', async () => {
    request.mockResolvedValue('0x7');
    await expect(submitPolymarketWithdraw(quoteOf('transaction'), eoa, messenger)).resolves.toEqual({
      sourceHash: '0xabc',
      preSubmitUsdceBalance: 7n,
    });
    const data = encodeUnwrap({ asset: POLYGON_USDCE_ADDRESS, recipient: provider, amount: 5n });
    const approval = encodeApprove(POLYMARKET_COLLATERAL_OFFRAMP_POLYGON, 5n);
    expect(submitBatch).toHaveBeenCalledWith({
      eoa,
      depositWallet,
      calls: [
        { target: POLYGON_PUSD_ADDRESS, value: '0', data: approval },
        { target: POLYMARKET_COLLATERAL_OFFRAMP_POLYGON, value: '0', data },
      ],
    });
    const refused = submitPolymarketWithdraw(quoteOf('signature'), eoa, messenger);
    await expect(refused).rejects.toThrow('no deposit step');
  });

  it.each([
    { relayStatus: 'refunded', balances: [2, 2, 9], reads: 3, wraps: 9n },
    { relayStatus: 'refund', balances: [2, 2, 2, 2, 2], reads: 5, wraps: 2n },
    { relayStatus: 'success', balances: [4], reads: 1, wraps: 4n },
    { relayStatus: 'success', balances: [0], reads: 1 },
  ])('after "$relayStatus" with $balances left it wraps $wraps', async ({ relayStatus, balances, reads, wraps }) => {
    for (const balance of balances) request.mockResolvedValueOnce(`0x${balance.toString(16)}`);
    const swept = sweepPolymarketDepositWallet(eoa, messenger, { relayStatus, preSubmitUsdceBalance: 2n });
    await vi.runAllTimersAsync();
    await swept;
    expect(request).toHaveBeenCalledTimes(reads);
    const calls = submitBatch.mock.calls.map(([batch]) => (batch as { calls: { data: string }[] }).calls[1]);
    const data = wraps && encodeWrap({ asset: POLYGON_USDCE_ADDRESS, recipient: depositWallet, amount: wraps });
    expect(calls).toEqual(wraps ? [{ target: POLYMARKET_COLLATERAL_ONRAMP_POLYGON, value: '0', data }] : []);
  });
});

it('finds the newest transfer out of the money account that covers the amount', async () => {
  const hashOf = (digit: string) => `0x${digit.repeat(64)}`;
  const logs = ['0x96', '0x78', '0x'].map((data, index) => ({ data, transactionHash: hashOf(String(index)) }));
  const find = (sourceAmountRaw: string) => {
    request.mockResolvedValueOnce([...logs]);
    return findRecentKravoVaultDeposit({ fromBlock: '0x1', messenger, moneyAccountAddress: eoa, sourceAmountRaw });
  };
  await expect(find('100')).resolves.toBe(hashOf('1'));
  await expect(find('150')).resolves.toBe(hashOf('0'));
  await expect(find('151')).resolves.toBeUndefined();
  const [filter] = request.mock.calls[0]![0].params as { topics: unknown[] }[];
  expect(filter?.topics.slice(1)).toEqual([padAddress(eoa), null]);
});
