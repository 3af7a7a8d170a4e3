/*
 * Produces the `qx_pay` properties of a transaction event. It first settles which transaction is
 * being paid for, this one or the parent it is a step of, and reads the pay data of that one. Live
 * pay data supplies amounts, quotes and card details; once it is gone, the values stored on the
 * transaction take over. A step then adds its own position and dust, while a transaction without a
 * parent adds its duration.
 */
import { isSameHex } from '@nembra/primitives';
import { hasTransactionType, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import {
  getNembraPayFiatChainTarget,
  hasPayType,
  isNoOpQuote,
  NATIVE_TOKEN_ADDRESS,
  normalizeNembraPayPaymentMethod,
  PERPS_DEPOSIT_TYPES,
  type TransactionPayData,
  TransactionPayStrategy,
} from '@nembra/transaction-pay-controller';
import { BigNumber } from 'bignumber.js';
import type { AnalyticsProperties } from '~/util/analytics/types';
import { getPayTransactionType, resolveTransactionType } from '~/util/pay';
import { isFinalizedEvent } from './builders';
import { TRANSACTION_EVENTS } from './constants';
import type { MetricsBuilder, MetricsRequest } from './types';

/**
 * The UI metrics are read and the event is written under the same key, so whatever stores the
 * input type has to use this constant.
 */
export const QX_PAY_AMOUNT_INPUT_TYPE_KEY = 'qx_pay_amount_input_type';
export const QX_PAY_AMOUNT_INPUT_TYPE_PREFILLED = 'prefilled';
export const QX_PAY_AMOUNT_INPUT_PREFILL_PRESENTED_KEY = 'qx_pay_amount_input_prefill_presented';

/**
 * The first matching row wins. A payment whose type is in no row is still reported, only without a
 * use case.
 */
const USE_CASES: readonly (readonly [readonly TransactionType[], string])[] = [
  [PERPS_DEPOSIT_TYPES, 'perps_deposit'],
  [[TransactionType.perpsWithdraw], 'perps_withdraw'],
  [[TransactionType.predictDeposit, TransactionType.predictDepositAndOrder], 'predict_deposit'],
  [[TransactionType.predictWithdraw], 'predict_withdraw'],
  [[TransactionType.moneyAccountDeposit], 'money_account_deposit'],
  [[TransactionType.moneyAccountWithdraw], 'money_account_withdraw'],
  [[TransactionType.kusdConversion], 'kusd_conversion'],
];
const TRADE_TYPES: readonly TransactionType[] = [TransactionType.swap, TransactionType.bridge];

/** Describes how a transaction is paid, for the transaction itself and for the steps of its payment. */
export const getNembraPayProperties: MetricsBuilder = (request) => {
  const { getUIMetrics, initMessenger, transactionMeta } = request;
  const parent = findParent(request);
  // If the parent cannot be found, the transaction is treated as its own payment.
  const paying = parent ?? transactionMeta;
  const payData = initMessenger.call('TransactionPayController:getState').transactionData[paying.id];
  // A suitable type is not enough: there must also be a payment token in the live data or a stored
  // payment on the transaction.
  const isPaid = Boolean(getPayTransactionType(paying) && (payData?.paymentToken ?? paying.nembraPay));
  // Later entries overwrite earlier ones, so their order matters. The baseline says "crypto" until
  // a card payment replaces it, and the step number counted from the quotes gives way to the
  // step's real position. The parent's entries do not depend on `isPaid`.
  const properties: AnalyticsProperties = {
    ...(isPaid && {
      ...getBaselineProperties(paying, payData, request),
      ...(payData
        ? { ...getAmountProperties(payData), ...getQuoteProperties(payData), ...getFiatPaymentProperties(payData) }
        : getPersistedProperties(paying, request)),
      ...getAmountInputProperties(paying, request),
    }),
    ...(parent && {
      ...getParentUIProperties(getUIMetrics(parent.id).properties),
      ...getStepProperties(transactionMeta, parent),
      ...getDustProperties(transactionMeta, parent, request.allTransactions, payData),
    }),
    ...(!parent && getTimeToComplete(request)),
  };
  return { properties, sensitiveProperties: {} };
};

/** Finds the transaction that this one is a step of. A step can have the same type as its parent. */
function findParent({ allTransactions, transactionMeta }: MetricsRequest): TransactionMeta | undefined {
  const { id: stepId, paysFor } = transactionMeta;
  // The explicit link has to be tried first. A step that has its parent's type would otherwise be
  // taken for a payment of its own by the next check.
  if (paysFor) return allTransactions.find(({ id }) => id === paysFor);
  if (getPayTransactionType(transactionMeta)) return undefined;
  // What remains has no link and no payment type, such as an approval, and is found through the
  // list of the transaction that requires it.
  return allTransactions.find(({ requiredTransactionIds }) => requiredTransactionIds?.includes(stepId));
}

/**
 * In seconds, from the sending of this transaction to its end. The payment it belongs to may have begun well before.
 */
function getTimeToComplete({ eventType, transactionMeta }: MetricsRequest): AnalyticsProperties {
  // The relay's time takes precedence over the time of submission.
  const start = transactionMeta.relay?.time ?? transactionMeta.submittedTime;
  if (!isFinalizedEvent(eventType) || start === undefined) return {};
  // A start that lies ahead of the local clock gives 0, not a negative duration.
  return { time_to_complete_s: Math.max(0, Math.round((Date.now() - start) / 1000)) };
}

function getBaselineProperties(
  paying: TransactionMeta,
  payData: TransactionPayData | undefined,
  { initMessenger }: MetricsRequest,
): AnalyticsProperties {
  const { chainId, tokenAddress } = paying.nembraPay ?? {};
  const held = chainId && initMessenger.call('TokensController:getState').allTokens[chainId];
  // The chain's tokens come in several lists, which are joined so that the token is found in
  // whichever list holds it.
  const known = Object.values(held || {})
    .flat()
    .find(({ address }) => isSameHex(address, tokenAddress));
  // The live symbol comes first; the token lists help when the pay data is gone.
  const symbol = payData?.paymentToken?.symbol ?? known?.symbol;
  const useCase = USE_CASES.find(([types]) => hasPayType(paying, types))?.[1];
  return {
    qx_pay: true,
    qx_pay_payment_method_selected: 'crypto',
    ...(chainId && { qx_pay_chain_selected: chainId }),
    ...(symbol && { qx_pay_token_selected: symbol }),
    ...(useCase && { qx_pay_use_case: useCase }),
  };
}

function getAmountProperties({ tokens, totals }: TransactionPayData): AnalyticsProperties {
  // Takes the first token that must be sent regardless of the balance. Amounts are not added up
  // over several tokens.
  const sent = tokens.find(({ skipIfBalance }) => !skipIfBalance);
  const { nembra, provider, sourceNetwork, targetNetwork } = totals?.fees ?? {};
  // The network fee is the source estimate plus the target fee, with a missing part counted as 0.
  // Decimal arithmetic keeps 0.1 + 0.2 at "0.3", and the result stays text.
  return {
    ...(sent && { qx_pay_sending_value_usd: Number(sent.amountUsd) }),
    ...(totals && {
      qx_pay_receiving_value_usd: Number(totals.targetAmount.usd),
      qx_pay_nembra_fee_usd: Number(nembra?.usd),
      qx_pay_provider_fee_usd: provider?.usd,
      qx_pay_network_fee_usd: new BigNumber(sourceNetwork?.estimate.usd ?? 0).plus(targetNetwork?.usd ?? 0).toFixed(),
    }),
  };
}

function getQuoteProperties({ quotes = [] }: TransactionPayData): AnalyticsProperties {
  // No-op quotes need no step of their own, so they count only towards `qx_pay_quote_skipped`.
  const usable = quotes.filter((quote) => !isNoOpQuote(quote));
  const strategy = usable[0]?.strategy;
  const isNamed = strategy === TransactionPayStrategy.Relay || strategy === TransactionPayStrategy.Fiat;
  // The transaction being paid for comes after one step per usable quote: with two of them it is
  // step 3 of 3, with none it is step 1 of 1. A strategy other than relay or fiat is left out.
  return {
    qx_pay_quote_skipped: quotes.length > usable.length,
    ...(isNamed && { qx_pay_strategy: strategy }),
    qx_pay_transaction_step_total: usable.length + 1,
    qx_pay_transaction_step: usable.length + 1,
  };
}

function getFiatPaymentProperties({ fiatPayment }: TransactionPayData): AnalyticsProperties {
  const { caipAssetId, rampsQuote, selectedPaymentMethodId } = fiatPayment;
  // Without a selected card method nothing is returned, which leaves "crypto" from the baseline in
  // place.
  if (!selectedPaymentMethodId) return {};
  const { chainId, symbol } = rampsQuote?.quote.cryptoTranslation ?? {};
  const provider = getProviderCode(rampsQuote?.provider);
  const target = getNembraPayFiatChainTarget({ caipAssetId, chainId });
  return {
    qx_pay_payment_method_selected: normalizeNembraPayPaymentMethod(selectedPaymentMethodId),
    ...(provider && { qx_pay_fiat_provider: provider }),
    ...(symbol && { qx_pay_fiat_token_target: symbol }),
    ...(target && { qx_pay_fiat_chain_target: target }),
  };
}

function getPersistedProperties({ nembraPay }: TransactionMeta, { initMessenger }: MetricsRequest) {
  if (!nembraPay) return {};
  const { bridgeFeeFiat, fiat, networkFeeFiat, targetFiat } = nembraPay;
  const amounts = {
    ...(targetFiat && { qx_pay_receiving_value_usd: Number(targetFiat) }),
    ...(bridgeFeeFiat && { qx_pay_provider_fee_usd: bridgeFeeFiat }),
    ...(networkFeeFiat && { qx_pay_network_fee_usd: networkFeeFiat }),
  };
  // The strategy is inferred from the stored payment: with `fiat` it was a card payment, without
  // it a relay.
  if (!fiat) return { ...amounts, qx_pay_strategy: 'relay' };
  const { orders } = initMessenger.call('RampsController:getState');
  // The method is known only as long as the order is still listed. After that the general "fiat"
  // is reported.
  const method = orders.find(({ providerOrderId }) => providerOrderId === fiat.orderId)?.paymentMethod?.id;
  const provider = getProviderCode(fiat.provider);
  return {
    ...amounts,
    qx_pay_strategy: 'fiat',
    ...(provider && { qx_pay_fiat_provider: provider }),
    qx_pay_payment_method_selected: normalizeNembraPayPaymentMethod(method) ?? 'fiat',
  };
}

/** How the user entered the amount of a deposit into the money account. */
function getAmountInputProperties(paying: TransactionMeta, { eventType, getUIMetrics }: MetricsRequest) {
  if (!resolveTransactionType(paying, [TransactionType.moneyAccountDeposit])) return {};
  const { properties = {} } = getUIMetrics(paying.id);
  const inputType = properties[QX_PAY_AMOUNT_INPUT_TYPE_KEY];
  const isPrefilled = properties[QX_PAY_AMOUNT_INPUT_PREFILL_PRESENTED_KEY];
  const isAdded = eventType.category === TRANSACTION_EVENTS.TRANSACTION_ADDED.category;
  // The prefill flag defaults to false if an input type is known or the transaction has just been
  // added. On later events with neither value it is left out, so that "unknown" is not reported as
  // "not presented".
  return {
    ...(inputType !== undefined && { [QX_PAY_AMOUNT_INPUT_TYPE_KEY]: inputType }),
    ...((isPrefilled !== undefined || inputType !== undefined || isAdded) && {
      [QX_PAY_AMOUNT_INPUT_PREFILL_PRESENTED_KEY]: isPrefilled ?? false,
    }),
  };
}

function getParentUIProperties(properties: AnalyticsProperties = {}): AnalyticsProperties {
  const keys = ['qx_pay_payment_method_selected', QX_PAY_AMOUNT_INPUT_TYPE_KEY] as const;
  // Undefined values are dropped here, because when spread they would erase what was worked out
  // from the pay data.
  return Object.fromEntries(keys.flatMap((key) => (properties[key] === undefined ? [] : [[key, properties[key]]])));
}

function getStepProperties({ id }: TransactionMeta, { requiredTransactionIds = [] }: TransactionMeta) {
  // Positions count from 1. A step that its parent does not list gets 0.
  return { qx_pay_transaction_step: requiredTransactionIds.indexOf(id) + 1 };
}

function getDustProperties(
  child: TransactionMeta,
  { requiredTransactionIds = [] }: TransactionMeta,
  allTransactions: readonly TransactionMeta[],
  payData: TransactionPayData | undefined,
): AnalyticsProperties {
  // Approvals and other steps that trade nothing leave no dust.
  if (!hasTransactionType(child, TRADE_TYPES)) return {};
  const isTrade = (id: string) =>
    hasTransactionType(
      allTransactions.find((other) => other.id === id),
      TRADE_TYPES,
    );
  // Pairs the trades with the quotes by order. If the parent requires an approval, a swap, an
  // approval and a bridge, the trades are the swap and the bridge, so the bridge gets the quote at
  // index 1. The quotes must therefore be in the same order as the trades. A child that is not
  // listed gives index −1 and finds no quote.
  const quote = payData?.quotes?.[requiredTransactionIds.filter(isTrade).indexOf(child.id)];
  if (!quote || isSameHex(quote.request.targetTokenAddress, NATIVE_TOKEN_ADDRESS)) return {};
  return { qx_pay_dust_usd: quote.dust.usd };
}

/** Returns the last part of an id such as "/providers/paylane". */
const getProviderCode = (provider: string | undefined) => provider?.split('/').findLast(Boolean);
