import { toCaip25Permission } from '@nembra/caip25';
import { JsonRpcEngine } from '@nembra/json-rpc-engine';
import { type Hex, providerErrors, requestClearedError, toHex, ZERO_ADDRESS } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { stablecoins, tokens } from 'local-world';
import { encodeFunctionData, erc20Abi } from 'viem';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import type { RequestGuard } from '~/core/RequestGuard';
import { startTrader, type Trader } from '~/test/startTrader';
import type { CallsStatus } from './eip5792';

const SITE = 'https://harbor.example';
const ARBITRUM = '0xa4b1';
const UNITS = 50_000_000n;
const USDC = stablecoins.arbitrumUsdc.address;

let trader: Trader;
let engine: JsonRpcEngine;
let guard: RequestGuard;
beforeAll(async () => {
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  trader = await startTrader();
  await trader.begin();
  const { AssetsController, ClientController, PermissionController } = trader.Engine.context;
  const scopes = { [`eip155:${Number(ARBITRUM)}`]: { accounts: [`eip155:${Number(ARBITRUM)}:${trader.wallet}`] } };
  PermissionController.grantPermissions({
    subject: { origin: SITE },
    approvedPermissions: toCaip25Permission({
      requiredScopes: {},
      optionalScopes: scopes as never,
      isMultichainOrigin: false,
      sessionProperties: {},
    }),
  });
  ClientController.setUiOpen(true);
  await vi.waitFor(() => {
    const held = Object.values(AssetsController.state.assetsBalance).flatMap((assets) => Object.keys(assets));
    expect(held.join().toLowerCase()).toContain(tokens.dollar.address.toLowerCase());
  }, 30_000);
  const { createEip5792Middleware } = await import('./createEip5792Middleware');
  const networkClientId = trader.Engine.context.NetworkController.findNetworkClientIdByChainId(ARBITRUM);
  const { RequestGuard } = await import('~/core/RequestGuard');
  guard = new RequestGuard({ subject: SITE });
  engine = new JsonRpcEngine();
  engine.push(
    guard.createMiddleware(),
    (request, _response, next) => {
      Object.assign(request, { origin: SITE, networkClientId });
      next();
    },
    createEip5792Middleware(),
  );
});
afterEach(async () => {
  context().ApprovalController.clearRequests(requestClearedError());
  await trader.control.setScenario('relay', 'normal');
  await trader.control.run('flags', 'forgetOverrides', {});
  await context().RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await vi.waitFor(async () => expect(await readOffer()).toBeDefined());
});
afterAll(() => trader?.stop());

async function ask<Result>(method: string, ...params: unknown[]): Promise<Result> {
  const { error, result } = await engine.respond({ id: 1, jsonrpc: '2.0', method, params });
  if (error) throw error;
  return result as Result;
}

const context = () => trader.Engine.context;
const dollarsOf = (owner: Hex): Promise<bigint> =>
  trader.chain(42161).readContract({ address: USDC, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });
const readStatus = (id: string) => ask<CallsStatus>('wallet_getCallsStatus', id);
const readOffer = async () => {
  const capabilities = await ask<Record<string, Record<string, unknown>>>('wallet_getCapabilities', trader.wallet);
  return capabilities[ARBITRUM]?.auxiliaryFunds;
};
const waitForStatus = (id: string, status: number) =>
  vi.waitFor(async () => expect(await readStatus(id)).toMatchObject({ status }), 30_000);

/** The question that the user sees next. */
const nextQuestion = () =>
  vi.waitFor(() => {
    const { ApprovalController } = context();
    const question = trader.transactions().find(({ id }) => ApprovalController.hasRequest({ id }));
    if (!question) throw new Error('Nothing is asked');
    return question;
  }, 15_000);

const approve = (id: string) =>
  trader.Engine.acceptPendingApproval(id, undefined, { waitForResult: true, handleErrors: false });

async function payWith(id: string, tokenAddress: Hex): Promise<void> {
  const { TransactionPayController: pay } = context();
  pay.updatePaymentToken({ transactionId: id, tokenAddress, chainId: '0x1' });
  const quoted = { isLoading: false, quotes: [{}] };
  await vi.waitFor(() => expect(pay.state.transactionData[id]).toMatchObject(quoted), 30_000);
}

let shops = 0xb0c000;

/**
 * A site asks for a payment of dollars on Arbitrum, where the account lacks 50 of them. With `excess`, its calls spend
 * more than it has said.
 */
async function buy({ excess = 0n, isBatch = false, lacking = UNITS, ...funds }: Purchase = {}) {
  const shop: Hex = `0x${(shops++).toString(16).padStart(40, '0')}`;
  const price = (await dollarsOf(trader.wallet)) + lacking;
  const transfer = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [shop, price + excess] });
  const id = `order-${shop}`;
  const requiredAssets = [{ address: USDC, amount: toHex(price), standard: 'erc20', ...funds }];
  const answer = ask('wallet_sendCalls', {
    version: '2.0.0',
    id,
    chainId: ARBITRUM,
    from: trader.wallet,
    calls: [{ to: USDC, data: transfer }, ...(isBatch ? [{ to: shop, value: '0x7' }] : [])],
    capabilities: { auxiliaryFunds: { requiredAssets } },
  });
  answer.catch(() => undefined);
  return { answer, id, price, shop };
}
type Purchase = { excess?: bigint; isBatch?: boolean; lacking?: bigint; address?: Hex };

it('offers a site to bring in assets where the payment services are, and refuses elsewhere', async () => {
  expect(await readOffer()).toEqual({ supported: true });
  const value = { payStrategies: { relay: { enabled: false } } };
  await trader.control.run('flags', 'override', { flag: 'confirmations_pay', value });
  await context().RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await vi.waitFor(async () => expect(await readOffer()).toBeUndefined());
  await expect((await buy()).answer).rejects.toMatchObject({ code: 5772 });
});

