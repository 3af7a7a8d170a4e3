/*
 * Checks order and withdrawal input before it is sent, and works out order limits and the
 * supported assets. The validators return a result with an error code instead of throwing, and
 * stop at the first rule that fails, so the order of the checks decides which code a caller sees.
 * Strategy orders pass a common check of which fields may be set and are then handed to the check
 * for their own type. Withdrawals have separate checks for the request, the asset and the balance,
 * which don't call each other, so a caller has to combine them. The debug loggers are optional and
 * don't affect the results.
 */
import type { CaipAssetType } from '@nembra/primitives';
import { isValidHexAddress } from '@nembra/primitives';
import { PERPS_ERROR_CODES, type PerpsErrorCode } from '../constants/errorCodes';
import {
  HYPERLIQUID_ASSET_CONFIGS,
  HYPERLIQUID_ORDER_LIMITS,
  HYPERLIQUID_TWAP_LIMITS,
} from '../constants/hyperLiquidConfig';
import { CHASE_ORDER_CONFIG, SCALE_ORDER_COUNT } from '../constants/perpsConfig';
import type { PerpsOrderKind, PerpsStrategyOrderKind } from '../types/orderKinds';
import type { PerpsDebugLogger } from '../types/platform';
import type {
  PerpsAssetRoute,
  PerpsOrderParams,
  PerpsPathFilter,
  PerpsValidationResult,
  PerpsWithdrawParams,
} from '../types/records';
import { getTriggerExecution, isStrategyOrderType } from './orderKinds';

/**
 * One shared object serves as the successful result, so it is frozen: a caller that changed it
 * would change the outcome of later validations.
 */
const VALID: PerpsValidationResult = Object.freeze({ isValid: true });
const invalid = (error: PerpsErrorCode): PerpsValidationResult => ({ isValid: false, error });

/** Fields that belong to a single strategy type. */
const STRATEGY_FIELD_OWNERS = {
  twapDuration: 'twap',
  twapRandomize: 'twap',
  scaleMinPrice: 'scale',
  scaleMaxPrice: 'scale',
  scaleNumOrders: 'scale',
  chaseIntervalMs: 'chase',
  chaseMaxDurationMs: 'chase',
  chaseMaxRepricings: 'chase',
} as const satisfies Partial<Record<keyof PerpsOrderParams, PerpsStrategyOrderKind>>;

/**
 * Fields that a strategy order must not set. The `satisfies` clause makes the compiler reject a
 * name that is not an order field.
 */
const PLAIN_ORDER_FIELDS = [
  'price',
  'triggerPrice',
  'timeInForce',
  'clientOrderId',
  'takeProfitPrice',
  'stopLossPrice',
  'takeProfitSize',
  'stopLossSize',
] as const satisfies (keyof PerpsOrderParams)[];

/** Whether an order has exactly the fields of its type. An empty string counts as set. */
export function validateStrategyOrderParams(params: PerpsOrderParams): PerpsValidationResult {
  // Undefined for market, limit and trigger orders, and for a missing type. No field owner equals
  // undefined, so such orders may not set a strategy field at all.
  const kind = isStrategyOrderType(params.orderType) ? params.orderType : undefined;
  const isSet = (field: keyof PerpsOrderParams) => params[field] !== undefined && params[field] !== null;
  const owned = Object.entries(STRATEGY_FIELD_OWNERS) as [keyof PerpsOrderParams, PerpsStrategyOrderKind][];
  // Runs before plain orders are let through, so that they are checked too. A market order with
  // `twapDuration` fails here, as does a scale order with `chaseIntervalMs`.
  if (owned.some(([field, owner]) => owner !== kind && isSet(field))) {
    return invalid(PERPS_ERROR_CODES.ORDER_STRATEGY_PARAMS_NOT_SUPPORTED);
  }
  if (!kind) return VALID;
  if (PLAIN_ORDER_FIELDS.some(isSet)) return invalid(PERPS_ERROR_CODES.ORDER_STRATEGY_FIELD_UNSUPPORTED);
  return STRATEGY_CHECKS[kind](params);
}

/**
 * Can name the functions below because function declarations are hoisted. The table itself is read
 * when an order is validated, after the module has loaded.
 */
const STRATEGY_CHECKS: Readonly<Record<PerpsStrategyOrderKind, (params: PerpsOrderParams) => PerpsValidationResult>> = {
  twap: validateTwapParams,
  scale: validateScaleParams,
  chase: validateChaseParams,
};

/**
 * Takes whole minutes with both limits included, so 30.5 is refused whatever the limits are. A
 * missing duration has its own code.
 */
