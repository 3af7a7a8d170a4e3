import {
  CardApiError,
  type CardFundingToken,
  encodeErc20ApproveCalldata,
  type FundingApproval,
  isKnownApproval,
  type PendingFunding,
  readCardFeatureFlag,
  UNLIMITED_SPENDING_AMOUNT,
} from '@nembra/card-controller';
import type { ConfirmSendAnswer } from '@nembra/keyring-records';
import {
  type CaipChainId,
  formatTokenQuantity,
  type Hex,
  isSameAddress,
  isUserRejection,
  SolScope,
  toTokenMinimalUnit,
} from '@nembra/primitives';
import { TransactionType, WalletDevice } from '@nembra/transaction-controller';
import { decodeFunctionData, erc20Abi, formatUnits, stringToHex } from 'viem';
import { QXM_CARD } from '~/constants/notifications';
import { EngineHolder } from '~/core/Engine/holder';
import { ensureNetworkExists } from '~/core/Networks';
import { locale, strings } from '~/locales/i18n';
import { environmentKind } from '~/platform/build-settings';
import { flushPersistence } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import { addTransaction } from '~/util/transaction-controller';
import { awaitTransactionConfirmed } from './awaitTransactionConfirmed';
import { askForSolanaApproval, awaitSolanaApproval, signSolanaProof } from './solanaApproval';

/** The user has not approved it, so nothing has changed. */
export class UserCancelledError extends Error {
  override readonly name = 'UserCancelledError';
}

/** The account cannot approve it. The message is for people. */
export class ApprovalRefusedError extends Error {
  override readonly name = 'ApprovalRefusedError';
}

export type SpendingDelegation = {
  token: CardFundingToken;
  /** Whose tokens the card is to spend. */
  owner: string;
  /** In whole tokens, as it was typed: more decimals than the token has are refused. */
  amount: string;
  currency: string;
  /** The issuer's name for it. */
  network: string;
};

type Funding = Omit<PendingFunding, 'userId'>;
type Proof = Pick<FundingApproval, 'sigHash' | 'sigMessage' | 'token'>;

let isUnderWay = false;

/**
 * Lets the issuer spend exactly an amount of a token, and tells it so. Gives the hash of the approval. When the app ends in
 * between, `finishSpendingDelegation` does the rest. `onSent` runs once nothing is left for the user to do.
 */
export function submitSpendingDelegation(
  delegation: SpendingDelegation,
  { onSent }: { onSent?(): void } = {},
): Promise<string> {
  return alone(async () => {
    const { token, owner, amount, currency, network } = delegation;
    const { delegationContract, decimals, caipChainId } = token;
    if (!delegationContract || decimals === undefined) throw new Error('Missing token configuration');
    const isSolana = isOnSolana(caipChainId);
    const target = token.stagingTokenAddress || token.address;
    if (!target) throw new Error('Missing token address');
    if (!/\d/.test(amount)) throw new Error('Missing amount');
    // What people have is never for an issuer's tests, whatever the issuer calls it. The wallet knows no Solana for tests.
    const isStaging = !isSolana && Boolean(token.stagingTokenAddress) && environmentKind !== 'production';
    const flag = readCardFeatureFlag(EngineHolder.context.RemoteFeatureFlagController.state.remoteFeatureFlags);
    if (!isKnownApproval(flag, { chainId: caipChainId, spender: delegationContract, token: target, isStaging })) {
      throw new Error('The card issuer asks for an approval that nobody else knows');
    }

    const actionId = crypto.randomUUID();
    const shared = { actionId, owner, network, currency, caipChainId, decimals, delegationContract };
    const typed = formatUnits(toTokenMinimalUnit(amount, decimals), decimals);
    const pending: Funding = isSolana ? { ...shared, amount: typed } : shared;
    const approval = isSolana
      ? undefined
      : await prepareApproval({ token: target, spender: delegationContract, amount, decimals, caipChainId });
    const isTakenBack = toTokenMinimalUnit(amount, decimals) === 0n;
    const proof = await prove(pending).catch((error) => {
      // An issuer that does not answer must not keep what it may take. It hears of that later.
      // A device asks its owner for this signature too.
      if (!isTakenBack) throw toUserCancelled(error);
      return undefined;
    });
    const earlier = EngineHolder.context.CardController.pendingFunding;
    // On disk before anything can leave: after a kill the card still knows its approval.
    await keepPending(pending);
    try {
      if (approval) await askForApproval({ ...approval, owner: owner as Hex, actionId });
      else checkAnswer(await askForSolanaApproval({ ...shared, token: target, amount: typed }));
    } catch (error) {
      await keepPending(earlier);
      throw error;
    }
    onSent?.();
    return report(pending, proof);
  });
}

