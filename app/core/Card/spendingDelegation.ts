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
import { QXM_CARD } from '~/constants/origins';
import { EngineHolder } from '~/core/Engine/holder';
import { ensureNetworkExists } from '~/core/Networks';
import { locale, strings } from '~/locales/i18n';
import { environmentKind } from '~/platform/build-settings';
import { flushPersistence } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import { isMoneyAccountEntry } from '~/util/money';
import { addTransaction } from '~/util/transaction-controller';
import { awaitTransactionConfirmed } from './awaitTransactionConfirmed';
import { askForSolanaApproval, awaitSolanaApproval, readSolanaAllowance, signSolanaProof } from './solanaApproval';

/** The user refused the approval, so nothing has changed. */
export class UserCancelledError extends Error {
  override readonly name = 'UserCancelledError';
}

/** The account cannot make this approval. The message is shown to the user. */
export class ApprovalRefusedError extends Error {
  override readonly name = 'ApprovalRefusedError';
}

export type SpendingDelegation = {
  token: CardFundingToken;
  /** The account whose tokens the card may spend. */
  owner: string;
  /** In whole tokens, as the user typed it. More decimals than the token has are refused. */
  amount: string;
  currency: string;
  /** The issuer's name for the network. */
  network: string;
};

export type ApprovalSteps = {
  /** The user is about to be asked for the approval. */
  onAsk?(): void;
  /** The approval is sent, and the user has nothing left to do. */
  onSent?(): void;
};

type Funding = Omit<PendingFunding, 'userId'>;
type Proof = Pick<FundingApproval, 'sigHash' | 'sigMessage' | 'token'>;

let isUnderWay = false;

/**
 * Lets the issuer spend exactly this amount of a token, and reports it there. Resolves with the hash of the approval.
 * If the app is killed in between, `finishSpendingDelegation` completes it.
 */
export function submitSpendingDelegation(
  delegation: SpendingDelegation,
  { onAsk, onSent }: ApprovalSteps = {},
): Promise<string> {
  return alone(async () => {
    const { token, owner, amount, currency, network } = delegation;
    const { delegationContract, decimals, caipChainId } = token;
    if (!delegationContract || decimals === undefined) throw new Error('Missing token configuration');
    const isSolana = isOnSolana(caipChainId);
    const target = token.stagingTokenAddress || token.address;
    if (!target) throw new Error('Missing token address');
    if (!/\d/.test(amount)) throw new Error('Missing amount');
    // A production build never uses the issuer's staging token, whatever the issuer says. For Solana the wallet has no
    // test network.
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
      // If the allowance is being revoked, an issuer that does not answer must not stop that; it gets the proof later.
      // With a hardware wallet, the user can also refuse this signature.
      if (!isTakenBack) throw toUserCancelled(error);
      return undefined;
    });
    const earlier = EngineHolder.context.CardController.pendingFunding;
    try {
      // Stored before anything is sent, so that the approval is still known after the app was killed.
      await keepPending({ ...pending, earlier });
      onAsk?.();
      if (approval) await askForApproval({ ...approval, owner: owner as Hex, actionId });
      else checkAnswer(await askForSolanaApproval({ ...shared, token: target, amount: typed }));
    } catch (error) {
      await keepPending(earlier).catch(reportUnstored);
      throw error;
    }
    onSent?.();
    return report({ ...pending, earlier }, proof);
  });
}

/**
 * Reports the approvals that the issuer does not know yet. Resolves with the hash of the last one, or with undefined
 * if there is none.
 */
export function finishSpendingDelegation(): Promise<string | undefined> {
  const { CardController } = EngineHolder.context;
  return alone(async () => {
    let txHash: string | undefined;
    for (let pending = CardController.pendingFunding; pending; pending = CardController.pendingFunding) {
      const { actionId } = pending;
      txHash = await report(pending).catch((error) => {
        const next = CardController.pendingFunding;
        // An approval that was not done makes way for the one before it.
        if (!next || next.actionId === actionId) throw error;
        return undefined;
      });
    }
    return txHash;
  });
}

/**
 * Describes the approval that is still unconfirmed or unreported to the issuer. Returns undefined if there is none. What
 * the user can do about it depends on whether the text stands on the limit's own page.
 */
export function describeWaitingApproval({ isOnLimitPage = false } = {}): string | undefined {
  const pending = EngineHolder.context.CardController.pendingFunding;
  if (!pending) return undefined;
  const amount = describeApproved(pending);
  if (isUnderWay) return strings('card.card_spending_limit.under_way', { amount });
  const state = pending.isRefused ? 'refused' : 'unreported';
  return isOnLimitPage
    ? strings(`card.card_spending_limit.${state}`, { amount })
    : strings(`card.card_spending_limit.${state}_elsewhere`, { amount });
}

function describeApproved(pending: PendingFunding): string {
  const { caipChainId, currency, decimals } = pending;
  // Users do not know the token of the money account's shares.
  if (isMoneyAccountEntry({ caipChainId, symbol: currency })) return strings('card.money_account');
  const approved = readAmount(pending);
  if (Number(approved) >= Number(UNLIMITED_SPENDING_AMOUNT)) return strings('card.card_spending_limit.no_limit');
  return [approved && formatTokenQuantity(approved, locale, decimals), currency].filter(Boolean).join(' ');
}

/** Describes the approval that waits for the chain, or for the issuer's first answer. Undefined if there is none. */
export const describeApprovalUnderWay = (): string | undefined => (isUnderWay ? describeWaitingApproval() : undefined);

