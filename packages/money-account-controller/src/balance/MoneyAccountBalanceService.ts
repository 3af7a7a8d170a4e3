/*
 * Reads balances, the exchange rate and the yield of the vault that the remote feature flags
 * configure. On-chain reads go through `#query`, which caches by method and arguments and supplies
 * the vault configuration and a chain reader; the yield comes from an HTTP API.
 * `fetchBalanceWithFallback` sits above this and asks the chain or the Money Account API first, as
 * the source policy says, then the other source if the policy names one. The configuration is not
 * part of the cache keys, so replacing or clearing it has to invalidate the cache.
 */
import {
  BaseDataService,
  createProjectLogger,
  type FetchFunction,
  HttpError,
  type ServicePolicyOptions,
} from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import type { FeatureFlags } from '@nembra/remote-feature-flag-controller';
import * as v from 'valibot';
import { type DataFetchTracer, traceNetworkRequest } from '../trace';
import type {
  BalanceSource,
  MoneyAccountBalance,
  MoneyAccountBalanceServiceMessenger,
  MoneyAccountBalanceServiceMethods,
  MoneyAccountSourcedBalance,
  VaultApy,
} from '../types';
import {
  parseVaultConfig,
  VAULT_CONFIG_FEATURE_FLAG_KEY,
  type VaultConfig,
  VaultConfigValidationError,
} from '../vaultConfig';
import { assertValidBalanceAmounts } from './assertValidBalanceAmounts';
import { type ReadChain, read, readTogether, toBalanceOf, toBalanceOfInAssets, toBase, toRate } from './contracts';
import {
  MoneyAccountBalanceFetchError,
  MoneyAccountBalanceUnavailableError,
  VaultConfigNotAvailableError,
  VedaResponseValidationError,
} from './errors';
import {
  DEFAULT_BALANCE_SOURCE_POLICY,
  DEFAULT_BALANCE_STALE_TIME,
  isBalanceSourcePolicy,
  isStaleTime,
  MONEY_ACCOUNT_BALANCE_SOURCE_FEATURE_FLAG_KEY,
  MONEY_ACCOUNT_BALANCE_STALETIME_FEATURE_FLAG_KEY,
  resolveBalanceRouting,
} from './policies';
import { normalizeVaultApyResponse, VaultApyRawResponseStruct } from './vaultApy';

const serviceName = 'MoneyAccountBalanceService';
const log = createProjectLogger('money-account-balance-service');

const TRACES = {
  MONEY_ACCOUNT_BALANCE_RPC: 'Money Account Balance RPC',
  EXCHANGE_RATE_RPC: 'Money Exchange Rate RPC',
  KUSD_EQUIVALENT_VALUE_RPC: 'Money kUSD Equivalent Value RPC',
  VAULT_APY_API: 'Money Vault APY API',
  ERC20_BALANCE_RPC: 'Money ERC20 Balance RPC',
  UNDERLYING_TOKEN_RPC: 'Money Underlying Token RPC',
} as const;

const VAULT_APY_STALE_TIME_MS = 5 * 60_000;

/** The performance API's names for the chains. */
const VEDA_API_NETWORK_NAMES: Readonly<Record<Hex, string | undefined>> = {
  '0x1': 'ethereum',
  '0x8f': 'monad',
  '0x2105': 'base',
  '0xa4b1': 'arbitrum',
};

type Options = {
  messenger: MoneyAccountBalanceServiceMessenger;
  vedaApiUrl: string;
  policyOptions?: ServicePolicyOptions;
  trace?: DataFetchTracer;
  fetchFunction?: FetchFunction;
  /** Called for every source that fails, even if the other source has answered. */
  onSourceFailure?(error: unknown): void;
};

