import { expect, it } from 'vitest';
import { mapKeyringTransaction } from './mapKeyringTransaction';

const ME = 'GME';

it.each([
  { chain: 'stellar:pubnet', type: 'token:approve', told: 'assetActivation' },
  { chain: 'stellar:pubnet', type: 'token:disapprove', told: 'assetDeactivation' },
  // There it lets somebody else spend the token.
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
