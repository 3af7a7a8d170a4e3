/*
 * Runs the venue's relayer and order book clients against a local world and checks the balances,
 * orders, positions and activity that result. One world, its control handle and its Polygon
 * connection are set up before the tests and shared by them, so a test that switches a scenario or
 * the wallet factory switches it back in a finally block. Tests that trade from a deposit wallet
 * start with a funded trader, while the tests of the older wallet kind build their typed
 * signatures by hand. Token amounts on chain are bigints in millionths, whereas the order book and
 * data answers count in whole dollars and shares.
 */
import { deriveSafe, RelayClient } from '@polymarket/builder-relayer-client';
import {
  AssetType,
  ClobClient,
  createL2Headers,
  OrderType,
  orderToJsonV2,
  Side,
  SignatureTypeV2,
} from '@polymarket/clob-client-v2';
import {
  type Address,
  concat,
  createWalletClient,
  decodeFunctionData,
  encodeFunctionData,
  encodePacked,
  erc20Abi,
  type Hex,
  hashTypedData,
  http,
  maxUint256,
  parseAbi,
  parseSignature,
  size,
  zeroAddress,
  zeroHash,
} from 'viem';
import { generatePrivateKey, type PrivateKeyAccount, privateKeyToAccount } from 'viem/accounts';
import { polygon } from 'viem/chains';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { connectToChain, controlWorld, type LocalWorld, startLocalWorld } from '../..';
import { POLYGON, polymarketContracts, predictFees } from '../../chain/polymarketContracts';
import { stablecoins } from '../../chain/tokens';
import { negRiskAdapterAbi, outcomeTokensAbi } from './abis';
import type { DataPosition } from './accountData';
import type { GammaEvent } from './describeEvent';

const {
  pusd,
  usdce,
  outcomeTokens,
  exchange,
  negRiskExchange,
  negRiskAdapter,
  onRamp,
  offRamp,
  permit2,
  multiSend,
  safeFactory,
} = polymarketContracts;

/**
 * These three are assigned in beforeAll, so they can be read inside test bodies and helpers called
 * from them, but not while the module or a describe block is being set up.
 */
let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
beforeAll(async () => {
  // Both clients log to the console.
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  world = await startLocalWorld();
  control = controlWorld(world.url);
  chain = connectToChain({ worldUrl: world.url, chainId: POLYGON });
  await control.setBlocks({ chainId: POLYGON, blocks: 'instant' });
});
afterAll(() => world.stop());

/**
 * Makes a trader with a fresh random key, so that traders in the shared world don't collide. The
 * wallet address is derived, not deployed: it holds no code until createFundedTrader deploys it,
 * which is enough for a trader who only needs credentials.
 */
async function createTrader() {
  const account = privateKeyToAccount(generatePrivateKey());
  const localPolygon = { ...polygon, rpcUrls: { default: { http: [`${world.url}/chains/${POLYGON}`] } } };
  const signer = createWalletClient({ account, chain: localPolygon, transport: http() });
  const relayer = new RelayClient(`${world.url}/polymarket/relayer`, POLYGON, signer, undefined, undefined, {
    chain: localPolygon,
  });
  const wallet = (await relayer.deriveDepositWalletAddress()) as Address;
  const options = { host: `${world.url}/polymarket/clob`, chain: POLYGON, signer };
  // The API key has to come first, from a client that has just the signer. The second client then
  // carries the key, names the wallet as funder and signs as a contract wallet (EIP-1271) instead
  // of as the plain account.
  const creds = await new ClobClient(options).createOrDeriveApiKey();
  const clob = new ClobClient({
    ...options,
    creds,
    signatureType: SignatureTypeV2.POLY_1271,
    funderAddress: wallet,
  });
  return { account, signer, relayer, wallet, clob };
}

/**
 * Polls until the relayer reports the transaction as confirmed. An empty answer or another state
 * counts as a failed try, so a transaction that never confirms shows up as a timeout after ten
 * seconds.
 */
