/*
 * Loads staking and lending data from a remote service into the controller's state, and turns
 * deposits, withdrawals and approvals into transactions. init prepares the SDK for the selected
 * network and starts the first load; later loads follow account changes and confirmed
 * transactions, while a network change replaces the SDK. A load checks the user's permission,
 * awaits the service and then writes to the state, account data only if that account is still
 * selected. Stakes and positions also pass through #ask, whose counter is shared with resetState.
 * Operations are encoded by the SDK, checked against the selected network and handed to
 * addTransactionFn.
 */
import { BaseController, type StateMetadata } from '@nembra/controller-host';
import {
  formatChainIdToDec,
  formatChainIdToHex,
  type Hex,
  isEvmAccountType,
  isSameHex,
  toErrorMessage,
  toHex,
} from '@nembra/primitives';
import { type AddTransactionOptions, type AddTransactionResult, TransactionType } from '@nembra/transaction-controller';
import { EarnApiService } from './api/EarnApiService';
import type { LendingPositionHistoryEntry } from './api/records';
import { ChainId, isSupportedLendingChain, isSupportedPooledStakingChain, POOLED_STAKING_CHAINS } from './chains';
import { EarnSdk, type EncodedTransaction, type GasOptions, type LendingContract, type LendingPool } from './EarnSdk';
import type { EarnControllerMessenger, EarnControllerState, PooledStakingChainState } from './types';

export const DEFAULT_POOLED_STAKING_CHAIN_STATE: PooledStakingChainState = { vaultDailyApys: [] };

export const getDefaultEarnControllerState = (): EarnControllerState => ({
  pooled_staking: { isEligible: false },
  lending: { isEligible: false, markets: [] },
});

