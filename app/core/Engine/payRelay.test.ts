import { type Hex, toHex, ZERO_ADDRESS } from '@nembra/primitives';
import { type connectToChain, type controlWorld, type LocalWorld, stablecoins, testWallets, tokens } from 'local-world';
import { BATCH_EXECUTOR } from 'local-world/addresses';
import { type Address, encodeFunctionData, erc20Abi, parseEther } from 'viem';
import { afterAll, afterEach, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { addLedgerAccount } from '~/test/addLedgerAccount';
import { startAppWorld } from '~/test/startAppWorld';
import { tokenPayment } from '~/test/startEngine';
import { type Payer, startPayer } from '~/test/startPayer';

const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const recipient: Hex = '0x00000000000000000000000000000000000face1';
const { arbitrumUsdc } = stablecoins;
const FIFTY = 50_000_000n;
const PROVIDERS = ['relay', 'across', 'intents'] as const;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let arbitrum: ReturnType<typeof connectToChain>;
let wallet: Payer;

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain, arbitrum],
  } = await startAppWorld(1, 42161));
  wallet = await startPayer();
});
afterEach(async () => {
  for (const name of PROVIDERS) await control.setScenario(name, 'normal');
  await chain.setBalance({ address: from, value: parseEther('100') });
});
afterAll(async () => {
  await wallet?.stop();
  await world.stop();
});

const dataOf = (id: string) => wallet.pay.state.transactionData[id];
const balanceOf = (token: Address, owner: Address, of = chain) =>
  token === ZERO_ADDRESS
    ? of.getBalance({ address: owner })
    : of.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });

const addDeposit = () => wallet.addDeposit({ to: recipient, token: arbitrumUsdc.address, units: FIFTY });

it.each([
  { name: 'the coin of another chain', token: ZERO_ADDRESS },
  { name: 'a token that has to be approved', token: tokens.coin.address },
])(
  'pays a deposit with $name: it arrives, no more leaves than was shown, and the accounts stay usable',
  async ({ token }) => {
    const id = await addDeposit();
    const { totals } = await wallet.payWith(id, token);
    const before = {
      arrived: await balanceOf(arbitrumUsdc.address, recipient, arbitrum),
      token: await balanceOf(token, from),
      coins: await balanceOf(ZERO_ADDRESS, from),
    };
    await wallet.approve(id);
    await wallet.settle(id, { status: 'confirmed', isIntentComplete: true });
    expect((await balanceOf(arbitrumUsdc.address, recipient, arbitrum)) - before.arrived).toBeGreaterThanOrEqual(FIFTY);
    const coins = (Number(before.coins - (await balanceOf(ZERO_ADDRESS, from))) / 1e18) * 2500;
    const tokens = token === ZERO_ADDRESS ? 0 : (Number(before.token - (await balanceOf(token, from))) / 1e18) * 1.84;
    expect(coins + tokens).toBeGreaterThan(50);
    expect(coins + tokens).toBeLessThanOrEqual(Number(totals!.total.usd));
    expect(dataOf(id)).toBeUndefined();

    const next = await wallet.add({ from, to: recipient, value: toHex(parseEther('0.01')) });
    await wallet.approve(next);
    await vi.waitFor(() => expect(wallet.read(next)?.status).toBe('confirmed'), 30_000);
  },
);

const reach = (id: string) => balanceOf(arbitrumUsdc.address, recipient, arbitrum).then((had) => ({ id, had }));

it('pays with all of a coin, gas included', async () => {
  const balance = parseEther('0.05');
  await chain.setBalance({ address: from, value: balance });
  const { id, had } = await reach(await addDeposit());
  wallet.pay.updateTransactionConfig({ transactionId: id, isMaxAmount: true });
  await wallet.payWith(id, ZERO_ADDRESS);
  await wallet.approve(id);
  await wallet.settle(id, { status: 'confirmed' });
  // The gas that was reserved but not used stays.
  expect(await balanceOf(ZERO_ADDRESS, from)).toBeLessThan(balance / 10n);
  expect((await balanceOf(arbitrumUsdc.address, recipient, arbitrum)) - had).toBeGreaterThan(110_000_000n);
});