/** Reads a money account's balance and its vault's interest rate. */
export class MoneyAccountBalanceService
  extends BaseDataService<typeof serviceName, MoneyAccountBalanceServiceMessenger>
  implements MoneyAccountBalanceServiceMethods
{
  readonly #trace: DataFetchTracer;
  readonly #onSourceFailure: (error: unknown) => void;
  /**
   * Undefined until a valid flag has been applied, and again once the flag is invalid or absent.
   * Queries that have to run in that time reject with `VaultConfigNotAvailableError`.
   */
  #vaultConfig: VaultConfig | undefined;
  /**
   * `#query` reads this at every call, so a changed flag takes effect with the next read and needs
   * no invalidation.
   */
  #balanceStaleTime: number = DEFAULT_BALANCE_STALE_TIME;
  #balanceSourcePolicy = DEFAULT_BALANCE_SOURCE_POLICY;

  constructor({
    messenger,
    onSourceFailure = () => {},
    policyOptions,
    trace = (_, callback) => callback(),
    vedaApiUrl,
    fetchFunction,
  }: Options) {
    super({
      name: serviceName,
      messenger,
      baseUrl: vedaApiUrl,
      fetchFunction,
      policyOptions: {
        // Another attempt can't supply a missing configuration or mend a malformed answer, so
        // these errors are not retried. A filter in the caller's `policyOptions` replaces this
        // one.
        retryFilterPolicy: (error) =>
          !(error instanceof VedaResponseValidationError || error instanceof VaultConfigNotAvailableError),
        ...policyOptions,
      },
    });
    this.#trace = trace;
    this.#onSourceFailure = onSourceFailure;
    messenger.registerMethodActionHandlers(this, [
      'fetchBalanceWithFallback',
      'getKusdBalance',
      'getMoneyAccountBalance',
      'getVkusdBalance',
      'getExchangeRate',
      'getKusdEquivalentValue',
      'getVaultApy',
    ]);
    // Follows changes from construction on. Flags that were set earlier are picked up by `init`.
    messenger.subscribe('RemoteFeatureFlagController:stateChange', ({ remoteFeatureFlags }) => {
      try {
        this.onRemoteFeatureFlagChange(remoteFeatureFlags);
      } catch (error) {
        // The error is only logged, since other subscribers receive the same change.
        log('Remote flags could not be applied', error);
      }
    });
  }

  /** Applies the current feature flags. Reads fail until there is a vault configuration. */
  init(): void {
    // An error is logged and not thrown, so that start-up goes on. A later flag change can still
    // supply the configuration.
    try {
      this.onRemoteFeatureFlagChange(this.messenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags);
    } catch (error) {
      const reason =
        error instanceof VaultConfigValidationError
          ? 'vault config validation error'
          : 'RemoteFeatureFlagController not available';
      log(`Init failed — ${reason}, service will start without config`, error);
    }
  }

  /** Throws a `VaultConfigValidationError` for an invalid vault configuration, after all other flags were applied. */
  onRemoteFeatureFlagChange(flags: FeatureFlags): void {
    this.#applyBalanceStaleTimeFlag(flags[MONEY_ACCOUNT_BALANCE_STALETIME_FEATURE_FLAG_KEY]);
    this.#applyBalanceSourcePolicyFlag(flags[MONEY_ACCOUNT_BALANCE_SOURCE_FEATURE_FLAG_KEY]);
    this.#applyVaultConfig(flags[VAULT_CONFIG_FEATURE_FLAG_KEY]);
  }

  async fetchBalanceWithFallback(address: string): Promise<MoneyAccountSourcedBalance> {
    // Resolved once per call, so a policy change during the first request does not alter which
    // source is asked second.
    const { fallback, primary } = resolveBalanceRouting(this.#balanceSourcePolicy);
    const errors: unknown[] = [];
    try {
      // The `await` is needed: with a bare `return`, a rejection would bypass the `catch` and the
      // fallback would never be asked.
      return await this.#fetchBalance(primary, address, false);
    } catch (error) {
      errors.push(error);
      this.#onSourceFailure(error);
      log('Primary balance source failed', { primary, fallback, error });
    }
    // Without a fallback the error carries the primary source's failure alone. If both sources
    // fail, it carries the primary's first and then the fallback's.
    if (!fallback) throw new MoneyAccountBalanceFetchError(errors);
    try {
      return await this.#fetchBalance(fallback, address, true);
    } catch (error) {
      errors.push(error);
      this.#onSourceFailure(error);
      log('Fallback balance source failed', { primary, fallback, error });
      throw new MoneyAccountBalanceFetchError(errors);
    }
  }

  getMoneyAccountBalance(address: string): Promise<MoneyAccountBalance> {
    return this.#query('getMoneyAccountBalance', [address], async (vault, readChain) => {
      const kusd = await this.#resolveUnderlyingTokenAddress(vault, readChain);
      // The order here must match the destructuring below: first the tokens held, then the value
      // of the vault position. Results of 1500000n and 2500000n give '1500000', '2500000' and a
      // total of '4000000'. The sum is made with bigints, so large amounts lose no digits, and the
      // strings can be serialised as JSON, which bigints can't.
      const calls = [toBalanceOf(kusd, address as Hex), toBalanceOfInAssets(vault, address as Hex)];
      const traced = { name: TRACES.MONEY_ACCOUNT_BALANCE_RPC, data: toData(vault, 'aggregate3') };
      const [held = 0n, worth = 0n] = await this.#traced(traced, () => readTogether(readChain, calls));
      return { kusdBalance: `${held}`, vkusdValueInKusd: `${worth}`, totalBalance: `${held + worth}` };
    });
  }

  getKusdBalance(address: string): Promise<{ balance: string }> {
    return this.#query('getKusdBalance', [address], async (vault, readChain) => {
      const kusd = await this.#resolveUnderlyingTokenAddress(vault, readChain);
      return this.#fetchErc20Balance(vault, kusd, address, readChain);
    });
  }

  /**
   * Here the vault contract itself is the token, so the result counts vault tokens.
   * `getKusdEquivalentValue` asks for their value in the underlying asset instead.
   */
  getVkusdBalance(address: string): Promise<{ balance: string }> {
    return this.#query('getVkusdBalance', [address], (vault, readChain) =>
      this.#fetchErc20Balance(vault, vault.boringVault, address, readChain),
    );
  }

  /**
   * An omitted `staleTime` arrives in `#query` as undefined and is replaced by the value from the
   * flag, while 0 is passed on as it is.
   */
  getExchangeRate({ staleTime }: { staleTime?: number } = {}): Promise<{ rate: string }> {
    // The underscore keeps this function from shadowing the imported `read`, which it calls.
    const read_ = async (vault: VaultConfig, readChain: ReadChain) => {
      const traced = { name: TRACES.EXCHANGE_RATE_RPC, data: toData(vault, 'getRate') };
      return { rate: `${await this.#traced(traced, () => read(readChain, toRate(vault)))}` };
    };
    return this.#query('getExchangeRate', [], read_, staleTime);
  }

  getKusdEquivalentValue(address: string): Promise<{ balanceOfInAssets: string }> {
    return this.#query('getKusdEquivalentValue', [address], async (vault, readChain) => {
      const traced = { name: TRACES.KUSD_EQUIVALENT_VALUE_RPC, data: toData(vault, 'balanceOfInAssets') };
      const call = toBalanceOfInAssets(vault, address as Hex);
      return { balanceOfInAssets: `${await this.#traced(traced, () => read(readChain, call))}` };
    });
  }

  /**
   * Does not go through `#query`, because it needs no chain reader and has a fixed stale time. The
   * key names no vault, so it relies on the invalidation in `#applyVaultConfig` when the vault
   * changes.
   */
  getVaultApy(): Promise<VaultApy> {
    return this.fetchQuery({
      queryKey: [`${serviceName}:getVaultApy`],
      staleTime: VAULT_APY_STALE_TIME_MS,
      queryFn: async () => {
        const vault = this.#requireVaultConfig();
        // The table's keys are in lower case, so a configured '0xA4B1' must be lowered to find
        // 'arbitrum'. A chain that is not in the table fails before any request is made.
        const network = VEDA_API_NETWORK_NAMES[vault.chainId.toLowerCase() as Hex];
        if (!network) throw new Error(`No Veda API network name found for chain ${vault.chainId}`);
        const traced = { name: TRACES.VAULT_APY_API, data: toData(vault, 'fetchVaultApy') };
        const answer = await this.#traced(traced, () =>
          this.getJson(`/performance/${network}/${vault.boringVault}`).catch((error) => {
            // The status is carried over, so the retry policy and callers can still go by it.
            // Errors of other kinds are passed on untouched.
            if (!(error instanceof HttpError)) throw error;
            const { httpStatus } = error;
            throw new HttpError(httpStatus, `Veda performance API failed with status '${httpStatus}'`);
          }),
        );
        // The raw shape is checked first, since `normalizeVaultApyResponse` is written for answers
        // that match it.
        if (v.is(VaultApyRawResponseStruct, answer)) return normalizeVaultApyResponse(answer);
        throw new VedaResponseValidationError('Malformed response received from Veda performance API');
      },
    });
  }

  /**
   * Both branches give the same shape, marked with the source that answered. The chain branch uses
   * the public method and so benefits from its cache.
   */
  async #fetchBalance(source: BalanceSource, address: string, usedFallback: boolean) {
    if (source === 'rpc') return { ...(await this.getMoneyAccountBalance(address)), source, usedFallback };
    const { balance } = await this.messenger.call('MoneyAccountApiDataService:fetchPositions', address);
    // A missing balance is an error and not a zero, so the caller tries the fallback and does not
    // show an empty account.
    if (!balance) {
      throw new MoneyAccountBalanceUnavailableError('Money API returned a null or missing balance');
    }
    const amounts = {
      kusdBalance: balance.kusd_balance,
      vkusdValueInKusd: balance.vkusd_value_in_kusd,
      totalBalance: balance.total_balance,
    };
    // The API's schema only makes sure that these are strings. A throw here counts as a failure of
    // this source, so inconsistent amounts lead to the fallback as well.
    assertValidBalanceAmounts(amounts);
    return { ...amounts, source, usedFallback };
  }

  async #fetchErc20Balance(vault: VaultConfig, token: Hex, owner: string, readChain: ReadChain) {
    // Both token balances are traced under one name, and the token's address tells them apart.
    const data = { ...toData(vault, 'balanceOf'), tokenAddress: token };
    const balance = await this.#traced({ name: TRACES.ERC20_BALANCE_RPC, data }, () =>
      read(readChain, toBalanceOf(token, owner as Hex)),
    );
    return { balance: `${balance}` };
  }

  async #resolveUnderlyingTokenAddress(vault: VaultConfig, readChain: ReadChain): Promise<Hex> {
    // A configured address saves a request. The address read from the chain is not kept, so
    // without one in the configuration each uncached balance read asks again.
    if (vault.underlyingToken) return vault.underlyingToken;
    log('underlyingToken absent from vault config; falling back to on-chain read');
    return this.#traced({ name: TRACES.UNDERLYING_TOKEN_RPC, data: toData(vault, 'base') }, () =>
      read(readChain, toBase(vault)),
    );
  }

  /**
   * Shared path of the on-chain reads. The configuration and the chain reader are obtained inside
   * `queryFn`, so a fresh cached answer needs neither, and their absence rejects the promise
   * instead of throwing at the caller. `args` must hold every argument that changes the result, or
   * two accounts would share an entry.
   */
  #query<Data>(
    method: keyof MoneyAccountBalanceServiceMethods,
    args: readonly string[],
    ask: (vault: VaultConfig, readChain: ReadChain) => Promise<Data>,
    staleTime = this.#balanceStaleTime,
  ): Promise<Data> {
    return this.fetchQuery({
      queryKey: [`${serviceName}:${method}`, ...args],
      staleTime,
      queryFn: async () => {
        const vault = this.#requireVaultConfig();
        return ask(vault, await this.#getChainReader(vault.chainId));
      },
    });
  }

  /** Looked up for each read, since the user may have changed the network's node. */
  async #getChainReader(chainId: Hex): Promise<ReadChain> {
    const network = this.messenger.call('NetworkController:getNetworkConfigurationByChainId', chainId);
    if (!network) throw new Error(`No network configuration found for chain ${chainId}`);
    const { defaultRpcEndpointIndex, rpcEndpoints } = network;
    // With a default index of 1, the second endpoint is used. An index outside the list gives
    // undefined, which ends in the 'No provider' error below and not in a TypeError.
    const id = rpcEndpoints[defaultRpcEndpointIndex]?.networkClientId;
    const client = id ? this.messenger.call('NetworkController:getNetworkClientById', id) : undefined;
    if (!client?.provider) throw new Error(`No provider found for chain ${chainId}`);
    // Without this, the client may answer for a block that is many seconds old.
    await client.blockTracker.checkForLatestBlock();
    return (call) => client.provider.request({ method: 'eth_call', params: [call, 'latest'] });
  }

  #requireVaultConfig(): VaultConfig {
    if (!this.#vaultConfig) throw new VaultConfigNotAvailableError();
    return this.#vaultConfig;
  }

  #traced<Result>(request: { name: string; data: Record<string, string> }, work: () => Promise<Result>) {
    return traceNetworkRequest({ log, trace: this.#trace }, request, work);
  }

  #applyBalanceStaleTimeFlag(value: unknown): void {
    // An absent flag goes back to the default silently, while an invalid value does so with a log
    // entry. Removing the flag therefore undoes an earlier setting.
    const next = isStaleTime(value) ? value : DEFAULT_BALANCE_STALE_TIME;
    if (value !== undefined && !isStaleTime(value)) {
      log('Invalid balance staleTime flag value; using default', { value, default: DEFAULT_BALANCE_STALE_TIME });
    }
    if (next === this.#balanceStaleTime) return;
    log('Balance staleTime updated', { previous: this.#balanceStaleTime, next });
    this.#balanceStaleTime = next;
  }

  #applyBalanceSourcePolicyFlag(value: unknown): void {
    const next = isBalanceSourcePolicy(value) ? value : DEFAULT_BALANCE_SOURCE_POLICY;
    if (value !== undefined && !isBalanceSourcePolicy(value)) {
      log('Invalid balance source policy flag value; using default', { value, default: DEFAULT_BALANCE_SOURCE_POLICY });
    }
    // Flag changes that leave the policy as it was stop here, so the log shows real changes only.
    if (next === this.#balanceSourcePolicy) return;
    log('Balance source policy updated', { previous: this.#balanceSourcePolicy, next });
    this.#balanceSourcePolicy = next;
  }

  /**
   * Takes over the configuration from the flag and invalidates the cache if there was a different
   * one before. An absent flag clears the configuration without an error, and an invalid one
   * clears it and throws.
   */
  #applyVaultConfig(value: unknown): void {
    const previous = this.#vaultConfig;
    let next: VaultConfig | undefined;
    try {
      next = parseVaultConfig(value);
    } catch (error) {
      // Cleared before the error is thrown, so reads do not go on with a configuration that the
      // flags no longer contain.
      this.#vaultConfig = undefined;
      if (previous) {
        log('Vault config validation failed — previous config cleared; cache invalidated', { previous, error });
        void this.invalidateQueries();
      } else {
        log('Vault config validation failed — config was already absent', error);
      }
      // Passed on so that `init` and the subscriber can log it; the new state is already in place
      // by then.
      throw error;
    }
    if (!next && !previous) {
      log('Flag key still absent after remote flag change — config remains unavailable');
    }
    // Compared by content, since an equal configuration may be a different object. The order of
    // keys counts, so a mere reordering is treated as a change and costs an extra invalidation.
    // Two absent configurations are equal too.
    if (JSON.stringify(next) === JSON.stringify(previous)) return;
    this.#vaultConfig = next;
    // Nothing is invalidated on a first load, because reads without a configuration reject and
    // store no answer. If an earlier one was cleared, its answers were invalidated at that point.
    if (!previous) {
      log('Vault config loaded', next);
      return;
    }
    if (next) log('Vault config updated; cache invalidated', { previous, next });
    else log('Vault config cleared — flag key absent; cache invalidated', previous);
    // Not awaited, so the flags are applied synchronously and `init` can return without waiting
    // for the cache.
    void this.invalidateQueries();
  }
}

/**
 * The trace data common to all requests: the chain and the operation, without the account's
 * address.
 */
const toData = ({ chainId }: VaultConfig, operation: string) => ({ chainId, operation });
