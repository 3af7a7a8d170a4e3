import { type Hex, isHex, isObject } from '@nembra/primitives';
import {
  getEIP7702ChainsOfFlags,
  hasTransactionType,
  type TransactionMeta,
  type TransactionType,
} from '@nembra/transaction-controller';
import { isTransactionPayStrategy, listStablecoins, TransactionPayStrategy } from './constants';
import type { TransactionPayControllerMessenger } from './types';
import { projectLogger } from './utils/log';

// Flags come from a service. An invalid part counts as absent, so that a mistake there blocks no payment.

type Flags = Record<string, unknown>;
type Gas = { estimate: number; max: number };

export const DEFAULT_STRATEGY_ORDER: readonly TransactionPayStrategy[] = [
  TransactionPayStrategy.Relay,
  TransactionPayStrategy.Across,
  TransactionPayStrategy.Server,
];
export const DEFAULT_FALLBACK_GAS_ESTIMATE = 900_000;
export const DEFAULT_FALLBACK_GAS_MAX = 1_500_000;
export const DEFAULT_SLIPPAGE = 0.005;
export const DEFAULT_HYPERLIQUID_ACTIVATION_FEE_USD = 1;
export const SERVER_POLLING_INTERVAL = 2_000;
const DEFAULT_GAS_BUFFER = 1.3;
const DEFAULT_MAX_RATE_DRIFT_PERCENT = 5;

const readRecord = (value: unknown): Flags => (isObject(value) ? (value as Flags) : {});
const readUrl = (value: unknown): string | undefined => (typeof value === 'string' && value ? value : undefined);
const readNumber = (value: unknown): number | undefined => {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) && number >= 0 ? number : undefined;
};

function readFlag(messenger: TransactionPayControllerMessenger, name: string): Flags {
  return readRecord(messenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags[name]);
}

/** Looks up a chain id or an address, ignoring upper and lower case. */
function findByHex(record: unknown, key: Hex): unknown {
  const found = Object.entries(readRecord(record)).find(([name]) => toOneHexForm(name) === toOneHexForm(key));
  return found?.[1];
}

const toOneHexForm = (key: string): string => key.toLowerCase();

type StrategyOverride = {
  chains: Record<string, TransactionPayStrategy[]>;
  tokens: Record<string, Record<string, TransactionPayStrategy[]>>;
  default?: TransactionPayStrategy[];
};

const normalizeStrategyList = (list: unknown): TransactionPayStrategy[] =>
  Array.isArray(list) ? [...new Set(list.filter(isTransactionPayStrategy))].filter((name) => name !== 'none') : [];

function normalizeLists(record: unknown): Record<string, TransactionPayStrategy[]> {
  const lists = Object.entries(readRecord(record)).map(
    ([key, list]) => [toOneHexForm(key), normalizeStrategyList(list)] as const,
  );
  return Object.fromEntries(lists.filter(([, list]) => list.length > 0));
}

export function normalizeStrategyOverride(given: unknown): StrategyOverride {
  const { chains, default: usual, tokens } = readRecord(given);
  const byChain = Object.entries(readRecord(tokens)).map(
    ([chainId, lists]) => [toOneHexForm(chainId), normalizeLists(lists)] as const,
  );
  const list = normalizeStrategyList(usual);
  return {
    chains: normalizeLists(chains),
    tokens: Object.fromEntries(byChain.filter(([, lists]) => Object.keys(lists).length > 0)),
    default: list.length > 0 ? list : undefined,
  };
}

type StrategyRoutingConfig = {
  payStrategies: Record<'across' | 'relay' | 'server', { enabled: boolean }>;
  strategyOrder: TransactionPayStrategy[];
  strategyOverrides: { default?: StrategyOverride; transactionTypes: Record<string, StrategyOverride> };
};

export function normalizeStrategyRoutingConfig(messenger: TransactionPayControllerMessenger): StrategyRoutingConfig {
  const { strategyOrder, strategyOverrides } = readFlag(messenger, 'confirmations_pay');
  const { across, relay, server } = getPayStrategiesConfig(messenger);
  const overrides = readRecord(strategyOverrides);
  const order = normalizeStrategyList(strategyOrder);
  return {
    payStrategies: { across, relay, server },
    strategyOrder: order.length > 0 ? order : [...DEFAULT_STRATEGY_ORDER],
    strategyOverrides: {
      default: overrides.default === undefined ? undefined : normalizeStrategyOverride(overrides.default),
      transactionTypes: Object.fromEntries(
        Object.entries(readRecord(overrides.transactionTypes)).map(([type, one]) => [
          type,
          normalizeStrategyOverride(one),
        ]),
      ),
    },
  };
}

