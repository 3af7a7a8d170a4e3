/*
 * Runs the VORN programme end to end against a local world, which supplies both the back end and a
 * chain. The tests share that world and its configuration, but each registers new wallets, so a
 * wallet's balances start from known amounts. Scenarios change how the back end behaves until they
 * are reset after the test, and control commands move a single order or redemption along. A
 * typical test asks for a quote, signs or pays with a real transfer, reports the transfer, and
 * then compares statuses and token balances.
 */
import {
  buildVornPositionReleaseTypedData,
  buildVornRedemptionAuthorization,
  buildVornRedemptionTypedData,
  getVornPositionAvailable,
  type VornOrder,
  type VornPublicConfig,
  type VornTypedData,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import {
  connectToChain,
  controlWorld,
  type LocalWorld,
  startLocalWorld,
  VORN_CHAIN_ID,
  vornPlaces,
  vornTokens,
} from 'local-world';
import { type Address, erc20Abi, type Hex, parseEther, parseEventLogs, parseUnits } from 'viem';
import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import { afterAll, afterEach, beforeAll, describe, expect, it } from 'vitest';
import { buildSettings } from '~/platform/build-settings';
import {
  attachVornOrderPayment,
  attachVornRedemptionDeposit,
  cancelVornOrder,
  createVornClaim,
  createVornClaimQuote,
  createVornOrder,
  createVornOrderQuote,
  createVornPositionRelease,
  createVornRedemption,
  createVornRedemptionQuote,
  createVornWalletPurchase,
  getVornInviterPolicy,
  getVornOrder,
  getVornOrders,
  getVornPoints,
  getVornPositionReleaseNonce,
  getVornPositions,
  getVornPublicConfig,
  getVornRedemption,
  getVornRedemptionNonce,
  preflightVornTokenTransfer,
  prepareVornRedemptionPayment,
  readVornWalletPurchase,
  registerVornWallet,
  updateVornWalletPurchase,
  verifyVornContractDeployments,
} from '.';

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
/**
 * Read by the helpers at the time they are called, so a test that assigns another configuration
 * changes what they use and must put this one back.
 */
let config: VornPublicConfig;
const control = () => controlWorld(world.url);
const play = (scenario: string) => control().setScenario('vorn', scenario);

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  // The URL must be set before the configuration is requested below, or the request would not go
  // to the local world.
  Object.assign(buildSettings, { vornUrl: `${world.url}/vorn` });
  chain = connectToChain({ worldUrl: world.url, chainId: VORN_CHAIN_ID });
  config = await getVornPublicConfig();
});
afterAll(() => world.stop());
// The scenario belongs to the shared world, so without this it would carry over into the next
// test, also after a failure.
afterEach(() => play('normal'));

/**
 * Whole amounts to raw ones. These tokens have 18 decimals and USDT has 6, so usdt('50') is
 * 50000000, the amount written out in some tests below.
 */
const tokens = (amount: string) => parseUnits(amount, 18);
const usdt = (amount: string) => parseUnits(amount, 6);
const balanceOf = (token: Address, owner: Address) =>
  chain.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });

/**
 * Registers a new wallet and gives it one native coin for fees, 1000 WLD, 100000 ZELK, 100 VORN
 * and 1000 USDT. The balances expected below are worked out from these amounts, so changing one
 * breaks the tests that use it.
 */
async function newMember() {
  const account = privateKeyToAccount(generatePrivateKey());
  const wallet = account.address;
  const signMessage = (message: string) => account.signMessage({ message });
  const session = await registerVornWallet({ wallet, signMessage, policy: await getVornInviterPolicy() });
  await chain.setBalance({ address: wallet, value: parseEther('1') });
  for (const [token, amount] of [
    [vornTokens.wld, tokens('1000')],
    [vornTokens.zelk, tokens('100000')],
    [vornTokens.vorn, tokens('100')],
    [vornTokens.usdt, usdt('1000')],
  ] as const) {
    await chain.mint({ token: token.address, to: wallet, amount });
  }
  return {
    wallet,
    session,
    // The cast quiets the type checker only; the typed data is signed as it was built.
    sign: (typedData: VornTypedData) => account.signTypedData(typedData as never),
    // Sends a real token transfer and returns its hash and log index, in the order in which the
    // attach functions take them, so that callers can spread the pair.
    async pay(token: Address, to: Address, amount: bigint) {
      const call = { account, address: token, abi: erc20Abi, functionName: 'transfer', args: [to, amount] } as const;
      const hash = await chain.writeContract(call);
      const { logs } = await chain.waitForTransactionReceipt({ hash });
      // The log index counts within the block, not within the transaction, so it has to be read
      // from the receipt. A plain transfer emits one matching event, hence the first.
      return [hash, parseEventLogs({ abi: erc20Abi, logs })[0]!.logIndex] as const;
    },
  };
}

