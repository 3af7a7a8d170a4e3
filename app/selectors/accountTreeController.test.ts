import { EthScope, TrxScope } from '@nembra/primitives';
import { expect, it } from 'vitest';
import type { RootState } from '~/store/types';
import { selectIconSeedOfAddress } from './accountTreeController';

it('draws the same picture for an account on every chain, and an own one for a stranger', () => {
  const accounts = {
    evm: { id: 'evm', address: '0x58a5', type: 'eip155:eoa', scopes: [EthScope.Eoa] },
    tron: { id: 'tron', address: 'TUJ2', type: 'tron:eoa', scopes: [TrxScope.Mainnet] },
  };
  const group = { id: 'wallet/0', accounts: ['evm', 'tron'], metadata: { name: 'Account 1' } };
  const wallets = { wallet: { id: 'wallet', metadata: { name: 'Wallet 1' }, groups: { [group.id]: group } } };
  const state = {
    engine: {
      backgroundState: {
        AccountTreeController: { accountTree: { wallets } },
        AccountsController: { internalAccounts: { accounts } },
      },
    },
  } as unknown as RootState;
  expect(['TUJ2', '0x58a5', 'TBke'].map((address) => selectIconSeedOfAddress(address)(state))).toEqual([
    '0x58a5',
    '0x58a5',
    'TBke',
  ]);
});
