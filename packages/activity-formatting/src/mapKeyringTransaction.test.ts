import { expect, it } from 'vitest';
import { mapKeyringTransaction } from './mapKeyringTransaction';

const ME = 'GME';

it.each([
  { chain: 'stellar:pubnet', type: 'token:approve', told: 'assetActivation' },
  { chain: 'stellar:pubnet', type: 'token:disapprove', told: 'assetDeactivation' },
  // On Solana this type approves a spender.
  { chain: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp', type: 'token:approve', told: 'contractInteraction' },
] as const)('reads $type on $chain as $told', ({ chain, type, told }) => {
  const asset = { fungible: true, type: `${chain}/asset:USDC-G1`, unit: 'USDC', amount: '0' } as const;
  const transaction = {
    id: '1',
    chain,
    account: '2',
    status: 'confirmed',
    timestamp: 5,
    type,
    from: [],
    to: [{ address: ME, asset }],
    fees: [],
  } as const;
  const { type: kind, data } = mapKeyringTransaction(transaction as never, { address: ME, toldAt: 0 });
  expect([kind, data.token?.symbol]).toEqual([told, 'USDC']);
  if (told !== 'contractInteraction') expect(data.token?.amount).toBeUndefined();
});

it('names a vote with staked coins, which moves nothing', () => {
  const transaction = { id: '1', chain: 'tron:728126428', status: 'confirmed', type: 'stake:vote', from: [], to: [] };
  const item = mapKeyringTransaction({ ...transaction, fees: [] } as never, { address: ME, toldAt: 0 });
  expect(item).toMatchObject({ type: 'stakingVote', data: { token: undefined } });
});

it.each([
  { type: 'send', amount: '0.3' },
  { type: 'receive', amount: '0.7' },
] as const)('adds up all parts of one payment: $type', ({ type, amount }) => {
  const chain = 'bip122:000000000019d6689c085ae165831e93';
  const side = (address: string, part: string) => {
    const asset = { fungible: true, type: `${chain}/slip44:0`, unit: 'BTC', amount: part } as const;
    return { address, asset };
  };
  const to = [side('bc1a', '0.1'), side(ME, '0.4'), side('bc1b', '0.2'), side(ME, '0.3')];
  const transaction = { id: '1', chain, account: '2', status: 'confirmed', timestamp: 5, type, from: [], to, fees: [] };
  const { data } = mapKeyringTransaction(transaction as never, { address: ME, toldAt: 0 });
  expect(Number(data.token?.amount) / 1e18).toBeCloseTo(Number(amount), 9);
});

it.each([
  { type: 'stake:withdraw', kind: 'unstake', isAwaited: true },
  { type: 'stake:claim', kind: 'stakingClaim', isAwaited: undefined },
])('shows unstaked coins as awaited until their claim: $type', ({ type, kind, isAwaited }) => {
  const asset = { fungible: true, type: 'tron:728126428/slip44:195', unit: 'TRX', amount: '50' } as const;
  const to = [{ address: ME, asset }];
  const transaction = { id: '1', chain: 'tron:728126428', status: 'confirmed', type, from: [], to };
  const item = mapKeyringTransaction({ ...transaction, fees: [] } as never, { address: ME, toldAt: 0 });
  expect(item.type).toBe(kind);
  expect(item.data.token).toMatchObject({ direction: 'in', symbol: 'TRX' });
  expect(item.data.token?.isAwaited).toBe(isAwaited);
});
