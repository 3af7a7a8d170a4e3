import type { ConfirmSendAnswer } from '@nembra/keyring-records';
import { HandlerType } from '@nembra/moxel-utils';
import { type CaipAssetType, type InternalAccount, ORIGIN_NEMBRA } from '@nembra/primitives';
import { TRON_WALLET_MOXEL_ID } from '~/constants/preinstalledMoxels';
import { EngineHolder } from '~/core/Engine/holder';
import { handleMoxelRequest } from './walletMoxels';

/** What staked coins give besides votes. */
export type TronResource = 'energy' | 'bandwidth';
/** Whether the stake has also voted. Without its vote it earns nothing. */
export type TrxStakeAnswer = ConfirmSendAnswer & { hasVoted?: boolean };

/** `errors` are texts for the user. There are none if the user has refused. */
export type TrxClaimAnswer = { valid: boolean; errors?: string[] };

/**
 * Stakes coins and casts the votes that are still unused. The Moxel asks the user for each of the two. Amounts are in
 * whole coins.
 */
export const stakeTrx = (params: {
  accountId: string;
  amount: string;
  resource: TronResource;
  witness: string;
}): Promise<TrxStakeAnswer> => askTron('stakeTrx', params);

/** Casts the votes that are still unused; the others stay where they are. */
export const voteTrx = (params: { accountId: string; witness: string }): Promise<ConfirmSendAnswer> =>
  askTron('voteTrx', params);

/** Whether a part of the stake has not voted, and so earns nothing. */
export const lacksTrxVotes = async (accountId: string): Promise<boolean> =>
  (await askTron<{ lacksVotes: boolean }>('lacksVotes', { accountId })).lacksVotes;

/** The coins can be claimed after 14 days. */
export const unstakeTrx = (params: { accountId: string; amount: string }): Promise<ConfirmSendAnswer> =>
  askTron('unstakeTrx', params);

export const claimUnstakedTrx = async (
  { id }: Pick<InternalAccount, 'id'>,
  { fromAccountId = id, assetId }: { fromAccountId?: string; assetId: CaipAssetType },
): Promise<TrxClaimAnswer> => toClaimAnswer(await askTron('claimUnstakedTrx', { accountId: fromAccountId, assetId }));

export const claimTrxRewards = async (accountId: string): Promise<TrxClaimAnswer> =>
  toClaimAnswer(await askTron('claimTrxRewards', { accountId }));

/** Converts the answer to the form that the screen shows. */
export function toClaimAnswer(answer: ConfirmSendAnswer): TrxClaimAnswer {
  if (answer.status === 'submitted') return { valid: true };
  return { valid: false, errors: answer.status === 'refused' ? answer.errors.map(({ message }) => message) : [] };
}

function askTron<Answer = ConfirmSendAnswer>(method: string, params: Record<string, string>): Promise<Answer> {
  const request = {
    moxelId: TRON_WALLET_MOXEL_ID,
    origin: ORIGIN_NEMBRA,
    handler: HandlerType.OnClientRequest,
    request: { method, params },
  };
  return handleMoxelRequest(EngineHolder.controllerMessenger, request) as Promise<Answer>;
}
