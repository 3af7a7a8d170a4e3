import { type Hex, toHex, ZERO_ADDRESS } from '@nembra/primitives';
import type { TransactionPayData } from '@nembra/transaction-pay-controller';
import { stablecoins, tokens } from 'local-world';
import { type Address, encodeFunctionData, erc20Abi } from 'viem';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { tokenPayment } from '~/test/startEngine';
import { startTrader, type Trader } from '~/test/startTrader';

const { arbitrumUsdc, usdt } = stablecoins;
const ETHER_DOLLARS = 2500;
const PERPS_BRIDGE = '0x2df1c51e09aecf9cacb7bc98cb1742757f163df7';
const UNITS = 50_000_000n;
const SCENARIOS = { across: 'across', server: 'intents' } as const;
type Strategy = keyof typeof SCENARIOS;

let trader: Trader;
beforeAll(async () => {
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  trader = await startTrader();
  await trader.begin();
  await trader.chain(1).mint({ token: usdt.address, to: trader.wallet, amount: 1_000_000_000n });
  await loadAssets();
});
afterEach(async () => {
  await trader.control.setBlocks({ chainId: 1, blocks: 'instant' });
  await trader.control.run('flags', 'forgetOverrides', {});
  for (const service of Object.values(SCENARIOS)) await trader.control.setScenario(service, 'normal');
});
afterAll(() => trader?.stop());

const pay = () => trader.Engine.context.TransactionPayController;
const dataOf = (id: string): TransactionPayData | undefined => pay().state.transactionData[id];
const recordOf = (id: string) => trader.transactions().find((transaction) => transaction.id === id);
const account = () => trader.wallet.toLowerCase() as Hex;

async function loadAssets(): Promise<void> {
  const { AssetsController, ClientController } = trader.Engine.context;
  ClientController.setUiOpen(true);
  await vi.waitFor(() => {
    const held = Object.values(AssetsController.state.assetsBalance).flatMap((assets) => Object.keys(assets));
    expect(held.join().toLowerCase()).toContain(tokens.dollar.address.toLowerCase());
  }, 30_000);
}

async function usePay(strategy: Strategy): Promise<void> {
  const value = { payStrategies: { across: { enabled: true } }, strategyOrder: [strategy] };
  await trader.control.run('flags', 'override', { flag: 'confirmations_pay', value });
  await trader.Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
}

let people = 0xb0b000;
const nextPerson = (): Hex => `0x${(people++).toString(16).padStart(40, '0')}`;

type Params = Parameters<typeof import('~/util/transaction-controller').addTransaction>;

async function add(chainId: Hex, params: Params[0], options: Partial<Params[1]> = {}): Promise<string> {
  const { addTransaction } = await import('~/util/transaction-controller');
  const networkClientId = trader.Engine.context.NetworkController.findNetworkClientIdByChainId(chainId);
  const { result, transactionMeta } = await addTransaction(params, { networkClientId, origin: 'nembra', ...options });
  result.catch(() => undefined);
  return transactionMeta.id;
}

/** Adds a deposit of 50 dollars on Arbitrum that is to be paid from Ethereum. */
async function addDeposit(token: Hex, recipient: Hex, isMaxAmount = false): Promise<string> {
  const payment = tokenPayment({ from: account(), token: arbitrumUsdc.address, to: recipient, units: UNITS });
  const id = await add('0xa4b1', payment, { type: 'predictDeposit' });
  if (isMaxAmount) pay().updateTransactionConfig({ transactionId: id, isMaxAmount });
  pay().updatePaymentToken({ transactionId: id, tokenAddress: token, chainId: '0x1' });
  return id;
}

async function waitForQuotes(id: string): Promise<TransactionPayData> {
  await vi.waitFor(() => expect(dataOf(id)).toMatchObject({ isLoading: false, quotes: [{}] }), 30_000);
  return dataOf(id)!;
}

const approve = (id: string) =>
  trader.Engine.acceptPendingApproval(id, undefined, { waitForResult: true, handleErrors: false });

const waitForStatus = (id: string, status: string) =>
  vi.waitFor(() => expect(recordOf(id)?.status).toBe(status), 40_000);

const dollarsOf = (owner: Address): Promise<bigint> =>
  trader
    .chain(42161)
    .readContract({ address: arbitrumUsdc.address, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });

/** Returns what the account can pay with on Ethereum, in dollars. */
async function readWorth(): Promise<number> {
  const held = await Promise.all([trader.balanceOf(ZERO_ADDRESS), trader.balanceOf(tokens.dollar.address)]);
  return (Number(held[0]) / 1e18) * ETHER_DOLLARS + Number(held[1]) / 1e6;
}

