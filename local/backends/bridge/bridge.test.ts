/*
 * Tests the bridge from request to balance: quotes come over HTTP, their transactions run on local
 * chains, and the results are measured there. Answers are parsed with the schemas of the bridge
 * controller, so a change of shape fails here too. The tests share one world and one account, and
 * what they mint, spend or reprice stays. They therefore compare balances before and after instead
 * of expecting absolute ones.
 */
import {
  BatchSellTradesResponseSchema,
  type EvmTransactionData,
  fetchBridgeTokens,
  fetchTokens,
  IntentOrderStatusSchema,
  QuoteResponseSchemaV1,
  type QuoteResponseV1,
  QuoteStatusUpdateResponseSchema,
  StatusResponseSchema,
} from '@nembra/bridge-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import * as v from 'valibot';
import { type Address, erc20Abi, type Hex, hashTypedData, parseEther, type TransactionReceipt } from 'viem';
import { mnemonicToAccount } from 'viem/accounts';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import {
  connectToChain,
  controlWorld,
  type LocalWorld,
  stablecoins,
  startLocalWorld,
  testWallets,
  tokens,
} from '../..';
import { puddle } from '../../chain/swapPlaces';

/**
 * The tests mint the tokens they sell but not the chain's coin, so this account must start with
 * enough of it for sales and gas.
 */
const account = mnemonicToAccount(testWallets.manyAccounts.recoveryPhrase);
const alice = account.address;
const { usdc, usdt, arbitrumUsdc } = stablecoins;

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let arbitrum: ReturnType<typeof connectToChain>;
beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  arbitrum = connectToChain({ worldUrl: world.url, chainId: 42161 });
});
afterAll(() => world.stop());
// Runs after a failed test as well, so that its scenario does not leak into the next one.
afterEach(() => controlWorld(world.url).setScenario('bridge', 'normal'));

/**
 * Names no destination, so the default of `ask` applies and the coin is sold for USDC on the same
 * chain.
 */
const swapCoin = { srcTokenAddress: ZERO_ADDRESS, srcTokenAmount: String(parseEther('1')) };
const toArbitrum = { destChainId: '42161', destTokenAddress: arbitrumUsdc.address };

/**
 * The changes come last and override the defaults. The defaults name no source token or amount, so
 * each caller has to supply them.
 */
async function ask(path: string, changes: Record<string, string>) {
  const query = new URLSearchParams({
    walletAddress: alice,
    destWalletAddress: alice,
    srcChainId: '1',
    destChainId: '1',
    destTokenAddress: usdc.address,
    slippage: '0.5',
    ...changes,
  });
  return fetch(`${world.url}/bridge${path}?${query}`);
}
/**
 * Throws if the answer does not fit the schema, so an error body cannot pass as an empty list of
 * quotes.
 */
const getQuotes = async (changes: Record<string, string>) =>
  v.parse(v.array(QuoteResponseSchemaV1), await (await ask('/getQuote', changes)).json());

const read = async (path: string, query: Record<string, string>) =>
  (await fetch(`${world.url}/bridge${path}?${new URLSearchParams(query)}`)).json();
/**
 * Returns the raw response, because some tests check the status and a 204 has no body to parse.
 */
const post = (path: string, body: unknown) =>
  fetch(`${world.url}/bridge${path}`, { method: 'POST', body: JSON.stringify(body) });

/**
 * A stated gas limit spares the estimate, which would throw for a trade that reverts; this way the
 * test gets a receipt to check. A missing limit becomes 0, below the 21,000 that a transaction
 * costs at least, so quotes have to state one.
 */
async function send({ to, data, value, gasLimit }: EvmTransactionData): Promise<TransactionReceipt> {
  const gas = BigInt(gasLimit ?? 0);
  return chain.sendTransactionSync({ account: alice, to, data, value: BigInt(value), gas });
}
/**
 * The approval must be mined first, because the trade draws on its allowance. The receipt returned
 * is the trade's.
 */
async function sendAll({ approval, trade }: QuoteResponseV1) {
  if (approval) await send(approval as EvmTransactionData);
  return send(trade as EvmTransactionData);
}