async function waitFor(relayer: RelayClient, id: string) {
  await vi.waitFor(async () => expect((await relayer.getTransaction(id))[0]?.state).toBe('STATE_CONFIRMED'), {
    timeout: 10_000,
    interval: 100,
  });
}

/**
 * Leaves out the value, because the callers differ: relayer batches add it as the text '0', and
 * the Safe batch packs its own 0n.
 */
const approve = (token: Address, spender: Address) => ({
  target: token,
  data: encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, maxUint256] }),
});

/**
 * Takes whole dollars and mints them with six decimals: 100n becomes 100_000_000 units. The wallet
 * must be deployed before the batch, since it is the wallet's own code that carries out the
 * approvals.
 */
async function createFundedTrader(dollars: bigint) {
  const trader = await createTrader();
  const { relayer, wallet, clob } = trader;
  await waitFor(relayer, (await relayer.deployDepositWallet()).transactionID);
  await chain.mint({ token: pusd, to: wallet, amount: dollars * 1_000_000n });
  // Gives four calls, two for each exchange: the dollar allowance lets the wallet buy, and the
  // approval for outcome tokens lets it sell. With both exchanges approved, the same trader can
  // bet on plain markets and on one of many outcomes.
  const approvals = [exchange, negRiskExchange].flatMap((spender) => [
    { ...approve(pusd, spender), value: '0' },
    {
      target: outcomeTokens,
      value: '0',
      data: encodeFunctionData({ abi: outcomeTokensAbi, functionName: 'setApprovalForAll', args: [spender, true] }),
    },
  ]);
  // The deadline is in seconds, not milliseconds, and is passed as text.
  const deadline = String(Math.floor(Date.now() / 1000) + 600);
  await waitFor(relayer, (await relayer.executeDepositWalletBatch(approvals, wallet, deadline)).transactionID);
  // Has the order book read the wallet's dollars and allowance again, so it must come after the
  // mint and the approvals are confirmed.
  await clob.updateBalanceAllowance({ asset_type: AssetType.COLLATERAL });
  return trader;
}

/**
 * The token IDs are a JSON text inside the JSON answer, hence the second parse. Only the event's
 * first market is read, and callers take the first ID as the outcome to bet on.
 */
async function readTokens(eventId: string): Promise<string[]> {
  const event = (await (await fetch(`${world.url}/polymarket/gamma/events/${eventId}`)).json()) as GammaEvent;
  return JSON.parse(event.markets[0]!.clobTokenIds);
}
/**
 * Reads the balance from the chain in raw units, so the checks don't depend on what the order book
 * or the data service reports.
 */
const moneyOf = (wallet: Address, token: Address = pusd) =>
  chain.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [wallet] });

const readData = async <Answer>(path: string): Promise<Answer> =>
  (await fetch(`${world.url}/polymarket/data${path}`)).json() as Promise<Answer>;

describe('the venue’s own clients', () => {
  // Starting from 100 dollars, a purchase for 10 leaves 90, and a sale for 9.6 brings it to 99.6.
  // In the market with a fee, 312,500 units more are gone after the purchase, and the sale brings
  // in 9,288,500 instead of 9,600,000.
  it.each([
    { kind: 'a plain market', event: '20001', afterPurchase: 90_000_000n, afterSale: 99_600_000n },
    { kind: 'one of many outcomes', event: '20004', afterPurchase: 90_000_000n, afterSale: 99_600_000n },
    { kind: 'a market with a fee', event: '20101', afterPurchase: 89_687_500n, afterSale: 98_976_000n },
  ])('buy and sell in $kind from a deposit wallet', async ({ event, afterPurchase, afterSale }) => {
    const { clob, wallet } = await createFundedTrader(100n);
    const [yes = ''] = await readTokens(event);
    await control.run('polymarket', 'setPrice', { market: yes, price: 0.49 });

    // The amount means dollars when buying and shares when selling. With the price set to 0.49,
    // buying costs 0.50 and selling brings 0.48: 10 dollars buy 20 shares, and those 20 shares
    // sell for 9.6 dollars.
    const trade = (side: Side, amount: number) =>
      clob.createAndPostMarketOrder({ tokenID: yes, amount, side, orderType: OrderType.FOK });
    const bought = await trade(Side.BUY, 10);
    expect(bought).toMatchObject({ status: 'matched', makingAmount: '10', takingAmount: '20' });
    expect(await moneyOf(wallet)).toBe(afterPurchase);

    const sold = await trade(Side.SELL, 20);
    expect(sold).toMatchObject({ status: 'matched', makingAmount: '20', takingAmount: '9.6' });
    expect(await moneyOf(wallet)).toBe(afterSale);
  });
});

