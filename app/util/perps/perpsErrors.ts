import { PERPS_ERROR_CODES, type PerpsErrorCode } from '@nembra/perps-controller';
import { strings, type TextKey } from '~/locales/i18n';

type TextParameters = Record<string, string | number>;

export const ERROR_CODE_TO_I18N_KEY: Readonly<Record<PerpsErrorCode, TextKey>> = {
  CLIENT_NOT_INITIALIZED: 'perps.errors.notConnected',
  CLIENT_REINITIALIZING: 'perps.errors.reconnecting',
  PROVIDER_NOT_AVAILABLE: 'perps.errors.providerNotAvailable',
  CONNECTION_TIMEOUT: 'perps.errors.connectionTimeout',
  INFO_CLIENT_NOT_AVAILABLE: 'perps.errors.notConnected',
  KEYRING_LOCKED: 'perps.errors.walletLocked',
  NO_ACCOUNT_SELECTED: 'perps.errors.noAccount',
  ACCOUNT_CHANGED: 'perps.errors.accountChanged',
  EXCHANGE_ACCOUNT_NOT_FOUND: 'perps.errors.exchangeAccountNotFound',
  UNSUPPORTED_COLLATERAL: 'perps.errors.unsupportedCollateral',
  TOKEN_NOT_SUPPORTED: 'perps.errors.tokenNotSupported',
  BATCH_CANCEL_FAILED: 'perps.errors.batchCancelFailed',
  POSITIONS_FAILED: 'perps.errors.positionsFailed',
  UNKNOWN_ERROR: 'perps.errors.unknownError',
  ORDER_COIN_REQUIRED: 'perps.errors.orderCoinRequired',
  ORDER_LIMIT_PRICE_REQUIRED: 'perps.errors.orderLimitPriceRequired',
  ORDER_PRICE_POSITIVE: 'perps.errors.orderPricePositive',
  ORDER_SIZE_MIN: 'perps.errors.orderSizeMin',
  ORDER_TIME_IN_FORCE_NOT_SUPPORTED: 'perps.errors.orderTimeInForceNotSupported',
  ORDER_TRIGGER_PRICE_REQUIRED: 'perps.errors.orderTriggerPriceRequired',
  ORDER_TRIGGER_PRICE_POSITIVE: 'perps.errors.orderTriggerPricePositive',
  ORDER_TPSL_SIZE_INVALID: 'perps.errors.orderTpslSizeInvalid',
  ORDER_MARGIN_INSUFFICIENT: 'perps.errors.orderMarginInsufficient',
  ORDER_NOT_MATCHED: 'perps.errors.orderNotMatched',
  ORDER_OPEN_INTEREST_CAPPED: 'perps.errors.orderOpenInterestCapped',
  ORDER_EXIT_PRICE_PASSED: 'perps.errors.orderExitPricePassed',
  ORDER_PRICE_TOO_FAR: 'perps.errors.orderPriceTooFar',
  ORDER_REDUCES_NOTHING: 'perps.errors.orderReducesNothing',
  MARKET_HALTED: 'perps.errors.marketHalted',
  POSITION_NOT_FOUND: 'perps.errors.positionNotFound',
  ORDER_NOT_REPLACED: 'perps.errors.orderNotReplaced',
  ORDER_PARTLY_FILLED: 'perps.errors.orderPartlyFilled',
  ORDER_FILLED_MEANWHILE: 'perps.errors.orderFilledMeanwhile',
  ORDER_OUTCOME_UNKNOWN: 'perps.errors.orderOutcomeUnknown',
  ORDER_SCALE_COUNT_INVALID: 'perps.errors.orderScaleCountInvalid',
  ORDER_SCALE_RANGE_REQUIRED: 'perps.errors.orderScaleRangeRequired',
  ORDER_SCALE_RANGE_INVALID: 'perps.errors.orderScaleRangeInvalid',
  ORDER_SCALE_SIZE_TOO_SMALL: 'perps.errors.orderScaleSizeTooSmall',
  ORDER_SCALE_NOTIONAL_TOO_SMALL: 'perps.errors.orderScaleNotionalTooSmall',
  ORDER_TWAP_DURATION_REQUIRED: 'perps.errors.orderTwapDurationRequired',
  ORDER_TWAP_DURATION_INVALID: 'perps.errors.orderTwapDurationInvalid',
  ORDER_CHASE_INTERVAL_INVALID: 'perps.errors.orderChaseIntervalInvalid',
  ORDER_CHASE_DURATION_INVALID: 'perps.errors.orderChaseDurationInvalid',
  ORDER_CHASE_LIMIT_REACHED: 'perps.errors.orderChaseLimitReached',
  ORDER_CHASE_TOUCH_UNAVAILABLE: 'perps.errors.orderChaseTouchUnavailable',
  ORDER_STRATEGY_PARAMS_NOT_SUPPORTED: 'perps.errors.orderStrategyNotSupported',
  ORDER_STRATEGY_FIELD_UNSUPPORTED: 'perps.errors.orderStrategyNotSupported',
  ORDER_STRATEGY_HANDLE_UNKNOWN: 'perps.errors.orderStrategyUnknown',
  ORDER_STRATEGY_CANCEL_INCOMPLETE: 'perps.errors.orderStrategyCancelIncomplete',
  DEPOSIT_AMOUNT_MIN: 'perps.errors.depositAmountMin',
  DEPOSIT_AMOUNT_INVALID: 'perps.errors.amountInvalid',
  WITHDRAW_ASSET_ID_REQUIRED: 'perps.errors.withdrawAssetRequired',
  WITHDRAW_AMOUNT_REQUIRED: 'perps.errors.amountRequired',
  WITHDRAW_AMOUNT_POSITIVE: 'perps.errors.amountInvalid',
  WITHDRAW_INVALID_DESTINATION: 'perps.errors.withdrawInvalidDestination',
  WITHDRAW_ASSET_NOT_SUPPORTED: 'perps.errors.withdrawAssetNotSupported',
  WITHDRAW_INSUFFICIENT_BALANCE: 'perps.errors.withdrawInsufficientBalance',
  WITHDRAW_OUTCOME_UNKNOWN: 'perps.errors.withdrawOutcomeUnknown',
  WITHDRAW_LOST: 'perps.errors.withdrawLost',
};

