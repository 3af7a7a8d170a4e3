/*
 * Runs trades through the Engine's bridge controllers in a local test world and judges them mostly
 * by what the chain shows: balances, allowance, number of transactions and gas. The usual path is
 * to ask for quotes, pick one by its provider, note the block and the balances, submit, poll the
 * history until the trade has ended, and compare. One trader serves all tests, so what a trade
 * leaves on the chain can still matter to a later one. Tests that need a disturbed bridge service
 * set a scenario first, and the hook after each test sets it back to normal.
 */
import type { QuoteResponse } from '@nembra/bridge-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import { stablecoins, tokens } from 'local-world';
import { type Address, encodeFunctionData, erc20Abi, parseEther } from 'viem';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { startTrader, type Trader } from '~/test/startTrader';

const { usdc, usdt, arbitrumUsdc } = stablecoins;

let trader: Trader;
beforeAll(async () => {
  trader = await startTrader();
});
beforeEach(() => {
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  return trader.begin();
});
afterEach(async () => {
  await trader.end();
  await trader.control.setScenario('bridge', 'normal');
});
afterAll(() => trader.stop());

const controller = () => trader.Engine.context.BridgeStatusController;
const submit = (quote: QuoteResponse) => controller().submitTx(trader.wallet, quote, false);
/**
 * Throws with the providers that did quote, so that a missing quote is told here and not later as
 * a property of undefined.
 */
const pick = (quotes: QuoteResponse[], provider: string) => {
  const quote = quotes.find(({ quote: { bridgeId } }) => bridgeId === provider);
  if (!quote) throw new Error(`Only ${quotes.map((one) => one.quote.bridgeId)} have quoted`);
  return quote;
};
/**
 * There is one entry for each trade in the history, so comparing with ['COMPLETE'] also checks
 * that exactly one trade was recorded.
 */
const statuses = () => trader.history().map(({ status }) => status.status);
/**
 * Returns an assertion that must be awaited. It reads the statuses again until they match, and
 * fails after 40 seconds if they never do.
 */
const ended = () => expect.poll(statuses, { timeout: 40_000 });

/** A smaller allowance that an earlier trade has left. */
async function leaveAllowance({ token, spender }: { token: Address; spender: Address }) {
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, 5n] });
  // Impersonation sends from the wallet's address without its key and without the Engine, so this
  // approval does not pass through the controllers under test.
  await trader.chain().impersonateAccount({ address: trader.wallet });
  await trader.chain().sendTransactionSync({ account: trader.wallet, to: token, data });
  await trader.chain().stopImpersonatingAccount({ address: trader.wallet });
}