// The first trader is created before the switch, so the check inside the block shows that an
// already deployed wallet keeps its address. The second gets a wallet under the new factory and
// spends its whole 10 dollars, which leaves exactly zero.
it('gives wallets other addresses after the switch to the beacon factory, and lets their owners trade', async () => {
  const older = await createFundedTrader(10n);
  await control.run('polymarket', 'useBeacon', { isUsed: true });
  try {
    expect(await older.relayer.deriveDepositWalletAddress()).toBe(older.wallet);
    const { clob, wallet } = await createFundedTrader(10n);
    const [yes = ''] = await readTokens('20001');
    await clob.createAndPostMarketOrder({ tokenID: yes, amount: 10, side: Side.BUY, orderType: OrderType.FOK });
    expect(await moneyOf(wallet)).toBe(0n);
  } finally {
    // Without this, the tests that follow in the shared world would get wallets from the beacon
    // factory, even after a failure here.
    await control.run('polymarket', 'useBeacon', { isUsed: false });
  }
});

// The stranger needs an API key but no money, so createTrader is enough for that side.
it('returns a delayed order by its hash, to its owner only', async () => {
  const [{ clob }, stranger] = [await createFundedTrader(10n), await createTrader()];
  const [yes = ''] = await readTokens('20001');
  await control.setScenario('polymarket', 'delayed');
  try {
    const wish = { tokenID: yes, amount: 5, side: Side.BUY, orderType: OrderType.FOK } as const;
    const { status, orderID } = await clob.createAndPostMarketOrder({ ...wish });
    expect(status).toBe('delayed');
    expect(await clob.getOrder(orderID)).toMatchObject({ status: 'DELAYED', size_matched: '0' });
    // The order is held until the world's clock has moved on, so the test moves the clock instead
    // of sleeping. The match may come slightly later, which is why the next line retries.
    await control.run('world', 'moveClock', { seconds: 3 });
    await vi.waitFor(async () => expect(await clob.getOrder(orderID)).toMatchObject({ status: 'MATCHED' }));
    // The client hands back the error answer as a value instead of throwing, so the status can be
    // compared directly.
    expect(await stranger.clob.getOrder(orderID)).toMatchObject({ status: 404 });
  } finally {
    await control.setScenario('polymarket', 'normal');
  }
});

it('fills an order once when its answer is lost and it is sent again', async () => {
  const { clob, wallet } = await createFundedTrader(10n);
  const [yes = ''] = await readTokens('20001');
  // Signs without sending. Both posts below use this one object, so they carry the same order
  // hash, by which the second can be recognised as a repeat.
  const signed = await clob.createMarketOrder({ tokenID: yes, amount: 4, side: Side.BUY });
  // The scenario is limited to the order path, so other requests are still answered normally.
  await control.setScenario('polymarket', 'answer-lost', { only: '/clob/order' });
  try {
    expect(await clob.postOrder(signed, OrderType.FOK)).not.toHaveProperty('status', 'matched');
  } finally {
    await control.setScenario('polymarket', 'normal');
  }
  // The first post did fill the order although its answer was lost. The repeat is therefore
  // refused, one trade exists, and 4 of the 10 dollars are spent once.
  expect(await clob.postOrder(signed, OrderType.FOK)).toMatchObject({ error: expect.stringContaining('Duplicated') });
  expect(await clob.getTrades()).toHaveLength(1);
  expect(await moneyOf(wallet)).toBe(6_000_000n);
});