/** Returns the account's balance at the perpetuals exchange, in dollars. */
async function readExchange(): Promise<number> {
  const response = await fetch(`${trader.world.url}/hyperliquid/mainnet/info`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ type: 'clearinghouseState', user: trader.wallet }),
  });
  return Number((await response.json()).withdrawable);
}

const paidSteps = (id: string) => trader.transactions().filter(({ paysFor }) => paysFor === id);

async function sendCoins(chainId: Hex): Promise<void> {
  const id = await add(chainId, { from: account(), to: nextPerson(), value: '0x1' });
  await approve(id);
  await waitForStatus(id, 'confirmed');
}

async function upgradeOnArbitrum(): Promise<void> {
  const { AccountsController, TransactionController } = trader.Engine.context;
  const address = AccountsController.getSelectedAccount().address as Hex;
  const [support] = await TransactionController.isAtomicBatchSupported({ address, chainIds: ['0xa4b1'] });
  const bytecode = `0xef0100${support!.upgradeContractAddress!.slice(2)}` as const;
  await trader.chain(42161).setCode({ address, bytecode });
}

describe.each(['across', 'server'] as const)('by %s', (strategy) => {
  beforeEach(() => usePay(strategy));

  it.each([
    ['ETH', ZERO_ADDRESS],
    ['a token that needs an approval', tokens.dollar.address],
  ] as const)('50 dollars on Arbitrum are paid with %s', async (_, token) => {
    const recipient = nextPerson();
    const id = await addDeposit(token, recipient);
    const { totals } = await waitForQuotes(id);
    const before = await readWorth();
    await approve(id);
    await waitForStatus(id, 'confirmed');
    const spent = before - (await readWorth());
    expect(await dollarsOf(recipient)).toBeGreaterThanOrEqual(UNITS);
    expect(spent).toBeGreaterThan(50);
    expect(spent).toBeLessThan(Number(totals!.total.usd));
    const { bridgeFeeFiat, networkFeeFiat, totalFiat } = recordOf(id)!.nembraPay!;
    expect(Number(totalFiat)).toBeCloseTo(spent, 4);
    expect(50 + Number(bridgeFeeFiat) + Number(networkFeeFiat)).toBeCloseTo(spent, 4);
    await sendCoins('0x1');
    await sendCoins('0xa4b1');
  });

  it('reports a refund as one, and the money is back', async () => {
    await trader.control.setScenario(SCENARIOS[strategy], 'refunded');
    const id = await addDeposit(tokens.dollar.address, nextPerson());
    await waitForQuotes(id);
    const before = await readWorth();
    await approve(id);
    await waitForStatus(id, 'failed');
    expect(recordOf(id)?.error?.message).toMatch(/refunded/);
    expect(before - (await readWorth())).toBeLessThan(1);
  });

  it.each(['wrong', 'no-route'])('has no quote and sends nothing when the answers are "%s"', async (scenario) => {
    await trader.control.setScenario(SCENARIOS[strategy], scenario);
    const id = await addDeposit(ZERO_ADDRESS, nextPerson());
    await vi.waitFor(() => expect(dataOf(id)).toMatchObject({ isLoading: false, quotes: [] }), 30_000);
    const before = await readWorth();
    await expect(approve(id)).rejects.toThrow();
    expect(await readWorth()).toBe(before);
  });

  it('is pending while the provider is silent, also after a restart, and arrives once', async () => {
    await trader.control.setScenario(SCENARIOS[strategy], 'status-down');
    const recipient = nextPerson();
    const id = await addDeposit(ZERO_ADDRESS, recipient);
    await waitForQuotes(id);
    await approve(id);
    await vi.waitFor(async () => expect(await dollarsOf(recipient)).toBe(UNITS), 30_000);
    expect(recordOf(id)?.status).toBe('signed');
    await trader.restart();
    expect(recordOf(id)?.status).toBe('signed');
    await trader.control.setScenario(SCENARIOS[strategy], 'normal');
    await waitForStatus(id, 'confirmed');
    expect(await dollarsOf(recipient)).toBe(UNITS);
    await loadAssets();
  });

  it('ends when the app was closed between the approval and the deposit, and sends nothing more', async () => {
    await trader.control.run('flags', 'override', { flag: 'eip7702', value: { contracts: {} } });
    await usePay(strategy);
    const recipient = nextPerson();
    const id = await addDeposit(tokens.dollar.address, recipient);
    await waitForQuotes(id);
    const before = await readWorth();
    await trader.control.setBlocks({ chainId: 1, blocks: 'manual' });
    void approve(id).catch(() => undefined);
    await vi.waitFor(() => expect(paidSteps(id)).toMatchObject([{ status: 'submitted' }]), 30_000);
    await trader.restart();
    await trader.control.setBlocks({ chainId: 1, blocks: 'instant' });
    await waitForStatus(id, 'failed');
    await vi.waitFor(() => expect(paidSteps(id)).toMatchObject([{ status: 'confirmed' }]), 30_000);
    expect(recordOf(id)?.error?.message).toContain('interrupted before it was sent');
    expect(before - (await readWorth())).toBeLessThan(1);
    expect(await dollarsOf(recipient)).toBe(0n);
    await loadAssets();
  });

  it('continues when the app was closed right after the deposit, and is paid once', async () => {
    const recipient = nextPerson();
    const id = await addDeposit(ZERO_ADDRESS, recipient);
    const { totals } = await waitForQuotes(id);
    const before = await readWorth();
    await trader.control.setBlocks({ chainId: 1, blocks: 'manual' });
    void approve(id).catch(() => undefined);
    await vi.waitFor(() => expect(paidSteps(id)).toMatchObject([{ status: 'submitted' }]), 30_000);
    await trader.restart();
    await trader.control.setBlocks({ chainId: 1, blocks: 'instant' });
    await waitForStatus(id, 'confirmed');
    expect(await dollarsOf(recipient)).toBe(UNITS);
    expect(before - (await readWorth())).toBeLessThanOrEqual(Number(totals!.total.usd));
    await loadAssets();
  });

  it("makes a call on the other chain in the user's name, once", async () => {
    // Only some providers can also send the upgrade of an account.
    if (strategy === 'across') await upgradeOnArbitrum();
    const spender = nextPerson();
    const data = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, UNITS] });
    const call = { from: account(), to: arbitrumUsdc.address, data } as const;
    const requiredAssets = [{ address: arbitrumUsdc.address, amount: toHex(UNITS), standard: 'erc20' }];
    const id = await add('0xa4b1', call, { type: 'predictDeposit', requiredAssets });
    const before = await dollarsOf(account());
    pay().updatePaymentToken({ transactionId: id, tokenAddress: ZERO_ADDRESS, chainId: '0x1' });
    await waitForQuotes(id);
    await approve(id);
    await waitForStatus(id, 'confirmed');
    expect(await dollarsOf(account())).toBe(before + UNITS);
    const args = [account(), spender] as const;
    const allowance = { address: arbitrumUsdc.address, abi: erc20Abi, functionName: 'allowance', args } as const;
    expect(await trader.chain(42161).readContract(allowance)).toBe(UNITS);
    await sendCoins('0xa4b1');
  });

  it('spends all of a token, and pays the fee out of it, when the account has no coins', async () => {
    // The server then makes the calls itself, whatever it answers.
    await trader.control.setScenario('intents', 'submit-refused');
    const recipient = nextPerson();
    const chain = trader.chain(1);
    const coins = await chain.getBalance({ address: trader.wallet });
    await chain.setBalance({ address: trader.wallet, value: 0n });
    const id = await addDeposit(tokens.dollar.address, recipient, true);
    const { totals } = await waitForQuotes(id);
    const before = await readWorth();
    await approve(id);
    await waitForStatus(id, 'confirmed');
    const spent = before - (await readWorth());
    expect(spent).toBeLessThanOrEqual(Number(totals!.total.usd));
    expect(Number(recordOf(id)?.nembraPay?.totalFiat)).toBeCloseTo(spent, 4);
    expect(spent / before).toBeGreaterThan(0.95);
    expect(Number(await dollarsOf(recipient)) / 1e6 / spent).toBeGreaterThan(0.95);
    await chain.setBalance({ address: trader.wallet, value: coins });
    await chain.mint({ token: tokens.dollar.address, to: trader.wallet, amount: 1_000_000_000n });
  });

  it("credits a deposit for perpetuals to the user's account there, instead of just sending it", async () => {
    const before = await readExchange();
    const payment = tokenPayment({ from: account(), token: arbitrumUsdc.address, to: PERPS_BRIDGE, units: UNITS });
    const id = await add('0xa4b1', payment, { type: 'perpsDeposit' });
    pay().updatePaymentToken({ transactionId: id, tokenAddress: ZERO_ADDRESS, chainId: '0x1' });
    await waitForQuotes(id);
    await approve(id);
    await waitForStatus(id, 'confirmed');
    expect((await readExchange()) - before).toBeCloseTo(50);
    expect(await dollarsOf(PERPS_BRIDGE)).toBe(0n);
  });
});