const balanceOf = (token: Address, of = chain) =>
  token === ZERO_ADDRESS
    ? of.getBalance({ address: alice })
    : of.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [alice] });
const getStatus = async (srcTxHash: Hex) =>
  v.parse(StatusResponseSchema, await read('/getTxStatus', { srcChainId: '1', srcTxHash }));

// Amounts are in the smallest unit of the token sold: 3,000,000,000 is 3,000 USDC at 6 decimals,
// while `parseEther` counts 18.
it.each([
  { name: 'a coin for a token', from: ZERO_ADDRESS, to: usdc.address, amount: parseEther('1') },
  { name: 'a token for a coin', from: usdc.address, to: ZERO_ADDRESS, amount: 3_000_000_000n },
  { name: 'a token for a token', from: tokens.coin.address, to: usdt.address, amount: parseEther('250') },
  { name: 'USDT for USDC', from: usdt.address, to: usdc.address, amount: 1_000_000n },
])('swaps $name for the quoted amount, and takes exactly the requested one', async ({ from, to, amount }) => {
  if (from !== ZERO_ADDRESS) await chain.mint({ token: from as Address, to: alice, amount });
  const quotes = await getQuotes({ srcTokenAddress: from, destTokenAddress: to, srcTokenAmount: String(amount) });
  const [response] = quotes;
  const { srcTokenAmount, destTokenAmount, feeData } = response!.quote;
  // The quoted source amount excludes the fee, so the two together must give exactly what was
  // asked for.
  expect(BigInt(srcTokenAmount) + BigInt(feeData.nembrabridge!.amount)).toBe(amount);
  // Checks the order of the first two providers and leaves room for further quotes.
  expect(quotes.map(({ quote }) => quote.bridgeId).slice(0, 2)).toEqual(['quayside', 'millrace']);

  if (response!.approval) await send(response!.approval as EvmTransactionData);
  // Read after the approval, whose gas would otherwise appear as part of the trade's cost.
  const before = [await balanceOf(from as Address), await balanceOf(to as Address)] as const;
  const { status, gasUsed, effectiveGasPrice } = await send(response!.trade as EvmTransactionData);
  expect(status).toBe('success');
  const gas = gasUsed * effectiveGasPrice;
  // Gas leaves the same balance as a sold coin: selling 1 ether with 0.001 ether of gas lowers it
  // by 1.001.
  expect(before[0] - (await balanceOf(from as Address))).toBe(amount + (from === ZERO_ADDRESS ? gas : 0n));
  // When the coin is bought, the gas has already reduced what arrived and is added back.
  const arrived = (await balanceOf(to as Address)) - before[1] + (to === ZERO_ADDRESS ? gas : 0n);
  expect(arrived).toBe(BigInt(destTokenAmount));
});

it('reverts a trade that would return less than its minimum after a price change', async () => {
  const [response] = await getQuotes({ ...swapCoin, destTokenAddress: tokens.dollar.address });
  // The quote allows 0.5 percent slippage by default. Of 1,000 quoted tokens at least 995 must
  // arrive, but at a price 5 percent higher the same sale gives about 952.
  await controlWorld(world.url).run('bridge', 'movePrice', { chainId: 1, token: tokens.dollar.address, percent: 5 });
  expect((await sendAll(response!)).status).toBe('reverted');
});

it('pays a deposit out on the other chain, once it is mined', async () => {
  const [response] = await getQuotes({ ...swapCoin, ...toArbitrum });
  const before = await balanceOf(arbitrumUsdc.address, arbitrum);
  const { transactionHash } = await sendAll(response!);
  // The payout is a separate transaction on the other chain, so the status has to be polled after
  // the deposit's receipt.
  await expect
    .poll(() => getStatus(transactionHash))
    .toMatchObject({
      status: 'COMPLETE',
      destChain: { chainId: 42161, amount: response!.quote.destTokenAmount },
    });
  // Checks the chain itself, since a status of COMPLETE alone would not prove that the money
  // arrived.
  expect((await balanceOf(arbitrumUsdc.address, arbitrum)) - before).toBe(BigInt(response!.quote.destTokenAmount));
});