// The bet placed here becomes the newest one in the shared world, so the page must name its
// market. Resolving closes that market for good, which is why the tests that resolve use events no
// other test here bets on.
it('names the market of the newest bet on the control page, which can then resolve it', async () => {
  const { clob } = await createFundedTrader(10n);
  const [yes = ''] = await readTokens('20301');
  await clob.createAndPostMarketOrder({ tokenID: yes, amount: 5, side: Side.BUY, orderType: OrderType.FOK });
  const page = await (await fetch(world.url)).text();
  const [, market = ''] = /The market of the newest bet<\/dt><dd>(\w+)/.exec(page) ?? [];
  await control.run('polymarket', 'resolve', { market, winner: 0 });
  const event: GammaEvent = await (await fetch(`${world.url}/polymarket/gamma/events/20301`)).json();
  expect(event.markets[0]).toMatchObject({ closed: true });
});

// Follows a payment from the deposit wallet on Polygon to the owner's plain account on another
// chain: quote, pay the quoted address, then wait for the intent to succeed.
it('lets a deposit wallet pay for a purchase on another chain', async () => {
  const { account, relayer, wallet } = await createFundedTrader(20n);
  const wanted = stablecoins.arbitrumUsdc.address;
  const quoted = await fetch(`${world.url}/relay/quote`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({
      user: wallet,
      recipient: account.address,
      originChainId: POLYGON,
      destinationChainId: 42161,
      originCurrency: usdce,
      destinationCurrency: wanted,
      amount: '20000000',
      tradeType: 'EXACT_INPUT',
      useDepositAddress: true,
    }),
  });
  const [{ requestId, items }] = (await quoted.json()).steps;
  // The quote's first item is an ERC-20 transfer call, and its first argument is the address to
  // pay. The test takes just that address, because the wallet holds wrapped dollars and pays by
  // unwrapping them straight to the payee, not by a transfer.
  const [payee] = decodeFunctionData({ abi: erc20Abi, data: items[0].data.data }).args as [Address];
  const data = encodeFunctionData({ abi: rampAbi, functionName: 'unwrap', args: [usdce, payee, 20_000_000n] });
  const calls = [approve(pusd, offRamp), { target: offRamp, data }].map((call) => ({ ...call, value: '0' }));
  // Nothing waits for this transaction itself: the status polled below can turn to success only
  // once the payment has arrived.
  await relayer.executeDepositWalletBatch(calls, wallet, String(Math.floor(Date.now() / 1000) + 600));

  const readStatus = async () =>
    (await (await fetch(`${world.url}/relay/intents/status?requestId=${requestId}`)).json()).status;
  await vi.waitFor(async () => expect(await readStatus()).toBe('success'), { timeout: 20_000, interval: 200 });
  const got = await connectToChain({ worldUrl: world.url, chainId: 42161 }).readContract({
    address: wanted,
    abi: erc20Abi,
    functionName: 'balanceOf',
    args: [account.address],
  });
  // Of the 20,000,000 units sent, less than 100,000 may be lost to fees, that is less than ten
  // cents.
  expect(got).toBeGreaterThan(19_900_000n);
});