function validateTwapParams({ twapDuration }: PerpsOrderParams): PerpsValidationResult {
  if (twapDuration === undefined) return invalid(PERPS_ERROR_CODES.ORDER_TWAP_DURATION_REQUIRED);
  const { MinDurationMinutes, MaxDurationMinutes } = HYPERLIQUID_TWAP_LIMITS;
  const isAllowed =
    Number.isInteger(twapDuration) && twapDuration >= MinDurationMinutes && twapDuration <= MaxDurationMinutes;
  return isAllowed ? VALID : invalid(PERPS_ERROR_CODES.ORDER_TWAP_DURATION_INVALID);
}

function validateScaleParams({
  scaleMinPrice,
  scaleMaxPrice,
  scaleNumOrders,
}: PerpsOrderParams): PerpsValidationResult {
  // An empty price counts as missing here and gives the "required" code, not the "invalid" one.
  if (!scaleMinPrice || !scaleMaxPrice) return invalid(PERPS_ERROR_CODES.ORDER_SCALE_RANGE_REQUIRED);
  const [least, most] = [Number.parseFloat(scaleMinPrice), Number.parseFloat(scaleMaxPrice)];
  // Written as a negated condition so that NaN from an unreadable price fails as well. Equal
  // prices such as "2" and "2" are no range, and `parseFloat` can return Infinity, which the last
  // part refuses.
  if (!(least > 0 && most > least && Number.isFinite(most)))
    return invalid(PERPS_ERROR_CODES.ORDER_SCALE_RANGE_INVALID);
  // Reached only with a valid range. A missing count gets the same code as one that is fractional
  // or out of range.
  const isAllowed =
    scaleNumOrders !== undefined &&
    Number.isInteger(scaleNumOrders) &&
    scaleNumOrders >= SCALE_ORDER_COUNT.min &&
    scaleNumOrders <= SCALE_ORDER_COUNT.max;
  return isAllowed ? VALID : invalid(PERPS_ERROR_CODES.ORDER_SCALE_COUNT_INVALID);
}

/**
 * Missing settings take their defaults before the checks, so a given interval is also compared
 * with the default duration when no duration is given.
 */
function validateChaseParams({
  chaseIntervalMs = CHASE_ORDER_CONFIG.DefaultIntervalMs,
  chaseMaxDurationMs = CHASE_ORDER_CONFIG.DefaultMaxDurationMs,
  chaseMaxRepricings = CHASE_ORDER_CONFIG.DefaultMaxRepricings,
}: PerpsOrderParams): PerpsValidationResult {
  if (!Number.isFinite(chaseIntervalMs) || chaseIntervalMs < CHASE_ORDER_CONFIG.MinIntervalMs) {
    return invalid(PERPS_ERROR_CODES.ORDER_CHASE_INTERVAL_INVALID);
  }
  // The duration must last for at least one interval: 4000 with an interval of 5000 is refused. A
  // bad number of repricings shares the duration's error code.
  const isAllowed =
    Number.isFinite(chaseMaxDurationMs) &&
    chaseMaxDurationMs >= chaseIntervalMs &&
    Number.isInteger(chaseMaxRepricings) &&
    chaseMaxRepricings >= 1;
  return isAllowed ? VALID : invalid(PERPS_ERROR_CODES.ORDER_CHASE_DURATION_INVALID);
}

/** Whether a partial take profit or stop loss has a price and is not larger than the order. */
export function validatePartialTpslSizes(params: PerpsOrderParams): PerpsValidationResult {
  // Drops the sign, because the exit sizes are compared as positive amounts.
  const whole = Math.abs(Number.parseFloat(params.size));
  const pairs = [
    { size: params.takeProfitSize, price: params.takeProfitPrice },
    { size: params.stopLossSize, price: params.stopLossPrice },
  ];
  const isWrong = pairs.some(({ size, price }) => {
    // Without a partial size there is nothing to check, even if an exit price is set.
    if (size === undefined) return false;
    const part = Number.parseFloat(size);
    // A part equal to the whole order is allowed. With an order of 1, "0.5" and "1" pass, "1.5"
    // fails, and an empty or unreadable size fails because NaN is not above zero.
    return !price || !(part > 0) || part > whole;
  });
  return isWrong ? invalid(PERPS_ERROR_CODES.ORDER_TPSL_SIZE_INVALID) : VALID;
}

