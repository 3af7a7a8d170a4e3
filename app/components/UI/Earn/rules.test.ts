import type { Hex } from '@nembra/primitives';
import { setClockAhead } from '@nembra/test-kit';
import { encodeFunctionData } from 'viem';
import { expect, it } from 'vitest';
import { getApyData } from '~/util/earn';
import {
  calculateSegmentCenters,
  calculateSnapThreshold,
  findClosestPointIndex,
  formatChartDate,
  getChartSegmentWidth,
} from './charts/geometry';
import { readStake } from './confirm/readStake';
import { groupEarnings } from './earnings/earningsHistory';
import { isStakeableToken } from './earnTokens/isStakeableToken';
import { filterExitRequests, getTimeRemaining, renderUnstakingTimeRemaining } from './staking/exitRequests';
import { omitClaimed } from './staking/omitClaimed';
import { vaultAbi } from './staking/vaultCalls';
import { createStakedTrxAsset } from './tron/createStakedTrxAsset';

const vault = '0x57a4e57a4e57a4e57a4e57a4e57a4e57a4e50001';

const request = (rest: object) => ({
  positionTicket: '1',
  withdrawalTimestamp: '0',
  timestamp: '1',
  exitQueueIndex: '4',
  totalShares: '10',
  ...rest,
});

it.each([
  { case: 'without a place in the queue', exit: { exitQueueIndex: '-1', leftShares: '0' }, shown: '15' },
  { case: 'with one share left by rounding', exit: { leftShares: '1' }, shown: undefined },
  { case: 'processed in part', exit: { leftShares: '5', claimedAssets: '0' }, shown: '7.5' },
  { case: 'not processed', exit: {}, shown: '15' },
])('an exit $case is shown as $shown', ({ exit, shown }) => {
  const { unstakingRequests, claimableRequests } = filterExitRequests([request(exit)], '1.5');
  expect(unstakingRequests.map(({ assetsToDisplay }) => assetsToDisplay)).toEqual(shown ? [shown] : []);
  expect(claimableRequests).toHaveLength(shown ? 0 : 1);
});

it.each([
  { status: 'submitted', chainId: '0x1', offered: ['2'] },
  { status: 'confirmed', chainId: '0x1', offered: ['2'] },
  { status: 'failed', chainId: '0x1', offered: ['1', '2'] },
  { status: 'submitted', chainId: '0x88bb0', offered: ['1', '2'] },
])('after a $status claim of the first exit on 0x1, $chainId offers $offered', ({ status, chainId, offered }) => {
  const data = encodeFunctionData({ abi: vaultAbi, functionName: 'claimExitedAssets', args: [1n, 8n, 9n] });
  const claim = { chainId: '0x1', status, txParams: { from: vault, to: vault, data } };
  const left = omitClaimed([request({}), request({ positionTicket: '2' })], [claim as never], chainId);
  expect(left.map(({ positionTicket }) => positionTicket)).toEqual(offered);
});

it.each([
  { left: { days: 2, hours: 0, minutes: 30 }, text: 'You are unstaking 1 ETH. 2 days until you can claim it.' },
  {
    left: { days: 1, hours: 3, minutes: 0 },
    text: 'You are unstaking 1 ETH. 1 day and 3 hours until you can claim it.',
  },
  {
    left: { days: 0, hours: 0, minutes: 45 },
    text: 'You are unstaking 1 ETH. About 45 minutes until you can claim it.',
  },
])('formats $left as remaining time', ({ left, text }) => {
  expect(renderUnstakingTimeRemaining(left, '1')).toBe(text);
});

it('treats a time that has passed or cannot be read as no time left', () => {
  const none = { days: 0, hours: 0, minutes: 0 };
  for (const time of ['5', 'soon', '', '9'.repeat(20), '9'.repeat(400)])
    expect(getTimeRemaining(time, 10)).toEqual(none);
  expect(getTimeRemaining(`${26 * 3_600_000 + 90_000}`, 0)).toEqual({ days: 1, hours: 2, minutes: 1 });
});