/** What the card may take of a token now, in its smallest unit, as the chain says. Another phone may have changed it. */
export async function readAllowance({ token, owner }: Pick<SpendingDelegation, 'token' | 'owner'>): Promise<bigint> {
  const { caipChainId, delegationContract } = token;
  if (!delegationContract) return 0n;
  const address = token.stagingTokenAddress || token.address;
  if (isOnSolana(caipChainId)) return readSolanaAllowance({ owner, caipChainId, token: address, delegationContract });
  const networkClientId = await ensureNetworkExists(caipChainId);
  const { AssetsContractController, NetworkController } = EngineHolder.context;
  // Otherwise an answer for an earlier block may come from the cache.
  await NetworkController.getNetworkClientById(networkClientId).blockTracker.checkForLatestBlock();
  return AssetsContractController.getERC20Allowance(address, owner, delegationContract, networkClientId);
}

/** The amount of a pending approval, in whole tokens. Undefined while its transaction is unknown. */
function readAmount(pending: PendingFunding): string | undefined {
  const data = pending.amount === undefined ? findApproval(pending)?.txParams.data : undefined;
  return pending.amount ?? (data && formatUnits(readApproval(data).value, pending.decimals));
}

type ApprovalRequest = { token: string; spender: string; amount: string; decimals: number; caipChainId: CaipChainId };
type PreparedApproval = { to: Hex; data: Hex; networkClientId: string };

/** Prepares an approval of exactly `amount` whole tokens. */
export async function prepareApproval(request: ApprovalRequest): Promise<PreparedApproval> {
  const { token, spender, amount, decimals, caipChainId } = request;
  const data = encodeErc20ApproveCalldata(spender as Hex, toTokenMinimalUnit(amount, decimals));
  const networkClientId = await ensureNetworkExists(caipChainId);
  // With wrong decimals the approval could allow a million times the typed amount.
  const { AssetsContractController } = EngineHolder.context;
  if ((await AssetsContractController.getERC20TokenDecimals(token, networkClientId)) !== decimals) {
    throw new Error('The token has other decimals than the card says');
  }
  return { to: token as Hex, data, networkClientId };
}

/** Asks the user to confirm an approval. Resolves with the transaction's id once it is sent. */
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

/** Reads the approval from the chain. An approval that has failed is forgotten. */
async function readApproved({ actionId, amount, decimals, delegationContract, earlier }: Funding): Promise<Approved> {
  // A Solana approval has its amount here, because the Moxel does not let the user change it.
  if (amount !== undefined) {
    const txHash = await awaitSolanaApproval(actionId);
    if (txHash) return { txHash, amount };
    await keepPending(earlier);
    throw new Error('The approval was not done');
  }
  const confirmed = await awaitTransactionConfirmed(findApproval({ actionId })?.id ?? '').catch(async (error) => {
    await keepPending(earlier);
    throw error;
  });
  // The user may have changed the amount while confirming it.
  const { spender, value } = readApproval(confirmed.txParams.data as Hex);
  if (!isSameAddress(spender, delegationContract)) {
    await keepPending(earlier);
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

async function report(approval: Funding, proof?: Proof): Promise<string> {
  const { owner: address, network, currency, caipChainId } = approval;
  const { txHash, amount } = await readApproved(approval);
  const { CardController } = EngineHolder.context;
  CardController.noteAllowance({ walletAddress: address, symbol: currency, chainId: caipChainId }, amount);
  const earlier = findUnreplaced(approval);
  const pending = { ...approval, earlier };
  const send = async (given: Proof) =>
    CardController.approveFunding({ address, network, currency, amount, txHash, ...given });
  try {
    await send(proof ?? (await prove(pending))).catch(async (error) => {
      // A proof is valid for some minutes only, and the chain or the user may take longer.
      if (!proof || !isRefusal(error)) throw error;
      await send(await prove(pending));
    });
  } catch (error) {
    AppLogger.error(error, `Failed to complete ${isOnSolana(pending.caipChainId) ? 'Solana' : 'EVM'} delegation`);
    // The approval already holds on the chain, and the issuer may know of it, so the shown limit is no longer true.
    CardController.invalidateFetch();
    void CardController.fetchCardHomeData({ force: true });
    if (!isRefusal(error)) {
      // After a sign-out there is nothing left to keep.
      if (CardController.pendingFunding?.actionId === pending.actionId) CardController.setPendingFunding(pending);
      throw error;
    }
    // An approval of zero has revoked the earlier one on chain, even if the issuer refuses this report.
    if (Number(amount) > 0) {
      await keepPending({ ...pending, isRefused: true });
      throw error;
    }
  }
  // The issuer has accepted the approval, so the limit is valid whatever the disk does.
  await keepPending(earlier).catch(reportUnstored);
  return txHash;
}

/** The approval before a confirmed one, if it still holds on chain and the issuer can still accept it. */
function findUnreplaced({ earlier, ...confirmed }: Funding): PendingFunding | undefined {
  return earlier && !earlier.isRefused && !isForSameToken(earlier, confirmed) ? earlier : undefined;
}

type Funded = Pick<PendingFunding, 'owner' | 'network' | 'currency'>;

/** Whether two approvals allow the same tokens to be spent, so that the later one replaces the earlier one on chain. */
export const isForSameToken = (one: Funded, other: Funded): boolean =>
  (['owner', 'network', 'currency'] as const).every((key) => one[key] === other[key]);

/** Proves to the issuer that the address belongs to the user. */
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

const reportUnstored = (error: unknown) => AppLogger.error(error, 'A change of the waiting approval was not stored');

/** Whether the issuer refused the report itself. An ended session, a time-out or a rate limit is no refusal. */
const isRefusal = (error: unknown) =>
  error instanceof CardApiError &&
  error.statusCode >= 400 &&
  error.statusCode < 500 &&
  ![401, 408, 429].includes(error.statusCode);