it('refunds a deposit that it cannot transfer, without its fee', async () => {
  await controlWorld(world.url).setScenario('bridge', 'refunded');
  await chain.mint({ token: usdc.address, to: alice, amount: 50_000_000n });
  // Read after minting, so that the 50 USDC are part of the starting balance.
  const before = await balanceOf(usdc.address);
  const source = { srcTokenAddress: usdc.address, srcTokenAmount: '50000000' };
  const [response] = await getQuotes({ ...source, ...toArbitrum });
  const { transactionHash } = await sendAll(response!);
  await expect.poll(() => getStatus(transactionHash)).toMatchObject({ status: 'FAILED', refund: { chainId: 1 } });
  // Gas is paid in the coin and does not affect this difference. The fee is all that stays lost of
  // the 50 USDC.
  expect(before - (await balanceOf(usdc.address))).toBe(BigInt(response!.quote.feeData.nembrabridge!.amount));
});

it('fills a signed order once, and refuses one that another account has signed', async () => {
  await chain.mint({ token: usdc.address, to: alice, amount: 100_000_000n });
  // Restricting the aggregator gives a quote with an `intent`, which is signed instead of sent as
  // a trade.
  const source = { srcTokenAddress: usdc.address, srcTokenAmount: '100000000', aggIds: 'lockkeeper' };
  const [response] = await getQuotes({ ...source, destTokenAddress: tokens.coin.address });
  const { quote, approval } = response!;
  // Only the approval goes to the chain from here. The sale happens when the submitted order is
  // filled.
  await send(approval as EvmTransactionData);
  const { typedData, order, protocol } = quote.intent!;
  // The id is the hash of the typed data that gets signed, and the status is later requested by
  // it.
  const submission = {
    id: hashTypedData(typedData as never),
    srcChainId: 1,
    requestId: quote.requestId,
    protocol,
    userAddress: alice,
    order,
  };
  // Another account of the same recovery phrase signs the unchanged order, so the signer is the
  // only thing wrong.
  const stranger = mnemonicToAccount(testWallets.manyAccounts.recoveryPhrase, { addressIndex: 1 });
  const forged = await stranger.signTypedData(typedData as never);
  expect((await post('/submitOrder', { ...submission, signature: forged })).status).toBe(400);

  const [sold, bought] = [await balanceOf(usdc.address), await balanceOf(tokens.coin.address)];
  const signature = await account.signTypedData(typedData as never);
  // Sends the same order twice at once. The balance check below expects 100 USDC to leave, where a
  // second fill would take 200.
  await Promise.all([1, 2].map(() => post('/submitOrder', { ...submission, signature })));
  const getOrder = async () => v.parse(IntentOrderStatusSchema, await read('/getOrderStatus', { id: submission.id }));
  await expect.poll(getOrder).toMatchObject({ status: 'FILLED' });
  expect(sold - (await balanceOf(usdc.address))).toBe(100_000_000n);
  const arrived = (await balanceOf(tokens.coin.address)) - bought;
  // The reported amount must be what really arrived, which may exceed the signed minimum.
  expect(String(arrived)).toBe((await getOrder()).amount);
  expect(arrived).toBeGreaterThanOrEqual(BigInt(quote.minDestTokenAmount));
});

it('combines several sales into a batch that pays for its gas from the proceeds', async () => {
  await chain.mint({ token: tokens.coin.address, to: alice, amount: parseEther('100') });
  await chain.mint({ token: usdt.address, to: alice, amount: 100_000_000n });
  const sales = [
    { srcTokenAddress: tokens.coin.address, srcTokenAmount: String(parseEther('100')) },
    { srcTokenAddress: usdt.address, srcTokenAmount: '100000000' },
  ];
  // Each sale gets its own quote, all into USDC by default, so that one transfer can pay the fee
  // for the whole batch.
  const quotes = await Promise.all(sales.map(async (sale) => (await getQuotes(sale))[0]!));
  const flags = { gasIncluded: false, gasIncluded7702: true };
  const answer = await post('/obtainGaslessBatch', { walletAddress: alice, quotes, ...flags });
  const batch = v.parse(BatchSellTradesResponseSchema, await answer.json());
  const types = batch.transactions.map(({ type }) => type);
  // Each approval comes right before the trade that needs it. The transfer is last because it pays
  // the fee out of what the trades bring in.
  expect(types).toEqual(['approval', 'trade', 'approval', 'trade', 'transfer']);
  const before = await balanceOf(usdc.address);
  // Sent one after another, since each trade depends on the approval before it and the transfer on
  // the proceeds.
  for (const transaction of batch.transactions) expect((await send(transaction)).status).toBe('success');
  const promised = quotes.reduce((sum, { quote }) => sum + BigInt(quote.destTokenAmount), 0n);
  // If the quotes promise 200 USDC and the fee is 1, the balance must grow by 199.
  expect((await balanceOf(usdc.address)) - before).toBe(promised - BigInt(batch.fee!.amount));
});