it('runs a call that is no transfer on the target chain, as the user and once', async () => {
  const spender: Hex = '0x00000000000000000000000000000000000face2';
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, 7n] });
  const calls = [
    { params: { to: arbitrumUsdc.address, data } },
    { params: tokenPayment({ from, token: arbitrumUsdc.address, to: recipient, units: FIFTY }) },
  ];
  const had = await balanceOf(arbitrumUsdc.address, recipient, arbitrum);
  const added = vi.fn();
  wallet.subscribe(added);
  void wallet.TransactionController.addTransactionBatch({
    from,
    networkClientId: 'arbitrum-mainnet',
    origin: 'nembra',
    isInternal: true,
    transactions: calls.map((call, index) => ({ ...call, type: index === 1 ? 'predictDeposit' : undefined })),
  }).catch(() => {});
  await vi.waitFor(() => expect(added).toHaveBeenCalled(), 30_000);
  const { id } = added.mock.calls[0]![0];
  await wallet.payWith(id, ZERO_ADDRESS);
  await wallet.approve(id);
  await wallet.settle(id, { status: 'confirmed' });
  expect((await balanceOf(arbitrumUsdc.address, recipient, arbitrum)) - had).toBe(FIFTY);
  const allowance = { address: arbitrumUsdc.address, abi: erc20Abi, functionName: 'allowance' } as const;
  expect(await arbitrum.readContract({ ...allowance, args: [from, spender] })).toBe(7n);
});

it('reports a refund as one, and a payment of unknown state as pending', async () => {
  await control.setScenario('relay', 'refunded');
  const refunded = await addDeposit();
  await wallet.payWith(refunded, tokens.coin.address);
  const held = await balanceOf(tokens.coin.address, from);
  await wallet.approve(refunded);
  await wallet.settle(refunded, { status: 'failed', error: { name: 'PaymentRefundedError' } });
  expect(await balanceOf(tokens.coin.address, from)).toBe(held);

  await control.setScenario('relay', 'status-down');
  const { id, had } = await reach(await addDeposit());
  await wallet.payWith(id, ZERO_ADDRESS);
  await wallet.approve(id);
  await vi.waitFor(async () => {
    expect((await balanceOf(arbitrumUsdc.address, recipient, arbitrum)) - had).toBe(FIFTY);
  }, 30_000);
  expect(wallet.read(id)?.status).toBe('signed');
  await control.setScenario('relay', 'normal');
  await wallet.settle(id, { status: 'confirmed' });
});

it('sends nothing without a route, and keeps the amount', async () => {
  for (const name of PROVIDERS) await control.setScenario(name, 'empty');
  const id = await addDeposit();
  wallet.pay.updatePaymentToken({ transactionId: id, tokenAddress: tokens.coin.address, chainId: '0x1' });
  await vi.waitFor(() => expect(dataOf(id)).toMatchObject({ isLoading: false, quotes: [] }), 30_000);
  expect(dataOf(id)?.tokens[0]?.amountRaw).toBe(String(FIFTY));
  const sent = await chain.getTransactionCount({ address: from });
  await expect(wallet.approve(id)).rejects.toThrow('Nembra Pay: Cannot submit without quote');
  expect(await chain.getTransactionCount({ address: from })).toBe(sent);
});

it('pays with all of a token where there are no coins for the fee', async () => {
  await chain.setBalance({ address: from, value: 0n });
  const held = await balanceOf(tokens.dollar.address, from);
  const had = await balanceOf(arbitrumUsdc.address, recipient, arbitrum);
  const id = await addDeposit();
  wallet.pay.updateTransactionConfig({ transactionId: id, isMaxAmount: true });
  const { quotes } = await wallet.payWith(id, tokens.dollar.address);
  expect(quotes?.[0]?.fees.isSourceGasFeeToken).toBe(true);
  await wallet.approve(id);
  await wallet.settle(id, { status: 'confirmed' });
  // The relay asked for a little less than it could have.
  expect(await balanceOf(tokens.dollar.address, from)).toBeLessThan(held / 50n);
  expect((await balanceOf(arbitrumUsdc.address, recipient, arbitrum)) - had).toBeGreaterThan((held * 9n) / 10n);
});

it('pays once when the user presses twice', async () => {
  const had = await balanceOf(arbitrumUsdc.address, recipient, arbitrum);
  const id = await addDeposit();
  await wallet.payWith(id, ZERO_ADDRESS);
  await Promise.allSettled([wallet.approve(id), wallet.approve(id)]);
  await wallet.settle(id, { status: 'confirmed' });
  expect((await balanceOf(arbitrumUsdc.address, recipient, arbitrum)) - had).toBe(FIFTY);
});