it('counts the time until a claim rightly on a phone that is two days fast', async () => {
  await setClockAhead(2 * 86_400_000);
  expect(getTimeRemaining(`${Date.now() - 86_400_000 + 90_000}`)).toMatchObject({ days: 1, hours: 0 });
});

it.each([
  { token: { isETH: true, chainId: '0x1' }, is: true },
  { token: { isETH: true, chainId: '0x88BB0' }, is: true },
  { token: { isETH: true, chainId: 'eip155:560048' }, is: true },
  { token: { isETH: true, chainId: '0xa' }, is: false },
  { token: { ticker: 'TRX', chainId: '0x1' }, is: false },
  { token: { ticker: 'TRX', chainId: 'tron:728126428' }, is: true },
  { token: { ticker: 'TRX', chainId: 'tron:728126428', isNative: false }, is: false },
])('$token is stakeable: $is', ({ token, is }) => {
  expect(isStakeableToken(token, true)).toBe(is);
  if (!token.isETH) expect(isStakeableToken(token, false)).toBe(false);
});

it('selects the nearest point in a long data set, and only a near one in a short data set', () => {
  const mark = (count: number, x: number) => {
    const points = Array.from({ length: count });
    const width = getChartSegmentWidth(100, points);
    return findClosestPointIndex(
      x,
      calculateSegmentCenters(points, width),
      calculateSnapThreshold(width, count),
      count,
    );
  };
  expect([mark(2, 50), mark(2, 120), mark(11, 500), mark(11, -1)]).toEqual([0, -1, 10, -1]);
  expect(getChartSegmentWidth(100, [1, 2, 3])).toBe(33.333333);
  expect(formatChartDate(0)).toBe('Thu, 01 Jan 1970');
});

it('reads as staking only calls to the pool itself, for the sender', () => {
  const from = `0x${'1'.repeat(40)}`;
  const word = (address: string) => address.slice(2).padStart(64, '0');
  const deposit = (receiver: string, to = vault) =>
    readStake({
      chainId: '0x1',
      txParams: { from, to, value: '0x5', data: `0xf9609f08${word(receiver)}${word('0x')}` },
    } as never);
  expect(deposit(from)).toEqual({ action: 'stake', amountWei: 5n });
  expect(deposit(`0x${'2'.repeat(40)}`)).toBeUndefined();
  expect(deposit(from, from)).toBeUndefined();

  const claim = (ticket: bigint) =>
    encodeFunctionData({ abi: vaultAbi, functionName: 'claimExitedAssets', args: [ticket, 8n, 9n] });
  const together = (...calls: Hex[]) =>
    readStake({
      chainId: '0x1',
      txParams: {
        from,
        to: vault,
        data: encodeFunctionData({ abi: vaultAbi, functionName: 'multicall', args: [calls] }),
      },
    } as never);
  expect(together(claim(1n), claim(2n))).toMatchObject({
    action: 'claim',
    exits: [{ positionTicket: 1n, timestamp: 8n, exitQueueIndex: 9n }, { positionTicket: 2n }],
  });
  const exit = encodeFunctionData({ abi: vaultAbi, functionName: 'enterExitQueue', args: [5n, vault] });
  expect(together(claim(1n), exit)).toBeUndefined();
});

it('sums earnings by period, and TRX staked for energy and bandwidth', () => {
  const day = 86_400_000;
  const rewards = [0, 1, 31].map((place) => ({ timestamp: place * day, reward: '2' }));
  expect(groupEarnings(rewards, 'M').map(({ total }) => total)).toEqual([2n, 4n]);
  expect(createStakedTrxAsset({ name: 'TRX' }, '1.5', 2)).toMatchObject({ symbol: 'sTRX', balance: '3.5' });
  expect(createStakedTrxAsset({}, 'abc').balance).toBe('0');
  expect(createStakedTrxAsset({}, 0.000001).balance).toBe('<0.00001');
  expect(getApyData(undefined)).toEqual({ apyPercentString: '0%', apyDecimal: 0 });
});
