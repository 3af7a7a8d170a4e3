import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import {
  VORN_STAKING_ABI,
  type VornPublicConfig,
  type VornStakingPool,
  type VornStakingRecord,
  type VornStakingSummary,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import { getAbiItem, type Hex, toFunctionSelector } from 'viem';
import { EngineHolder } from '~/core/Engine/holder';
import { requireVornNetworkClient } from '~/core/VornNetwork';
import { type VornWalletContext, VornWalletStore, type VornWalletWatch } from '~/core/VornWallet';
import { isVornAppForeground, requireVornContracts } from '~/core/VornWorkflows';
import { withVornReadTimeout } from '~/util/vorn';
import { getAllVornStakingRecords, getVornStakingPools, getVornStakingSummary } from '~/util/vorn/earning';
import {
  buildVornEnableAutoCompoundTransaction,
  buildVornStakingCall,
  buildVornWithdrawTransaction,
  findPendingVornTransaction,
  getTrackedTransaction,
  type PendingVornTransaction,
  readVornStake,
  requireVornDelivery,
  stakeVornWithApproval,
  submitVornTransaction,
  VornPaymentError,
  type VornStake,
  type VornTransactionParams,
  VornTransactionPendingError,
} from '~/util/vorn/transactions';
import { describeStep, isVornOutcomeOpen, toShownError } from './outcome';

export type VornStakingAction = 'stake' | 'enable' | 'disable' | 'compound' | 'withdraw' | 'exit' | 'claim-reward';

export type VornStakingState = {
  /** Read from the contract, and valid whatever the back end says. */
  stake?: VornStake;
  pool?: VornStakingPool;
  summary?: VornStakingSummary;
  activeRecords?: VornStakingRecord[];
  exitedRecords?: VornStakingRecord[];
  isLoading: boolean;
  /** Set if the contract could not be read. */
  networkError?: Error;
  /** Set if the back end's records could not be read. */
  bookError?: Error;
  action?: VornStakingAction;
  /** The current one of a stake's two transactions. */
  stage?: 'approval' | 'stake';
  pendingTransaction?: PendingVornTransaction;
  actionError?: Error;
  automationError?: Error;
  automationCompleted?: Exclude<VornStakingAction, 'stake'>;
};

export const AUTO_COMPOUND_INTERVAL_SECONDS = 7 * 86_400;
/** Rewards are compounded however small they are, because the keeper pays for it. */
const LEAST_REWARD = 1n;
const POLL_MS = 5_000;
const PAYING_OUT: readonly VornStakingAction[] = ['withdraw', 'exit', 'claim-reward'];

const STAGE_CALL = {
  compound: 'compound',
  'claim-reward': 'getReward',
  exit: 'exit',
  disable: 'disableAutoCompound',
} as const;

/** A wallet's stake, and the steps that change it. Each step resolves with whether it has succeeded. */
export class VornStaking extends VornWalletStore<VornStakingState> {
  #loading: Promise<void> | undefined;
  #poll: ReturnType<typeof setTimeout> | undefined;

  constructor(context: VornWalletContext, watch: VornWalletWatch) {
    super(context, watch, { isLoading: false });
  }

  /** Stakes, after an approval of exactly the amount. If that approval exists already, continues with the stake. */
  stake = (amountRaw: bigint): Promise<boolean> =>
    this.#run('stake', async () => {
      const { config, wallet: owner } = this.context;
      if (config.legacyStakingDisabled) throw new Error('VORN staking takes nothing new');
      await requireVornContracts(config);
      const { networkClientId, provider } = await requireVornNetworkClient(config, true, this.assertCurrent);
      await stakeVornWithApproval({
        config,
        owner,
        amountRaw,
        networkClientId,
        provider,
        onStage: (stage) => this.set({ stage }),
        assertCanContinue: this.assertCurrent,
      });
    });

  withdraw = (amountRaw: bigint): Promise<boolean> =>
    this.#send('withdraw', ({ config, wallet }) => buildVornWithdrawTransaction(config, wallet, amountRaw), amountRaw);

  claimReward = () => this.#call('claim-reward');
  exit = () => this.#call('exit');
  compound = () => this.#call('compound');

  setAutoCompound = (isOn: boolean): Promise<boolean> =>
    isOn
      ? this.#send('enable', ({ config, wallet }) =>
          buildVornEnableAutoCompoundTransaction(config, wallet, LEAST_REWARD, AUTO_COMPOUND_INTERVAL_SECONDS),
        )
      : this.#call('disable');

  /** Reads the contract and the back end's records, and looks for a step that an earlier run has begun. */
  load = (): Promise<void> => {
    this.#loading ??= this.#load().finally(() => {
      this.#loading = undefined;
      this.#updatePoll();
    });
    return this.#loading;
  };

  async #load(): Promise<void> {
    if (!this.isCurrent() || !this.context.config.stakingAddress) return;
    this.set({ isLoading: true });
    if (!this.state.action) this.#lookForPending();
    await Promise.all([this.#readContract(), this.#readBooks()]);
    this.set({ isLoading: false });
  }

  async #readContract(): Promise<void> {
    try {
      this.set({ stake: await this.#readStake(), networkError: undefined });
    } catch (error) {
      this.set({ networkError: toShownError(error) });
    }
  }

  async #readStake(): Promise<VornStake> {
    const { config, wallet } = this.context;
    const { provider } = await requireVornNetworkClient(config, true);
    return readVornStake(provider, config, wallet);
  }

  async #readBooks(): Promise<void> {
    const { config } = this.context;
    try {
      const { items } = await withVornReadTimeout(() => getVornStakingPools(config));
      const [pool] = items;
      this.set({ pool });
      if (!pool) return;
      const books = await this.withSession((session) => loadProtectedStakingData(config, pool, session));
      this.set({ ...books, bookError: undefined });
    } catch (error) {
      this.set({ bookError: toShownError(error) });
    }
  }

  /** Follows a pending step to its end, including one of an earlier run. */
  #lookForPending(): void {
    const { config, wallet } = this.context;
    const { transactions } = EngineHolder.context.TransactionController.state;
    // Only the newest transaction is found, and a purchase would hide the stake's one.
    const pending = findPendingVornTransaction(transactions, { ...config, exchangeAddress: undefined }, wallet);
    const before = this.state.pendingTransaction;
    this.set({ pendingTransaction: pending });
    if (!before || pending || before.stage === 'approval' || before.stage === 'stake') return;
    const { transaction, replacementChangedIntent } = getTrackedTransaction(before.id);
    if (isConfirmed(transaction) && !replacementChangedIntent) {
      this.#tellEnd(toAction(before.stage, transaction), transaction?.hash as Hex);
    } else if (transaction && transaction.status !== TransactionStatus.rejected) {
      this.set({ automationError: new Error('The VORN staking transaction did not succeed') });
    }
  }

  async #tellEnd(action: VornStakingState['automationCompleted'], txHash: Hex): Promise<void> {
    const failure = await this.#requireDelivered(action, txHash).catch(toShownError);
    if (this.state.action) return;
    this.set({ automationCompleted: failure ? undefined : action, automationError: failure ?? undefined });
  }

  /** A reward grows until its block, so only its arrival can be checked, not its amount. */
  async #requireDelivered(action: VornStakingState['automationCompleted'], txHash: Hex, agreedRaw = 0n): Promise<void> {
    if (!action || !PAYING_OUT.includes(action)) return;
    const { provider } = await requireVornNetworkClient(this.context.config);
    await requireVornDelivery({ ...this.context, provider, txHash, leastRaw: agreedRaw || LEAST_REWARD });
  }

  #call(action: keyof typeof STAGE_CALL): Promise<boolean> {
    return this.#send(action, ({ config, wallet }) => buildVornStakingCall(config, wallet, STAGE_CALL[action]));
  }

  #send(
    action: Exclude<VornStakingAction, 'stake'>,
    build: (context: VornWalletContext) => VornTransactionParams,
    amountRaw = 0n,
  ): Promise<boolean> {
    return this.#run(action, async () => {
      const { networkClientId, provider } = await requireVornNetworkClient(
        this.context.config,
        true,
        this.assertCurrent,
      );
      const information = describeStep(this.context.config, action === 'withdraw' ? 'unstake' : action, amountRaw);
      const type = TransactionType.contractInteraction;
      // Another phone may have withdrawn a part since the stake was last read.
      const leastRaw = action === 'exit' ? (await this.#readStake()).stakedRaw : amountRaw;
      const txHash = await submitVornTransaction(build(this.context), type, networkClientId, provider, information);
      await this.#requireDelivered(action, txHash, leastRaw);
      this.set({ automationCompleted: action });
    });
  }

  async #run(action: VornStakingAction, work: () => Promise<void>): Promise<boolean> {
    if (this.state.action) return false;
    let hasWorked = false;
    this.set({ action, actionError: undefined, automationError: undefined, automationCompleted: undefined });
    try {
      this.assertCurrent();
      this.#lookForPending();
      const { pendingTransaction } = this.state;
      if (pendingTransaction) throw new VornTransactionPendingError(pendingTransaction.hash);
      await this.#requireCoins();
      await work();
      hasWorked = true;
    } catch (error) {
      const shown = toShownError(error);
      this.set(action === 'stake' ? { actionError: shown } : { automationError: shown });
      if (isVornOutcomeOpen(error) && this.isCurrent()) this.#lookForPending();
    }
    // The new stake is shown before the buttons are enabled again. The back end's records are not awaited.
    await this.#readContract();
    this.set({ action: undefined, stage: undefined });
    this.#loadAgain();
    return hasWorked;
  }

  /** A load that began before the step does not contain its result. */
  async #loadAgain(): Promise<void> {
    await this.#loading;
    await this.load();
  }

  /** No step works without coins for the fee, and the confirmation would only say so later. */
  async #requireCoins(): Promise<void> {
    const { config, wallet } = this.context;
    const { provider } = await requireVornNetworkClient(config, true, this.assertCurrent);
    const balance = await provider.request({ method: 'eth_getBalance', params: [wallet, 'latest'] });
    if (BigInt(String(balance)) === 0n) throw new VornPaymentError('INSUFFICIENT_GAS_BALANCE');
  }

  protected override onWatched(): void {
    this.#updatePoll();
  }

  /** Polls while a screen shows a pending step. */
  #updatePoll(): void {
    const isDue = this.isWatched && this.state.pendingTransaction !== undefined && !this.state.action;
    if (isDue && this.#poll) return;
    clearTimeout(this.#poll);
    this.#poll = isDue ? setTimeout(() => this.#look(), POLL_MS) : undefined;
  }

  async #look(): Promise<void> {
    this.#poll = undefined;
    if (isVornAppForeground()) await this.load();
    this.#updatePoll();
  }
}