it.each([
  { calls: 'one call', token: ZERO_ADDRESS, isBatch: false },
  { calls: 'two calls', token: tokens.dollar.address, isBatch: true },
])('brings in what is missing from another chain, and then runs $calls once', async ({ isBatch, token }) => {
  const { answer, id, price, shop } = await buy({ isBatch });
  const payment = await nextQuestion();
  expect(payment.type).toBe(TransactionType.auxiliaryFunds);
  expect(await readStatus(id)).toMatchObject({ status: 100, chainId: ARBITRUM });
  await payWith(payment.id, token);
  await approve(payment.id);
  const calls = await nextQuestion();
  // With the money there, the calls can be tried before the user agrees to them.
  expect(calls.simulationFails).toBeUndefined();
  expect(await dollarsOf(trader.wallet)).toBe(price);
  expect(await dollarsOf(shop)).toBe(0n);
  await approve(calls.id);
  expect(await answer).toEqual({ id });
  // An app on another device gets this answer if the wallet has closed meanwhile.
  const { recallOutcome } = await import('~/core/RemoteConnections');
  const request = { key: payment.actionId ?? '', method: 'wallet_sendCalls' };
  expect(await recallOutcome(request)).toEqual({ result: { id: calls.batchId } });
  await waitForStatus(id, 200);
  expect(await dollarsOf(shop)).toBe(price);
  expect(await dollarsOf(trader.wallet)).toBe(0n);
});

it('asks only about the calls when the account has what they need', async () => {
  await trader.chain(42161).mint({ token: USDC, to: trader.wallet, amount: UNITS });
  const { answer, id, price, shop } = await buy({ lacking: 0n });
  const calls = await nextQuestion();
  expect(calls.type).toBe(TransactionType.tokenMethodTransfer);
  await approve(calls.id);
  await answer;
  await waitForStatus(id, 200);
  expect(await dollarsOf(shop)).toBe(price);
});

it('takes no money for calls that the account has no coins to run', async () => {
  const chain = trader.chain(42161);
  const value = await chain.getBalance({ address: trader.wallet });
  await chain.setBalance({ address: trader.wallet, value: 0n });
  await buy();
  expect((await nextQuestion()).type).toBe(TransactionType.tokenMethodTransfer);
  await chain.setBalance({ address: trader.wallet, value });
  // The wallet reads a balance once for each block.
  await chain.mine({ blocks: 1 });
});

it('does not ask again for money that is on its way', async () => {
  await buy();
  const payment = await nextQuestion();
  await payWith(payment.id, ZERO_ADDRESS);
  await trader.control.setScenario('relay', 'held');
  const paid = approve(payment.id);
  await vi.waitFor(() => expect(context().ApprovalController.hasRequest({ id: payment.id })).toBe(false));
  await buy();
  expect((await nextQuestion()).type).toBe(TransactionType.tokenMethodTransfer);
  await trader.control.setScenario('relay', 'normal');
  await paid;
  // Now the first calls are shown too.
  const readOpen = () => Object.keys(context().ApprovalController.state.pendingApprovals);
  await vi.waitFor(() => expect(readOpen()).toHaveLength(2), 30_000);
});

it('asks nothing more when the page has gone while the money was on its way', async () => {
  const { answer, price, shop } = await buy();
  const payment = await nextQuestion();
  await payWith(payment.id, ZERO_ADDRESS);
  await approve(payment.id);
  guard.withdraw();
  await expect(answer).rejects.toMatchObject({ code: 4001 });
  expect(context().ApprovalController.state.pendingApprovals).toEqual({});
  expect(await dollarsOf(trader.wallet)).toBe(price);
  expect(await dollarsOf(shop)).toBe(0n);
});

it('confirms no payment without a quote, and runs nothing after a refund', async () => {
  const unpaid = await buy();
  await expect(approve((await nextQuestion()).id)).rejects.toThrow('Cannot submit without quote');
  await expect(unpaid.answer).rejects.toBeDefined();

  await trader.control.setScenario('relay', 'refunded');
  const { answer, id, shop } = await buy();
  const payment = await nextQuestion();
  await payWith(payment.id, ZERO_ADDRESS);
  await approve(payment.id).catch(() => undefined);
  await expect(answer).rejects.toMatchObject({ message: expect.stringContaining('refund') });
  await expect(readStatus(id)).rejects.toMatchObject({ code: 5730 });
  expect(await dollarsOf(shop)).toBe(0n);
});

it.each([
  { outcome: 'the user refuses the calls', excess: 0n },
  { outcome: 'the calls fail on the chain', excess: 1n },
])('keeps the money in the account and tells the site when $outcome', async ({ excess }) => {
  const { answer, id, price, shop } = await buy({ excess });
  const payment = await nextQuestion();
  await payWith(payment.id, ZERO_ADDRESS);
  await approve(payment.id);
  const calls = await nextQuestion();
  if (excess > 0n) {
    expect(calls.simulationFails).toBeDefined();
    await approve(calls.id);
    expect(await answer).toEqual({ id });
    await waitForStatus(id, 500);
  } else {
    context().ApprovalController.rejectRequest(calls.id, providerErrors.userRejectedRequest());
    await expect(answer).rejects.toMatchObject({ code: 4001 });
    await expect(readStatus(id)).rejects.toMatchObject({ code: 5730 });
  }
  expect(trader.transactions().find((record) => record.id === payment.id)?.status).toBe('confirmed');
  expect(await dollarsOf(trader.wallet)).toBe(price);
  expect(await dollarsOf(shop)).toBe(0n);
});
