import { getDefaultAccountTreeControllerState } from '@nembra/account-tree-controller';
import { sampleAccount, sampleSolanaAccount } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { ETH, stateWithAssets, toAssetsState } from '~/test/assetsState';
import { selectIconSeedAddress } from './accountTreeController';

it("gives the avatar of the user's account to its addresses on all networks, and to no other address", () => {
  const id = 'entropy:sample/0';
  const groups = {
    [id]: { id, accounts: [sampleAccount.id, sampleSolanaAccount.id], metadata: { name: 'Account 1' } },
  };
  const tree = {
    ...getDefaultAccountTreeControllerState(),
    accountTree: { wallets: { 'entropy:sample': { groups } } },
  };
  const state = stateWithAssets(toAssetsState([ETH]), { controllers: { AccountTreeController: tree } });
  const stranger = 'DeFBNaVhnpKkv1mG6vhCwQe3QzrGwMe1V5ust48PMQ9i';
  const seeds = [sampleAccount.address, sampleSolanaAccount.address, stranger].map((address) =>
    selectIconSeedAddress(address)(state),
  );
  expect(seeds).toEqual([sampleAccount.address, sampleAccount.address, stranger]);
});