/** Returns the back end's records of the wallet's stake. If one request fails, all of it fails. */
export async function loadProtectedStakingData(
  config: VornPublicConfig,
  { poolId }: VornStakingPool,
  session: VornWalletSession,
): Promise<{ summary: VornStakingSummary; activeRecords: VornStakingRecord[]; exitedRecords: VornStakingRecord[] }> {
  const [summary, activeRecords, exitedRecords] = await Promise.all([
    getVornStakingSummary(config, session, poolId),
    getAllVornStakingRecords(config, session, poolId, 'ACTIVE'),
    getAllVornStakingRecords(config, session, poolId, 'EXITED'),
  ]);
  return { summary, activeRecords, exitedRecords };
}

const DISABLE = getAbiItem({ abi: VORN_STAKING_ABI, name: 'disableAutoCompound' });

function toAction(
  stage: PendingVornTransaction['stage'],
  transaction: TransactionMeta | undefined,
): VornStakingState['automationCompleted'] {
  if (stage === 'auto-compound') {
    return transaction?.txParams.data?.startsWith(toFunctionSelector(DISABLE)) ? 'disable' : 'enable';
  }
  return stage === 'compound' || stage === 'withdraw' || stage === 'exit' ? stage : 'claim-reward';
}

const isConfirmed = (transaction: TransactionMeta | undefined) => transaction?.status === TransactionStatus.confirmed;