/** The strategies to try, in order. The first list that exists wins, even when all its strategies are switched off. */
export function getStrategyOrder(
  messenger: TransactionPayControllerMessenger,
  chainId: Hex | undefined,
  tokenAddress: Hex | undefined,
  transactionType: TransactionType | undefined,
  selectedPaymentMethodId?: string,
): TransactionPayStrategy[] {
  if (selectedPaymentMethodId) return [TransactionPayStrategy.Fiat];
  const { payStrategies, strategyOrder, strategyOverrides } = normalizeStrategyRoutingConfig(messenger);
  const ofType = transactionType && strategyOverrides.transactionTypes[transactionType];
  const usual = strategyOverrides.default;
  const chain = toOneHexForm(chainId ?? '');
  const token = toOneHexForm(tokenAddress ?? '');
  const list =
    ofType?.tokens[chain]?.[token] ??
    ofType?.chains[chain] ??
    usual?.tokens[chain]?.[token] ??
    usual?.chains[chain] ??
    ofType?.default ??
    usual?.default ??
    strategyOrder;
  const switches: Partial<Record<string, { enabled: boolean }>> = payStrategies;
  return list.filter((name) => switches[name]?.enabled ?? true);
}

export function getFeatureFlags(messenger: TransactionPayControllerMessenger) {
  const flags = readFlag(messenger, 'confirmations_pay');
  const { relayUrl } = messenger.call('TransactionPayController:getServices');
  const fallbackGas = readRecord(flags.relayFallbackGas);
  const chains = flags.relayDisabledGasStationChains;
  const result = {
    relayDisabledGasStationChains: Array.isArray(chains) ? chains.filter(isHex) : [],
    relayExecuteUrl: readUrl(flags.relayExecuteUrl) ?? `${relayUrl}/execute`,
    relayFallbackGas: {
      estimate: readNumber(fallbackGas.estimate) ?? DEFAULT_FALLBACK_GAS_ESTIMATE,
      max: readNumber(fallbackGas.max) ?? DEFAULT_FALLBACK_GAS_MAX,
    },
    relayQuoteUrl: readUrl(flags.relayQuoteUrl) ?? `${relayUrl}/quote`,
    slippage: readNumber(flags.slippage) ?? DEFAULT_SLIPPAGE,
  };
  projectLogger('Feature flags:', { raw: flags, result });
  return result;
}

export type PayStrategiesConfig = {
  across: { enabled: boolean; apiBase: string; fallbackGas: Gas };
  relay: { enabled: boolean };
  server: { enabled: boolean; baseUrl: string; pollingInterval: number; pollingTimeout?: number };
};

export function getPayStrategiesConfig(messenger: TransactionPayControllerMessenger): PayStrategiesConfig {
  const { across, relay } = readRecord(readFlag(messenger, 'confirmations_pay').payStrategies);
  const server = readRecord(readRecord(readFlag(messenger, 'confirmations_pay_extended').payStrategies).server);
  const { acrossUrl, intentsUrl } = messenger.call('TransactionPayController:getServices');
  const { apiBase, enabled, fallbackGas } = readRecord(across);
  const { estimate, max } = readRecord(fallbackGas);
  return {
    across: {
      apiBase: readUrl(apiBase) ?? acrossUrl,
      enabled: enabled === true,
      fallbackGas: {
        estimate: readNumber(estimate) ?? DEFAULT_FALLBACK_GAS_ESTIMATE,
        max: readNumber(max) ?? DEFAULT_FALLBACK_GAS_MAX,
      },
    },
    relay: { enabled: readRecord(relay).enabled !== false },
    server: {
      enabled: server.enabled === true,
      baseUrl: readUrl(server.baseUrl) ?? intentsUrl,
      // An interval of zero would poll without a pause.
      pollingInterval: readNumber(server.pollingInterval) || SERVER_POLLING_INTERVAL,
      pollingTimeout: readNumber(server.pollingTimeout),
    },
  };
}

export const getServerPollingInterval = (messenger: TransactionPayControllerMessenger): number =>
  getPayStrategiesConfig(messenger).server.pollingInterval;
export const getServerPollingTimeout = (messenger: TransactionPayControllerMessenger): number | undefined =>
  getPayStrategiesConfig(messenger).server.pollingTimeout;

/** Whether the relay's `/execute` is available: it needs an API key, which a proxy adds. */
export const isRelayExecuteEnabled = (messenger: TransactionPayControllerMessenger): boolean =>
  readRecord(readRecord(readFlag(messenger, 'confirmations_pay').payStrategies).relay).executeEnabled === true;

