import type { WalletMoxelAnswers, WalletMoxelMethod } from '@nembra/keyring-records';
import { HandlerType } from '@nembra/moxel-utils';
import { type InternalAccount, type Json, ORIGIN_NEMBRA } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { handleMoxelRequest } from '~/core/Moxels';

type Method = (typeof WalletMoxelMethod)[keyof typeof WalletMoxelMethod] & keyof WalletMoxelAnswers;
type Params<Name extends Method> = WalletMoxelAnswers[Name]['params'];
type Answer<Name extends Method> = Promise<WalletMoxelAnswers[Name]['answer']>;

/** Whether the amount can be sent, while it is typed. */
export function validateAmountMultichain(
  account: InternalAccount,
  params: Omit<Params<'onAmountInput'>, 'accountId'> & { accountId?: string },
): Answer<'onAmountInput'> {
  return askWalletMoxel(account, 'onAmountInput', params as Params<'onAmountInput'>);
}

/** Hands the payment to the Moxel, which shows it and makes it once the user agrees. */
export function sendMultichainTransactionForReview(
  account: InternalAccount,
  params: Params<'confirmSend'>,
): Answer<'confirmSend'> {
  return askWalletMoxel(account, 'confirmSend', params);
}

/** Asks the Moxel that keeps the account. */
export function askWalletMoxel<Name extends Method>(
  { metadata }: InternalAccount,
  method: Name,
  params: Params<Name>,
): Answer<Name> {
  return handleMoxelRequest(EngineHolder.controllerMessenger, {
    moxelId: metadata.moxel?.id as string,
    origin: ORIGIN_NEMBRA,
    handler: HandlerType.OnClientRequest,
    request: { method, params: params as Json },
  }) as Answer<Name>;
}