describe('a trade', () => {
  // `sent` is the expected number of transactions. A coin needs no approval, so 1; a token needs
  // approval and trade, so 2. USDT refuses to change one non-zero allowance into another, so the
  // old one must first be set to zero, which makes 3.
  it.each([
    { name: 'coin to token', from: ZERO_ADDRESS, to: usdc.address, amount: parseEther('1'), sent: 1 },
    { name: 'token to coin', from: tokens.coin.address, to: ZERO_ADDRESS, amount: parseEther('100'), sent: 2 },
    {
      name: 'USDT over a smaller allowance',
      from: usdt.address,
      to: usdc.address,
      amount: 250_000_000n,
      sent: 3,
      isAllowed: true,
    },
    {
      name: 'a coin to another chain',
      from: ZERO_ADDRESS,
      to: arbitrumUsdc.address,
      destChainId: 42161,
      amount: parseEther('0.5'),
      provider: 'ferry',
      sent: 1,
    },
    {
      name: 'a signed order',
      from: tokens.dollar.address,
      to: tokens.coin.address,
      amount: 200_000_000n,
      provider: 'lockkeeper',
      sent: 1,
    },
  ])('takes exactly what was asked and brings the minimum: $name', async (trade) => {
    const { from, to, amount, sent, isAllowed, provider = 'quayside', destChainId = 1 } = trade;
    // Minting and the earlier approval must both come before the block number is read below,
    // because the count of sent transactions starts from that block.
    if (from === usdt.address) await trader.chain().mint({ token: from, to: trader.wallet, amount });
    // The chain id travels as hex and the amount as a decimal string: 42161 becomes '0xa4b1', and
    // 250_000_000n becomes '250000000'.
    const request = {
      srcTokenAddress: from,
      destTokenAddress: to,
      destChainId: `0x${destChainId.toString(16)}`,
      srcTokenAmount: String(amount),
    };
    const spender = '0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0001';
    if (isAllowed) await leaveAllowance({ token: from, spender });
    const quote = pick(await trader.quote(request), provider);

    const block = await trader.chain().getBlockNumber();
    const before = [await trader.balanceOf(from), await trader.balanceOf(to, destChainId)] as const;
    const record = await submit(quote);
    await ended().toEqual(['COMPLETE']);

    const { count, gas } = await trader.readSent(block);
    // Gas is paid in the coin, so it distorts only the balance of ZERO_ADDRESS. For a token the
    // correction is zero.
    const gasOf = (token: Address) => (token === ZERO_ADDRESS ? gas : 0n);
    expect(count).toBe(sent);
    // Selling 1 coin lowers the balance by 1 coin plus gas. With the gas taken off, exactly the
    // amount asked for must remain, not a unit more.
    expect(before[0] - (await trader.balanceOf(from)) - gasOf(from)).toBe(amount);
    // When the coin is what is bought, gas has lowered the balance meanwhile and is added back
    // before comparing with the minimum.
    const arrived = (await trader.balanceOf(to, destChainId)) - before[1] + gasOf(to);
    expect(arrived).toBeGreaterThanOrEqual(BigInt(quote.quote.minDestTokenAmount));
    // Nothing may stay approved after the trade. In the USDT case this also shows that the earlier
    // allowance of 5 was replaced and not added to.
    if (from !== ZERO_ADDRESS) expect(await trader.allowanceOf(from, spender)).toBe(0n);
    const [item] = trader.history();
    expect(item).toMatchObject({ txMetaId: record.id, status: { srcChain: { txHash: expect.any(String) } } });
    if (destChainId !== 1) {
      // The amount that the history reports for the other chain must equal the change in balance
      // measured there.
      expect(item!.status.destChain).toMatchObject({ txHash: expect.any(String), amount: String(arrived) });
    }
  });

  it('that the price has left behind is told as failed, and costs only gas', async () => {
    const request = { srcTokenAddress: ZERO_ADDRESS, destTokenAddress: tokens.dollar.address };
    const quote = pick(await trader.quote({ ...request, srcTokenAmount: String(parseEther('1')) }), 'quayside');
    const before = await trader.balanceOf(ZERO_ADDRESS);
    const block = await trader.chain().getBlockNumber();
    // The price moves only after the quote is in hand, so what is submitted next rests on an
    // outdated price.
    await trader.control.run('bridge', 'movePrice', { chainId: 1, token: tokens.dollar.address, percent: 3 });
    // Whether the submission itself rejects does not matter here; the outcome is read from the
    // history.
    await submit(quote).catch(() => undefined);
    await ended().toEqual(['FAILED']);
    // The loss equals the gas to the last unit, so the 1 coin that was to be sold is still in the
    // wallet.
    expect(before - (await trader.balanceOf(ZERO_ADDRESS))).toBe((await trader.readSent(block)).gas);
  });

  it('is not sent after its approval has failed', async () => {
    const request = { srcTokenAddress: tokens.coin.address, destTokenAddress: usdc.address };
    const quote = pick(await trader.quote({ ...request, srcTokenAmount: String(parseEther('10')) }), 'quayside');
    const block = await trader.chain().getBlockNumber();
    const { approval } = quote as { approval: { gasLimit: number } };
    // A transaction costs 21,000 gas before any contract code runs, and the remaining 4,000 do not
    // cover the storage write of an approval. It is therefore mined but fails.
    const starved = { ...quote, approval: { ...approval, gasLimit: 25_000 } } as QuoteResponse;
    await expect(submit(starved)).rejects.toThrow('Approval transaction did not confirm');
    // The one transaction is the failed approval. A count of 2 would mean that the trade was sent
    // in spite of it.
    expect((await trader.readSent(block)).count).toBe(1);
    expect(statuses()).toEqual(['FAILED']);
  });
});