/** Completes an approval that the issuer has not heard of. Gives its hash, or nothing when there is none. */
export function finishSpendingDelegation(): Promise<string | undefined> {
  return alone(async () => {
    const pending = EngineHolder.context.CardController.pendingFunding;
    return pending && report(pending);
  });
}

/** Says in words which approval waits, for the chain or for the issuer to hear of it. Nothing while there is none. */
export function describeWaitingApproval(): string | undefined {
  const pending = EngineHolder.context.CardController.pendingFunding;
  if (!pending) return undefined;
  const { currency, decimals } = pending;
  const approved = readAmount(pending);
  const isUnlimited = Number(approved) >= Number(UNLIMITED_SPENDING_AMOUNT);
  const amount = isUnlimited
    ? strings('card.card_spending_limit.no_limit')
    : [approved && formatTokenQuantity(approved, locale, decimals), currency].filter(Boolean).join(' ');
  const state = isUnderWay ? 'under_way' : pending.isRefused ? 'refused' : 'unreported';
  return strings(`card.card_spending_limit.${state}`, { amount });
}

/** Whether exactly this has been approved, and the issuer does not know it yet: nothing more has to be asked of the user. */
export function isApprovalWaiting(delegation: SpendingDelegation): boolean {
  const pending = EngineHolder.context.CardController.pendingFunding;
  if (!pending || (['owner', 'network', 'currency'] as const).some((key) => pending[key] !== delegation[key]))
    return false;
  const approved = readAmount(pending);
  const toUnits = (amount: string) => toTokenMinimalUnit(amount, pending.decimals);
  return approved !== undefined && toUnits(approved) === toUnits(delegation.amount);
}

/** What a waiting approval allows, in whole tokens. Nothing while its transaction is not known. */
function readAmount(pending: PendingFunding): string | undefined {
  const data = pending.amount === undefined ? findApproval(pending)?.txParams.data : undefined;
  return pending.amount ?? (data && formatUnits(readApproval(data).value, pending.decimals));
}

type ApprovalRequest = { token: string; spender: string; amount: string; decimals: number; caipChainId: CaipChainId };
type PreparedApproval = { to: Hex; data: Hex; networkClientId: string };

/** An approval of exactly an amount in whole tokens. */
export async function prepareApproval(request: ApprovalRequest): Promise<PreparedApproval> {
  const { token, spender, amount, decimals, caipChainId } = request;
  const data = encodeErc20ApproveCalldata(spender as Hex, toTokenMinimalUnit(amount, decimals));
  const networkClientId = await ensureNetworkExists(caipChainId);
  // Wrong ones would allow a million times what was typed.
  const { AssetsContractController } = EngineHolder.context;
  if ((await AssetsContractController.getERC20TokenDecimals(token, networkClientId)) !== decimals) {
    throw new Error('The token has other decimals than the card says');
  }
  return { to: token as Hex, data, networkClientId };
}

/** Lets the user confirm an approval, and gives the id of its transaction once it is sent. */
export async function askForApproval({
  owner: from,
  actionId,
  to,
  data,
  networkClientId,
}: PreparedApproval & { owner: Hex; actionId?: string }): Promise<string> {
  try {
    const { result, transactionMeta } = await addTransaction(
      { from, to, data },
      {
        actionId,
        networkClientId,
        origin: QXM_CARD,
        isInternal: true,
        type: TransactionType.tokenMethodApprove,
        deviceConfirmedOn: WalletDevice.QX_MOBILE,
        requireApproval: true,
      },
    );
    await result;
    return transactionMeta.id;
  } catch (error) {
    throw toUserCancelled(error);
  }
}

const toUserCancelled = (error: unknown) =>
  isUserRejection(error) ? new UserCancelledError('The user has not approved it') : error;

