import { expect, it } from 'vitest';
import { createStore } from '~/store/createStore';
import type { RootState } from '~/store/types';
import { selectIsBackupAlertDue } from './selectIsBackupAlertDue';

const account = '0x00000000000000000000000000000000000000aa';
const coins = (amount: string) => ({
  AssetsController: { assetsBalance: { id: { 'eip155:1/slip44:60': { amount } } } },
});
const nft = (isCurrentlyOwned: boolean) => ({
  NftController: { allNfts: { [account]: { '0x1': [{ isCurrentlyOwned }] } } },
});
const deposit = (status: string) => ({
  TransactionController: {
    transactions: [{ type: 'batch', nestedTransactions: [{ type: 'moneyAccountDeposit' }], status }],
  },
});

it.each([
  { holds: 'nothing', states: {}, isDue: false },
  { holds: 'no coin any more', states: coins('0'), isDue: false },
  { holds: 'a coin', states: coins('0.1'), isDue: true },
  { holds: 'only an NFT', states: { ...coins('0'), ...nft(true) }, isDue: true },
  { holds: 'only an NFT that it has sold', states: nft(false), isDue: false },
  { holds: 'nothing but its deposit in the money account', states: deposit('confirmed'), isDue: true },
  { holds: 'nothing after a failed deposit', states: deposit('failed'), isDue: false },
])('reminds a wallet that holds $holds of its missing backup: $isDue', ({ states, isDue }) => {
  const state = createStore().getState();
  const user = { ...state.user, passwordSet: true, seedphraseBackedUp: false };
  const engine = { backgroundState: states } as unknown as RootState['engine'];
  expect(selectIsBackupAlertDue({ ...state, user, engine })).toBe(isDue);
});
