import { toHex } from '@nembra/primitives';
import {
  isFinalStatus,
  type TransactionMeta,
  TransactionStatus,
  TransactionType,
} from '@nembra/transaction-controller';
import {
  buildVornPrivateClaimTypedData,
  getVornPrivateClaimSalt,
  getVornPrivatePointsScopeKey,
  isFinalVornStatus,
  VornPrivateClaimStatus as Status,
  VornApiError,
  type VornPrivateClaim,
  verifyPrivateClaimDigest,
} from '@nembra/vorn-protocol';
import { requireVornNetworkClient } from '~/core/VornNetwork';
import { type VornWalletContext, VornWalletStore, type VornWalletWatch } from '~/core/VornWallet';
import {
  isPast,
  isVornAppForeground,
  isVornRefusal,
  requireDue,
  retrySync,
  signVornTypedData,
} from '~/core/VornWorkflows';
import {
  attachPrivateClaimFee,
  cancelPrivateClaim,
  loadPrivateClaim,
  quotePrivateClaim,
  readPrivateClaim,
  signPrivateClaim,
  storePrivateClaim,
  type VornPrivateClaimRecovery,
} from '~/util/vorn/earning';
import {
  getTrackedTransaction,
  isFailedVornTransactionStatus,
  isVornPaymentUnsent,
  submitVornTransaction,
  VornPaymentError,
  VornTransactionPendingError,
  VornWalletContextChangedError,
  waitForSuccessfulVornTransaction,
} from '~/util/vorn/transactions';
import { describeStep, toShownError } from './outcome';

export type VornPrivateClaimsState = {
  /** The claim that is in progress, or has just ended. */
  claim?: VornPrivateClaim;
  /** Until this is true, an earlier claim may still be open, and no new one is begun. */
  isLoaded: boolean;
  action?: 'quote' | 'confirm' | 'cancel' | 'refresh';
  /** Whether the fee was sent, or may be about to be. */
  isFeeSent: boolean;
  /** Whether the fee is paid, but the programme does not accept it for this claim. */
  isFeeRefused: boolean;
  error?: Error;
};

/** If `isMined`, no speed-up or cancellation can change the hash any more. */
type Fee = { hash: string; isMined: boolean };

const POLL_MS = 5_000;
const NO_CLAIM = { claim: undefined, isFeeSent: false, isFeeRefused: false };

/** Converts private points to VORN: the user signs the terms and pays a fee, and the programme sends the VORN. */
export class VornPrivateClaims extends VornWalletStore<VornPrivateClaimsState> {
  #poll: ReturnType<typeof setTimeout> | undefined;
  #refresh: Promise<void> | undefined;

  constructor(context: VornWalletContext, watch: VornWalletWatch) {
    super(context, watch, { isLoaded: false, ...NO_CLAIM });
  }

