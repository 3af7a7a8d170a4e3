/*
 * Hands transactions to the wallet for confirmation and follows them to a hash, a receipt or a
 * proof of transfer. Token payments and staking both go through one submit function, which a
 * caller can replace by another with the same signature. Within a submission the order matters:
 * the details and the caller's record are stored before the wallet's result is awaited, so a
 * payment that cannot be recorded is withdrawn while its request is still open. Errors are
 * normalised on the way out, so a rejection or a lack of gas has the same code for each flow.
 */
import { wait } from '@nembra/controller-host';
import type { NetworkClientId, Provider } from '@nembra/network-controller';
import { type Hex, ORIGIN_NEMBRA, providerErrors } from '@nembra/primitives';
import {
  type AddTransactionOptions,
  type TransactionMeta,
  type TransactionParams,
  TransactionType,
  WalletDevice,
} from '@nembra/transaction-controller';
import { isHash, type VornPublicConfig } from '@nembra/vorn-protocol';
import { EngineHolder } from '~/core/Engine/holder';
import { addTransaction, noteTransferInformation } from '../../transaction-controller';
import { createVornReturnToSourceActionId, type VornReturnToSourceStage } from '../confirmation-navigation';
import {
  buildVornApproveTransaction,
  buildVornStakeTransaction,
  buildVornTokenTransferTransaction,
  requirePositive,
} from './buildTransactions';
import {
  normalizeVornPaymentError,
  VornPaymentError,
  VornTransactionFailedError,
  VornTransactionPendingError,
} from './errors';
import { readVornTokenState } from './readChain';
import { getVornTransactionReceipt, getVornTransferProofFromReceipt, type VornTransferProof } from './receipts';
import { tellHash, type WaitOptions, waitForSuccessfulVornTransaction } from './tracking';

/**
 * Stored with the wallet's transaction. `payment` names the record that it pays, so that it can be found after a
 * restart.
 */
export type VornTransferInformation = {
  /**
   * `stakeVornWithApproval` puts the raw amount here as decimal text: 1500n becomes '1500', and
   * `decimals` is needed to display it.
   */
  amount: string;
  contractAddress: string;
  decimals: number;
  symbol: string;
  payment?: { recordId: string; assetId: string; position: number; count: number };
  /** The step that the confirmation describes. */
  step?: VornEarningStep;
  /** The amount that the wallet receives in return. */
  received?: { amount: string; decimals: number; symbol: string };
};

/**
 * One list provides both the values at run time and the type below, so a new step is added here
 * and nowhere else.
 */
export const VORN_EARNING_STEPS = [
  'buy',
  'sell',
  'stake',
  'unstake',
  'claim-reward',
  'exit',
  'compound',
  'enable',
  'disable',
  'redeem',
  'take-out',
  'advance',
  'claim-fee',
] as const;
export type VornEarningStep = (typeof VORN_EARNING_STEPS)[number];

type SubmitOptions = { actionStage?: VornReturnToSourceStage; waitForReceipt?: boolean } & Pick<
  AddTransactionOptions,
  'lookAgain'
> &
  Pick<WaitOptions, 'isPaused'>;
type OnTransactionAdded = (transaction: TransactionMeta) => Promise<void> | void;
type OnTransactionHash = (hash: Hex) => Promise<void> | void;

type TokenTransfer = {
  token: Hex;
  owner: Hex;
  recipient: Hex;
  amountRaw: bigint;
  chainId: Hex;
  networkClientId: NetworkClientId;
  provider: Provider;
  transferInformation?: VornTransferInformation;
  onTransactionAdded?: OnTransactionAdded;
  onTransactionHash?: OnTransactionHash;
  options?: SubmitOptions;
};

/**
 * If no receipt turns up, the pauses alone take 30 seconds, and the lookups add their own time.
 */
const PROOF_TRIES = 30;
const PROOF_PAUSE_MS = 1000;

/** Asks the user to confirm a transaction, and waits for its end. Returns the hash of the transaction on the chain. */
export async function submitVornTransaction(
  params: TransactionParams,
  type: TransactionType,
  networkClientId: NetworkClientId,
  provider: Provider,
  transferInformation?: VornTransferInformation,
  onTransactionAdded?: OnTransactionAdded,
  onTransactionHash?: OnTransactionHash,
  { actionStage, waitForReceipt = true, isPaused, lookAgain }: SubmitOptions = {},
): Promise<Hex> {
  try {
    // The call gives the stored transaction first and a separate promise for its hash, which
    // leaves room to record the payment in between.
    const { transactionMeta, result } = await addTransaction(params, {
      actionId: createVornReturnToSourceActionId(actionStage),
      deviceConfirmedOn: WalletDevice.QX_MOBILE,
      lookAgain,
      networkClientId,
      origin: ORIGIN_NEMBRA,
      isInternal: true,
      type,
    });
    if (transferInformation) noteTransferInformation(transactionMeta.id, transferInformation);
    await withdrawOnFailure(transactionMeta.id, () => onTransactionAdded?.(transactionMeta));
    const hash = requireHash(await result);
    // The caller gets the hash as soon as the wallet has it. Whether the transaction succeeds is
    // then not checked here.
    if (!waitForReceipt) {
      await tellHash(hash, onTransactionHash);
      return hash;
    }
    // The result of the wait is returned and not the first `hash`, so later lookups must use the
    // returned value.
    return requireHash(
      await waitForSuccessfulVornTransaction(transactionMeta.id, provider, hash, { onTransactionHash, isPaused }),
    );
  } catch (error) {
    // This also covers errors from the callbacks. An error that is neither a rejection nor a lack
    // of gas keeps its class, so callers can still tell a failed transaction from a pending one.
    throw normalizeVornPaymentError(error);
  }
}