// The owner signs typed data naming no payment, and the factory creates the wallet for whoever
// signed. The message and the call's first three arguments must agree, or another signer would be
// recovered.
it('creates a wallet of the older kind for its owner’s signature', async () => {
  const { account, signer } = await createTrader();
  const payment = { paymentToken: zeroAddress, payment: 0n, paymentReceiver: zeroAddress } as const;
  const signature = await account.signTypedData({
    domain: { name: 'Polymarket Contract Proxy Factory', chainId: POLYGON, verifyingContract: safeFactory },
    types: {
      CreateProxy: [
        { name: 'paymentToken', type: 'address' },
        { name: 'payment', type: 'uint256' },
        { name: 'paymentReceiver', type: 'address' },
      ],
    },
    primaryType: 'CreateProxy',
    message: payment,
  });
  // The contract expects v as 27 or 28, whereas the parsed signature gives a parity of 0 or 1, so
  // 27 is added in the call below.
  const { r, s, yParity } = parseSignature(signature);
  // This transaction is sent by the account itself and not through the relayer, so the account
  // needs native coins for gas.
  await chain.setBalance({ address: account.address, value: 10n ** 18n });
  await signer.writeContract({
    address: safeFactory,
    abi: parseAbi([
      'struct Sig { uint8 v; bytes32 r; bytes32 s; }',
      'function createProxy(address paymentToken, uint256 payment, address paymentReceiver, Sig createSig)',
    ]),
    functionName: 'createProxy',
    args: [zeroAddress, 0n, zeroAddress, { v: yParity + 27, r, s }],
  });
  const safe = deriveSafe(account.address, safeFactory) as Address;
  const isOwner = () =>
    chain.readContract({
      address: safe,
      abi: parseAbi(['function isOwner(address) view returns (bool)']),
      functionName: 'isOwner',
      args: [account.address],
    });
  // Sending returns before the transaction is mined, and reading an address without code throws.
  // Retrying covers both.
  await vi.waitFor(async () => expect(await isOwner()).toBe(true));
});

// Both kinds follow the same sums: 10 dollars at 0.25 buy 40 shares, which are worth 40 dollars
// after the win, a profit of 30. The wallet goes from 50 to 40 and then to 80 dollars.
describe('winnings', () => {
  it.each([
    { kind: 'a plain market', event: '20005' },
    { kind: 'one of many outcomes', event: '20006' },
  ])('of $kind are shown, redeemed and wrapped to the last unit', async ({ event }) => {
    const { account, clob, relayer, wallet } = await createFundedTrader(50n);
    const [yes = ''] = await readTokens(event);
    await control.run('polymarket', 'setPrice', { market: yes, price: 0.24 });
    await clob.createAndPostMarketOrder({ tokenID: yes, amount: 10, side: Side.BUY, orderType: OrderType.FOK });
    const readPositions = () => readData<DataPosition[]>(`/positions?user=${wallet}`);
    await vi.waitFor(async () => expect(await readPositions()).toMatchObject([{ size: 40, redeemable: false }]));

    await control.run('polymarket', 'resolve', { market: yes, winner: 0 });
    const [won] = await readPositions();
    expect(won).toMatchObject({ eventId: event, redeemable: true, currentValue: 40, cashPnl: 30 });
    const condition = won!.conditionId as Hex;
    // The two contracts take different last arguments. The adapter wants the number of shares for
    // each outcome, here 40 million units of the first and none of the second. The outcome token
    // contract wants index sets, where 1 and 2 are the bit masks of the first and second outcome,
    // and redeems the whole balance of each.
    const redeem = won!.negativeRisk
      ? {
          target: negRiskAdapter,
          data: encodeFunctionData({
            abi: negRiskAdapterAbi,
            functionName: 'redeemPositions',
            args: [condition, [40_000_000n, 0n]],
          }),
        }
      : {
          target: outcomeTokens,
          data: encodeFunctionData({
            abi: outcomeTokensAbi,
            functionName: 'redeemPositions',
            args: [usdce, zeroHash, condition, [1n, 2n]],
          }),
        };
    const args = [usdce, wallet, 40_000_000n] as const;
    const wrap = encodeFunctionData({ abi: rampAbi, functionName: 'wrap', args });
    // The order matters, as the calls run one after another. The adapter must be approved before
    // it can take the shares, and the wallet has the 40 dollars to wrap only after redeeming. The
    // approval is harmless for a plain market, whose redemption doesn't use the adapter.
    const calls = [
      {
        target: outcomeTokens,
        data: encodeFunctionData({
          abi: outcomeTokensAbi,
          functionName: 'setApprovalForAll',
          args: [negRiskAdapter, true],
        }),
      },
      redeem,
      approve(usdce, onRamp),
      { target: onRamp, data: wrap },
    ].map((call) => ({ ...call, value: '0' }));
    // Sets a fresh deadline for each batch and returns only after confirmation, so balances can be
    // read right afterwards.
    const run = async (batch: typeof calls) => {
      const deadline = String(Math.floor(Date.now() / 1000) + 600);
      await waitFor(relayer, (await relayer.executeDepositWalletBatch(batch, wallet, deadline)).transactionID);
    };
    await run(calls);
    expect(await moneyOf(wallet)).toBe(80_000_000n);
    await vi.waitFor(async () => expect(await readPositions()).toEqual([]));
    // The newest activity comes first, so the redemption stands before the purchase.
    expect(await readData(`/activity?user=${wallet}`)).toMatchObject([
      { type: 'REDEEM', usdcSize: 40, netPnlUsd: 30 },
      { type: 'TRADE', side: 'BUY', usdcSize: 10, size: 40 },
    ]);

    // Unwraps the exact balance to the owner's plain account. A single unit missing from the
    // earlier wrap would make this amount too large.
    const unwrap = encodeFunctionData({
      abi: rampAbi,
      functionName: 'unwrap',
      args: [usdce, account.address, 80_000_000n],
    });
    await run([
      { ...approve(pusd, offRamp), value: '0' },
      { target: offRamp, data: unwrap, value: '0' },
    ]);
    expect(await moneyOf(account.address, usdce)).toBe(80_000_000n);
  });
});