/** Maps the exchange's own messages to error codes. The first match counts. */
const API_ERROR_PATTERNS: readonly [pattern: RegExp, code: PerpsErrorCode][] = [
  [/minimum value of|zero size|invalid size/i, PERPS_ERROR_CODES.ORDER_SIZE_MIN],
  [
    /insufficient margin|not enough margin|insufficient balance for (hip-3 order|margin)/i,
    PERPS_ERROR_CODES.ORDER_MARGIN_INSUFFICIENT,
  ],
  [/insufficient balance for withdrawal/i, PERPS_ERROR_CODES.WITHDRAW_INSUFFICIENT_BALANCE],
  [/could not immediately match|no ?liquidity|ioccancel/i, PERPS_ERROR_CODES.ORDER_NOT_MATCHED],
  [/open interest (is )?cap|increase open interest/i, PERPS_ERROR_CODES.ORDER_OPEN_INTEREST_CAPPED],
  [/invalid tp\/sl price/i, PERPS_ERROR_CODES.ORDER_EXIT_PRICE_PASSED],
  [/away from the reference price|too far from oracle/i, PERPS_ERROR_CODES.ORDER_PRICE_TOO_FAR],
  [/reduce only order would increase/i, PERPS_ERROR_CODES.ORDER_REDUCES_NOTHING],
  [/trading is halted/i, PERPS_ERROR_CODES.MARKET_HALTED],
  [
    /no position found|cannot modify canceled|already canceled|cancellation failed: filled/i,
    PERPS_ERROR_CODES.POSITION_NOT_FOUND,
  ],
  [/user or api wallet .*does not exist/i, PERPS_ERROR_CODES.EXCHANGE_ACCOUNT_NOT_FOUND],
  [/time-?out|timed out/i, PERPS_ERROR_CODES.CONNECTION_TIMEOUT],
  // The exchange's client reports a missing response as "Unknown HTTP request error".
  [/websocket|network request failed|unknown http request error/i, PERPS_ERROR_CODES.CLIENT_NOT_INITIALIZED],
];

export function matchApiErrorPattern(message: string): PerpsErrorCode | undefined {
  return API_ERROR_PATTERNS.find(([pattern]) => pattern.test(message))?.[1];
}

const isCode = (message: string | undefined): message is PerpsErrorCode =>
  message !== undefined && Object.hasOwn(ERROR_CODE_TO_I18N_KEY, message);

const translate = (code: PerpsErrorCode, parameters: TextParameters = {}) =>
  strings(ERROR_CODE_TO_I18N_KEY[code], parameters);

const messageOf = (error: unknown) =>
  error instanceof Error ? error.message : typeof error === 'string' ? error : undefined;

/** A text for the user for any thrown value. It never contains the exchange's own message. */
export function handlePerpsError({
  error,
  context = {},
  fallbackMessage,
  debugLogger,
}: {
  error: unknown;
  context?: TextParameters;
  fallbackMessage?: string;
  debugLogger?: { log(message: string, data: object): void };
}): string {
  const general = fallbackMessage || strings('perps.errors.unknownError');
  if (!error) return general;
  const message = messageOf(error);
  const stack = error instanceof Error ? error.stack : undefined;
  debugLogger?.log('PerpsErrorHandler: Error encountered', { errorMessage: message, context, stack });

  if (isCode(message)) return translate(message, fillIn(message, context));
  const matchedCode = message && matchApiErrorPattern(message);
  if (matchedCode) {
    debugLogger?.log('PerpsErrorHandler: Matched error pattern', { originalError: message, matchedCode });
    return translate(matchedCode, context);
  }
  if (fallbackMessage) {
    debugLogger?.log('PerpsErrorHandler: Using fallback message', { originalError: message, fallbackMessage });
  } else {
    debugLogger?.log('PerpsErrorHandler: No match found, using generic error', { originalError: message });
  }
  return general;
}

function fillIn(code: PerpsErrorCode, context: TextParameters): TextParameters {
  if (code === PERPS_ERROR_CODES.TOKEN_NOT_SUPPORTED) return { token: context.token || 'Unknown' };
  if (code === PERPS_ERROR_CODES.PROVIDER_NOT_AVAILABLE) return { providerId: context.providerId || 'Unknown' };
  return { ...context };
}

/** Translates an error like `handlePerpsError`, but returns an unknown message unchanged. */
export function translatePerpsError(error: unknown, parameters: TextParameters = {}): string {
  const message = messageOf(error);
  if (message === undefined) return strings('perps.errors.unknownError');
  const code = isCode(message) ? message : matchApiErrorPattern(message);
  return code ? translate(code, parameters) : message;
}