type Member = Awaited<ReturnType<typeof newMember>>;
/**
 * The amount doubles as the request id. Two orders of one member therefore need different amounts,
 * or the second call would return the first order.
 */
const orderFor = async ({ session }: Member, amount: string, mode?: string) =>
  createVornOrder(config, session, await createVornOrderQuote(config, session, String(usdt(amount)), mode), amount);

/**
 * Pays one leg exactly as the order asks and reports it under its asset id. The result is the
 * order as the back end sees it after that payment.
 */
async function payLeg({ session, pay }: Member, order: VornOrder, index: number) {
  const leg = order.paymentLegs[index]!;
  const proof = await pay(leg.tokenAddress, leg.collectionAddress, BigInt(leg.amountRaw));
  return attachVornOrderPayment(config, session, order.id, ...proof, {}, leg.assetId);
}

describe('an order', () => {
  it('is paid leg by leg, and opens a position from which VORN is released', async () => {
    const member = await newMember();
    const { wallet, session } = member;
    // The collector is shared by the tests, so its balance is read first and only the difference
    // is checked.
    const collected = await balanceOf(vornTokens.wld.address, vornPlaces.collector);
    const order = await orderFor(member, '500');
    expect(await payLeg(member, order, 0)).toMatchObject({ status: 'WAITING_PAYMENT', paymentStatus: 'PARTIAL' });
    expect(await payLeg(member, order, 1)).toMatchObject({ status: 'COMPLETED', paymentStatus: 'COMPLETE' });
    expect(await balanceOf(vornTokens.wld.address, vornPlaces.collector)).toBe(collected + tokens('140'));
    // The second leg took 3750 of the 100000 ZELK. This wallet is new, so the absolute balance can
    // be compared.
    expect(await balanceOf(vornTokens.zelk.address, wallet)).toBe(tokens('96250'));

    const [position] = await getVornPositions(config, session);
    expect(getVornPositionAvailable(position!)).toBe(tokens('1000'));
    // The request id is built from the amount alone, while the nonce is fetched each time.
    // Releasing the same amount again is thus a repeat of the first request, though its nonce is
    // fetched anew.
    const release = async (amount: bigint) => {
      const nonce = await getVornPositionReleaseNonce(config, session);
      const terms = [position!.id, String(amount), wallet, `release ${amount}`] as const;
      const signature = await member.sign(buildVornPositionReleaseTypedData(config, wallet, ...terms, nonce));
      return createVornPositionRelease(config, session, ...terms, nonce, signature);
    };
    const first = await release(tokens('250'));
    // The position holds 1000 VORN for 500 USDT, so 250 VORN account for 125 USDT.
    expect(first).toMatchObject({ status: 'RELEASED', principalAmountUsdt: String(usdt('125')) });
    // The response was lost, so the request is sent again.
    expect(await release(tokens('250'))).toEqual(first);
    // The wallet has its first 100 VORN and 250 more, not 500: the repeated request paid nothing.
    expect(await balanceOf(vornTokens.vorn.address, wallet)).toBe(tokens('350'));
    // After the release 750 of the 1000 VORN are left, so 751 is just too much.
    await expect(release(tokens('751'))).rejects.toMatchObject({ errorCode: 'INSUFFICIENT_POSITION' });
  });

  it('is created once for a request, and is visible to its wallet only', async () => {
    const [member, other] = [await newMember(), await newMember()];
    const quote = await createVornOrderQuote(config, member.session, String(usdt('50')), 'WLD_VORN');
    const create = (requestId: string) => createVornOrder(config, member.session, quote, requestId);
    const order = await create('one');
    expect((await create('one')).id).toBe(order.id);
    // A new request id does not make the quote usable again; only the repeated id above gets the
    // order back.
    await expect(create('two')).rejects.toMatchObject({ errorCode: 'QUOTE_USED' });
    // To another wallet, the order looks the same as one that does not exist.
    await expect(getVornOrder(config, other.session, order.id)).rejects.toMatchObject({ status: 404 });
    expect(await getVornOrders(config, member.session)).toMatchObject({ orders: [{ id: order.id }], hasMore: false });
    expect(await cancelVornOrder(config, member.session, order.id)).toMatchObject({ status: 'CANCELLED' });
  });

  it('accepts only a transfer that matches its leg, and no transfer twice', async () => {
    const member = await newMember();
    // The second amount is one raw unit more, which is enough to give it another request id and so
    // make it a separate order.
    const [first, second] = [await orderFor(member, '50'), await orderFor(member, '50.000001')];
    // The cast tells the type checker that there is a first leg, so no check for undefined is
    // needed.
    const [leg] = first.paymentLegs as [(typeof first.paymentLegs)[number]];
    const attach = (id: string, proof: readonly [Hex, number]) =>
      attachVornOrderPayment(config, member.session, id, ...proof, {}, 'WLD');
    // Three proofs that each miss in one way: one raw unit too little, the wrong recipient, and
    // the right transaction with the wrong log index.
    const short = await member.pay(leg.tokenAddress, leg.collectionAddress, BigInt(leg.amountRaw) - 1n);
    const astray = await member.pay(leg.tokenAddress, vornPlaces.treasury, BigInt(leg.amountRaw));
    const paid = await member.pay(leg.tokenAddress, leg.collectionAddress, BigInt(leg.amountRaw));
    const wrongLog = [paid[0], paid[1] + 1] as const;
    for (const proof of [short, astray, wrongLog]) {
      await expect(attach(first.id, proof)).rejects.toMatchObject({ errorCode: 'PAYMENT_MISMATCH' });
    }
    // The refused proofs have not spoiled the order: the right transfer is still accepted.
    await attach(first.id, paid);
    await expect(attach(second.id, paid)).rejects.toMatchObject({ errorCode: 'PAYMENT_ALREADY_USED' });
    // With one leg paid, the order can no longer be cancelled.
    await expect(cancelVornOrder(config, member.session, first.id)).rejects.toMatchObject({ status: 409 });
  });

  it('that expires half paid keeps the payment until it is refunded, even for a burned token', async () => {
    const member = await newMember();
    const order = await orderFor(member, '50');
    // The order expires before the transfer is made. The payment is still recorded, but does not
    // bring the order back to life.
    await control().run('vorn', 'expire', { id: order.id });
    expect(await payLeg(member, order, 1)).toMatchObject({ status: 'EXPIRED', paymentStatus: 'PARTIAL' });
    await control().run('vorn', 'refund', { id: order.id });
    expect(await getVornOrder(config, member.session, order.id)).toMatchObject({ status: 'REFUNDED' });
    // The leg at index 1 is paid in ZELK, and the refund restores the full starting balance.
    expect(await balanceOf(vornTokens.zelk.address, member.wallet)).toBe(tokens('100000'));
  });

  it('can be in USDT alone', async () => {
    await play('usdt-only');
    const [member, normal] = [await newMember(), config];
    // orderFor reads the shared configuration, so it is replaced for this test. The finally block
    // puts it back even if an expectation fails, since the reset after each test covers only the
    // scenario.
    config = await getVornPublicConfig();
    try {
      const order = await orderFor(member, '50');
      expect(order.paymentLegs).toMatchObject([{ assetId: 'USDT', amountRaw: String(usdt('50')) }]);
      const proof = await member.pay(order.usdtToken, order.receivingAddress, usdt('50'));
      // No leg id is given, so the proof is compared with the payment recorded on the order
      // itself. The expectation then shows that the single leg has it too.
      const paid = await attachVornOrderPayment(config, member.session, order.id, ...proof);
      expect(paid).toMatchObject({ status: 'COMPLETED', paymentLegs: [{ txHash: proof[0], status: 'PAID' }] });
    } finally {
      config = normal;
    }
  });

  it('accepts a changed price, but no other change of the terms', async () => {
    const { session } = await newMember();
    // Here the caller's configuration is altered while the back end stays as it was. The routes
    // are removed so that they do not bring the unaltered assets back in.
    const changeWld = (change: object) => ({
      ...config,
      paymentRoutes: undefined,
      paymentAssets: config.paymentAssets?.map((asset) => (asset.assetId === 'WLD' ? { ...asset, ...change } : asset)),
    });
    const quote = (change: object) => createVornOrderQuote(changeWld(change), session, '50000000');
    // The first comparison fails on the price, and the one with the current prices succeeds. The
    // altered address is not replaced by that step, so the next case still fails.
    await expect(quote({ priceUsdtRaw: '2400000' })).resolves.toMatchObject({ amountUsdt: '50000000' });
    await expect(quote({ collectionAddress: vornPlaces.treasury })).rejects.toThrow('payment configuration');
  });

  it('is confirming until the back end has booked the payment', async () => {
    const member = await newMember();
    await play('slow-booking');
    const order = await payLeg(member, await orderFor(member, '50'), 0);
    expect(order.paymentLegs[0]).toMatchObject({ status: 'CONFIRMING' });
    // Booking completes the first leg only, so the order as a whole is still partly paid.
    await control().run('vorn', 'moveOn', { id: order.id });
    expect(await getVornOrder(config, member.session, order.id)).toMatchObject({ paymentStatus: 'PARTIAL' });
  });
});

