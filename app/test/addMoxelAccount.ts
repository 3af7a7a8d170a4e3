import { KeyringTypes } from '@nembra/keyring-controller';
import type { MoxelRpcRequest } from '@nembra/moxel-utils';
import { type CaipAssetType, type Json, SolAccountType, SolScope } from '@nembra/primitives';
import { vi } from 'vitest';
import { SOLANA_WALLET_MOXEL_ID } from '~/constants/preinstalledMoxels';
import { Engine } from '~/core/Engine';

export const SOL = `${SolScope.Mainnet}/slip44:501` as const;
export const SOLANA_ADDRESS = 'HAgk14JpMQLgt6rVgv7cBQFJWFto5Dqxi472uT3DKpqk';
const ID = '0a5eb1e0-1111-4111-8111-111111111111';

type Answers = Record<string, (params: Record<string, Json>) => unknown>;

/** Adds a Solana account with two assets to the selected group, and simulates the Moxel that manages it. */
export async function addMoxelAccount(answers: Answers = {}) {
  const { AccountsController, AssetsController, KeyringController, MoxelController } = Engine.context;
  const asked: { method: string; params: Json | undefined }[] = [];
  vi.spyOn(MoxelController, 'handleRequest').mockImplementation(async ({ moxelId, request }: MoxelRpcRequest) => {
    const { method, params } = request;
    if (moxelId !== SOLANA_WALLET_MOXEL_ID) throw new Error(`The test plays no Moxel "${moxelId}"`);
    asked.push({ method, params });
    if (!answers[method]) throw new Error(`The test has no answer to "${method}"`);
    return answers[method]((params ?? {}) as Record<string, Json>);
  });
  const phrase = KeyringController.state.keyrings.find(({ type }) => type === KeyringTypes.hd)!.metadata.id;
  const account = {
    id: ID,
    type: SolAccountType.DataAccount,
    address: SOLANA_ADDRESS,
    scopes: [SolScope.Mainnet],
    methods: ['signMessage', 'signTransaction'],
    options: { entropySource: phrase, index: 0, derivationPath: "m/44'/501'/0'/0'" },
  };
  await KeyringController.addNewKeyring('moxel', { moxelId: SOLANA_WALLET_MOXEL_ID, accounts: { [ID]: account } });
  const assetsBalance = { [ID]: { [SOL]: { amount: '2' } } as Record<CaipAssetType, { amount: string }> };
  await AssetsController.handleAssetsUpdate({ assetsBalance }, 'MoxelDataSource');
  return { account: AccountsController.getAccount(ID)!, asked };
}
