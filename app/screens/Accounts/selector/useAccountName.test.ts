import { sampleAccount, sampleSolanaAccount } from '@nembra/test-kit';
import { expect, it, onTestFinished, vi } from 'vitest';
import { createStore } from '~/store/createStore';
import { SAMPLE_GROUP_ID, stateWithAssets, toAssetsState } from '~/test/assetsState';
import { runHook } from '~/test/runHook';
import { cacheENSName } from '~/util/address';
import { useAccountName } from './useAccountName';

it("shows the account's ENS name also while Solana is the active network", async () => {
  const preloadedState = structuredClone(stateWithAssets(toAssetsState([])));
  const { AccountsController, AccountTreeController } = preloadedState.engine.backgroundState;
  AccountsController!.internalAccounts.selectedAccount = sampleSolanaAccount.id;
  AccountTreeController!.accountTree.wallets['entropy:sample']!.groups[SAMPLE_GROUP_ID]!.metadata.name = 'Account 1';
  cacheENSName(sampleAccount.address, '0x1', 'alice.eth');
  const header = runHook(useAccountName, createStore({ preloadedState }));
  onTestFinished(header.stop);
  expect(await vi.waitFor(header.read)).toBe('alice.eth');
});