/** Tokens that count as one dollar, by chain, in lower case. */
export function getStablecoins(
  messenger: TransactionPayControllerMessenger,
): Readonly<Record<string, readonly string[]>> {
  const { stableTokens } = messenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags;
  if (!isObject(stableTokens) || Array.isArray(stableTokens)) {
    return listStablecoins(messenger.call('TransactionPayController:getServices').kusdAddresses);
  }
  const lists = Object.entries(stableTokens).flatMap(([chainId, list]) =>
    Array.isArray(list) ? [[chainId.toLowerCase(), list.filter(isHex).map((token) => token.toLowerCase())]] : [],
  );
  return Object.fromEntries(lists);
}

/** The first listed type that the transaction has decides. */
export function isRelayValidationEnabled(
  messenger: TransactionPayControllerMessenger,
  transaction: TransactionMeta,
): boolean {
  const { relay } = readRecord(readFlag(messenger, 'confirmations_pay_extended').payStrategies);
  const { default: usual, transactionTypes } = readRecord(readRecord(relay).validationEnabled);
  const ofType = Object.entries(readRecord(transactionTypes)).find(([type]) =>
    hasTransactionType(transaction, [type as TransactionType]),
  );
  return (ofType ? ofType[1] : usual) === true;
}

/** A fraction: 0.005 is half a percent. */
export function getSlippage(messenger: TransactionPayControllerMessenger, chainId: Hex, tokenAddress: Hex): number {
  const { slippage: usual, slippageTokens } = readFlag(messenger, 'confirmations_pay');
  const ofToken = readNumber(findByHex(findByHex(slippageTokens, chainId), tokenAddress));
  const slippage = ofToken ?? readNumber(usual) ?? DEFAULT_SLIPPAGE;
  const message = ofToken === undefined ? 'Using default slippage' : 'Using token-specific slippage';
  projectLogger(message, { chainId, tokenAddress, slippage });
  return slippage;
}

/** What the exchange charges for an account that it does not know yet, by type of withdrawal. */
export function getHyperliquidActivationFeeConfig(
  messenger: TransactionPayControllerMessenger,
  key?: string,
): { enabled: boolean; amountUsd: number } {
  const { default: usual, overrides } = readFlag(messenger, 'confirmations_pay_post_quote');
  const own = key ? readRecord(readRecord(overrides)[key]).hyperliquidActivationFee : undefined;
  const { amountUsd, enabled } = readRecord(own ?? readRecord(usual).hyperliquidActivationFee);
  return {
    enabled: enabled === true,
    amountUsd: typeof amountUsd === 'number' && amountUsd > 0 ? amountUsd : DEFAULT_HYPERLIQUID_ACTIVATION_FEE_USD,
  };
}

/** The factor that an estimated gas limit is multiplied by. */
export function getGasBuffer(messenger: TransactionPayControllerMessenger, chainId: Hex): number {
  const { default: usual, perChainConfig } = readRecord(readFlag(messenger, 'confirmations_pay').gasBuffer);
  return Math.max(1, readNumber(findByHex(perChainConfig, chainId)) ?? readNumber(usual) ?? DEFAULT_GAS_BUFFER);
}

/** By how many percent the rate for the bought coin may fall after the user saw it. */
export const getFiatMaxRateDriftPercent = (messenger: TransactionPayControllerMessenger): number =>
  readNumber(readRecord(readFlag(messenger, 'confirmations_pay_fiat')).maxRateDriftPercent) ??
  DEFAULT_MAX_RATE_DRIFT_PERCENT;

/** Whether the money account's own dollars can be bought directly. */
export const getDirectMoneyKusdEnabled = (messenger: TransactionPayControllerMessenger): boolean =>
  readFlag(messenger, 'confirmations_pay_fiat').directMoneyKusdEnabled === true;

export const isEIP7702Chain = (messenger: TransactionPayControllerMessenger, chainId: Hex): boolean =>
  getEIP7702ChainsOfFlags(messenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags).some(
    (chain) => toOneHexForm(chain) === toOneHexForm(chainId),
  );

/** Whether somebody else pays the network fees on a chain. */
export const areGasFeesSponsored = (messenger: TransactionPayControllerMessenger, chainId: Hex): boolean =>
  Boolean(readFlag(messenger, 'gasFeesSponsoredNetwork')[chainId]);

/** Whether token data comes from the unified assets state. */
export const getAssetsUnifyStateFeature = (messenger: TransactionPayControllerMessenger): boolean =>
  readFlag(messenger, 'assetsUnifyState').enabled === true;

/** Whether balances on a chain are read elsewhere than through the node provider. */
export function isChainExcludedFromNodara(messenger: TransactionPayControllerMessenger, chainId: Hex): boolean {
  const { excludedNodaraChains } = readFlag(messenger, 'confirmations_pay');
  return (
    Array.isArray(excludedNodaraChains) &&
    excludedNodaraChains.some((chain) => typeof chain === 'string' && toOneHexForm(chain) === toOneHexForm(chainId))
  );
}
