import type { WalletMoxelAnswers, WalletMoxelMethod } from '@nembra/keyring-records';
import { HandlerType } from '@nembra/moxel-utils';
import { type InternalAccount, type Json, ORIGIN_NEMBRA } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { handleMoxelRequest } from './walletMoxels';

type Method = (typeof WalletMoxelMethod)[keyof typeof WalletMoxelMethod] & keyof WalletMoxelAnswers;

/** Calls the Moxel that manages the account. */
export function askWalletMoxel<Name extends Method>(
  { metadata }: InternalAccount,
  method: Name,
  params: WalletMoxelAnswers[Name]['params'],
): Promise<WalletMoxelAnswers[Name]['answer']> {
  return handleMoxelRequest(EngineHolder.controllerMessenger, {
    moxelId: metadata.moxel?.id as string,
    origin: ORIGIN_NEMBRA,
    handler: HandlerType.OnClientRequest,
    request: { method, params: params as Json },
  }) as Promise<WalletMoxelAnswers[Name]['answer']>;
}