it.each([
  { payer: 'coins', gasIncluded7702: false },
  { payer: 'what they bring', gasIncluded7702: true },
])('several tokens are sold at once, and $payer pay for the gas', async ({ gasIncluded7702 }) => {
  const sales = [
    { srcTokenAddress: tokens.coin.address, srcTokenAmount: String(parseEther('40')) },
    { srcTokenAddress: tokens.dollar.address, srcTokenAmount: '60000000' },
  ];
  const quotes = await trader.quote(...sales.map((sale) => ({ ...sale, destTokenAddress: usdc.address })));
  // Both sales are quoted in one call and come back in one list, so the quotes are first separated
  // by the token sold. Addresses in quotes are compared in lower case.
  const chosen = sales.map(({ srcTokenAddress }) =>
    pick(
      quotes.filter(({ quote }) => quote.srcAsset.address === srcTokenAddress.toLowerCase()),
      'quayside',
    ),
  );
  const { BridgeController } = trader.Engine.context;
  const details = { walletAddress: trader.wallet, gasIncluded: false, gasIncluded7702 };
  await BridgeController.updateBatchSellTrades(chosen, details);
  const fee = BigInt(BridgeController.state.batchSellTrades?.fee?.amount ?? 0);
  // A fee must exist exactly when gas is included; a missing fee counts as 0.
  expect(fee > 0n).toBe(gasIncluded7702);

  // The order is fixed: coin, the two tokens sold, then USDC. The indexes 0 to 3 below depend on
  // it.
  const read = () =>
    Promise.all(
      [ZERO_ADDRESS, ...sales.map((sale) => sale.srcTokenAddress), usdc.address].map((token) =>
        trader.balanceOf(token),
      ),
    );
  const [coins, first, second, bought] = await read();
  // The null entry stands for a sale without a quote. It must be passed over, as only two trades
  // are expected in the history.
  await controller().submitBatchSell({ accountAddress: trader.wallet, quoteResponses: [...chosen, null] });
  await ended().toEqual(['COMPLETE', 'COMPLETE']);
  const left = await read();
  expect([first! - left[1]!, second! - left[2]!]).toEqual(sales.map((sale) => BigInt(sale.srcTokenAmount)));
  const minimum = chosen.reduce((sum, { quote }) => sum + BigInt(quote.minDestTokenAmount), 0n);
  // With gas included the fee comes out of the proceeds, so they may fall below the sum of the
  // minimums by that fee, but by no more.
  expect(left[3]! - bought!).toBeGreaterThanOrEqual(minimum - fee);
  // Works in both directions: the coin balance must be untouched when gas is included, and must
  // have changed when it is not.
  expect(left[0] === coins).toBe(gasIncluded7702);
  expect(trader.history().every(({ status }) => status.srcChain.txHash)).toBe(true);
});

describe('after the app was killed', () => {
  const sale = { srcTokenAddress: tokens.coin.address, destTokenAddress: ZERO_ADDRESS };

  // `time` and `when` pick the moment around a sending request: the first request carries the
  // approval, the second the trade. The amounts must rise, because the second case leaves an
  // allowance of 20 unspent. A third sale of 20 or less would need no approval, and its count
  // would not be 2.
  it.each([
    { moment: 'before the approval', time: 1, when: 'before', sent: 0, amount: '10', end: 'FAILED' },
    { moment: 'between approval and trade', time: 2, when: 'before', sent: 1, amount: '20', end: 'FAILED' },
    { moment: 'right after the trade', time: 2, when: 'after', sent: 2, amount: '30', end: 'COMPLETE' },
  ] as const)('$moment, a swap ends as the chain has it, and nothing is sent again', async (kill) => {
    // More than the allowance that the one before has left.
    const quote = pick(await trader.quote({ ...sale, srcTokenAmount: String(parseEther(kill.amount)) }), 'quayside');
    const block = await trader.chain().getBlockNumber();
    await trader.killDuring(() => submit(quote), { request: /eth_sendRawTransaction/, ...kill });
    await ended().toEqual([kill.end]);
    // Counted only after the trade has ended, so that a transaction sent again after the restart
    // would show up.
    expect((await trader.readSent(block)).count).toBe(kill.sent);
  });

  it('a bridge that is under way arrives, once', async () => {
    await trader.control.setScenario('bridge', 'held');
    const request = { srcTokenAddress: ZERO_ADDRESS, destTokenAddress: arbitrumUsdc.address, destChainId: '0xa4b1' };
    const quote = pick(await trader.quote({ ...request, srcTokenAmount: String(parseEther('0.1')) }), 'ferry');
    const before = await trader.balanceOf(arbitrumUsdc.address, 42161);
    await submit(quote);
    // The restart must come after the coins have left the first chain; otherwise this would not be
    // a bridge under way.
    await expect.poll(() => trader.transactions()[0]?.status).toBe('confirmed');
    await trader.restart();
    expect(statuses()).toEqual(['PENDING']);
    await trader.control.setScenario('bridge', 'normal');
    await ended().toEqual(['COMPLETE']);
    const arrived = (await trader.balanceOf(arbitrumUsdc.address, 42161)) - before;
    // Equality, not a minimum: a second arrival would double the amount and fail here.
    expect(String(arrived)).toBe(quote.quote.destTokenAmount);
  });
});

