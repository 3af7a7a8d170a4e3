import { type Hex, isObject, type Json, keysOf } from '@nembra/primitives';
import type { TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { STABLECOINS, TransactionPayStrategy } from '../constants';
import type { TransactionPayControllerMessenger } from '../types';
import { projectLogger } from './log';
import { hasPayType } from './transactions';

// Every accessor reads the flags anew, so a change counts from the next call on. What makes no sense in them counts as
// absent.

export const DEFAULT_STRATEGY_ORDER: readonly TransactionPayStrategy[] = [
  TransactionPayStrategy.Relay,
  TransactionPayStrategy.Across,
  TransactionPayStrategy.Server,
];
export const DEFAULT_FALLBACK_GAS_ESTIMATE = 900_000;
export const DEFAULT_FALLBACK_GAS_MAX = 1_500_000;
/** A fraction. */
export const DEFAULT_SLIPPAGE = 0.005;
export const DEFAULT_HYPERLIQUID_ACTIVATION_FEE_USD = 1;
export const SERVER_POLLING_INTERVAL = 2000;
const DEFAULT_GAS_BUFFER = 1.5;
const DEFAULT_FIAT_MAX_RATE_DRIFT_PERCENT = 5;

type FeeSpan = { estimate: number; max: number };
type Override = {
  chains: Record<string, TransactionPayStrategy[]>;
  tokens: Record<string, Record<string, TransactionPayStrategy[]>>;
  default: TransactionPayStrategy[] | undefined;
};

/** The strategies to try, in this order. */
export function getStrategyOrder(
  messenger: TransactionPayControllerMessenger,
  chainId?: Hex,
  tokenAddress?: Hex,
  transactionType?: TransactionType,
  selectedPaymentMethodId?: string,
): TransactionPayStrategy[] {
  if (selectedPaymentMethodId) return [TransactionPayStrategy.Fiat];
  const config = normalizeStrategyRoutingConfig(messenger);
  const { default: general, transactionTypes } = config.strategyOverrides;
  const ofType = transactionType ? transactionTypes[transactionType] : undefined;
  const chain = chainId?.toLowerCase() ?? '';
  const token = tokenAddress?.toLowerCase() ?? '';
  const order =
    ofType?.tokens[chain]?.[token] ??
    ofType?.chains[chain] ??
    general?.tokens[chain]?.[token] ??
    general?.chains[chain] ??
    ofType?.default ??
    general?.default ??
    config.strategyOrder;
  const isOff = (name: TransactionPayStrategy) => Object.hasOwn(config.enabled, name) && !config.enabled[name];
  return order.filter((name) => !isOff(name));
}

function normalizeStrategyRoutingConfig(messenger: TransactionPayControllerMessenger) {
  const { strategyOrder, strategyOverrides } = readFlag(messenger, 'confirmations_pay');
  const { across, relay, server } = getPayStrategiesConfig(messenger);
  const { default: general, transactionTypes } = fieldsOf(strategyOverrides);
  const order = readNames(strategyOrder);
  return {
    enabled: { across: across.enabled, relay: relay.enabled, server: server.enabled } as Record<string, boolean>,
    strategyOrder: order.length > 0 ? order : [...DEFAULT_STRATEGY_ORDER],
    strategyOverrides: {
      default: general === undefined ? undefined : normalizeStrategyOverride(general),
      transactionTypes: mapFields(transactionTypes, normalizeStrategyOverride),
    },
  };
}

function normalizeStrategyOverride(value: unknown): Override {
  const { chains, tokens, default: names } = fieldsOf(value);
  const readLists = (lists: unknown) => {
    const entries = Object.entries(fieldsOf(lists)).map(([key, list]) => [key.toLowerCase(), readNames(list)] as const);
    return Object.fromEntries(entries.filter(([, list]) => list.length > 0));
  };
  const byChain = Object.entries(fieldsOf(tokens)).map(([chainId, lists]) => [chainId.toLowerCase(), readLists(lists)]);
  const list = readNames(names);
  return {
    chains: readLists(chains),
    tokens: Object.fromEntries(byChain.filter(([, lists]) => Object.keys(lists as object).length > 0)),
    default: list.length > 0 ? list : undefined,
  };
}

const USABLE_NAMES: readonly unknown[] = Object.values(TransactionPayStrategy).filter(
  (name) => name !== TransactionPayStrategy.None,
);

const readNames = (value: unknown): TransactionPayStrategy[] =>
  Array.isArray(value) ? [...new Set(value)].filter((name) => USABLE_NAMES.includes(name)) : [];

export type PayFeatureFlags = {
  relayDisabledGasStationChains: string[];
  relayExecuteUrl: string;
  relayFallbackGas: FeeSpan;
  relayQuoteUrl: string;
  slippage: number;
};

export function getFeatureFlags(messenger: TransactionPayControllerMessenger): PayFeatureFlags {
  const flag = readFlag(messenger, 'confirmations_pay');
  const { relayUrl } = messenger.call('TransactionPayController:getServices');
  const gas = fieldsOf(flag.relayFallbackGas);
  const chains = flag.relayDisabledGasStationChains;
  const result = {
    relayDisabledGasStationChains: Array.isArray(chains) ? chains.map((chainId) => String(chainId).toLowerCase()) : [],
    relayExecuteUrl: readText(flag.relayExecuteUrl) ?? `${relayUrl}/execute`,
    relayFallbackGas: {
      estimate: readPositive(Number(gas.estimate)) ?? DEFAULT_FALLBACK_GAS_ESTIMATE,
      max: readPositive(Number(gas.max)) ?? DEFAULT_FALLBACK_GAS_MAX,
    },
    relayQuoteUrl: readText(flag.relayQuoteUrl) ?? `${relayUrl}/quote`,
    slippage: readFraction(flag.slippage) ?? DEFAULT_SLIPPAGE,
  };
  projectLogger('Feature flags:', flag, result);
  return result;
}

export function getPayStrategiesConfig(messenger: TransactionPayControllerMessenger) {
  const { acrossUrl, intentsUrl } = messenger.call('TransactionPayController:getServices');
  const { across, relay } = mapFields(readFlag(messenger, 'confirmations_pay').payStrategies, fieldsOf);
  const { server } = mapFields(readFlag(messenger, 'confirmations_pay_extended').payStrategies, fieldsOf);
  const fallbackGas = fieldsOf(across?.fallbackGas);
  return {
    across: {
      apiBase: readText(across?.apiBase) ?? acrossUrl,
      enabled: readSwitch(across?.enabled) ?? false,
      /** As the flag has them: a text stays one. */
      fallbackGas: {
        estimate: (fallbackGas.estimate ?? DEFAULT_FALLBACK_GAS_ESTIMATE) as number | string,
        max: (fallbackGas.max ?? DEFAULT_FALLBACK_GAS_MAX) as number | string,
      },
    },
    relay: { enabled: readSwitch(relay?.enabled) ?? true },
    server: {
      baseUrl: readText(server?.baseUrl) ?? intentsUrl,
      enabled: readSwitch(server?.enabled) ?? false,
      pollingInterval: readPositive(server?.pollingInterval) ?? SERVER_POLLING_INTERVAL,
      pollingTimeout: readPositive(server?.pollingTimeout),
    },
  };
}

export const getServerPollingInterval = (messenger: TransactionPayControllerMessenger): number =>
  getPayStrategiesConfig(messenger).server.pollingInterval;
export const getServerPollingTimeout = (messenger: TransactionPayControllerMessenger): number | undefined =>
  getPayStrategiesConfig(messenger).server.pollingTimeout;

/** By chain, all in lower case. */
export function getStablecoins(messenger: TransactionPayControllerMessenger): Record<string, readonly string[]> {
  const flag = readFlags(messenger).stableTokens;
  if (!isObject(flag) || Array.isArray(flag)) return STABLECOINS;
  return Object.fromEntries(
    Object.entries(flag)
      .filter((entry): entry is [string, Json[]] => Array.isArray(entry[1]))
      .map(([chainId, tokens]) => [chainId.toLowerCase(), tokens.map((token) => String(token).toLowerCase())]),
  );
}

export function isStablecoin(messenger: TransactionPayControllerMessenger, chainId: Hex, tokenAddress: Hex): boolean {
  return getStablecoins(messenger)[chainId.toLowerCase()]?.includes(tokenAddress.toLowerCase()) ?? false;
}

export function isRelayValidationEnabled(
  messenger: TransactionPayControllerMessenger,
  transaction: TransactionMeta,
): boolean {
  const { relay } = mapFields(readFlag(messenger, 'confirmations_pay_extended').payStrategies, fieldsOf);
  const validation = fieldsOf(relay?.validationEnabled);
  const byType = fieldsOf(validation.transactionTypes);
  const type = keysOf(byType).find((name) => hasPayType(transaction, [name as TransactionType]));
  return (type === undefined ? undefined : readSwitch(byType[type])) ?? readSwitch(validation.default) ?? false;
}

/** A fraction: 0.005 is half a percent. */
export function getSlippage(messenger: TransactionPayControllerMessenger, chainId: Hex, tokenAddress: Hex): number {
  const { slippage: general, slippageTokens } = readFlag(messenger, 'confirmations_pay');
  const ofToken = readFraction(findField(findField(slippageTokens, chainId), tokenAddress));
  const slippage = ofToken ?? readFraction(general) ?? DEFAULT_SLIPPAGE;
  const message = ofToken === undefined ? 'Using default slippage' : 'Using token-specific slippage';
  projectLogger(message, { chainId, tokenAddress, slippage });
  return slippage;
}

export function getHyperliquidActivationFeeConfig(
  messenger: TransactionPayControllerMessenger,
  key?: string,
): { enabled: boolean; amountUsd: number } {
  const { default: general, overrides } = readFlag(messenger, 'confirmations_pay_post_quote');
  const ofKey = key === undefined ? undefined : fieldsOf(fieldsOf(overrides)[key]).hyperliquidActivationFee;
  const { amountUsd, enabled } = fieldsOf(ofKey ?? fieldsOf(general).hyperliquidActivationFee);
  return {
    enabled: readSwitch(enabled) ?? false,
    amountUsd: readPositive(amountUsd) ?? DEFAULT_HYPERLIQUID_ACTIVATION_FEE_USD,
  };
}

/** What an estimated gas limit is multiplied by. */
export function getGasBuffer(messenger: TransactionPayControllerMessenger, chainId: Hex): number {
  const buffer = fieldsOf(readFlag(messenger, 'transactions').gasEstimateBuffer);
  const found = readPositive(findField(buffer.byChainId, chainId)) ?? readPositive(buffer.default);
  return Math.max(1, found ?? DEFAULT_GAS_BUFFER);
}

export function getFiatMaxRateDriftPercent(messenger: TransactionPayControllerMessenger): number {
  const { fiatMaxRateDriftPercent } = readFlag(messenger, 'confirmations_pay_extended');
  return readPositive(fiatMaxRateDriftPercent) ?? DEFAULT_FIAT_MAX_RATE_DRIFT_PERCENT;
}

/** Whether a money-account deposit can be bought as kUSD right away. */
export function getDirectMoneyKusdEnabled(messenger: TransactionPayControllerMessenger): boolean {
  return readSwitch(readFlag(messenger, 'confirmations_pay_extended').directMoneyKusdEnabled) ?? false;
}

export function isEIP7702Chain(messenger: TransactionPayControllerMessenger, chainId: Hex): boolean {
  return findField(readFlag(messenger, 'eip7702').contracts, chainId) !== undefined;
}

/** Whether balances and prices are read from the one state of all assets. */
export function getAssetsUnifyStateFeature(messenger: TransactionPayControllerMessenger): boolean {
  return readSwitch(readFlag(messenger, 'assetsUnifyState').enabled) ?? false;
}

/** Whether balances on the chain are read from any node, rather than the node provider's. */
export function isChainExcludedFromNodara(messenger: TransactionPayControllerMessenger, chainId: Hex): boolean {
  const { nodaraExcludedChains } = readFlag(messenger, 'confirmations_pay_extended');
  return Array.isArray(nodaraExcludedChains) && nodaraExcludedChains.includes(chainId.toLowerCase());
}

const readFlags = (messenger: TransactionPayControllerMessenger) =>
  messenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags;
const readFlag = (messenger: TransactionPayControllerMessenger, name: string) => fieldsOf(readFlags(messenger)[name]);

const fieldsOf = (value: unknown): Record<string, unknown> =>
  isObject(value) && !Array.isArray(value) ? (value as Record<string, unknown>) : {};

function mapFields<Result>(value: unknown, read: (field: unknown) => Result): Record<string, Result | undefined> {
  return Object.fromEntries(Object.entries(fieldsOf(value)).map(([key, field]) => [key, read(field)]));
}

/** Finds a key in whatever case it is written. */
function findField(value: unknown, key: string): unknown {
  return Object.entries(fieldsOf(value)).find(([name]) => name.toLowerCase() === key.toLowerCase())?.[1];
}

const readSwitch = (value: unknown) => (typeof value === 'boolean' ? value : undefined);
const readText = (value: unknown) => (typeof value === 'string' && value ? value : undefined);
const readPositive = (value: unknown) =>
  typeof value === 'number' && Number.isFinite(value) && value > 0 ? value : undefined;
const readFraction = (value: unknown) => (typeof value === 'number' && value >= 0 && value < 1 ? value : undefined);