describe('an old wallet', () => {
  /** Signs the hash as a personal message, and marks the signature as such. */
  const signShown = async (account: PrivateKeyAccount, hash: Hex) => {
    // The raw form signs the 32 bytes of the hash. Passed as a plain string, the hash would be
    // signed as its hexadecimal text.
    const signature = await account.signMessage({ message: { raw: hash } });
    // The last byte is v. A Safe takes a v above 30 as the mark of a personal message and
    // subtracts 4 before recovering the signer, so 27 (1b) becomes 31 (1f) and 28 (1c) becomes 32
    // (20). Both stay two digits long.
    return `${signature.slice(0, -2)}${(Number(`0x${signature.slice(-2)}`) + 4).toString(16)}` as Hex;
  };

  it('wraps its dollars, is filled in part, and pays the fee only for that part', async () => {
    // Only the keys and the API credentials of this trader are used. Its own client would trade
    // from a deposit wallet, so another one is made below with the Safe as funder.
    const { account, signer, clob: other } = await createTrader();
    const owner = account.address;
    const safe = await control.run('polymarket', 'makeSafeUser', { owner, dollars: '50' });
    expect(await readData<unknown[]>(`/activity?user=${safe}&limit=1`)).toHaveLength(1);
    const clob = new ClobClient({
      host: `${world.url}/polymarket/clob`,
      chain: POLYGON,
      signer,
      creds: other.creds,
      signatureType: SignatureTypeV2.POLY_GNOSIS_SAFE,
      funderAddress: safe,
    });

    const calls = [
      approve(usdce, onRamp),
      {
        target: onRamp,
        data: encodeFunctionData({ abi: rampAbi, functionName: 'wrap', args: [usdce, safe, 50_000_000n] }),
      },
      approve(pusd, exchange),
      approve(pusd, permit2),
    ];
    // MultiSend reads its calls as one tightly packed run of bytes: operation, target, value, data
    // length, data. The length is what tells it where the next call begins, so it must be the size
    // in bytes, not in hexadecimal digits.
    const packed = calls.map(({ target, data }) =>
      encodePacked(['uint8', 'address', 'uint256', 'uint256', 'bytes'], [0, target, 0n, BigInt(size(data)), data]),
    );
    const data = encodeFunctionData({
      abi: parseAbi(['function multiSend(bytes transactions)']),
      functionName: 'multiSend',
      args: [concat(packed)],
    });
    const domain = { chainId: POLYGON, verifyingContract: safe };
    // Operation 1 is a delegate call, so the batch runs as the Safe itself. With a plain call, the
    // approvals would be given in the name of the MultiSend contract. Nonce 0 fits a Safe that has
    // executed nothing yet.
    const transaction = {
      to: multiSend,
      value: 0n,
      data,
      operation: 1,
      safeTxGas: 0n,
      baseGas: 0n,
      gasPrice: 0n,
      gasToken: zeroAddress,
      refundReceiver: zeroAddress,
      nonce: 0n,
    };
    const hash = hashTypedData({ domain, types: { SafeTx: SAFE_TX }, primaryType: 'SafeTx', message: transaction });
    // The arguments must repeat the signed values in the same order. The nonce is not among them,
    // because the Safe uses its own counter when it rebuilds the hash.
    const allowancesTx = {
      to: safe,
      data: encodeFunctionData({
        abi: parseAbi([
          'function execTransaction(address,uint256,bytes,uint8,uint256,uint256,uint256,address,address,bytes)',
        ]),
        functionName: 'execTransaction',
        args: [multiSend, 0n, data, 1, 0n, 0n, 0n, zeroAddress, zeroAddress, await signShown(account, hash)],
      }),
    };

    // Permits a fee of at most 400,000 units, or 0.40 dollars, which is one percent of the full
    // order of 40 dollars.
    const permitted = { token: pusd, amount: 400_000n };
    const permit = { permitted, nonce: 7n, deadline: BigInt(Math.floor(Date.now() / 1000) + 3600) };
    const permitHash = hashTypedData({
      domain: { name: 'Permit2', chainId: POLYGON, verifyingContract: permit2 },
      types: {
        PermitTransferFrom: [
          { name: 'permitted', type: 'TokenPermissions' },
          { name: 'spender', type: 'address' },
          { name: 'nonce', type: 'uint256' },
          { name: 'deadline', type: 'uint256' },
        ],
        TokenPermissions: [
          { name: 'token', type: 'address' },
          { name: 'amount', type: 'uint256' },
        ],
      },
      primaryType: 'PermitTransferFrom',
      message: { ...permit, spender: predictFees.executor },
    });
    // Permit2 asks the Safe, as a contract, whether the signature is valid, and the Safe checks it
    // over its own wrapping of the hash. So the owner signs this outer message, under the Safe's
    // domain, and not the permit hash itself.
    const shown = hashTypedData({
      domain,
      types: { SafeMessage: [{ name: 'message', type: 'bytes' }] },
      primaryType: 'SafeMessage',
      message: { message: permitHash },
    });
    // JSON can't carry bigints, so the numbers are written as text. They must equal the signed
    // ones.
    const feeAuthorization = {
      type: 'safe-permit2',
      authorization: {
        permit: { permitted: { token: pusd, amount: '400000' }, nonce: '7', deadline: String(permit.deadline) },
        spender: predictFees.executor,
        signature: await signShown(account, shown),
      },
    };

    const [yes = ''] = await readTokens('20003');
    await control.run('polymarket', 'setPrice', { market: yes, price: 0.49 });
    await control.run('polymarket', 'thinBook', { market: yes, shares: 20 });
    // Asks for 40 dollars' worth at up to 0.50, which is 80 shares, while the book has just 20. As
    // a FAK order it takes those 20 for 10 dollars and drops the rest.
    const signed = await clob.createMarketOrder({ tokenID: yes, amount: 40, price: 0.5, side: Side.BUY });
    const order = orderToJsonV2(signed as Parameters<typeof orderToJsonV2>[0], other.creds!.key, OrderType.FAK);
    // Compares by identity: only the very object made above goes out with the allowances and the
    // fee authorization, while copies go without. The headers are made for the bare order and the
    // path '/order', not for the enlarged body.
    const send = async (sent: typeof order) => {
      const request = { method: 'POST', requestPath: '/order', body: JSON.stringify(sent) };
      const response = await fetch(`${world.url}/polymarket/relayer-proxy/order`, {
        method: 'POST',
        headers: { 'content-type': 'application/json', ...(await createL2Headers(signer, other.creds!, request)) },
        body: JSON.stringify({
          ...sent,
          ...(sent === order && { allowancesTx, feeAuthorization, executor: predictFees.executor }),
        }),
      });
      return response.json();
    };
    // Keeps the old signature while changing a signed field, so such an order must be refused.
    // Both refusals come before the valid order is sent, and the exact balances below show that
    // they moved no money.
    const changed = (change: object) => ({ ...order, order: { ...order.order, ...change } });
    expect(await send(changed({ makerAmount: '41000000' }))).toEqual({ success: false, errorMsg: 'invalid signature' });
    const [elsewhere = ''] = await readTokens('20004');
    expect(await send(changed({ tokenId: elsewhere }))).toEqual({ success: false, errorMsg: 'invalid signature' });

    expect(await send(order)).toMatchObject({ status: 'matched', makingAmount: '10', takingAmount: '20' });
    // 50 dollars less 10 for the shares and 0.10 for the fee leave 39.90. The fee is one percent
    // of the filled 10 dollars, not the 0.40 permitted for the whole order.
    expect(await moneyOf(safe)).toBe(39_900_000n);
    expect(await moneyOf(predictFees.collector)).toBe(100_000n);
    // The copy has the same order hash but is another object, so it arrives without attachments
    // and is refused as a repeat.
    expect(await send({ ...order })).toMatchObject({ success: false, errorMsg: expect.stringContaining('Duplicated') });
    expect(await clob.getOrder(hashOrder(order.order))).toMatchObject({ status: 'MATCHED', size_matched: '20' });
  });
});