it('points can be claimed as VORN', async () => {
  const member = await newMember();
  const { wallet, session } = member;
  await control().run('vorn', 'creditPoints', { wallet, points: '40' });
  const quote = await createVornClaimQuote(config, session, String(tokens('30')), wallet, 'claim 1');
  const claim = await createVornClaim(config, session, quote, await member.sign(quote.typedData));
  // 30 points bring 3 VORN, ten points to one. The wallet then has 100 + 3 = 103 VORN, and 40 - 30
  // = 10 points are left with none reserved.
  expect(claim).toMatchObject({ status: 'COMPLETED', vornAmount: String(tokens('3')) });
  expect(await balanceOf(vornTokens.vorn.address, wallet)).toBe(tokens('103'));
  expect(await getVornPoints(config, session)).toMatchObject({ available: String(tokens('10')), reserved: '0' });
});

describe('a redemption', () => {
  // Goes as far as the payment details, without paying. The steps depend on each other: the
  // authorization needs the quote and the nonce, and the signature covers both. The request id is
  // fixed, so a member can redeem only once with this helper.
  const redeem = async ({ wallet, session, sign }: Member, amount: string) => {
    const quote = await createVornRedemptionQuote(config, session, String(tokens(amount)));
    const nonce = await getVornRedemptionNonce(config, session);
    const authorization = buildVornRedemptionAuthorization(quote, nonce, 'redeem 1');
    const signature = await sign(buildVornRedemptionTypedData(config, wallet, authorization, nonce));
    const redemption = await createVornRedemption(config, session, authorization, signature);
    return prepareVornRedemptionPayment(config, session, redemption);
  };

  it('pays USDT for VORN, less its fee', async () => {
    const member = await newMember();
    const { id, vornToken, vornReceivingAddress, netUsdt } = await redeem(member, '20');
    const proof = await member.pay(vornToken, vornReceivingAddress, tokens('20'));
    const paid = await attachVornRedemptionDeposit(config, member.session, id, ...proof);
    // 20 VORN bring 9.9 USDT, which is 0.1 less than the purchase test below pays for the same 20
    // VORN.
    expect(paid).toMatchObject({ status: 'U_CONFIRMED', netUsdt: String(usdt('9.9')) });
    expect(await balanceOf(vornTokens.usdt.address, member.wallet)).toBe(usdt('1000') + BigInt(netUsdt));
    // The USDT has already arrived at this point; the step changes only the status.
    await control().run('vorn', 'moveOn', { id });
    expect(await getVornRedemption(config, member.session, id)).toMatchObject({ status: 'COMPLETED' });
  });

  it('returns VORN that arrives too late', async () => {
    const member = await newMember();
    const { id, vornToken, vornReceivingAddress } = await redeem(member, '20');
    // The redemption expires between the preparation and the transfer, so the deposit is real but
    // late.
    await control().run('vorn', 'expire', { id });
    const proof = await member.pay(vornToken, vornReceivingAddress, tokens('20'));
    expect(await attachVornRedemptionDeposit(config, member.session, id, ...proof)).toMatchObject({
      status: 'REFUNDED',
    });
    // The 20 VORN are back, so the wallet has its first 100 again.
    expect(await balanceOf(vornTokens.vorn.address, member.wallet)).toBe(tokens('100'));
  });
});