it('never calls a bridge failed that has left, while the service cannot tell', async () => {
  const request = { srcTokenAddress: ZERO_ADDRESS, destTokenAddress: arbitrumUsdc.address, destChainId: '0xa4b1' };
  const quote = pick(await trader.quote({ ...request, srcTokenAmount: String(parseEther('0.1')) }), 'ferry');
  // Only the status request fails, so quoting and sending still work and the bridge really leaves.
  await trader.control.setScenario('bridge', 'failing', { only: '/getTxStatus' });
  const { id } = await submit(quote);
  // Waits for at least one recorded failed attempt. Without it, PENDING below could merely mean
  // that nobody had asked yet.
  await expect.poll(() => trader.history()[0]?.attempts?.counter, { timeout: 60_000 }).toBeGreaterThan(0);
  expect(statuses()).toEqual(['PENDING']);
  await trader.control.setScenario('bridge', 'normal');
  controller().restartPollingForFailedAttempts({ txMetaId: id });
  await ended().toEqual(['COMPLETE']);
});

describe('quotes', () => {
  const coinToUsdc = { srcTokenAddress: ZERO_ADDRESS, destTokenAddress: usdc.address };
  const bridge = () => trader.Engine.context.BridgeController;

  it('come only for the last of quick changes', async () => {
    const readAsked = async () =>
      (await trader.control.readRequests('bridge')).filter(({ path }) => path === '/getQuoteStream');
    // Requests from before this test are in the same list, so their number is noted and cut off
    // later.
    const before = (await readAsked()).length;
    const amounts = ['1000000000000000', '2000000000000000', '3000000000000000'];
    await Promise.all(amounts.map((srcTokenAmount) => trader.quote({ ...coinToUsdc, srcTokenAmount })));
    const asked = (await readAsked()).slice(before);
    expect(asked.map(({ query }) => query?.srcTokenAmount)).toEqual([amounts[2]]);
    // Dividing by 10^14 drops the rest: 29 means an amount from 2.9 up to just below 3.0 times
    // 10^15, slightly less than the last amount asked for. Quotes for the first two amounts could
    // give at most 10 and 20.
    const shown = bridge().state.quotes.map(({ quote }) => BigInt(quote.srcTokenAmount) / 10n ** 14n);
    expect(new Set(shown)).toEqual(new Set([29n]));
  });

  // `providers` lists the quotes that must survive, in order. One invalid quote removes only its
  // own provider, and a stream that breaks off keeps the quotes that had already come.
  it.each([
    { scenario: 'one-invalid', providers: ['millrace', 'lockkeeper'] },
    { scenario: 'other-account', providers: [] },
    { scenario: 'breaks-off', providers: ['quayside', 'millrace', 'lockkeeper'] },
  ])('that are $scenario cost only themselves', async ({ scenario, providers }) => {
    await trader.control.setScenario('bridge', scenario);
    const sale = { srcTokenAddress: tokens.coin.address, destTokenAddress: usdc.address };
    const quotes = await trader.quote({ ...sale, srcTokenAmount: String(parseEther('10')) });
    expect(quotes.map(({ quote }) => quote.bridgeId)).toEqual(providers);
  });

  it.each([
    { scenario: 'permit', provider: 'lockkeeper' },
    { scenario: 'other-spender', provider: 'quayside' },
    { scenario: 'other-chain', provider: 'quayside' },
  ])('of a thief get no signature: $scenario', async ({ scenario, provider }) => {
    await trader.control.setScenario('bridge', scenario);
    const sale = { srcTokenAddress: tokens.dollar.address, destTokenAddress: usdc.address };
    const quotes = await trader.quote({ ...sale, srcTokenAmount: '7000000' });
    // These quotes do reach the user; the refusal comes on submitting. The spy is therefore set
    // between the two, and neither a signature nor a transaction may follow.
    const sign = vi.spyOn(trader.Engine.context.KeyringController, 'signTypedMessage');
    const block = await trader.chain().getBlockNumber();
    await expect(submit(pick(quotes, provider))).rejects.toThrow('does not fit');
    expect(sign).not.toHaveBeenCalled();
    expect((await trader.readSent(block)).count).toBe(0);
  });
});