/** The largest order value in dollars that the exchange accepts. */
export function getMaxOrderValue(leverage: number, orderType: PerpsOrderKind): number {
  // Tiers are tested from the highest down and include their lower bound: 25 takes `HighLeverage`,
  // 24.9 takes `MediumHighLeverage`, 10 takes `MediumLeverage` and 9.99 takes `LowLeverage`.
  const { MarketOrderLimits: limits, LimitOrderMultiplier } = HYPERLIQUID_ORDER_LIMITS;
  const limit =
    leverage >= 25
      ? limits.HighLeverage
      : leverage >= 20
        ? limits.MediumHighLeverage
        : leverage >= 10
          ? limits.MediumLeverage
          : limits.LowLeverage;
  // Trigger orders count by how they execute: `stop_limit` gets the multiplied limit,
  // `stop_market` the plain one.
  return getTriggerExecution(orderType) === 'limit' ? limit * LimitOrderMultiplier : limit;
}

/** `error` is the exchange's own text, since there is no code for it. */
export function validateCoinExists(
  symbol: string,
  coinToAssetId: ReadonlyMap<string, number>,
): { isValid: boolean; error?: string } {
  return coinToAssetId.has(symbol) ? VALID : { isValid: false, error: `Asset ${symbol} not found` };
}

/**
 * Looks at the request alone. Whether the asset is supported and the balance suffices is left to
 * `validateAssetSupport` and `validateBalance`.
 */
export function validateWithdrawalParams(
  params: Partial<PerpsWithdrawParams>,
  debugLogger?: PerpsDebugLogger,
): PerpsValidationResult {
  const { assetId, amount, destination } = params;
  const log = (text: string, data: object) => debugLogger?.log(`validateWithdrawalParams: ${text}`, data);
  log('Starting validation', {
    params,
    hasAssetId: Boolean(assetId),
    hasAmount: Boolean(amount),
    hasDestination: Boolean(destination),
  });
  // Logs and returns the same code, so the log can't disagree with the result.
  const refuse = (error: PerpsErrorCode, text: string, data: object) => {
    log(text, { error, ...data });
    return invalid(error);
  };
  if (!assetId) return refuse(PERPS_ERROR_CODES.WITHDRAW_ASSET_ID_REQUIRED, 'Missing assetId', { params });
  if (!amount) return refuse(PERPS_ERROR_CODES.WITHDRAW_AMOUNT_REQUIRED, 'Missing amount', { params });
  const parsedAmount = Number.parseFloat(amount);
  // The negated form catches zero, negative amounts and NaN in one test.
  if (!(parsedAmount > 0)) {
    const data = { amount, parsedAmount, isNaN: Number.isNaN(parsedAmount) };
    return refuse(PERPS_ERROR_CODES.WITHDRAW_AMOUNT_POSITIVE, 'Invalid amount', data);
  }
  // The destination is optional: a missing or empty one passes, and just a given one must be a
  // valid hex address.
  if (destination && !isValidHexAddress(destination)) {
    const data = { destination, isValidHex: false };
    return refuse(PERPS_ERROR_CODES.WITHDRAW_INVALID_DESTINATION, 'Invalid destination address', data);
  }
  log('All validations passed', { assetId, amount, destination: destination || 'will use user wallet' });
  return VALID;
}

/**
 * Letter case decides what is logged, not the result: an id that differs from a route only in case
 * is still accepted.
 */
export function validateAssetSupport(
  assetId: string,
  supportedRoutes: readonly Pick<PerpsAssetRoute, 'assetId'>[],
  debugLogger?: PerpsDebugLogger,
): PerpsValidationResult {
  const supportedAssetIds = supportedRoutes.map((route) => route.assetId);
  debugLogger?.log('validateAssetSupport: Checking asset support', {
    assetId,
    supportedRoutesCount: supportedRoutes.length,
  });
  const matchedAssetId = supportedAssetIds.find((supported) => supported.toLowerCase() === assetId.toLowerCase());
  if (!matchedAssetId) {
    const error = PERPS_ERROR_CODES.WITHDRAW_ASSET_NOT_SUPPORTED;
    const data = { error, assetId, supportedAssetIds, checkedCaseInsensitive: true };
    debugLogger?.log('validateAssetSupport: Asset not supported', data);
    return invalid(error);
  }
  // Searches the whole list again, because the first match regardless of case may be spelled
  // differently from a later, exact one.
  if (supportedAssetIds.some((supported) => supported === assetId)) {
    debugLogger?.log('validateAssetSupport: Asset is supported', { assetId });
  } else {
    const data = { providedAssetId: assetId, matchedAssetId };
    debugLogger?.log('\u26A0\uFE0F validateAssetSupport: Asset supported with case mismatch', data);
  }
  return VALID;
}

