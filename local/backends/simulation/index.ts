/*
 * Serves transaction simulations for the chain whose id is in the path. The handler builds that
 * chain's control URL, lets the scenario's simulation produce the results and, when the request
 * asks for fee tokens, adds quotes for the gas used. Scenarios differ in the simulation they plug
 * in or in the factor applied to the quotes, and they share one fee desk.
 */
import type { SimulationResponse } from '@nembra/transaction-controller';
import { toHex } from 'viem';
import { type Backend, notFound, type Respond, type Surroundings } from '../backend';
import { createFeeDesk } from '../vigilo/FeeDesk';
import { type Request, simulateOnChain } from './simulateOnChain';

/** Simulates transactions: POST /<chain id> with `{transactions, overrides, blockOverrides, withCallTrace ...}`. */
export function createSimulation(world: Surroundings) {
  const { worldUrl } = world;
  const desk = world.use(createFeeDesk);
  const answer =
    (simulate: (chainUrl: string, request: Request) => Promise<SimulationResponse>, feeFactor = 1n): Respond =>
    async ({ method, path, body }) => {
      const [, chainId] = /^\/(\d+)$/.exec(path) ?? [];
      if (method !== 'POST' || !chainId) return notFound;
      const request = body as Request;
      if (!Array.isArray(request?.transactions)) return { status: 400, body: { error: 'Expected {transactions}' } };
      const result = await simulate(`${worldUrl}/control/chains/${chainId}`, request);
      const [first] = request.transactions;
      // An empty list of transactions has no sender to quote for, so the result goes out without
      // fee tokens.
      if (!request.withFeeTokens || !first) return { body: result };
      // One quote covers the whole batch: 0x5208 and 0xc350 add up to 71000. Results without
      // `gasUsed`, as in the silent scenario, count as 0.
      const gas = result.transactions.reduce((sum, { gasUsed }) => sum + BigInt(gasUsed ?? 0), 0n);
      const quotes = await desk.quote({ chainId: Number(chainId), from: first.from, gas });
      // A quoted amount of 5 with the factor 100 becomes 500, sent as "0x1f4".
      const feeTokens = quotes.map((quote) => ({ ...quote, amount: toHex(BigInt(quote.amount) * feeFactor) }));
      return { body: { ...result, feeTokens } };
    };
  return {
    scenarios: {
      normal: answer(simulateOnChain),
      empty: answer(async () => ({ transactions: [] })),
      /** Reports success without any details. */
      silent: answer(async (_, { transactions }) => ({ transactions: transactions.map(() => ({})) })),
      wrong: () => ({ body: { transactions: [{ gasLimit: 21000 }] } }),
      /** Asks for a hundred times the fee when a token pays it. */
      greedy: answer(simulateOnChain, 100n),
      /** Reports that every transaction reverts. */
      reverting: answer(async (_, { transactions }) => ({
        transactions: transactions.map(() => ({ error: 'execution reverted', return: '0x' })),
      })),
    },
  } satisfies Backend;
}