it('accepts a reported status only if the chain confirms it', async () => {
  const [response] = await getQuotes(swapCoin);
  // A well-formed hash that belongs to no transaction, so the report fails at the lookup and not
  // at validation.
  const report = { quoteId: response!.quoteId, srcChainId: 1, srcTxHash: `0x${'12'.repeat(32)}` };
  const early = await post('/updateQuoteStatus', { ...report, status: 'FINALISED_SUCCESS' });
  expect(v.parse(QuoteStatusUpdateResponseSchema, await early.json()).type).toBe('TRANSACTION_NOT_FOUND');
  // From here the report names a trade that was mined, so a claimed failure contradicts its
  // receipt while a claimed success matches.
  report.srcTxHash = (await sendAll(response!)).transactionHash;
  const wrong = await post('/updateQuoteStatus', { ...report, status: 'FINALISED_FAILED' });
  expect(v.parse(QuoteStatusUpdateResponseSchema, await wrong.json()).type).toBe('TRANSACTION_STATUS_MISMATCH');
  expect((await post('/updateQuoteStatus', { ...report, status: 'FINALISED_SUCCESS' })).status).toBe(204);
});

it('streams quotes and a closing event', async () => {
  // Reads the stream to its end and keeps the event names in order. A connection that breaks makes
  // `text()` reject instead of returning the part received so far.
  const readStream = async (changes: Record<string, string>) =>
    [...(await (await ask('/getQuoteStream', changes)).text()).matchAll(/event: (.*)/g)].map(([, event]) => event);
  expect(await readStream(swapCoin)).toEqual(['quote', 'quote', 'complete']);
  await controlWorld(world.url).setScenario('bridge', 'amount-too-low');
  // Without any quote the stream still closes properly, which lets a client tell "no quotes" from
  // a lost connection.
  expect(await readStream(swapCoin)).toEqual(['complete']);
  await controlWorld(world.url).setScenario('bridge', 'breaks-off');
  // Node's `fetch` reports a body that was cut off with this message.
  await expect(readStream(swapCoin)).rejects.toThrow('terminated');
});

it('lists the tokens that can be traded, as both services do', async () => {
  const readJson = async (url: string) => (await fetch(url)).json();
  // Goes through the controller's own functions with a plain JSON reader passed in, so their paths
  // and parsing are tested along with the lists.
  const listed = await fetchBridgeTokens(1, 'test', undefined, readJson, `${world.url}/bridge`);
  expect(Object.values(listed).map(({ symbol }) => symbol)).toEqual(expect.arrayContaining(['ETH', 'USDC', 'LPUDDLE']));
  const swappable = await fetchTokens('0x1', readJson, 'test', `${world.url}/swaps`);
  expect(swappable.map(({ symbol }) => symbol)).toEqual(expect.arrayContaining(['ETH', 'USDC', 'LPUDDLE']));
});

it('shows low liquidity by the price impact and by a warning', async () => {
  const request = { ...swapCoin, destTokenAddress: puddle.address };
  // The smaller sale still gets a quote, whose price impact exceeds 15 percent. The full 1 ether
  // from `swapCoin` is used for the stream below, which has to carry the warning.
  const [response] = await getQuotes({ ...request, srcTokenAmount: String(parseEther('0.4')) });
  expect(Number(response!.quote.priceData?.priceImpact)).toBeGreaterThan(15);
  expect(await (await ask('/getQuoteStream', request)).text()).toContain('LOW_LIQUIDITY');
});