/**
 * Pays with a token and returns the proof of the transfer. A `VornTransactionPendingError` is not a failure: the
 * payment may still arrive.
 */
export async function submitVornTokenTransfer(
  {
    token,
    owner,
    recipient,
    amountRaw,
    chainId,
    networkClientId,
    provider,
    transferInformation,
    onTransactionAdded,
    onTransactionHash,
    options = {},
  }: TokenTransfer,
  submit = submitVornTransaction,
): Promise<VornTransferProof> {
  // Submission stays outside the `try` below, so its errors reach the caller unchanged and do not
  // turn into a pending payment.
  const hash = await submit(
    buildVornTokenTransferTransaction(token, owner, recipient, amountRaw, chainId),
    TransactionType.tokenMethodTransfer,
    networkClientId,
    provider,
    transferInformation,
    onTransactionAdded,
    onTransactionHash,
    options,
  );
  // A caller that does not wait for the receipt gets a single look without a pause, and usually
  // has to expect the pending error.
  const tries = options.waitForReceipt === false ? 1 : PROOF_TRIES;
  try {
    for (let attempt = 0; attempt < tries; attempt++) {
      const receipt = await getVornTransactionReceipt(provider, hash, chainId);
      // The first receipt ends the loop, either with a proof or with an error that the `catch`
      // below sorts.
      if (receipt) return getVornTransferProofFromReceipt(receipt, token, owner, recipient, amountRaw, hash);
      if (tries > 1) await wait(PROOF_PAUSE_MS);
    }
  } catch (error) {
    // Only a failed transaction is a certain failure. A node error, an unreadable receipt or a
    // missing transfer ends the tries at once and is reported as pending, because the payment has
    // been sent and may have arrived.
    if (error instanceof VornTransactionFailedError) throw error;
  }
  throw new VornTransactionPendingError(hash);
}

/** Stakes VORN. If the allowance is too low, it first asks the user to approve exactly the amount. */
export async function stakeVornWithApproval(
  {
    config,
    owner,
    amountRaw,
    networkClientId,
    provider,
    onStage,
    assertCanContinue,
  }: {
    config: VornPublicConfig;
    owner: Hex;
    amountRaw: bigint;
    networkClientId: NetworkClientId;
    provider: Provider;
    onStage?: (stage: 'approval' | 'stake') => void;
    assertCanContinue?: () => void;
  },
  submit = submitVornTransaction,
): Promise<{ approvalHash?: Hex; stakeHash: Hex }> {
  requirePositive(amountRaw);
  // The check is repeated before each request to the user, because the wallet or session can
  // change during the awaits in between. It stops the flow by throwing.
  assertCanContinue?.();
  const { balanceRaw, allowanceRaw } = await readVornTokenState(provider, config, owner);
  if (amountRaw > balanceRaw) throw new Error('Insufficient VORN balance');
  const { vornToken: contractAddress, vornDecimals: decimals } = config;
  const information = { amount: String(amountRaw), contractAddress, decimals, symbol: 'VORN' };

  let approvalHash: Hex | undefined;
  // An allowance equal to the amount is enough. For a stake of 100n, an allowance of 99n leads to
  // an approval of 100n and not of the missing 1n, since an ERC-20 approval replaces the old
  // allowance.
  if (allowanceRaw < amountRaw) {
    assertCanContinue?.();
    onStage?.('approval');
    const approval = buildVornApproveTransaction(config, owner, amountRaw);
    // No options are passed, so the default submission waits for the receipt. The allowance read
    // afterwards depends on that: before the approval is mined, the node would still give the old
    // value.
    approvalHash = await submit(approval, TransactionType.tokenMethodApprove, networkClientId, provider, information);
    // The user can change the allowance on the confirmation screen.
    const allowed = await readVornTokenState(provider, config, owner);
    if (allowed.allowanceRaw < amountRaw) throw new VornPaymentError('INSUFFICIENT_ALLOWANCE');
  }
  assertCanContinue?.();
  onStage?.('stake');
  const stake = buildVornStakeTransaction(config, owner, amountRaw);
  const stakeHash = await submit(stake, TransactionType.contractInteraction, networkClientId, provider, {
    ...information,
    step: 'stake',
  });
  // The key is left out if no approval was needed, so its presence shows that one was made.
  return { ...(approvalHash && { approvalHash }), stakeHash };
}

/**
 * Rejects the approval request if the payment cannot be recorded: otherwise the user could pay without a trace of the
 * payment.
 */
async function withdrawOnFailure(id: string, note: () => Promise<void> | void): Promise<void> {
  try {
    await note();
  } catch (error) {
    const { ApprovalController } = EngineHolder.context;
    // The user may have decided in the meantime, and then there is no open request left to reject.
    // The original error is passed on in both cases.
    if (ApprovalController.hasRequest({ id }))
      ApprovalController.rejectRequest(id, providerErrors.userRejectedRequest());
    throw error;
  }
}

function requireHash(hash: string): Hex {
  // An empty or malformed hash does not prove that nothing was sent, so `isVornPaymentUnsent`
  // leaves this code out of the certain failures.
  if (isHash(hash)) return hash;
  throw new VornPaymentError('MISSING_TRANSACTION_HASH', 'The wallet did not return a payment transaction hash');
}