  quote = (amountUWad: string): Promise<void> =>
    this.#run('quote', async () => {
      const begun = await this.#takeUp();
      // An unsigned quote is not binding, so it can be replaced by one for another amount.
      const isReplaceable = begun?.status === Status.Quoted && begun.amountUWad !== amountUWad;
      if (begun && !isFinalVornStatus(begun.status) && !isReplaceable) return;
      const recovery = { requestId: crypto.randomUUID(), amountUWad };
      await this.#store(recovery);
      await this.#ask(recovery);
    });

  /** Signs the shown terms and pays the fee. If an earlier attempt got part of the way, continues there. */
  confirm = (): Promise<void> =>
    this.#run('confirm', async () => {
      const { claim } = this.state;
      const recovery = await this.#read();
      if (!claim || !recovery || recovery.requestId !== claim.requestId) throw new VornTransactionPendingError();
      // The claim may have ended since it was shown, and would no longer accept a fee.
      const current = await readPrivateClaim(this.context.config, this.#claimContext, claim);
      this.#verify(current);
      this.set({ claim: current });
      const signed = current.status === Status.Quoted ? await this.#sign(current) : current;
      if (signed.status === Status.Signed) await this.#pay(signed, recovery);
    });

  /**
   * Cancels the claim and releases its points. If the fee was sent, this fails unless the programme refuses that fee.
   */
  cancel = (): Promise<void> =>
    this.#run('cancel', async () => {
      const { claim } = this.state;
      const recovery = await this.#read();
      const fee = recovery && (await this.#findFee(recovery));
      if (fee && !(claim && (await this.#isRefused(claim, fee)))) throw new VornTransactionPendingError(fee.hash);
      if (claim && !isFinalVornStatus(claim.status)) {
        const { config } = this.context;
        await cancelPrivateClaim(config, this.#claimContext, claim);
      }
      await this.#store(undefined);
      this.set(NO_CLAIM);
    });

  /** Removes a claim that has ended, so that another one can be made. */
  forget = (): Promise<void> =>
    this.#run('cancel', async () => {
      const recovery = await this.#read();
      const fee = recovery && (await this.#findFee(recovery));
      // A pending fee can still be cancelled, and would no longer be visible.
      if (fee && !fee.isMined) throw new VornTransactionPendingError(fee.hash);
      await this.#store(undefined);
      this.set(NO_CLAIM);
    });

  /** Resumes a claim that an earlier run has begun. Signs and pays nothing. */
  load = (): Promise<void> => {
    this.#refresh ??= this.#run('refresh', async () => {
      await this.#takeUp();
    }).finally(() => {
      this.#refresh = undefined;
    });
    return this.#refresh;
  };

  async #takeUp(): Promise<VornPrivateClaim | undefined> {
    const recovery = await this.#read();
    if (!recovery) {
      const { claim: shown } = this.state;
      // The shown claim belongs to an earlier period, and cannot be continued in this one.
      if (shown && shown.epoch !== this.context.config.pointsEpoch) this.set(NO_CLAIM);
      return undefined;
    }
    const claim = await this.#ask(recovery);
    const fee = await this.#findFee(recovery);
    this.set({ isFeeSent: fee !== undefined || claim.feeTxHash !== undefined });
    // The fee is reported only once it is mined: if it were sped up after the report, the programme would wait for the
    // old hash forever.
    if (claim.status === Status.Signed && fee?.isMined) await this.#attach(claim, fee.hash);
    else if (isFinalVornStatus(claim.status) && !fee) await this.#store(undefined);
    else if (claim.status === Status.Completed) await this.#store(undefined);
    return claim;
  }

  /**
   * Requests a new claim, or the current state of an existing one. An answer that does not match the request is not
   * shown.
   */
  async #ask(recovery: VornPrivateClaimRecovery): Promise<VornPrivateClaim> {
    const { requestId, amountUWad } = recovery;
    try {
      const { config } = this.context;
      const claim = await retrySync(
        () => quotePrivateClaim(config, this.#claimContext, amountUWad, requestId),
        this.assertCurrent,
      );
      this.assertCurrent();
      this.#verify(claim);
      this.set({ claim });
      return claim;
    } catch (error) {
      // Nothing was paid, and another request would get the same answer.
      const isHopeless = isVornRefusal(error) || (error as VornApiError).errorCode === 'PRIVATE_CLAIM_CHANGED';
      if (isHopeless && !recovery.feeTxHash && !recovery.feeTransactionId) {
        await this.#store(undefined);
        this.set(NO_CLAIM);
      }
      throw error;
    }
  }

  #verify(claim: VornPrivateClaim): void {
    verifyPrivateClaimDigest(claim, getVornPrivateClaimSalt(this.context.config));
  }

  async #sign(claim: VornPrivateClaim): Promise<VornPrivateClaim> {
    requireInTime(claim);
    const { config, wallet } = this.context;
    const typedData = buildVornPrivateClaimTypedData(claim, getVornPrivateClaimSalt(config));
    const signature = await signVornTypedData(typedData, wallet);
    this.assertCurrent();
    const signed = await retrySync(
      () => signPrivateClaim(config, this.#claimContext, claim, signature),
      this.assertCurrent,
    );
    this.#verify(signed);
    this.set({ claim: signed });
    return signed;
  }

  async #pay(claim: VornPrivateClaim, recovery: VornPrivateClaimRecovery): Promise<void> {
    const known = await this.#findFee(recovery);
    if (known && !known.isMined) throw new VornTransactionPendingError(known.hash);
    if (known) return this.#attach(claim, known.hash);
    requireInTime(claim);
    const { config, wallet } = this.context;
    const { networkClientId, provider } = await requireVornNetworkClient(config, true, this.assertCurrent);
    const feeWei = BigInt(claim.pricing.feeWei);
    const balance = await provider.request({ method: 'eth_getBalance', params: [wallet, 'latest'] });
    if (BigInt(String(balance)) <= feeWei) throw new VornPaymentError('INSUFFICIENT_GAS_BALANCE');
    this.assertCurrent();
    let noted = recovery;
    const note = (change: Partial<VornPrivateClaimRecovery>) => {
      noted = { ...noted, ...change };
      return this.#store(noted);
    };
    const fee = { from: wallet, to: claim.pricing.feePolicy.recipient, value: toHex(feeWei), chainId: config.chainHex };
    try {
      const hash = await submitVornTransaction(
        fee,
        TransactionType.simpleSend,
        networkClientId,
        provider,
        describeStep(config, 'claim-fee', BigInt(claim.pricing.vornAmount)),
        ({ id }) => note({ feeTransactionId: id }),
        async (feeTxHash) => {
          await note({ feeTxHash });
          this.set({ isFeeSent: true });
        },
        { lookAgain: () => this.#requireFeeDue(claim) },
      );
      await this.#attach(claim, hash);
    } catch (error) {
      // Without this, the claim could be neither paid nor cancelled.
      if (isVornPaymentUnsent(error)) {
        await note({ feeTransactionId: undefined, feeTxHash: undefined });
        this.set({ isFeeSent: false });
      }
      throw error;
    }
  }

  async #requireFeeDue(claim: VornPrivateClaim): Promise<void> {
    const current = await readPrivateClaim(this.context.config, this.#claimContext, claim);
    const { feeTxHash, status, expiresAt } = current;
    requireDue({ isPaid: feeTxHash !== undefined, isOpen: status === Status.Signed, expiresAt });
    this.#verify(current);
  }

  async #attach(claim: VornPrivateClaim, hash: string): Promise<void> {
    this.set({ isFeeSent: true });
    try {
      const updated = await retrySync(
        () => attachPrivateClaimFee(this.context.config, this.#claimContext, claim, hash),
        this.assertCurrent,
      );
      this.set({ claim: updated, isFeeRefused: false });
      if (updated.status === Status.Completed) await this.#store(undefined);
    } catch (error) {
      if (!isVornRefusal(error)) throw error;
      this.set({ isFeeRefused: true });
    }
  }

  /** Asks the programme once more, because the answer decides whether the paid fee is lost. */
  async #isRefused(claim: VornPrivateClaim, { hash, isMined }: Fee): Promise<boolean> {
    if (isMined) await this.#attach(claim, hash);
    return isMined && this.state.isFeeRefused;
  }

  /** Returns the fee that is pending or paid. A failed one is removed from the record. */
  async #findFee(recovery: VornPrivateClaimRecovery): Promise<Fee | undefined> {
    const { feeTransactionId, feeTxHash } = recovery;
    const { transaction, replacementChangedIntent } = feeTransactionId
      ? getTrackedTransaction(feeTransactionId)
      : { transaction: undefined, replacementChangedIntent: false };
    // The wallet no longer has a record of the fee, so it was sent long ago.
    if (!transaction) return feeTxHash ? { hash: feeTxHash, isMined: true } : undefined;
    const isDropped = transaction.status === TransactionStatus.dropped && !replacementChangedIntent;
    if (isDropped && transaction.hash && (await this.#hasArrivedAfterAll(transaction))) {
      return { hash: transaction.hash, isMined: true };
    }
    const hasFailed = isFailedVornTransactionStatus(transaction.status) || replacementChangedIntent;
    if (hasFailed && isFinalStatus(transaction.status)) {
      const { requestId, amountUWad } = recovery;
      await this.#store({ requestId, amountUWad });
      return undefined;
    }
    // The fee is waiting for the user's approval, and must not be requested twice.
    if (!transaction.hash) throw new VornTransactionPendingError();
    return { hash: transaction.hash, isMined: transaction.status === TransactionStatus.confirmed };
  }

  /** Whether a dropped fee was paid after all: its replacement may be recorded a little later. */
  async #hasArrivedAfterAll({ id, hash }: TransactionMeta): Promise<boolean> {
    const { provider } = await requireVornNetworkClient(this.context.config);
    const end = waitForSuccessfulVornTransaction(id, provider, hash);
    return end.then(
      () => true,
      (error) => {
        if (error instanceof VornTransactionPendingError) throw error;
        return false;
      },
    );
  }

  async #run(action: NonNullable<VornPrivateClaimsState['action']>, work: () => Promise<void>): Promise<void> {
    // A refresh runs in the background, so an action that the user starts meanwhile waits for it instead of being
    // ignored.
    const isBehindRefresh = this.state.action === 'refresh' && action !== 'refresh';
    if ((this.state.action && !isBehindRefresh) || !this.#scopeKey) return;
    this.set({ action });
    if (isBehindRefresh) await this.#refresh;
    this.set({ error: undefined });
    try {
      this.assertCurrent();
      await work();
      this.set({ isLoaded: true });
    } catch (error) {
      this.set({ error: toShownError(error) });
    }
    if (this.state.action === action) this.set({ action: undefined });
    this.#updatePoll();
  }

  get #claimContext() {
    const { config, wallet } = this.context;
    return { wallet, chainId: config.chainId };
  }

  get #scopeKey(): string | undefined {
    return getVornPrivatePointsScopeKey(this.context.config);
  }

  #read = () => loadPrivateClaim(this.context.wallet, this.#scopeKey ?? '');

  /** Also works while the wallet is locked, but not after it was erased. */
  async #store(recovery: VornPrivateClaimRecovery | undefined): Promise<void> {
    if (!this.isThere()) throw new VornWalletContextChangedError();
    await storePrivateClaim(this.context.wallet, this.#scopeKey ?? '', recovery);
  }

  protected override onWatched(): void {
    this.#updatePoll();
  }

  /** Polls while a screen shows a claim whose VORN has not arrived. */
  #updatePoll(): void {
    const { claim, action, isFeeSent } = this.state;
    const isWaiting = claim && !isFinalVornStatus(claim.status) && isFeeSent;
    const isDue = this.isWatched && isWaiting && !action;
    if (isDue && this.#poll) return;
    clearTimeout(this.#poll);
    this.#poll = isDue ? setTimeout(() => this.#look(), POLL_MS) : undefined;
  }

  async #look(): Promise<void> {
    this.#poll = undefined;
    const { claim } = this.state;
    if (!isVornAppForeground() || !this.isCurrent() || !claim) return this.#updatePoll();
    if (claim.status === Status.Signed) return this.load();
    const current = await readPrivateClaim(this.context.config, this.#claimContext, claim).catch(() => claim);
    // The claim may have been removed meanwhile, and another one begun.
    if (this.isCurrent() && !this.state.action && this.state.claim === claim) {
      this.set({ claim: current });
      if (current.status === Status.Completed) await this.#store(undefined);
    }
    this.#updatePoll();
  }
}

/** Expired terms bind nobody, so a fee for them may be lost. */
function requireInTime({ expiresAt }: VornPrivateClaim): void {
  if (isPast(expiresAt)) throw new VornApiError('The private claim has run out', 'QUOTE_EXPIRED');
}