describe('an account that sends one call after another', () => {
  beforeEach(async () => {
    await trader.control.run('flags', 'override', { flag: 'eip7702', value: { contracts: {} } });
    await usePay('across');
  });

  async function addQuoted(recipient: Hex, token: Hex = tokens.dollar.address): Promise<string> {
    const id = await addDeposit(token, recipient);
    await waitForQuotes(id);
    return id;
  }

  it('makes two token payments at once, though the second approval replaces the first', async () => {
    const recipients = [nextPerson(), nextPerson()];
    const ids = [await addQuoted(recipients[0]!), await addQuoted(recipients[1]!)];
    await trader.control.setBlocks({ chainId: 1, blocks: 'paced' });
    await Promise.all(ids.map(approve));
    for (const id of ids) await waitForStatus(id, 'confirmed');
    expect(await Promise.all(recipients.map(dollarsOf))).toEqual([UNITS, UNITS]);
  });

  it.each([
    { state: 'waits for its block', isMined: false },
    { state: 'is in its block by now', isMined: true },
  ])('makes a token payment that was quoted with the allowance of one that $state', async ({ isMined }) => {
    const recipients = [nextPerson(), nextPerson()];
    const first = await addQuoted(recipients[0]!);
    await trader.control.setBlocks({ chainId: 1, blocks: 'manual' });
    void approve(first).catch(() => undefined);
    await vi.waitFor(() => expect(paidSteps(first)).toMatchObject([{ status: 'submitted' }]), 30_000);
    await trader.chain(1).mine({ blocks: 1 });
    await vi.waitFor(() => expect(paidSteps(first)[1]).toMatchObject({ status: 'submitted' }), 30_000);
    const second = await addQuoted(recipients[1]!);
    if (isMined) {
      await trader.control.setBlocks({ chainId: 1, blocks: 'instant' });
      await waitForStatus(first, 'confirmed');
    }
    void approve(second).catch(() => undefined);
    await trader.control.setBlocks({ chainId: 1, blocks: 'paced' });
    for (const id of [first, second]) await waitForStatus(id, 'confirmed');
    expect(await Promise.all(recipients.map(dollarsOf))).toEqual([UNITS, UNITS]);
  });

  it('makes payments in USDT, quoted before and after the approval of one that still has to use it', async () => {
    const recipients = [nextPerson(), nextPerson(), nextPerson()];
    const first = await addQuoted(recipients[0]!, usdt.address);
    const early = await addQuoted(recipients[1]!, usdt.address);
    await trader.control.setBlocks({ chainId: 1, blocks: 'manual' });
    void approve(first).catch(() => undefined);
    await vi.waitFor(() => expect(paidSteps(first)).toMatchObject([{ status: 'submitted' }]), 30_000);
    await trader.chain(1).mine({ blocks: 1 });
    await vi.waitFor(() => expect(paidSteps(first)[1]).toMatchObject({ status: 'submitted' }), 30_000);
    const late = await addQuoted(recipients[2]!, usdt.address);
    await Promise.all([early, late].map(approve));
    await trader.control.setBlocks({ chainId: 1, blocks: 'paced' });
    for (const id of [first, early, late]) await waitForStatus(id, 'confirmed');
    expect(await Promise.all(recipients.map(dollarsOf))).toEqual([UNITS, UNITS, UNITS]);
  });
});

it('the server accepts a signed withdrawal from the exchange, and pays another coin on another chain', async () => {
  await usePay('server');
  const [dollars, coins] = await Promise.all([readExchange(), trader.balanceOf(ZERO_ADDRESS)]);
  const payment = tokenPayment({ from: account(), token: arbitrumUsdc.address, to: account(), units: UNITS });
  const id = await add('0xa4b1', payment, { type: 'perpsWithdraw' });
  pay().updateTransactionConfig({ transactionId: id, isPostQuote: true });
  pay().updatePaymentToken({ transactionId: id, tokenAddress: ZERO_ADDRESS, chainId: '0x1' });
  const { totals } = await waitForQuotes(id);
  await approve(id);
  await waitForStatus(id, 'confirmed');
  expect(dollars - (await readExchange())).toBeCloseTo(50);
  const arrived = Number((await trader.balanceOf(ZERO_ADDRESS)) - coins) / 1e18;
  expect(arrived * ETHER_DOLLARS).toBeGreaterThan(49);
  expect(Number(totals!.targetAmount.usd)).toBeCloseTo(arrived * ETHER_DOLLARS, 0);
});
