/*
 * Checks what is reported for a deposit that is paid through other transactions: with its quotes
 * at hand, after they are gone, by card, and for one of its steps. `build` stands in for the
 * controllers by returning a fixed state for each messenger call. Pay data is filed under the
 * deposit's id, even when the event is about the step, because the builder looks it up by the
 * transaction being paid for.
 */
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { buildNoOpQuote, type TransactionPayData, type TransactionPayQuote } from '@nembra/transaction-pay-controller';
import { expect, it, vi } from 'vitest';
import { TRANSACTION_EVENTS } from './constants';
import { getNembraPayProperties } from './getNembraPayProperties';
import type { MetricsRequest } from './types';

const TOKEN = { address: '0x00000000000000000000000000000000000000d1', chainId: '0x1' } as const;
const SENDER = '0x00000000000000000000000000000000000000a1';
/**
 * The clock is held at this instant. The relay time of the deposit is 61.4 seconds earlier, which
 * is reported as 61.
 */
const NOW = 1_800_000_000_000;

const deposit = {
  id: 'deposit',
  chainId: '0xa4b1',
  type: TransactionType.moneyAccountDeposit,
  txParams: { from: SENDER },
  requiredTransactionIds: ['approval', 'step'],
  nembraPay: { chainId: '0x1', tokenAddress: TOKEN.address, targetFiat: '50', bridgeFeeFiat: '0.2' },
  relay: { time: NOW - 61_400 },
} as unknown as TransactionMeta;
// A step has the type of the transaction that it pays for.
const step = { ...deposit, id: 'step', paysFor: 'deposit', requiredTransactionIds: undefined, nembraPay: undefined };
/**
 * The order "x" is not in the empty list of orders that `build` supplies, so the payment method
 * falls back to "fiat". The provider is still known from the transaction.
 */
const fiat = {
  ...deposit,
  nembraPay: { ...deposit.nembraPay, fiat: { provider: '/providers/paylane', orderId: 'x' } },
};

/**
 * Placed between two real quotes, it must be left out of the count: two usable quotes and the
 * deposit itself make three steps, and the difference between three and two quotes marks one as
 * skipped.
 */
const noOp = buildNoOpQuote(SENDER, { ...TOKEN, symbol: 'LUSD', balanceRaw: '0' } as never);
const quote = { strategy: 'relay', request: { targetTokenAddress: TOKEN.address } } as unknown as TransactionPayQuote;
/**
 * There are no `totals`, so this data yields the value sent but no fees and no value received.
 */
const payData = {
  fiatPayment: {},
  isLoading: false,
  paymentToken: { ...TOKEN, symbol: 'LUSD' },
  quotes: [quote, noOp, quote],
  tokens: [{ amountUsd: '50', skipIfBalance: false }],
} as unknown as TransactionPayData;

type Case = {
  name: string;
  event: keyof typeof TRANSACTION_EVENTS;
  transaction: TransactionMeta;
  data?: TransactionPayData;
  ui?: Record<string, string>;
  /**
   * Only the properties named here are compared; others may be present without failing the case.
   */
  says: Record<string, unknown>;
};

const PAID = { qx_pay: true, qx_pay_use_case: 'money_account_deposit' };
const cases: Case[] = [
  {
    name: 'with its quotes',
    event: 'TRANSACTION_APPROVED',
    transaction: deposit,
    data: payData,
    ui: { qx_pay_amount_input_type: 'max' },
    says: {
      ...PAID,
      qx_pay_payment_method_selected: 'crypto',
      qx_pay_chain_selected: '0x1',
      qx_pay_token_selected: 'LUSD',
      qx_pay_sending_value_usd: 50,
      qx_pay_quote_skipped: true,
      qx_pay_strategy: 'relay',
      qx_pay_transaction_step_total: 3,
      qx_pay_transaction_step: 3,
      qx_pay_amount_input_type: 'max',
      qx_pay_amount_input_prefill_presented: false,
    },
  },
  {
    name: 'whose quotes are gone',
    event: 'TRANSACTION_FINALIZED',
    transaction: deposit,
    says: {
      ...PAID,
      qx_pay_payment_method_selected: 'crypto',
      qx_pay_chain_selected: '0x1',
      qx_pay_strategy: 'relay',
      qx_pay_receiving_value_usd: 50,
      qx_pay_provider_fee_usd: '0.2',
      time_to_complete_s: 61,
    },
  },
  {
    name: 'by a card whose order is not known any more',
    event: 'TRANSACTION_FINALIZED',
    transaction: fiat,
    says: { ...PAID, qx_pay_strategy: 'fiat', qx_pay_fiat_provider: 'paylane', qx_pay_payment_method_selected: 'fiat' },
  },
];

function build({ data, event, transaction, ui = {} }: Omit<Case, 'name' | 'says'>) {
  vi.spyOn(Date, 'now').mockReturnValue(NOW);
  // Without `data` the deposit has no entry, which sends the builder to the values stored on the
  // transaction.
  const states: Record<string, unknown> = {
    'TransactionPayController:getState': { transactionData: data ? { deposit: data } : {} },
    'TokensController:getState': { allTokens: {} },
    'RampsController:getState': { orders: [] },
  };
  return getNembraPayProperties({
    eventType: TRANSACTION_EVENTS[event],
    transactionMeta: transaction,
    allTransactions: [deposit, step],
    getUIMetrics: () => ({ properties: ui }),
    initMessenger: { call: (name: string) => states[name] },
  } as unknown as MetricsRequest);
}

it.each(cases)('reports a payment $name', async ({ says, ...request }) => {
  const { properties } = await build(request);
  expect(properties).toMatchObject(says);
});

it('reports for a step what it pays for, but not how long the whole payment took', async () => {
  // The quotes alone would give step 3. The step's second place in the deposit's list replaces
  // that with 2, while the total of 3 stays.
  const { properties } = await build({ event: 'TRANSACTION_FINALIZED', transaction: step, data: payData });
  expect(properties).toMatchObject({ ...PAID, qx_pay_transaction_step: 2, qx_pay_transaction_step_total: 3 });
  // The step carries a copy of the deposit's relay time, so the property is missing because of the
  // parent and not for want of a start.
  expect(properties).not.toHaveProperty('time_to_complete_s');
});