// These data are private, and are loaded again at each start.
const shown = { persist: false, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
const metadata: StateMetadata<EarnControllerState> = { pooled_staking: shown, lending: shown };

/**
 * Typed as unknown so that includes accepts the type of any confirmed transaction. Types outside
 * this list start no refresh.
 */
const REFRESHING_TYPES: readonly unknown[] = [
  TransactionType.stakingDeposit,
  TransactionType.stakingUnstake,
  TransactionType.stakingClaim,
  TransactionType.lendingDeposit,
  TransactionType.lendingWithdraw,
];

export type EarnControllerOptions = {
  messenger: EarnControllerMessenger;
  addTransactionFn(params: LendingTransaction, options: AddTransactionOptions): Promise<AddTransactionResult>;
  apiUrl: string;
  lendingPools: readonly LendingPool[];
  /** Whether the user allows requests to other services than the nodes. */
  allowExternalServices(): boolean;
  reportError(error: unknown, message: string): void;
};

/**
 * The encoder returns value as a bigint and the gas limit as a number; #execute converts both to
 * hex for this type.
 */
type LendingTransaction = Pick<EncodedTransaction, 'from' | 'to' | 'data'> & {
  value: Hex;
  chainId: Hex;
  gasLimit?: Hex;
};

export type LendingOperation = {
  /** In the token's smallest unit, as a decimal string. */
  amount: string;
  /** The market's chain id, in any form. */
  chainId: string | number;
  /**
   * Must equal the protocol of a configured pool exactly, including case, whereas the token
   * address may differ in case.
   */
  protocol: string;
  underlyingTokenAddress: string;
  /** The account for the operation. It throws if another account is selected by then. */
  owner?: string;
  gasOptions: GasOptions;
  /**
   * A networkClientId given here has no effect: #execute overwrites it with the selected client,
   * whose chain it has checked.
   */
  txOptions: Omit<AddTransactionOptions, 'networkClientId'> & { networkClientId?: string };
};

/**
 * Keeps the staking and lending positions of the selected account. Data of a previously selected account are dropped.
 */
export class EarnController extends BaseController<'EarnController', EarnControllerState, EarnControllerMessenger> {
  readonly #options: Omit<EarnControllerOptions, 'messenger'>;
  #api: EarnApiService | undefined;
  /**
   * Undefined before init, and while the selected network is a chain without lending; operations
   * are then refused.
   */
  #sdk: EarnSdk | undefined;
  #start: Promise<void> | undefined;
  /**
   * Set only while #run waits for an account with an EVM address. Calling it ends the subscription
   * and clears this field.
   */
  #stopWaiting: (() => void) | undefined;
  /**
   * Counts requests and resets together, so that their order can be compared. It never goes down.
   */
  #questions = 0;
  /**
   * By field, the age of the response that was stored last, as #ask defines it.
   */
  readonly #newestAnswers = new Map<string, number>();
  #lastReset = 0;

  constructor({ messenger, ...options }: EarnControllerOptions) {
    super({ name: 'EarnController', metadata, messenger, state: getDefaultEarnControllerState() });
    this.#options = options;
    messenger.registerMethodActionHandlers(this, ['refreshPooledStakes']);
    // The old account's data go first, so they are not shown while the new ones load. While
    // #stopWaiting is set, the subscription made in #run does the loading, and a refresh here
    // would send the same requests twice.
    messenger.subscribe('AccountTreeController:selectedAccountGroupChange', () => {
      this.#forgetAccount();
      const address = this.#getAddress();
      if (address && !this.#stopWaiting) void this.refreshEarnPortfolio(address);
    });
    // The service may still hold stakes cached before the transaction, hence resetCache.
    messenger.subscribe('TransactionController:transactionConfirmed', ({ type }) => {
      const address = this.#getAddress();
      if (address && REFRESHING_TYPES.includes(type)) void this.refreshEarnPortfolio(address, { resetCache: true });
    });
    messenger.subscribe('NetworkController:networkDidChange', ({ selectedNetworkClientId }) =>
      this.#initializeSDK(selectedNetworkClientId),
    );
  }

  /** Concurrent callers share one start. After a failure, the next call starts again. */
  init(): Promise<void> {
    // #run is async, so even an immediate throw becomes a rejection, and the catch handler runs
    // after the assignment. Otherwise the failed promise would be stored after the field was
    // cleared, and no later call could start again.
    this.#start ??= this.#run().catch((error) => {
      this.#start = undefined;
      throw error;
    });
    return this.#start;
  }

  async #run(): Promise<void> {
    // This precedes the subscription below: if it throws, no listener is left behind, and a second
    // init does not add a duplicate.
    this.#initializeSDK(this.messenger.call('NetworkController:getState').selectedNetworkClientId);
    const address = this.#getAddress();
    if (address) {
      // Not awaited, so init resolves without waiting for the service.
      void this.refreshEarnPortfolio(address);
      return;
    }
    // Waiting goes on while no group is selected or the selected group has no EVM account.
    const look = ({ selectedAccountGroup }: { selectedAccountGroup: string }) => {
      const found = selectedAccountGroup && this.#getAddress();
      if (!found) return;
      // Stops before refreshing, so that further state changes do not load everything again.
      this.#stopWaiting?.();
      void this.refreshEarnPortfolio(found);
    };
    this.#stopWaiting = () => {
      this.#stopWaiting = undefined;
      // Unsubscribing needs the very function that was subscribed, so look is kept in this
      // closure.
      this.messenger.unsubscribe('AccountTreeController:stateChange', look);
    };
    this.messenger.subscribe('AccountTreeController:stateChange', look);
  }

  /** Loads all staking and lending data of an account. Never throws: failures are reported. */
  async refreshEarnPortfolio(address: string, { resetCache = false } = {}): Promise<void> {
    const refreshes = [
      this.refreshEarnEligibility({ address }),
      this.refreshPooledStakingData({ resetCache, address }),
      this.refreshLendingData({ address }),
    ];
    // allSettled lets the other refreshes finish when one fails, and each rejected one is reported
    // separately.
    for (const result of await Promise.allSettled(refreshes)) {
      if (result.status === 'rejected') this.#options.reportError(result.reason, 'Failed to refresh what is earned');
    }
  }

  async refreshEarnEligibility({ address = this.#getAddress() }: { address?: string } = {}): Promise<void> {
    if (!address || !this.#mayAsk()) return;
    const { eligible } = await this.#clients.pooledStaking.getPooledStakingEligibility([address]);
    // The user may have switched accounts during the request; the answer then says nothing about
    // the account now shown.
    if (!this.#isSelected(address)) return;
    this.update((state) => {
      state.pooled_staking.isEligible = eligible;
      state.lending.isEligible = eligible;
    });
  }

  /** A chain without a pool is replaced with Ethereum, here and in the next three methods. */
  async refreshPooledStakes({
    resetCache = false,
    address = this.#getAddress(),
    chainId = ChainId.ETHEREUM,
  }: {
    resetCache?: boolean;
    address?: string;
    chainId?: number;
  } = {}): Promise<void> {
    if (!address || !this.#mayAsk()) return;
    const chain = toPoolChain(chainId);
    // Must come before the request, because the age stands for the moment of asking, not of
    // answering. The key holds the chain after replacement, so both ways to reach Ethereum share
    // one order.
    const isNewest = this.#ask(`stakes ${chain}`, { isFresh: resetCache });
    const { accounts, exchangeRate } = await this.#clients.pooledStaking.getPooledStakes([address], chain, resetCache);
    const pooledStakes = accounts.find(({ account }) => isSameHex(account, address));
    if (!pooledStakes) throw new Error('The staking service answered for another account');
    // isNewest also records the age, so it is called last: an answer dropped because of its
    // account must not count as stored and block others.
    if (this.#isSelected(address) && isNewest()) this.#store(chain, { pooledStakes, exchangeRate });
  }

  async refreshPooledStakingVaultMetadata(chainId: number = ChainId.ETHEREUM): Promise<void> {
    if (!this.#mayAsk()) return;
    const chain = toPoolChain(chainId);
    // The await finishes before #store runs, so the change is merged into the chain's state as it
    // is then, not as it was at the request.
    this.#store(chain, { vaultMetadata: await this.#clients.pooledStaking.getVaultData(chain) });
  }

  async refreshPooledStakingVaultDailyApys({
    chainId = ChainId.ETHEREUM,
    days = 365,
    order = 'desc',
  }: {
    chainId?: number;
    days?: number;
    order?: 'asc' | 'desc';
  } = {}): Promise<void> {
    if (!this.#mayAsk()) return;
    const chain = toPoolChain(chainId);
    this.#store(chain, { vaultDailyApys: await this.#clients.pooledStaking.getVaultDailyApys(chain, days, order) });
  }

  async refreshPooledStakingVaultApyAverages(chainId: number = ChainId.ETHEREUM): Promise<void> {
    if (!this.#mayAsk()) return;
    const chain = toPoolChain(chainId);
    this.#store(chain, { vaultApyAverages: await this.#clients.pooledStaking.getVaultApyAverages(chain) });
  }

  /**
   * Goes through the chains one after another, with four parallel requests for each. Failures are
   * gathered and thrown together at the end, so one failing chain does not keep the next from
   * loading. Without an address, refreshPooledStakes takes the selected account; resetCache
   * concerns the stakes alone.
   */
  async refreshPooledStakingData({
    resetCache,
    address,
  }: {
    resetCache?: boolean;
    address?: string;
  } = {}): Promise<void> {
    const failures: string[] = [];
    for (const chainId of this.#listPoolChains()) {
      const refreshes = [
        this.refreshPooledStakes({ resetCache, address, chainId }),
        this.refreshPooledStakingVaultMetadata(chainId),
        this.refreshPooledStakingVaultDailyApys({ chainId }),
        this.refreshPooledStakingVaultApyAverages(chainId),
      ];
      failures.push(...(await collectFailures(refreshes)));
    }
    if (failures.length > 0) throw new Error(`Failed to refresh some staking data: ${failures.join(', ')}`);
  }

  async refreshLendingMarkets(): Promise<void> {
    if (!this.#mayAsk()) return;
    const markets = await this.#clients.lending.getMarkets();
    this.update((state) => {
      state.lending.markets = markets;
    });
  }

  async refreshLendingPositions({ address = this.#getAddress() }: { address?: string } = {}): Promise<void> {
    if (!address || !this.#mayAsk()) return;
    // Positions are requested without a cache option, so the age is simply the request's number:
    // the later request wins, even if it answers first.
    const isNewest = this.#ask('positions');
    const positions = await this.#clients.lending.getPositions(address);
    if (!this.#isSelected(address) || !isNewest()) return;
    this.update((state) => {
      state.lending.positions = positions.map((position) => {
        const { id, address: marketAddress, protocol } = position.market;
        // Copies the market's id, address and protocol to the top level. The position's own
        // fields, including market, stay.
        return { ...position, marketId: id, marketAddress, protocol };
      });
    });
  }

  async refreshLendingData({ address }: { address?: string } = {}): Promise<void> {
    const failures = await collectFailures([this.refreshLendingMarkets(), this.refreshLendingPositions({ address })]);
    if (failures.length > 0) throw new Error(`Failed to refresh some lending data: ${failures.join(', ')}`);
  }

  /**
   * Returns the history without storing it. No account, an unsupported chain or a missing
   * permission gives an empty list, while a failed request rejects. If days is omitted, the
   * service class uses 730.
   */
  async getLendingPositionHistory({
    address = this.#getAddress(),
    ...reference
  }: {
    address?: string;
    chainId: number;
    positionId: string;
    marketId: string;
    marketAddress: string;
    protocol: string;
    days?: number;
  }): Promise<LendingPositionHistoryEntry[]> {
    if (!address || !isSupportedLendingChain(reference.chainId) || !this.#mayAsk()) return [];
    return this.#clients.lending.getPositionHistory({ address, ...reference });
  }

  executeLendingDeposit(operation: LendingOperation): Promise<AddTransactionResult> {
    return this.#execute(operation, 'encodeDepositTransactionData');
  }

  executeLendingWithdraw(operation: LendingOperation): Promise<AddTransactionResult> {
    return this.#execute(operation, 'encodeWithdrawTransactionData');
  }

  /**
   * This transaction goes to the token's contract and names the pool as spender; deposits and
   * withdrawals go to the pool itself.
   */
  executeLendingTokenApprove(operation: LendingOperation): Promise<AddTransactionResult> {
    return this.#execute(operation, 'encodeUnderlyingTokenApproveTransactionData');
  }

  resetState(): void {
    // Responses to earlier requests must not restore the deleted data.
    this.#questions += 1;
    // With three requests sent, a reset sets both numbers to 4. Pending answers checked by #ask
    // have an age of at most 3 and are dropped; the next fresh request gets 5. The entries in
    // #newestAnswers can stay, since they are below 4 too.
    this.#lastReset = this.#questions;
    this.update(() => getDefaultEarnControllerState());
  }

  /**
   * The account is read once, before encoding, and serves as both sender and beneficiary. The
   * network is read after encoding, because it can change during the await.
   */
  async #execute(
    { amount, chainId, protocol, underlyingTokenAddress, owner, gasOptions, txOptions }: LendingOperation,
    encode: keyof LendingContract,
  ): Promise<AddTransactionResult> {
    const address = this.#getAddress();
    if (!address) throw new Error('No EVM-compatible account address found');
    if (owner && !isSameHex(owner, address)) throw new Error('Another account was selected meanwhile');
    // Keeps one instance for the whole operation. A network change replaces #sdk, and the chain
    // compared below must be the one whose contract encoded the call.
    const sdk = this.#sdk;
    const contract = sdk?.findLendingContract(protocol, underlyingTokenAddress);
    if (!sdk || !contract) throw new Error('Transaction data not found');
    const encoded = await contract[encode](amount, address, gasOptions);
    const networkClientId = this.messenger.call('NetworkController:getState').selectedNetworkClientId;
    if (!networkClientId) throw new Error('Selected network client id not found');
    // On another chain there may be no contract at these addresses, and a payment to an address without one succeeds.
    const selectedChainId = this.messenger.call('NetworkController:getNetworkClientById', networkClientId).configuration
      .chainId;
    const marketChainId = formatChainIdToHex(chainId);
    // Both comparisons are needed. If the SDK was made for chain 1 and the user switches to 137
    // during encoding, the SDK still matches a market on 1, but the selected 0x89 does not equal
    // 0x1.
    if (!isSameHex(selectedChainId, marketChainId) || sdk.chainId !== formatChainIdToDec(marketChainId)) {
      throw new Error('The selected network is not that of the market');
    }
    const { gasLimit, value, ...call } = encoded;
    // A gas limit of 21000 becomes 0x5208. With none, the key is left out entirely, so the
    // transaction controller estimates it.
    return this.#options.addTransactionFn(
      { ...call, value: toHex(value), chainId: marketChainId, ...(gasLimit && { gasLimit: toHex(gasLimit) }) },
      { ...txOptions, networkClientId, isInternal: true },
    );
  }

  get #clients(): EarnApiService {
    this.#api ??= new EarnApiService({ url: this.#options.apiUrl });
    return this.#api;
  }

  #initializeSDK(networkClientId: string): void {
    const { configuration } = this.messenger.call('NetworkController:getNetworkClientById', networkClientId);
    const chainId = formatChainIdToDec(configuration.chainId);
    const { lendingPools } = this.#options;
    // Clearing the SDK on a chain without lending keeps the previous chain's contracts from being
    // used. The check comes first because EarnSdk.create throws for such a chain.
    this.#sdk = isSupportedLendingChain(chainId) ? EarnSdk.create({ chainId, lendingPools }) : undefined;
  }

  /**
   * Asks the callback anew before each load, so a changed setting counts from the next one.
   */
  #mayAsk(): boolean {
    return this.#options.allowExternalServices();
  }

  /**
   * The first EVM account of the selected group, or undefined if it has none.
   */
  #getAddress(): Hex | undefined {
    const accounts = this.messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
    return accounts.find(({ type }) => isEvmAccountType(type))?.address as Hex | undefined;
  }

  #isSelected(address: string): boolean {
    return isSameHex(address, this.#getAddress());
  }

  /**
   * Returns a function that tells whether the response may still be stored: a late one from before a transaction must
   * not overwrite newer data. A cached response of the service counts as no newer than the data that were known at
   * its request.
   */
  #ask(field: string, { isFresh = true } = {}): () => boolean {
    const getNewest = () => Math.max(this.#lastReset, this.#newestAnswers.get(field) ?? 0);
    this.#questions += 1;
    // A fresh request 2 that is stored first makes the newest age 2, so request 1 is dropped when
    // it arrives. A cached request sent while the newest age was 0 keeps age 0 and is dropped
    // likewise.
    const age = isFresh ? this.#questions : getNewest();
    return () => {
      // Equal ages pass: a cached answer may be stored if nothing newer has arrived since its
      // request.
      if (age < getNewest()) return false;
      this.#newestAnswers.set(field, age);
      return true;
    };
  }

  /** The staking chains that the user has added to the wallet. */
  #listPoolChains(): number[] {
    const { networkConfigurationsByChainId } = this.messenger.call('NetworkController:getState');
    // The configurations are keyed by hex chain id, so chain 1 is looked up as 0x1.
    return POOLED_STAKING_CHAINS.filter((chainId) => networkConfigurationsByChainId[toHex(chainId)]);
  }

  #store(chainId: number, change: Partial<PooledStakingChainState>): void {
    this.update(({ pooled_staking: chains }) => {
      // Fields absent from the change are kept, so the parallel refreshes of one chain do not
      // erase each other's results. The first write starts from the default with its empty list of
      // APYs.
      chains[chainId] = { ...(chains[chainId] ?? DEFAULT_POOLED_STAKING_CHAIN_STATE), ...change };
    });
  }

  #forgetAccount(): void {
    this.update((state) => {
      state.pooled_staking.isEligible = false;
      state.lending.isEligible = false;
      delete state.lending.positions;
      // Goes through all staking chains, not just those in the wallet now, since a network may be
      // removed after its stakes were loaded. Vault data and lending markets stay, as they do not
      // depend on the account.
      for (const chainId of POOLED_STAKING_CHAINS) delete state.pooled_staking[chainId]?.pooledStakes;
    });
  }
}

function toPoolChain(chainId: number): number {
  return isSupportedPooledStakingChain(chainId) ? chainId : ChainId.ETHEREUM;
}

async function collectFailures(refreshes: Promise<void>[]): Promise<string[]> {
  const results = await Promise.allSettled(refreshes);
  // flatMap drops the empty arrays of fulfilled refreshes, so the result holds one message per
  // failure and is empty if all succeeded.
  return results.flatMap((result) => (result.status === 'rejected' ? toErrorMessage(result.reason) : []));
}
