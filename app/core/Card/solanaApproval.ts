import type { PendingFunding } from '@nembra/card-controller';
import { wait } from '@nembra/controller-host';
import type { ConfirmSendAnswer } from '@nembra/keyring-records';
import { HandlerType } from '@nembra/moxel-utils';
import { type Json, ORIGIN_NEMBRA } from '@nembra/primitives';
import { SOLANA_WALLET_MOXEL_ID } from '~/constants/preinstalledMoxels';
import { SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import { handleMoxelRequest } from '~/core/Moxels';
import { AppLogger } from '~/util/logger';

type Outcome = { status: 'none' | 'pending' | 'confirmed' | 'failed' | 'expired'; transactionId?: string };
type Wish = Pick<PendingFunding, 'actionId' | 'owner' | 'caipChainId' | 'delegationContract'> & {
  token: string;
  amount: string;
};

/** Lets the account's Moxel ask the user. If it returns undefined, the outcome is unknown. */
export async function askForSolanaApproval(wish: Wish): Promise<ConfirmSendAnswer | undefined> {
  const { actionId: reference, owner, caipChainId, token, delegationContract: spender, amount } = wish;
  const assetId = `${caipChainId}/token:${token}`;
  try {
    return await askSolana('approveSpender', { accountId: getAccountId(owner), assetId, spender, amount, reference });
  } catch (error) {
    AppLogger.error(error, 'The Solana account did not say whether it approved the card');
    return undefined;
  }
}

/**
 * Resolves with the approval's transaction id once it is on chain, or with undefined if it never will be. Throws if
 * the Moxel cannot be asked.
 */
export async function awaitSolanaApproval(reference: string): Promise<string | undefined> {
  for (;;) {
    const { status, transactionId } = await askSolana<Outcome>('findApproval', { reference });
    if (status !== 'pending') return status === 'confirmed' ? transactionId : undefined;
    await wait(SECOND);
    // The card session has ended, or the wallet was replaced.
    if (EngineHolder.context.CardController.pendingFunding?.actionId !== reference) {
      throw new Error('The card is no longer signed in');
    }
  }
}

/** How much the spender may take now, in the token's smallest unit. */
export async function readSolanaAllowance(
  wish: Pick<Wish, 'owner' | 'caipChainId' | 'token' | 'delegationContract'>,
): Promise<bigint> {
  const { owner, caipChainId, token, delegationContract: spender } = wish;
  const params = { accountId: getAccountId(owner), assetId: `${caipChainId}/token:${token}`, spender };
  return BigInt(await askSolana<string>('readAllowance', params));
}

/** Signs the text that proves an address to the issuer. The Moxel signs no other text without asking the user. */
export async function signSolanaProof(owner: string, message: string): Promise<string> {
  const params = { accountId: getAccountId(owner), message };
  return (await askSolana<{ signature: string }>('signOwnershipProof', params)).signature;
}

function getAccountId(address: string): string {
  const account = EngineHolder.context.AccountsController.getAccountByAddress(address);
  if (!account) throw new Error('The wallet has no such account');
  return account.id;
}

const askSolana = <Answer>(method: string, params: Record<string, Json>) =>
  handleMoxelRequest(EngineHolder.controllerMessenger, {
    moxelId: SOLANA_WALLET_MOXEL_ID,
    origin: ORIGIN_NEMBRA,
    handler: HandlerType.OnClientRequest,
    request: { method, params },
  }) as Promise<Answer>;