/**
 * Test bodies run after the whole module has been evaluated, so they can use these constants from
 * above their declaration. The recipient needn't be the caller, which lets a wallet unwrap
 * straight to a payee.
 */
const rampAbi = parseAbi([
  'function wrap(address asset, address recipient, uint256 amount)',
  'function unwrap(address asset, address recipient, uint256 amount)',
]);
/**
 * Names, types and their order all enter the EIP-712 type hash, so a change to any of them gives a
 * hash the Safe won't accept.
 */
const SAFE_TX = [
  { name: 'to', type: 'address' },
  { name: 'value', type: 'uint256' },
  { name: 'data', type: 'bytes' },
  { name: 'operation', type: 'uint8' },
  { name: 'safeTxGas', type: 'uint256' },
  { name: 'baseGas', type: 'uint256' },
  { name: 'gasPrice', type: 'uint256' },
  { name: 'gasToken', type: 'address' },
  { name: 'refundReceiver', type: 'address' },
  { name: 'nonce', type: 'uint256' },
] as const;
/**
 * As with the Safe's fields, the order of these entries is part of the hash.
 */
const ORDER = [
  ['salt', 'uint256'],
  ['maker', 'address'],
  ['signer', 'address'],
  ['tokenId', 'uint256'],
  ['makerAmount', 'uint256'],
  ['takerAmount', 'uint256'],
  ['side', 'uint8'],
  ['signatureType', 'uint8'],
  ['timestamp', 'uint256'],
  ['metadata', 'bytes32'],
  ['builder', 'bytes32'],
].map(([name = '', type = '']) => ({ name, type }));

/**
 * Works out an order's ID from its content, so that the order can be looked up without an ID from
 * the answer. The JSON form has the side as text, but the signed form has a number: 0 for BUY,
 * otherwise 1. The domain names the plain exchange, so the result fits orders in plain markets.
 */
function hashOrder(order: ReturnType<typeof orderToJsonV2>['order']): Hex {
  return hashTypedData({
    domain: { name: 'Polymarket CTF Exchange', version: '2', chainId: POLYGON, verifyingContract: exchange },
    types: { Order: ORDER },
    primaryType: 'Order',
    message: { ...order, side: order.side === 'BUY' ? 0 : 1 },
  });
}
