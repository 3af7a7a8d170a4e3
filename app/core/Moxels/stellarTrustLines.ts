import type { ConfirmSendAnswer } from '@nembra/keyring-records';
import { HandlerType } from '@nembra/moxel-utils';
import { type CaipAssetType, ORIGIN_NEMBRA } from '@nembra/primitives';
import { STELLAR_WALLET_MOXEL_ID } from '~/constants/preinstalledMoxels';
import { EngineHolder } from '~/core/Engine/holder';
import { handleMoxelRequest } from './walletMoxels';

type TrustLine = { accountId: string; assetId: CaipAssetType };

/** Lets a Stellar account hold a token. The Moxel asks the user first. */
export const requestStellarChangeTrustOptAdd = (params: TrustLine): Promise<ConfirmSendAnswer> =>
  changeTrust({ ...params, action: 'add' });

/** Releases the coins that were reserved for the token. */
export const requestStellarChangeTrustOptDelete = (params: TrustLine): Promise<ConfirmSendAnswer> =>
  changeTrust({ ...params, action: 'delete' });

/** Returns the assets that a Stellar account may hold now, including those with no balance. */
export const fetchStellarAssets = (id: string): Promise<CaipAssetType[]> =>
  askStellar(HandlerType.OnKeyringRequest, 'keyring_listAccountAssets', { id });

const changeTrust = (params: TrustLine & { action: 'add' | 'delete' }): Promise<ConfirmSendAnswer> =>
  askStellar(HandlerType.OnClientRequest, 'changeTrustOpt', params);

function askStellar<Answer>(handler: HandlerType, method: string, params: Record<string, string>): Promise<Answer> {
  const request = { moxelId: STELLAR_WALLET_MOXEL_ID, origin: ORIGIN_NEMBRA, handler, request: { method, params } };
  return handleMoxelRequest(EngineHolder.controllerMessenger, request) as Promise<Answer>;
}
