/*
 * Decides whether a transaction on a chain may go through the smart transactions relay, and
 * supplies the chain's timing settings. Remote flags are validated first, with built-in values
 * replacing unusable ones. The decision then builds up in layers: chain, flag and RPC host must
 * allow it, the relay must be reported live, and finally the user must have opted in.
 */
import type { SmartTransactionsControllerState } from '@nembra/smart-transactions-controller';
import { createSelector } from 'reselect';
import * as v from 'valibot';
import { buildSettings } from '~/platform/build-settings';
import type { RootState } from '~/store/types';
import { hostnameOf } from '~/util/networks';
import { getAllowedSmartTransactionsChainIds } from '~/util/transactions';
import { selectRemoteFeatureFlags } from './featureFlagController';
import { selectEvmNetworkConfigurationsByChainId } from './networkController';
import { selectPreferences } from './preferencesController';

export const SMART_TRANSACTIONS_ALLOWED_RPC_HOSTS_FLAG = 'smartTransactionsAllowedRpcHosts';
const SMART_TRANSACTIONS_NETWORKS_FLAG = 'smartTransactionsNetworks';

/** Host name endings. */
export const DEFAULT_SMART_TRANSACTIONS_ALLOWED_RPC_HOSTS: readonly string[] =
  buildSettings.smartTransactionsRpcHosts.split(',');

/**
 * An empty list is rejected as well, so it leads to the default hosts instead of blocking every
 * host.
 */
const HostsSchema = v.pipe(v.array(v.string()), v.minLength(1));

const ChainFlagsSchema = v.object({
  isActive: v.optional(v.boolean()),
  /** In milliseconds. */
  batchStatusPollingInterval: v.optional(v.pipe(v.number(), v.minValue(0))),
  /** In seconds. */
  expectedDeadline: v.optional(v.pipe(v.number(), v.gtValue(0))),
  maxDeadline: v.optional(v.pipe(v.number(), v.gtValue(0))),
});
export type SmartTransactionsFeatureFlags = v.InferOutput<typeof ChainFlagsSchema>;

const NO_FLAGS: SmartTransactionsFeatureFlags = Object.freeze({});

const selectState = (state: RootState): SmartTransactionsControllerState['smartTransactionsState'] | undefined =>
  state.engine.backgroundState.SmartTransactionsController?.smartTransactionsState;

export const selectSmartTransactionsOptInStatus = (state: RootState) =>
  selectPreferences(state).smartTransactionsOptInStatus;

/**
 * Endings of RPC host names that support smart transactions. Other nodes do not know transactions that the relay holds.
 */
export const selectAllowedSmartTransactionsRpcHosts = createSelector([selectRemoteFeatureFlags], (flags) => {
  const { success, output } = v.safeParse(HostsSchema, flags[SMART_TRANSACTIONS_ALLOWED_RPC_HOSTS_FLAG]);
  return success ? output : DEFAULT_SMART_TRANSACTIONS_ALLOWED_RPC_HOSTS;
});

const selectFlagsByChain = createSelector([selectRemoteFeatureFlags], (flags) => {
  // Object() turns a missing flag into an empty object, so the lookups below cannot throw.
  const byChain = Object(flags[SMART_TRANSACTIONS_NETWORKS_FLAG]) as Record<string, unknown>;
  const read = (name: string) => {
    const { success, output } = v.safeParse(ChainFlagsSchema, byChain[name]);
    // One invalid field discards the whole entry, which then has only the common values.
    return success ? output : NO_FLAGS;
  };
  const common = read('default');
  // A chain's own values override the common ones. With default { isActive: true,
  // expectedDeadline: 45 } and 0x1 { expectedDeadline: 60 }, chain 0x1 gets { isActive: true,
  // expectedDeadline: 60 }.
  return Object.fromEntries(Object.keys(byChain).map((name) => [name, { ...common, ...read(name) }]));
});

export const getSmartTransactionsFeatureFlagsForChain = (
  state: RootState,
  chainId: string | undefined,
): SmartTransactionsFeatureFlags => {
  const flags = selectFlagsByChain(state);
  // A chain without an entry gets the common flags here, whereas selectMayUseSmartTransactions
  // requires an entry for the chain itself.
  return flags[chainId ?? ''] ?? flags.default ?? NO_FLAGS;
};

/**
 * Whether smart transactions are allowed on a chain. Whether the relay supports the chain must be requested separately.
 */
export function selectMayUseSmartTransactions(state: RootState, chainId: string | undefined): boolean {
  // For a chain that is not allowed this is undefined, which leaves the host empty and the result
  // false.
  const network = getAllowedSmartTransactionsChainIds().find((allowed) => allowed === chainId);
  const configuration = network && selectEvmNetworkConfigurationsByChainId(state)[network];
  const url = configuration?.rpcEndpoints[configuration.defaultRpcEndpointIndex]?.url;
  // Both sides get a leading dot before comparison, so endings match whole labels only: for
  // example.com, rpc.example.com and example.com match, but myexample.com does not.
  const host = url && hostnameOf(url);
  return (
    selectFlagsByChain(state)[chainId ?? '']?.isActive === true &&
    Boolean(host) &&
    selectAllowedSmartTransactionsRpcHosts(state).some((end) => `.${host}`.endsWith(end.replace(/^\.?/, '.')))
  );
}

/** Whether smart transactions are supported on a chain, whatever the user's setting. */
export const selectSmartTransactionsEnabled = (state: RootState, chainId: string | undefined): boolean =>
  selectMayUseSmartTransactions(state, chainId) &&
  selectState(state)?.livenessByChainId[chainId as `0x${string}`] === true;

/**
 * The user's setting is checked first, so the chain is not examined for a user who has opted out.
 */
export const selectShouldUseSmartTransaction = (state: RootState, chainId: string | undefined): boolean =>
  selectSmartTransactionsOptInStatus(state) && selectSmartTransactionsEnabled(state, chainId);
