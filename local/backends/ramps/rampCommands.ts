/*
 * Turns the methods of a ramp book into commands, each with an input schema and a button that has
 * a label and an example. Commands for a single order go through `on`, which hands the code to the
 * book and summarises the order that comes back. The book enforces the rules, so an unknown code
 * or an ended order surfaces as its error.
 */
import * as v from 'valibot';
import { command } from '../backend';
import type { BookedOrder, RampBook } from './createRampBook';

const CodeSchema = v.object({ code: v.string() });

/** Commands for orders, which take the order's code. */
export function rampCommands(book: RampBook) {
  const on = (label: string, run: (code: string) => Promise<BookedOrder>) =>
    command({
      input: CodeSchema,
      run: async ({ code }) => summarise(await run(code)),
      button: { label, example: { code: '…' } },
    });
  return {
    listOrders: command({
      input: v.object({}),
      run: () => book.list().map(summarise),
      button: { label: 'List the orders', example: {} },
    }),
    pay: on('Pay an order', book.pay),
    receiveTransfer: on('Let a bank transfer arrive', book.receiveTransfer),
    move: on('Move an order on', book.move),
    fail: on('Fail an order', (code) => book.fail(code)),
    cancel: on('Cancel an order', (code) => book.cancel(code)),
    expire: on('Expire an order', book.expire),
    failProvider: command({
      input: v.object({ provider: v.string(), isFailing: v.boolean() }),
      run: ({ provider, isFailing }) => book.setProviderFailing(provider, isFailing),
      button: { label: 'Fail a provider', example: { provider: 'paylane', isFailing: true } },
    }),
  };
}

/**
 * Flattens the provider and the asset to their ids. A missing hash becomes null, because JSON
 * would drop an undefined field.
 */
function summarise({ code, provider, status, wallet, cryptoAmount, asset, txHash, depositWallet }: BookedOrder) {
  return {
    code,
    provider: provider.code,
    status,
    wallet,
    cryptoAmount,
    assetId: asset.assetId,
    txHash: txHash ?? null,
    depositWallet,
  };
}