/**
 * Withdrawing the full balance is allowed: 5 of 5 passes, 5.000001 of 5 does not.
 */
export function validateBalance(
  withdrawAmount: number,
  withdrawableBalance: number,
  debugLogger?: PerpsDebugLogger,
): PerpsValidationResult {
  const amounts = { withdrawAmount, withdrawableBalance };
  const difference = withdrawableBalance - withdrawAmount;
  // Used for logging only. A balance of zero gives "Infinity%" or "NaN%" here and does not throw.
  const percentage = `${((withdrawAmount / withdrawableBalance) * 100).toFixed(2)}%`;
  debugLogger?.log('validateBalance: Checking balance sufficiency', { ...amounts, difference });
  // Also false for a balance of NaN.
  if (!(withdrawAmount <= withdrawableBalance)) {
    const error = PERPS_ERROR_CODES.WITHDRAW_INSUFFICIENT_BALANCE;
    const data = { error, ...amounts, shortfall: -difference, percentageOfAvailable: percentage };
    debugLogger?.log('validateBalance: Insufficient balance', data);
    return invalid(error);
  }
  const data = { ...amounts, remainingBalance: difference, percentageUsed: percentage };
  debugLogger?.log('validateBalance: Balance is sufficient', data);
  return VALID;
}

/** The assets for deposits and withdrawals on a network. */
export function getSupportedAssets(isTestnet = false): CaipAssetType[] {
  return Object.values(HYPERLIQUID_ASSET_CONFIGS).map((config) => config[isTestnet ? 'testnet' : 'mainnet']);
}

/** The supported assets that match the filter. */
export function getSupportedPaths(params?: PerpsPathFilter, debugLogger?: PerpsDebugLogger): CaipAssetType[] {
  // The network is chosen before filtering, so the chain and asset id filters search the assets of
  // one network.
  const isTestnet = params?.isTestnet ?? false;
  const allAssets = getSupportedAssets(isTestnet);
  const filteredAssets = applyPathFilters(allAssets, params, debugLogger);
  debugLogger?.log('HyperLiquid: getSupportedPaths', {
    isTestnet,
    requestedParams: params,
    allAssets,
    filteredAssets,
    returnType: 'CaipAssetId[]',
    example: filteredAssets[0],
  });
  return filteredAssets;
}

/**
 * Applies the filters in a fixed order: chain, symbol, asset id. The symbol step starts a new
 * list, so the order affects the result.
 */
function applyPathFilters(
  assets: CaipAssetType[],
  params: PerpsPathFilter | undefined,
  debugLogger: PerpsDebugLogger | undefined,
): CaipAssetType[] {
  const log = (text: string, data: object) => debugLogger?.log(`HyperLiquid: applyPathFilters - ${text}`, data);
  if (!params) {
    log('no params, returning all assets', { assets });
    return assets;
  }
  log('starting filter', { initialAssets: assets, filterParams: params });
  const { chainId, symbol, assetId, isTestnet = false } = params;
  let filtered = assets;
  if (chainId) {
    const before = filtered;
    // Compares the beginning of the text, so the filter may include the separator, as in
    // "eip155:1/".
    filtered = before.filter((asset) => asset.startsWith(chainId));
    log('chainId filter', { chainId, before, after: filtered });
  }
  // The own-property check keeps inherited names such as "toString" from being taken for an asset.
  // An unknown symbol leaves the list as it is.
  const config = symbol && Object.hasOwn(HYPERLIQUID_ASSET_CONFIGS, symbol) && HYPERLIQUID_ASSET_CONFIGS[symbol];
  if (config) {
    const before = filtered;
    const selectedAsset = config[isTestnet ? 'testnet' : 'mainnet'];
    // Replaces what the chain filter found with the symbol's single asset, even if that filter had
    // removed it.
    filtered = [selectedAsset];
    log('symbol filter', { symbol, isTestnet, config, selectedAsset, before, after: filtered });
  }
  if (assetId) {
    const before = filtered;
    filtered = before.filter((asset) => asset.toLowerCase() === assetId.toLowerCase());
    // Serves the log alone; the filter above has already accepted ids that differ in case.
    const exactMatch = before.some((asset) => asset === assetId);
    log('assetId filter', { assetId, before, after: filtered, exactMatch, caseInsensitiveMatch: filtered.length > 0 });
  }
  log('final result', { initialAssets: assets, finalFiltered: filtered, filterParams: params });
  return filtered;
}