const exchangeDollars = async () => {
  const body = JSON.stringify({ type: 'clearinghouseState', user: from });
  const answer = await fetch(`${world.url}/hyperliquid/mainnet/info`, { method: 'POST', body });
  return Number((await answer.json()).withdrawable);
};

it('pays into the perpetuals exchange itself, and withdraws from it in another coin', async () => {
  const had = await exchangeDollars();
  const bridge: Hex = '0x2df1c51e09aecf9cacb7bc98cb1742757f163df7';
  const transfer = (to: Hex, units: bigint) => tokenPayment({ from, token: arbitrumUsdc.address, to, units });
  const network = { networkClientId: 'arbitrum-mainnet' };
  const deposit = await wallet.add(transfer(bridge, FIFTY), { ...network, type: 'perpsDeposit' });
  await wallet.payWith(deposit, ZERO_ADDRESS);
  await wallet.approve(deposit);
  await wallet.settle(deposit, { status: 'confirmed' });
  expect(await exchangeDollars()).toBe(had + 50);

  const coins = await balanceOf(ZERO_ADDRESS, from);
  const withdrawal = await wallet.add(transfer(from, FIFTY), { ...network, type: 'perpsWithdraw' });
  wallet.pay.updateTransactionConfig({ transactionId: withdrawal, isPostQuote: true });
  await wallet.payWith(withdrawal, ZERO_ADDRESS);
  await wallet.approve(withdrawal);
  await wallet.settle(withdrawal, { status: 'confirmed' });
  expect(await exchangeDollars()).toBe(had);
  expect((await balanceOf(ZERO_ADDRESS, from)) - coins).toBeGreaterThan(parseEther('0.0199'));
});

it('lets the service send for an account without coins, and follows the payment when the answer is lost', async () => {
  await control.setScenario('relay', 'execute-lost');
  await chain.setBalance({ address: from, value: 0n });
  const [held, had] = [
    await balanceOf(tokens.coin.address, from),
    await balanceOf(arbitrumUsdc.address, recipient, arbitrum),
  ];
  const id = await addDeposit();
  const { quotes } = await wallet.payWith(id, tokens.coin.address);
  await wallet.approve(id);
  await wallet.settle(id, { status: 'confirmed' });
  expect(held - (await balanceOf(tokens.coin.address, from))).toBe(BigInt(quotes![0]!.sourceAmount.raw));
  expect((await balanceOf(arbitrumUsdc.address, recipient, arbitrum)) - had).toBe(FIFTY);
});

it('has a Ledger sign the approval and then the payment, also after another wallet has upgraded its account', async () => {
  const hardware = await import('~/core/HardwareWallets');
  // Takes the place of the sheet.
  hardware.hardwareWalletSession.subscribe(() => {});
  const payer = await addLedgerAccount(hardware);
  await chain.setBalance({ address: payer, value: parseEther('1') });
  await chain.mint({ token: tokens.coin.address, to: payer, amount: parseEther('100') });
  const payment = tokenPayment({ from: payer, token: arbitrumUsdc.address, to: recipient, units: FIFTY });
  const options = { networkClientId: 'arbitrum-mainnet', type: 'predictDeposit' } as const;
  for (const bytecode of ['0x', `0xef0100${BATCH_EXECUTOR.slice(2)}`] as const) {
    await chain.setCode({ address: payer, bytecode });
    const { id, had } = await reach(await wallet.add(payment, options));
    await wallet.payWith(id, tokens.coin.address);
    await wallet.approve(id);
    await wallet.settle(id, { status: 'confirmed' });
    expect((await balanceOf(arbitrumUsdc.address, recipient, arbitrum)) - had).toBe(FIFTY);
    const steps = wallet.TransactionController.state.transactions.filter(({ paysFor }) => paysFor === id);
    expect(steps.map(({ type }) => type)).toEqual(['tokenMethodApprove', 'predictRelayDeposit']);
  }
});

it("asks an account with another wallet's code for the network fee, as no service can send for it", async () => {
  await chain.setBalance({ address: from, value: 0n });
  const code = await chain.getCode({ address: from });
  await chain.setCode({ address: from, bytecode: `0xef0100${'5e'.repeat(20)}` });
  onTestFinished(() => chain.setCode({ address: from, bytecode: code ?? '0x' }));
  const { totals } = await wallet.payWith(await addDeposit(), tokens.coin.address);
  expect(Number(totals!.fees.sourceNetwork.max.raw)).toBeGreaterThan(0);
});