async function alone<Result>(work: () => Promise<Result>): Promise<Result> {
  if (isUnderWay) throw new Error('A spending limit is being saved already');
  isUnderWay = true;
  try {
    return await work();
  } finally {
    isUnderWay = false;
  }
}

const isOnSolana = (caipChainId: CaipChainId) => caipChainId === SolScope.Mainnet;

function checkAnswer(answer: ConfirmSendAnswer | undefined): void {
  if (answer?.status === 'declined') throw new UserCancelledError('The user has not approved it');
  if (answer?.status === 'refused') throw new ApprovalRefusedError(answer.errors[0]?.message);
}

type Approved = { txHash: string; amount: string };

/** What stands on the chain. An approval that never will is forgotten. */
async function readApproved({ actionId, amount, decimals, delegationContract }: Funding): Promise<Approved> {
  // Its Moxel lets nobody change the amount.
  if (amount !== undefined) {
    const txHash = await awaitSolanaApproval(actionId);
    if (txHash) return { txHash, amount };
    await keepPending(undefined);
    throw new Error('The approval was not done');
  }
  const confirmed = await awaitTransactionConfirmed(findApproval({ actionId })?.id ?? '').catch(async (error) => {
    await keepPending(undefined);
    throw error;
  });
  // The user may have changed the amount while confirming it.
  const { spender, value } = readApproval(confirmed.txParams.data as Hex);
  if (!isSameAddress(spender, delegationContract)) {
    await keepPending(undefined);
    throw new Error('Somebody else was approved');
  }
  return { txHash: confirmed.hash as Hex, amount: formatUnits(value, decimals) };
}

const findApproval = ({ actionId }: Pick<Funding, 'actionId'>) =>
  EngineHolder.context.TransactionController.state.transactions.find((added) => added.actionId === actionId);

function readApproval(data: Hex): { spender: Hex; value: bigint } {
  const [spender, value] = decodeFunctionData({ abi: erc20Abi, data }).args as [Hex, bigint];
  return { spender, value };
}

async function report(pending: Funding, proof?: Proof): Promise<string> {
  const { owner: address, network, currency } = pending;
  const { txHash, amount } = await readApproved(pending);
  const { CardController } = EngineHolder.context;
  const send = async (given: Proof) =>
    CardController.approveFunding({ address, network, currency, amount, txHash, ...given });
  try {
    await send(proof ?? (await prove(pending))).catch(async (error) => {
      // A proof holds for minutes only, and a chain or a user may take longer.
      if (!proof || !isRefusal(error)) throw error;
      await send(await prove(pending));
    });
  } catch (error) {
    AppLogger.error(error, `Failed to complete ${isOnSolana(pending.caipChainId) ? 'Solana' : 'EVM'} delegation`);
    if (!isRefusal(error)) throw error;
    // An approval of nothing has taken back the one before, whatever the issuer says to it.
    if (Number(amount) > 0) {
      await keepPending({ ...pending, isRefused: true });
      throw error;
    }
  }
  await keepPending(undefined);
  return txHash;
}

/** Shows the issuer whose address it is. */
async function prove({
  owner,
  network,
  caipChainId,
}: Pick<PendingFunding, 'owner' | 'network' | 'caipChainId'>): Promise<Proof> {
  const { CardController, KeyringController } = EngineHolder.context;
  const { delegationToken: token, nonce } = await CardController.fetchDelegationChallenge({ network, address: owner });
  const sigMessage = CardController.generateCardDelegationSignatureMessage({
    network,
    address: owner,
    nonce,
    caipChainId,
  });
  const sigHash = await (isOnSolana(caipChainId)
    ? signSolanaProof(owner, sigMessage)
    : KeyringController.signPersonalMessage({ from: owner, data: stringToHex(sigMessage) }));
  return { sigHash, sigMessage, token };
}

async function keepPending(pending: Funding | undefined): Promise<void> {
  EngineHolder.context.CardController.setPendingFunding(pending);
  await flushPersistence('CardController');
}

/** Whether the issuer has said no to what it was told: neither to the session nor to the haste of the phone. */
const isRefusal = (error: unknown) =>
  error instanceof CardApiError &&
  error.statusCode >= 400 &&
  error.statusCode < 500 &&
  ![401, 408, 429].includes(error.statusCode);
