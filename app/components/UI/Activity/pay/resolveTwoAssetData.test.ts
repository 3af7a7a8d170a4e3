import type { ActivityItem, ActivityKind, ActivityStatus } from '@nembra/activity-formatting';
import type { NembraPay } from '@nembra/transaction-controller';
import { expect, it } from 'vitest';
import { resolveTwoAssetData } from './resolveTwoAssetData';

const DOLLARS = { direction: 'in', symbol: 'USDC', assetId: 'eip155:42161/erc20:0xaf' } as const;
const COIN = { direction: 'out', symbol: 'ETH', assetId: 'eip155:1/slip44:60' } as const;
const paid: NembraPay = { totalFiat: '103.2', targetFiat: '100', networkFeeFiat: '1', bridgeFeeFiat: '2.2' };
const withdrawn: NembraPay = { isPostQuote: true, targetFiat: '12.5', bridgeFeeFiat: '0.3', totalFiat: '0.3' };

it.each<{ case: string; type: ActivityKind; status?: ActivityStatus; pay?: NembraPay; told?: string[] }>([
  { case: 'a deposit', type: 'perpsAddFunds', pay: paid, told: ['ETH 103.2', 'USDC 100'] },
  { case: 'a withdrawal', type: 'perpsWithdrawFunds', pay: withdrawn, told: ['USDC 12.8', 'ETH 12.5'] },
  { case: 'one from the money account', type: 'moneyWithdrawFunds', pay: withdrawn, told: ['USDC 12.8', 'ETH 12.5'] },
  { case: 'what was not told in dollars', type: 'perpsAddFunds', pay: { ...paid, targetFiat: '0' } },
  { case: 'what has failed', type: 'perpsAddFunds', status: 'failed', pay: paid },
  { case: 'what nothing else paid for', type: 'perpsAddFunds' },
])('reads the sent and the received asset for $case', ({ type, status = 'success', pay, told }) => {
  const item = { type, status, data: { token: DOLLARS } } as unknown as ActivityItem;
  const assets = resolveTwoAssetData(item, pay, COIN);
  const texts = assets && [assets.sent, assets.received].map(({ token, dollars }) => `${token?.symbol} ${dollars}`);
  expect(texts).toEqual(told);
});