it('a purchase is paid with a transfer, and brings its VORN', async () => {
  const member = await newMember();
  const { session, wallet } = member;
  const cancelled = await createVornWalletPurchase(config, session, String(usdt('10')), 'buy 1');
  expect(await updateVornWalletPurchase(config, session, cancelled, 'cancel')).toMatchObject({ status: 'CANCELLED' });
  // The amount is the same as in the cancelled purchase, so a new request id is what sets this one
  // apart.
  const purchase = await createVornWalletPurchase(config, session, String(usdt('10')), 'buy 2');
  const [txHash, logIndex] = await member.pay(purchase.usdtToken, purchase.settlementAddress, usdt('10'));
  await updateVornWalletPurchase(config, session, purchase, { txHash, logIndex });
  expect(await readVornWalletPurchase(config, session, purchase.id)).toMatchObject({ status: 'COMPLETE' });
  // 10 USDT bring 20 VORN on top of the first 100. The cancelled purchase added nothing.
  expect(await balanceOf(vornTokens.vorn.address, wallet)).toBe(tokens('120'));
});

describe('before anything is paid or signed', () => {
  // Each row has a scenario, a request and a part of the expected error message. The requests are
  // functions because the table is built before beforeAll has run, when config is still undefined.
  it.each<[string, (session: VornWalletSession) => Promise<unknown>, string]>([
    ['changed-terms', (session) => createVornOrderQuote(config, session, '50000000'), 'payment configuration'],
    ['changed-terms', (session) => createVornClaimQuote(config, session, '5', session.wallet, '1'), 'recipient'],
    ['changed-terms', (session) => createVornRedemptionQuote(config, session, String(tokens('5'))), 'amount changed'],
    ['changed-terms', (session) => createVornWalletPurchase(config, session, '5', '1'), 'settlement address'],
    ['permit', (session) => createVornClaimQuote(config, session, '5', session.wallet, '1'), 'Claim typed data'],
    ['paused', (session) => createVornOrderQuote(config, session, '50000000'), '409'],
  ])('a back end with %s is refused, case %#', async (scenario, ask, message) => {
    const { session, wallet } = await newMember();
    // One point is far more than the 5 raw units claimed above, so a claim is not refused for want
    // of points. This and the registration come before the scenario, so that they meet a normal
    // back end.
    await control().run('vorn', 'creditPoints', { wallet, points: '1' });
    await play(scenario);
    await expect(ask(session)).rejects.toThrow(message);
  });

  it('the code of the contracts is checked against its hashes', async () => {
    await expect(verifyVornContractDeployments(chain as never, config)).resolves.toBeUndefined();
    await play('wrong-code');
    // Kept in a local constant, so the shared configuration still has the right hashes for later
    // tests.
    const wrong = await getVornPublicConfig();
    await expect(verifyVornContractDeployments(chain as never, wrong)).rejects.toThrow('does not match backend');
  });

  it('the wallet must have the amount, and native coins for the fee', async () => {
    const { wallet: owner } = await newMember();
    const { address: token } = vornTokens.vorn;
    const request = {
      token,
      owner,
      recipient: vornPlaces.collector,
      chainId: config.chainHex,
      provider: chain as never,
    };
    const check = (amount: string) => preflightVornTokenTransfer({ ...request, amountRaw: tokens(amount) });
    // Exactly the starting balance, which shows that the limit itself is allowed.
    expect(await check('100')).toMatchObject({ tokenBalanceRaw: tokens('100') });
    await expect(check('100.1')).rejects.toMatchObject({ code: 'INSUFFICIENT_TOKEN_BALANCE' });
    // A balance of 1000 wei is refused like an empty one: the wallet must be able to pay the fee,
    // not merely own some coins.
    for (const value of [0n, 1000n]) {
      await chain.setBalance({ address: owner, value });
      await expect(check('100')).rejects.toMatchObject({ code: 'INSUFFICIENT_GAS_BALANCE' });
    }
    // A provider that fails must be reported as such, and not be mistaken for an empty balance. It
    // comes after the spread below, so it replaces the working one.
    const provider = { request: () => Promise.reject(new Error('offline')) };
    await expect(preflightVornTokenTransfer({ ...request, provider, amountRaw: 1n })).rejects.toMatchObject({
      code: 'RPC_UNAVAILABLE',
    });
  });
});
