import {
  BtcAccountType,
  BtcScope,
  type InternalAccount,
  SolAccountType,
  SolScope,
  TrxAccountType,
  TrxScope,
} from '@nembra/primitives';
import { createSampleAccount } from '@nembra/test-kit';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { BITCOIN_WALLET_MOXEL_ID, SOLANA_WALLET_MOXEL_ID, TRON_WALLET_MOXEL_ID } from '~/constants/preinstalledMoxels';
import { startWalletMoxels } from '~/test/startWalletMoxels';

let running: Awaited<ReturnType<typeof startWalletMoxels>>;
beforeAll(async () => {
  running = await startWalletMoxels();
});
afterAll(() => running?.stop());

it('links accounts of Solana, Bitcoin and Tron by their own signatures, without asking the user', async () => {
  const open = async (moxelId: string, type: InternalAccount['type'], scope: InternalAccount['scopes'][number]) => {
    const [account] = await running.open(moxelId).createAccounts(0, 0);
    const metadata = { keyring: { type: 'Moxel Keyring' }, moxel: { id: moxelId } };
    return createSampleAccount({ ...account, type, scopes: [scope], metadata });
  };
  const solana = await open(SOLANA_WALLET_MOXEL_ID, SolAccountType.DataAccount, SolScope.Mainnet);
  const others = [
    await open(BITCOIN_WALLET_MOXEL_ID, BtcAccountType.P2wpkh, BtcScope.Mainnet),
    await open(TRON_WALLET_MOXEL_ID, TrxAccountType.Eoa, TrxScope.Mainnet),
  ];
  const { RewardsController } = running.wallet.Engine.context;
  await RewardsController.optIn([solana]);
  expect(await RewardsController.linkAccountsToSubscriptionCandidate([solana, ...others])).toEqual(
    others.map((account) => ({ account, success: true })),
  );
  const { accounts } = await running.control.run('rewards', 'readMember', {});
  expect(accounts).toEqual([solana, ...others].map(({ scopes: [scope], address }) => `${scope}:${address}`));
  expect(running.user.asked).toEqual([]);
});
