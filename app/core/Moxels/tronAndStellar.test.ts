/*
 * Sends, trades, stakes and signs with the Tron and Stellar Moxels against a simulated network,
 * and compares balances, histories and the questions shown to the user. Most requests go through
 * pay or a chain's client, and results are polled, because a submitted payment takes time to be
 * confirmed. Balances carry over from test to test, so the order matters: the first two tests
 * expect the exact starting amounts, and those that empty an account fill it again. The user's
 * answers are reset before each test, but scenarios are not, so a test has to set them back to
 * normal.
 */
import { wait } from '@nembra/controller-host';
import type { KeyringAccount } from '@nembra/primitives';
import { Account, Asset, Keypair, Networks, Operation, TransactionBuilder, type xdr } from '@stellar/stellar-base';
import { testWallets } from 'local-world';
import { TronWeb, utils } from 'tronweb';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startWalletMoxels, type WalletMoxel } from '~/test/startWalletMoxels';

/**
 * Asset ids as the Moxels report them. Some tests cut the contract or the issuer off the end of
 * the token's id, after the last colon or dash.
 */
const CHAINS = {
  tron: {
    coin: 'tron:728126428/slip44:195',
    token: 'tron:728126428/trc20:TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t',
  },
  stellar: {
    coin: 'stellar:pubnet/slip44:148',
    token: 'stellar:pubnet/asset:USDC-GA5ZSEJYB37JRC5AVCIA5MOP4RHTM335X2KGX3IHOJAPP5RE34K4KZVN',
  },
} as const;
type Name = keyof typeof CHAINS;
type Wallet = WalletMoxel & { own: KeyringAccount; second: KeyringAccount };

let running: Awaited<ReturnType<typeof startWalletMoxels>>;
/**
 * Filled in beforeAll. Tables for it.each are read earlier than that, so they hold names of chains
 * and not wallets.
 */
const chains = {} as Record<Name, Wallet>;
beforeAll(async () => {
  running = await startWalletMoxels();
  for (const name of ['tron', 'stellar'] as const) {
    const chain = running.open(`npm:@nembra/${name}-wallet-moxel`);
    // Both numbers are included in the range, so this gives two accounts. Tests that need an
    // untouched account use numbers from 2 upwards.
    const [own, second] = await chain.createAccounts(0, 1);
    chains[name] = { ...chain, own: own!, second: second! };
  }
});
beforeEach(() => {
  running.user.answer = true;
  // Empties the array in place, because the running wallet keeps adding its questions to this same
  // one.
  running.user.asked.length = 0;
});
afterAll(() => running?.stop());

/**
 * Sends from the first account to the second unless more says otherwise: it is spread last, so it
 * can replace the recipient, the asset or the amount.
 */
const pay = (name: Name, amount: string, more: object = {}) => {
  const { client, own, second } = chains[name];
  const params = { fromAccountId: own.id, toAddress: second.address, assetId: CHAINS[name].coin, amount, ...more };
  return client<{ status: string; transactionId?: string; errors?: { code: string }[] }>('confirmSend', params);
};
/**
 * Gives the coin first and then the token. An asset that the Moxel does not report is undefined,
 * which differs from a balance of '0'.
 */
const amountsOf = async (name: Name, who: 'own' | 'second') => {
  const balances = await chains[name].balancesOf(chains[name][who]);
  return [balances[CHAINS[name].coin]?.amount, balances[CHAINS[name].token]?.amount];
};
const expectAmounts = (name: Name, who: 'own' | 'second', amounts: (string | undefined)[]) =>
  vi.waitFor(async () => expect(await amountsOf(name, who)).toEqual(amounts), 30_000);

// The account starts with 2000 coins and 500 tokens. The first payment leaves 2000 - 15.5 - 1.1 =
// 1983.4 coins.
it('sends coins, tokens and then everything on Tron, exactly', async () => {
  expect(chains.tron.own.address).toBe(testWallets.funded.tron);
  expect(await pay('tron', '15.5')).toMatchObject({ status: 'submitted' });
  expect(running.user.asked[0]).toContain('Opens the recipient');
  // Opening the recipient's account costs 1.1 coins.
  await expectAmounts('tron', 'own', ['1983.4', '500']);
  // A token payment takes its fee in coins: 1983.4 - 13.0285 = 1970.3715. The question shows a
  // fifth more than that fee, 13.0285 x 1.2 = 15.6342.
  expect(await pay('tron', '12.34', { assetId: CHAINS.tron.token })).toMatchObject({ status: 'submitted' });
  // The fee may be up to a fifth more than estimated.
  expect(running.user.asked.at(-1)).toContain('15.6342 TRX');
  await expectAmounts('tron', 'own', ['1970.3715', '487.66']);
  // The amount is left empty, since the Moxel works it out: 1970.3715 less the fee of 0.269 is
  // 1970.1025. With the 15.5 from before, the recipient then has 1985.6025.
  expect(await pay('tron', '', { isMax: true })).toMatchObject({ status: 'submitted' });
  await expectAmounts('tron', 'own', ['0', '487.66']);
  await expectAmounts('tron', 'second', ['1985.6025', '12.34']);
  const history = await chains.tron.historyOf(chains.tron.own);
  // The newest payment comes first. The fees are searched as text, and the first amount found is
  // compared.
  expect(
    history.map(({ type, status, fees }) => [type, status, JSON.stringify(fees).match(/"amount":"(.*?)"/)?.[1]]),
  ).toEqual([
    ['send', 'confirmed', '0.269'],
    ['send', 'confirmed', '13.0285'],
    ['send', 'confirmed', '1.1'],
  ]);
  // Fills the emptied account again for the tests below.
  await running.control.run('tron', 'fund', { address: chains.tron.own.address, coins: '2000', dollars: '0' });
});

it('sends coins, tokens and then everything on Stellar, exactly', async () => {
  const { client, own, second, historyOf } = chains.stellar;
  const { token: assetId } = CHAINS.stellar;
  expect(own.address).toBe(testWallets.funded.stellar);
  // The recipient's account does not exist yet, and Stellar opens one only with at least 1 coin.
  expect(await pay('stellar', '0.5')).toMatchObject({ errors: [{ code: 'too-small' }] });
  expect(await pay('stellar', '15')).toMatchObject({ status: 'submitted' });
  await expectAmounts('stellar', 'second', ['15', undefined]);
  // The recipient has to agree to hold a token before it can receive any. Until then its balance
  // is undefined, afterwards '0'.
  expect(await pay('stellar', '12.34', { assetId })).toMatchObject({ errors: [{ code: 'recipient-cannot-receive' }] });
  expect(await client('changeTrustOpt', { action: 'add', accountId: second.id, assetId })).toMatchObject({
    status: 'submitted',
  });
  // The recipient pays the fee for its own change: 15 - 0.00001 = 14.99999.
  await expectAmounts('stellar', 'second', ['14.99999', '0']);
  expect(await pay('stellar', '12.34', { assetId, memo: 'Invoice 7' })).toMatchObject({ status: 'submitted' });
  expect(running.user.asked.at(-1)).toContain('Invoice 7');
  // Two payments cost two fees: 2000 - 15 - 0.00002 = 1984.99998.
  await expectAmounts('stellar', 'own', ['1984.99998', '487.66']);
  expect(await pay('stellar', '', { isMax: true })).toMatchObject({ status: 'submitted' });
  // The reserve of the account and its token stays.
  await expectAmounts('stellar', 'own', ['1.5', '487.66']);
  // From the newest to the oldest: everything that was left, the tokens, the permission to hold
  // them, and the first 15 coins.
  expect((await historyOf(second)).map(({ type }) => type)).toEqual(['receive', 'receive', 'token:approve', 'receive']);
  await running.control.run('stellar', 'fund', { address: own.address, coins: '2000', dollars: '0' });
});

it('shows the coins that a closed account on Stellar has passed on', async () => {
  const { createAccounts, historyOf } = chains.stellar;
  const recipient = (await createAccounts(4, 4))[0]!;
  const stellar = `${process.env.EXPO_PUBLIC_LOCAL_WORLD}/stellar`;
  const keys = Keypair.random();
  const id = keys.publicKey();
  await running.control.run('stellar', 'fund', { address: recipient.address, coins: '1', dollars: '0' });
  // The fee of 100 units is 0.00001 coins, so exactly 7 coins are left to pass on.
  await running.control.run('stellar', 'fund', { address: id, coins: '7.00001', dollars: '0' });
  const { sequence } = await (await fetch(`${stellar}/accounts/${id}`)).json();
  const options = { fee: '100', networkPassphrase: Networks.PUBLIC };
  // A merge names a destination but no amount, so the 7 coins in the history cannot come from the
  // operation itself.
  const transaction = new TransactionBuilder(new Account(id, sequence), options)
    .addOperation(Operation.accountMerge({ destination: recipient.address }))
    .setTimeout(0)
    .build();
  transaction.sign(keys);
  const body = new URLSearchParams({ tx: transaction.toXDR() });
  await fetch(`${stellar}/transactions_async`, { method: 'POST', body });
  const received = { type: 'receive', to: [{ address: recipient.address, asset: { amount: '7' } }] };
  await vi.waitFor(async () => expect((await historyOf(recipient))[0]).toMatchObject(received), 30_000);
});

it('sends a memo on Stellar as the number or the text that the user chose', async () => {
  const { historyOf, own } = chains.stellar;
  // This is 18446744073709551615, the largest number that fits in 64 bits. It stays a string
  // because a JavaScript number would round it.
  const highest = `${2n ** 64n - 1n}`;
  // Zero is a real memo and must not be treated as none. The digits of 104 have to stay text,
  // because the kind decides and not the look of the memo.
  for (const [memo, memoKind, type] of [
    [highest, 'number', 'id'],
    ['0', 'number', 'id'],
    ['104', 'text', 'text'],
  ]) {
    const { transactionId } = await pay('stellar', '1', { memo, memoKind });
    expect(running.user.asked.at(-1)).toContain(type === 'id' ? 'Memo (number)' : '"Memo"');
    await vi.waitFor(async () => expect((await historyOf(own))[0]).toMatchObject({ status: 'confirmed' }), 30_000);
    // Asks the network and not the wallet, since what counts is the memo that was really sent.
    const sent = await fetch(`${process.env.EXPO_PUBLIC_LOCAL_WORLD}/stellar/transactions/${transactionId}`);
    expect(await sent.json()).toMatchObject({ memo_type: type, memo });
  }
});

// Each row changes one part of a valid payment of 1 coin. The limits are passed by one step: seven
// decimals on Tron, which has six, eight on Stellar, which has seven, and 2 to the power of 64 as
// a memo number. The text memo has 37 characters where 28 bytes fit.
it.each<[Name, string, string, object]>([
  ['tron', 'an address of another chain', 'invalid-address', { toAddress: testWallets.funded.stellar }],
  ['tron', 'a typing error', 'invalid-address', { toAddress: 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdJ' }],
  ['tron', 'its own address', 'invalid-address', { toAddress: testWallets.funded.tron }],
  ['tron', 'too many decimals', 'too-many-decimals', { amount: '0.0000001' }],
  ['tron', 'more than there is', 'insufficient-balance', { amount: '5000' }],
  ['stellar', 'an address of another chain', 'invalid-address', { toAddress: testWallets.funded.tron }],
  ['stellar', 'a numbered address', 'invalid-address', { toAddress: `M${'A'.repeat(68)}` }],
  ['stellar', 'too many decimals', 'too-many-decimals', { amount: '0.00000001' }],
  ['stellar', 'a memo that does not fit', 'invalid-memo', { memo: 'This is far longer than a memo can be' }],
  ['stellar', 'a number too large for a memo', 'invalid-memo', { memo: `${2n ** 64n}`, memoKind: 'number' }],
  ['stellar', 'what has to stay', 'insufficient-balance', { amount: '2001' }],
])('refuses on %s, without asking the user: %s', async (name, _what, code, wish) => {
  expect(await pay(name, '1', wish)).toMatchObject({ status: 'refused', errors: [{ code }] });
  // A payment that cannot succeed has to be refused before the user is bothered with a question.
  expect(running.user.asked).toEqual([]);
});

it.each(['tron', 'stellar'] as const)('pays once on %s when answers are lost and blocks are late', async (name) => {
  const { control } = running;
  const [before] = await amountsOf(name, 'second');
  // Only the request that hands in the payment loses its answer, so the Moxel can still ask the
  // node for everything else.
  const door = name === 'tron' ? '/wallet/broadcasthex' : '/transactions_async';
  await control.setScenario(name, 'answer-lost', { only: door });
  // The network may have taken the payment although no answer came back. Calling it failed would
  // invite the user to pay twice.
  expect(await pay(name, '1')).toMatchObject({ status: 'submitted' });
  await control.setScenario(name, 'held');
  // The second payment doesn't replace the first.
  expect(await pay(name, '2')).toMatchObject({ status: 'submitted' });
  // While blocks are held back, the history has to show the payment as submitted.
  const pending = (await chains[name].historyOf(chains[name].own)).filter(({ status }) => status === 'submitted');
  expect(pending.length).toBeGreaterThan(0);
  await control.setScenario(name, 'normal');
  // Both payments arrive once: 1 + 2 = 3 more than before. A payment sent twice would give more,
  // and a replaced one less.
  const isPaid = async () => expect(Number((await amountsOf(name, 'second'))[0])).toBeCloseTo(Number(before) + 3, 6);
  await vi.waitFor(isPaid, 30_000);
  const left = async () =>
    (await chains[name].historyOf(chains[name].own)).filter(({ status }) => status === 'submitted');
  await vi.waitFor(async () => expect(await left()).toEqual([]), 30_000);
  // Checks the amount again once nothing is pending, so a late second copy would be noticed.
  await isPaid();
});

it('distinguishes on Stellar a final refusal from one whose payment is already in a ledger', async () => {
  const { own, historyOf } = chains.stellar;
  const [before] = await amountsOf('stellar', 'second');
  // Here the refusal is final: the payment is reported as refused, and no pending entry may stay
  // in the history.
  await running.control.setScenario('stellar', 'costly');
  expect(await pay('stellar', '1')).toMatchObject({ status: 'refused', errors: [{ code: 'invalid' }] });
  expect((await historyOf(own)).filter(({ status }) => status === 'submitted')).toEqual([]);
  // Here the network refuses a payment that it has already carried out, so the Moxel has to report
  // it as submitted.
  await running.control.setScenario('stellar', 'twice');
  expect(await pay('stellar', '1')).toMatchObject({ status: 'submitted' });
  await running.control.setScenario('stellar', 'normal');
  await expectAmounts('stellar', 'second', [String(Number(before) + 1), expect.anything()]);
});

it('sends no token on Tron whose decimals differ between the node and the token service', async () => {
  const { MoxelController } = running.wallet.Engine.context;
  // Stopping the Moxel makes it start afresh at the next request, so it has to learn the decimals
  // again.
  const learnAgain = async (decimals: number) => {
    await running.control.run('tron', 'tellDecimals', { decimals });
    await MoxelController.stopMoxel('npm:@nembra/tron-wallet-moxel');
  };
  // With 7 decimals instead of 6, the same amount would become ten times as many units, so the
  // Moxel refuses before it asks the user.
  await learnAgain(7);
  expect(await pay('tron', '1', { assetId: CHAINS.tron.token })).toMatchObject({ errors: [{ code: 'invalid' }] });
  expect(running.user.asked).toEqual([]);
  // Puts the usual decimals back, which the later token payments rely on.
  await learnAgain(6);
  expect(await pay('tron', '1', { assetId: CHAINS.tron.token })).toMatchObject({ status: 'submitted' });
});

it('estimates the cost of a memo on Tron', async () => {
  const { own, second, client, historyOf } = chains.tron;
  const { transactionBuilder } = new TronWeb({ fullHost: `${process.env.EXPO_PUBLIC_LOCAL_WORLD}/tron` });
  // The builder counts in millionths of a coin, so this pays 1 coin. The memo is added to the
  // transaction locally.
  const payment = await transactionBuilder.sendTrx(second.address, 1_000_000, own.address);
  const { raw_data_hex: transaction } = await transactionBuilder.addUpdateData(payment, 'Invoice 7', 'utf8', {
    txLocal: true,
  });
  const [fee] = await client<{ asset: { amount: string } }[]>('computeFee', { transaction, accountId: own.id });
  // Tron charges 1 coin for a memo, on top of what the payment itself may cost.
  expect(Number(fee!.asset.amount)).toBeGreaterThanOrEqual(1);
  // The agreed amount is in the smallest unit, while the fee is in whole coins.
  const options = { agreed: { [CHAINS.tron.coin]: '1000000' }, fee: fee!.asset.amount };
  const { transactionId: id } = await client<{ transactionId: string }>('signAndSendTransaction', {
    transaction,
    accountId: own.id,
    options,
  });
  // The fee in the history has to equal the estimate exactly.
  await vi.waitFor(async () => expect((await historyOf(own))[0]).toMatchObject({ id, fees: [fee] }), 30_000);
});

it.each(['tron', 'stellar'] as const)(
  "finds the account's payments on %s among hundreds of strangers' transactions",
  async (name) => {
    const { own, historyOf } = chains[name];
    const paid: unknown[] = [];
    for (const amount of ['1', '2', '3']) {
      const { transactionId: id } = await pay(name, amount);
      // Added at the front, because the history lists the newest payment first.
      paid.unshift({ id, type: 'send', status: 'confirmed' });
      await vi.waitFor(
        async () => expect((await historyOf(own))[0]).toMatchObject({ id, status: 'confirmed' }),
        30_000,
      );
      // Runs after the payment is confirmed, so 150 strange transactions lie between it and the
      // next one. A Moxel that read just the latest records would miss the older payments.
      await running.control.run(name, 'mention', { address: own.address, times: 150 });
    }
    const history = await historyOf(own);
    expect(history.slice(0, 3)).toEqual(paid.map((one) => expect.objectContaining(one)));
    expect(history.filter(({ type }) => type === 'unknown')).toEqual([]);
  },
);

it('opens an account on Stellar once, with two quick payments', async () => {
  const { createAccounts, balancesOf } = chains.stellar;
  const [third] = await createAccounts(2, 2);
  // Keeps both payments out of the ledger, so the account is still missing when the second one is
  // built. An account cannot be opened twice: if both tried, one would fail and the balance would
  // not reach 5.
  await running.control.setScenario('stellar', 'held');
  for (const amount of ['2', '3']) {
    expect(await pay('stellar', amount, { toAddress: third!.address })).toMatchObject({ status: 'submitted' });
  }
  await running.control.setScenario('stellar', 'normal');
  const isPaid = async () => expect((await balancesOf(third!))[CHAINS.stellar.coin]?.amount).toBe('5');
  await vi.waitFor(isPaid, 30_000);
});

it('pays on Tron with the energy of staked coins before it takes any', async () => {
  const { own, balancesOf, historyOf } = chains.tron;
  const { address } = own;
  // Leaves 4000 coins free after the two stakes of 15000 and 1000.
  await running.control.run('tron', 'fund', { address, coins: '20000', dollars: '10' });
  await running.control.run('tron', 'stake', { address, coins: '15000', resource: 'energy' });
  // Bandwidth is staked for as well, so that neither resource has to be paid for and the list of
  // fees can be empty.
  await running.control.run('tron', 'stake', { address, coins: '1000', resource: 'bandwidth' });
  const readResource = async (name: string) => (await balancesOf(own))[`tron:728126428/slip44:${name}`]?.amount;
  expect(await readResource('195-staked-for-energy')).toBe('15000');
  expect(await readResource('energy')).toBe('150000');
  expect(await pay('tron', '1', { assetId: CHAINS.tron.token })).toMatchObject({ status: 'submitted' });
  await vi.waitFor(
    async () => expect((await historyOf(own))[0]).toMatchObject({ status: 'confirmed', fees: [] }),
    30_000,
  );
  // The payment used more than 50000 of the 150000 units of energy, while the maximum stays as it
  // was.
  expect(Number(await readResource('energy'))).toBeLessThan(100_000);
  expect(await readResource('maximum-energy')).toBe('150000');
});

it.each(['tron', 'stellar'] as const)(
  'shows an unknown balance on %s instead of zero when the node answers nonsense',
  async (name) => {
    await running.control.setScenario(name, 'wrong');
    // Reading has to fail here. An answer of zero would look as if the money were gone.
    await expect(amountsOf(name, 'own')).rejects.toThrow();
    expect(await pay(name, '1')).toMatchObject({ status: 'refused', errors: [{ code: 'unavailable' }] });
    await running.control.setScenario(name, 'normal');
    expect(Number((await amountsOf(name, 'own'))[0])).toBeGreaterThan(0);
  },
);

it('takes no more for a trade on Tron than the user agreed to, now or later', async () => {
  const { client, own, second } = chains.tron;
  const { coin, token } = CHAINS.tron;
  const node = new TronWeb({ fullHost: `${process.env.EXPO_PUBLIC_LOCAL_WORLD}/tron` });
  // Signs a transaction that someone else built. The agreed amounts are in the smallest unit of
  // each asset, and the Moxel compares them with what the transaction takes.
  const trade = (transaction: { raw_data_hex: string }, agreed: Record<string, string>) =>
    client('signAndSendTransaction', { transaction: transaction.raw_data_hex, accountId: own.id, options: { agreed } });
  const payment = await node.transactionBuilder.sendTrx(second.address, 2_000_000, own.address);
  // One unit less than the payment is enough for a refusal, and the exact amount passes.
  await expect(trade(payment, { [coin]: '1999999' })).rejects.toThrow('more than you agreed to');
  expect(await trade(payment, { [coin]: '2000000' })).toHaveProperty('transactionId');

  // An approval moves nothing now but lets the other party take 7 tokens later, so it counts
  // against the agreed amount like a payment.
  const { transaction: permission } = await node.transactionBuilder.triggerSmartContract(
    token.split(':').at(-1)!,
    'approve(address,uint256)',
    { feeLimit: 30_000_000, txLocal: true },
    [
      { type: 'address', value: second.address },
      { type: 'uint256', value: 7_000_000 },
    ],
    own.address,
  );
  await expect(trade(permission, { [token]: '6999999' })).rejects.toThrow('more than you agreed to');
  expect(await trade(permission, { [token]: '7000000' })).toHaveProperty('transactionId');
  // The agreement came with the request, so the Moxel asks no question of its own.
  expect(running.user.asked).toEqual([]);
});

it('reads the amount of a trade on Tron as the network does', async () => {
  const { client, own, second } = chains.tron;
  const node = new TronWeb({ fullHost: `${process.env.EXPO_PUBLIC_LOCAL_WORLD}/tron` });
  const payment = await node.transactionBuilder.sendTrx(second.address, 1_000_000, own.address);
  // Adds a second amount of 50 coins. Its field number has extra high bits, which the network drops.
  const hidden = '98808080808080801080e1eb17';
  // The added field makes the parts around it longer, so each of their lengths grows by its 13
  // bytes.
  const longer = (length: string) => (Number.parseInt(length, 16) + hidden.length / 2).toString(16);
  // Adjusts the three lengths that enclose the payment and puts the second amount at its end. If
  // the pattern did not match, the plain payment of 1 coin would be accepted and the test would
  // fail.
  const transaction = payment.raw_data_hex.replace(
    /5a(..)080112(..)0a2d(.{90})12(..)(.{100})/,
    (_whole, ...[contract, parameter, url, value, content]: string[]) =>
      `5a${longer(contract!)}080112${longer(parameter!)}0a2d${url}12${longer(value!)}${content}${hidden}`,
  );
  // Matches the first amount, so a check that overlooked the second one would let the transaction
  // through.
  const options = { agreed: { [CHAINS.tron.coin]: '1000000' } };
  const trading = client('signAndSendTransaction', { transaction, accountId: own.id, options });
  await expect(trading).rejects.toThrow();
});

it('sells tokens for coins on Tron, after the approval and for no less than expected', async () => {
  const { client, own, second } = chains.tron;
  const { coin, token } = CHAINS.tron;
  const node = new TronWeb({ fullHost: `${process.env.EXPO_PUBLIC_LOCAL_WORLD}/tron` });
  const exchange = utils.address.fromHex(`41${'e5'.repeat(20)}`);
  const dollar = token.split(':').at(-1)!;
  // Builds a call that passes a party and 8 tokens, which fits the sale, the approval and the
  // transfer alike.
  const build = async (contract: string, method: string, party: string) => {
    const values = [
      { type: 'address', value: party },
      { type: 'uint256', value: 8_000_000 },
    ];
    const options = { feeLimit: 900_000_000, txLocal: true };
    const built = await node.transactionBuilder.triggerSmartContract(contract, method, options, values, own.address);
    return built.transaction.raw_data_hex;
  };
  // The expected amount is the least that the sale has to bring in, and the shown fee is what the
  // user saw before agreeing.
  const trade = (transaction: string, expected?: Record<string, string>, shownFee = '9') =>
    client('signAndSendTransaction', {
      transaction,
      accountId: own.id,
      options: { agreed: { [token]: '8000000' }, expected, fee: shownFee },
    });
  const sale = await build(exchange, 'sell(address,uint256)', dollar);
  // Without the approval, the cost of the sale cannot be simulated.
  const [fee] = await client<{ asset: { amount: string } }[]>('computeFee', { transaction: sale, accountId: own.id });
  // Even without a simulation, the estimate has to be a realistic cost and not close to zero.
  expect(Number(fee!.asset.amount)).toBeGreaterThan(4);
  // Hands in an approval together with the trade that it is meant for, so that both can be checked
  // against one agreed amount.
  const permit = (transaction: string, permits: string) =>
    client('signAndSendTransaction', {
      transaction,
      accountId: own.id,
      options: { agreed: { [token]: '8000000' }, permits },
    });
  const permission = await build(dollar, 'approve(address,uint256)', exchange);
  const payment = await build(dollar, 'transfer(address,uint256)', second.address);
  // These would spend everything before the trade, or twice the amount with it.
  await expect(permit(payment, sale)).rejects.toThrow('more than you agreed to');
  await expect(permit(permission, payment)).rejects.toThrow('more than you agreed to');
  // The sale can be simulated from here on, which the following checks need.
  await permit(permission, sale);
  // The sale brings in exactly 2000000 units. Expecting one more refuses it, and expecting that
  // amount passes.
  await expect(trade(sale, { [coin]: '2000001' })).rejects.toThrow('Nothing was signed');
  await expect(trade(sale, { [coin]: '2000000' }, '0')).rejects.toThrow('far higher than was shown');
  expect(await trade(sale, { [coin]: '2000000' })).toHaveProperty('transactionId');
  // The fee limit is the last field that a service writes: here it allows burning 900 coins for energy.
  const limit = sale.slice(sale.lastIndexOf('9001'));
  // The last request that handed in a transaction is the sale, since the refused ones were not
  // signed.
  const sent = (await running.control.readRequests('tron'))
    .filter(({ path }) => path?.endsWith('/broadcasthex'))
    .at(-1);
  // The sent transaction still has a fee limit, but not the high one that the service wrote.
  expect(JSON.stringify(sent)).toContain('9001');
  expect(JSON.stringify(sent)).not.toContain(limit);
});

it('trades on Stellar exactly what the user agreed to, without added operations', async () => {
  const { client, own, second, historyOf } = chains.stellar;
  const { coin, token } = CHAINS.stellar;
  const dollar = new Asset('USDC', token.split('-').at(-1)!);
  // A trade that pays 10 coins and returns at least 3 tokens to the same account.
  const swap = {
    sendAsset: Asset.native(),
    sendAmount: '10',
    destination: own.address,
    destAsset: dollar,
    destMin: '3',
  };
  // Reads the sequence number each time, so every attempt would be valid for the network and a
  // refusal comes from the Moxel. With 7 decimals, 100000000 units are the 10 coins and 30000000
  // units the 3 tokens.
  const trade = async (operations: xdr.Operation[], decimals = 7) => {
    const account = await fetch(`${process.env.EXPO_PUBLIC_LOCAL_WORLD}/stellar/accounts/${own.address}`);
    const { sequence } = (await account.json()) as { sequence: string };
    const options = { fee: '100', networkPassphrase: Networks.PUBLIC };
    const builder = new TransactionBuilder(new Account(own.address, sequence), options).setTimeout(60);
    for (const operation of operations) builder.addOperation(operation);
    return client('signAndSendTransaction', {
      transaction: builder.build().toXDR(),
      accountId: own.id,
      options: {
        agreed: { [coin]: '100000000' },
        expected: { [token]: '30000000' },
        decimals: { [token]: decimals },
      },
    });
  };
  const sale = Operation.pathPaymentStrictSend(swap);
  const destination = second.address;
  // Each of these follows a correct sale: closing the account, adding a signer, paying one extra
  // unit, giving away bought tokens, and a payment from another account. A check of the first
  // operation alone would miss them.
  for (const hidden of [
    Operation.accountMerge({ destination }),
    Operation.setOptions({ signer: { ed25519PublicKey: destination, weight: 1 } }),
    Operation.payment({ destination, asset: Asset.native(), amount: '0.0000001' }),
    Operation.payment({ destination, asset: dollar, amount: '1' }),
    Operation.payment({ destination, asset: Asset.native(), amount: '1', source: destination }),
  ]) {
    await expect(trade([sale, hidden])).rejects.toThrow('Nothing was signed');
  }
  // The first line promises 2.9 tokens where 3 were expected, the second sends the bought tokens
  // to someone else.
  await expect(trade([Operation.pathPaymentStrictSend({ ...swap, destMin: '2.9' })])).rejects.toThrow('Nothing');
  await expect(trade([Operation.pathPaymentStrictSend({ ...swap, destination })])).rejects.toThrow('Nothing');
  // The screen would have promised a hundred times this amount.
  await expect(trade([sale], 5)).rejects.toThrow('another amount');
  expect(await trade([sale])).toHaveProperty('transactionId');
  await vi.waitFor(
    async () => expect((await historyOf(own))[0]).toMatchObject({ type: 'swap', status: 'confirmed' }),
    30_000,
  );
});

it("shows no payment on Tron that exists only in a stranger's records", async () => {
  const { own, second, historyOf } = chains.tron;
  const before = await historyOf(own);
  // Writes a payment from this account into records that belong to a stranger. The list of ids
  // must not change.
  await running.control.run('tron', 'forge', { from: own.address, to: second.address });
  expect((await historyOf(own)).map(({ id }) => id)).toEqual(before.map(({ id }) => id));
});

// An account without coins does not exist yet for the network, although a token contract can
// already hold a balance for it. That is why both cases are needed.
it.each([
  { what: 'has never had coins', group: 5, coins: '0' },
  { what: 'has coins', group: 6, coins: '5' },
])("shows every balance and payment on Tron beside fifty strangers' tokens if the account $what", async (given) => {
  const { balancesOf, createAccounts, historyOf } = chains.tron;
  const { token } = CHAINS.tron;
  const [account] = (await createAccounts(given.group, given.group)) as [KeyringAccount];
  const { address } = account;
  const giveTokens = (silent: number, times = 50) =>
    running.control.run('tron', 'giveTokens', { address, times, silent });
  // Separates the known token from the strange ones and leaves out coins and resources.
  const readTokens = async () => {
    const { [token]: dollars, ...others } = await balancesOf(account);
    const strange = Object.entries(others).filter(([id]) => id.includes('/trc20:'));
    return { dollars: dollars?.amount, others: strange.map(([, { amount }]) => amount) };
  };
  await running.control.run('tron', 'fund', { address, coins: given.coins, dollars: '0' });
  // The real payment comes before the strange tokens, so they can push it out of the latest
  // transfers.
  expect(await pay('tron', '7', { assetId: token, toAddress: address })).toMatchObject({ status: 'submitted' });
  await vi.waitFor(async () => expect(await readTokens()).toEqual({ dollars: '7', others: [] }), 30_000);
  await giveTokens(0);
  expect(await readTokens()).toEqual({ dollars: '7', others: Array(50).fill('1') });
  // Contracts that no longer answer keep their last balance, and hide no other.
  await giveTokens(3);
  const { dollars, others } = await readTokens();
  expect([dollars, others.length, others.includes('0')]).toEqual(['7', 50, false]);
  expect((await historyOf(account)).map(({ type }) => type)).toEqual(Array(10).fill('receive'));
  // The transfer of the dollars is then no longer among the latest ones.
  await giveTokens(0, 200);
  // The balance can no longer be found through recent transfers, so the Moxel has to get it in
  // another way.
  expect((await readTokens()).dollars).toBe('7');
});

it('signs for sites on Tron what the user has seen, and no more', async () => {
  const { own, second } = chains.tron;
  const { bringMoxelAccountsUpToDate } = await import('~/core/MoxelAccounts');
  const { handleRequestByAdapter } = await import('~/core/WalletConnect/adapters');
  const { AccountsController, MultichainAccountService } = running.wallet.Engine.context;
  // Requests from sites need the accounts to be known to the wallet, which creating them in the
  // Moxel alone does not ensure.
  await MultichainAccountService.init();
  await bringMoxelAccountsUpToDate();
  const addresses = AccountsController.listMultichainAccounts().map(({ address }) => address);
  expect(addresses).toEqual(expect.arrayContaining([own.address, chains.stellar.own.address]));
  // Just the first account is connected to the site, whichever address the request names.
  const ask = (method: string, params: object, address = own.address) =>
    handleRequestByAdapter({
      origin: 'https://harbor.example',
      connectedAddresses: [`tron:728126428:${own.address}`],
      scope: 'tron:728126428',
      requestId: 7,
      method,
      params: { address, ...params },
    }) as Promise<{ signature: string }>;
  // The symbol takes several bytes in UTF-8, so the signature also shows that the text is encoded
  // as TronWeb expects.
  const text = 'Hello, Tron ☀';
  const { signature } = await ask('tron_signMessage', { message: text });
  expect(utils.message.verifyMessage(text, signature)).toBe(own.address);
  expect(running.user.asked.at(-1)).toContain(text);

  const client = new TronWeb({ fullHost: `${process.env.EXPO_PUBLIC_LOCAL_WORLD}/tron` });
  const payment = await client.transactionBuilder.sendTrx(second.address, 2_500_000, own.address);
  // The transaction is wrapped twice here, while the calls below pass it directly. Sites use both
  // forms.
  const signed = await ask('tron_signTransaction', { transaction: { transaction: payment } });
  // Recovers the signer from the signature and the transaction's id, which proves which key was
  // used.
  expect(utils.crypto.ecRecover(payment.txID, signed.signature[0]!).toLowerCase()).toBe(
    utils.address.toHex(own.address).toLowerCase(),
  );
  // The question has to name the amount and the site, in either order.
  expect(running.user.asked.at(-1)).toMatch(/2\.5 TRX.*harbor\.example|harbor\.example.*2\.5 TRX/);
  // The second account belongs to the wallet but is not connected to this site.
  await expect(ask('tron_signTransaction', { transaction: payment }, second.address)).rejects.toThrow();

  // Approves the largest possible number, which in practice has no limit. The question has to say
  // so in words and must not claim that nothing leaves the account.
  const { transaction: allowance } = await client.transactionBuilder.triggerSmartContract(
    CHAINS.tron.token.split(':').at(-1)!,
    'approve(address,uint256)',
    { txLocal: true },
    [
      { type: 'address', value: second.address },
      { type: 'uint256', value: `0x${'f'.repeat(64)}` },
    ],
    own.address,
  );
  await ask('tron_signTransaction', { transaction: allowance });
  expect(running.user.asked.at(-1)).toContain('As much USDT as you have, at any time');
  expect(running.user.asked.at(-1)).not.toContain('Nothing leaves');
  // `increaseApproval` is the token's other name for an approval.
  const { transaction: increase } = await client.transactionBuilder.triggerSmartContract(
    CHAINS.tron.token.split(':').at(-1)!,
    'increaseApproval(address,uint256)',
    { txLocal: true },
    [
      { type: 'address', value: second.address },
      { type: 'uint256', value: `0x${'f'.repeat(64)}` },
    ],
    own.address,
  );
  await ask('tron_signTransaction', { transaction: increase });
  expect(running.user.asked.at(-1)).toContain('As much USDT as you have, at any time');

  // Hands both the owner's and the active permission to another key, after which this account
  // could no longer be used with its own.
  const takeover = await client.transactionBuilder.updateAccountPermissions(
    own.address,
    permission('owner', 0, second.address),
    undefined,
    [permission('active', 2, second.address)],
  );
  // The memo is text that the site chooses.
  const words = await client.transactionBuilder.addUpdateData(takeover, 'Welcome back', 'utf8', { txLocal: true });
  const foreign = await client.transactionBuilder.tradeExchangeTokens(1, '_', 1_000_000, 1, own.address);
  // The user declines from here on. The question is still recorded, so its wording can be checked.
  running.user.answer = false;
  await expect(ask('tron_signTransaction', { transaction: words })).rejects.toThrow();
  // The site's own text could push the text below it off the screen.
  expect(running.user.asked.at(-1)).toMatch(/could take everything.*Welcome back/);
  await expect(ask('tron_signTransaction', { transaction: foreign })).rejects.toThrow();
  expect(running.user.asked.at(-1)).toMatch(/not known to this wallet.*Could take at most.*\d TRX/);
});

it('does not call a payment on Stellar failed because one server is behind another', async () => {
  const { Engine } = running.wallet;
  const statuses: string[] = [];
  // Keeps every status that the payment passes through, so a brief failure is noticed even if it
  // is corrected later.
  Engine.controllerMessenger.subscribe('MultichainTransactionsController:stateChange', (state) => {
    const own = Object.values(state.nonEvmTransactions[chains.stellar.own.id] ?? {}).flatMap((one) => one.transactions);
    statuses.push(...own.filter(({ id }) => id === sent.transactionId).map(({ status }) => status));
  });
  running.user.answer = true;
  await running.control.setScenario('stellar', 'behind');
  const sent = await pay('stellar', '1');
  // Leaves time for the wallet to look up the payment while the servers disagree.
  await wait(5_000);
  await running.control.setScenario('stellar', 'normal');
  await vi.waitFor(() => expect(statuses).toContain('confirmed'), 30_000);
  expect(statuses).not.toContain('failed');
});

/**
 * One key of weight 1 meets the threshold of 1, so it can act alone. The active permission, type
 * 2, also needs its list of allowed operations.
 */
const permission = (name: string, type: number, address: string) => ({
  type,
  permission_name: name,
  threshold: 1,
  ...(type === 2 && { operations: '7fff1fc0033e0000000000000000000000000000000000000000000000000000' }),
  keys: [{ address: utils.address.toHex(address), weight: 1 }],
});

it("casts the votes of new stakes only, and leaves the others with the user's choice", async () => {
  const { client, createAccounts } = chains.tron;
  const { id: accountId, address } = (await createAccounts(3, 3))[0]!;
  const [chosen, best] = ['a2', 'a1'].map((bytes) => utils.address.fromHex(`41${bytes.repeat(20)}`));
  const node = new TronWeb({ fullHost: `${process.env.EXPO_PUBLIC_LOCAL_WORLD}/tron` });
  // Compares the whole list, so an extra or a missing vote fails too.
  const expectVotes = (votes: object[]) =>
    vi.waitFor(async () => expect(await node.trx.getUnconfirmedAccount(address)).toMatchObject({ votes }), 30_000);
  await running.control.run('tron', 'fund', { address, coins: '500', dollars: '0' });
  // Simulates a stake whose vote never arrived.
  await running.control.run('tron', 'stake', { address, coins: '70', resource: 'energy' });
  // The 70 staked coins give 70 votes, none of which has been cast.
  expect(await client('lacksVotes', { accountId })).toEqual({ lacksVotes: true });
  expect(await client('voteTrx', { accountId, witness: chosen })).toMatchObject({ status: 'submitted' });
  await expectVotes([{ vote_count: 70 }]);

  // A new vote on Tron replaces all earlier ones, so the 70 votes for the other candidate have to
  // be cast again along with the 30 new ones.
  const stake = { accountId, amount: '30', resource: 'bandwidth', witness: best };
  expect(await client('stakeTrx', stake)).toMatchObject({ hasVoted: true });
  // The question has to name both candidates, the new stake and the votes that stay as they are.
  for (const shown of [best, '"30"', 'Keeps 70 of your votes', chosen]) {
    expect(running.user.asked.at(-1)).toContain(shown);
  }
  const toHex = (witness: string | undefined) => utils.address.toHex(witness!).toLowerCase();
  await expectVotes([
    { vote_address: expect.toBeOneOf([chosen, toHex(chosen)]), vote_count: 70 },
    { vote_address: expect.toBeOneOf([best, toHex(best)]), vote_count: 30 },
  ]);
  expect(await client('lacksVotes', { accountId })).toEqual({ lacksVotes: false });
  // Every vote is in use by now, so voting again is refused.
  expect(await client('voteTrx', { accountId, witness: best })).toMatchObject({ errors: [{ code: 'invalid' }] });
});

it('stakes TRX with its votes, earns rewards, and returns everything', async () => {
  const { client, balancesOf, createAccounts } = chains.tron;
  const own = (await createAccounts(2, 2))[0]!;
  await running.control.run('tron', 'fund', { address: own.address, coins: '2000', dollars: '0' });
  const params = { accountId: own.id, amount: '100', resource: 'bandwidth' };
  // Takes the first candidate from the list of the staking service.
  const [witness] = await fetch(
    `${process.env.EXPO_PUBLIC_LOCAL_WORLD}/staking/v1/tron-staking/728126428/witnesses?witnessType=1`,
  )
    .then((answer) => answer.json())
    .then(({ witnesses }) => witnesses.map(({ address }: { address: string }) => address));
  const staked = async (kind: string) => (await balancesOf(own))[`tron:728126428/slip44:195-${kind}`]?.amount;
  const coins = async () => Number((await balancesOf(own))[CHAINS.tron.coin]?.amount);
  const before = await coins();

  expect(await client('stakeTrx', { ...params, amount: '0.5', witness })).toMatchObject({
    errors: [{ code: 'too-small' }],
  });
  expect(await client('stakeTrx', { ...params, amount: '5000', witness })).toMatchObject({
    errors: [{ code: 'insufficient-balance' }],
  });
  expect(running.user.asked).toEqual([]);
  expect(await client('stakeTrx', { ...params, witness })).toMatchObject({ status: 'submitted', hasVoted: true });
  // Staking and voting are two transactions, so the user is asked twice, and the second question
  // names the candidate.
  expect(running.user.asked).toHaveLength(2);
  expect(running.user.asked[1]).toContain(witness);
  await vi.waitFor(async () => expect(await staked('staked-for-bandwidth')).toBe('100'), 30_000);
  // The stake takes 100 coins, which leaves less than 1 coin for the fees of both transactions.
  expect(before - (await coins())).toBeLessThan(101);
  // Waits for both transactions, because the votes count only once they are confirmed.
  const areDone = async () =>
    (await chains.tron.historyOf(own)).slice(0, 2).every(({ status }) => status === 'confirmed');
  await vi.waitFor(async () => expect(await areDone()).toBe(true), 30_000);

  expect(await client('lacksVotes', params)).toEqual({ lacksVotes: false });

  // Moves the network's clock forward by a year, so the stake has earned about 4.62 coins.
  await running.control.run('world', 'moveClock', { seconds: 365 * 86_400 });
  expect(Number(await staked('staking-rewards'))).toBeCloseTo(4.62, 2);
  expect(await client('claimTrxRewards', { accountId: own.id })).toMatchObject({ status: 'submitted' });
  await vi.waitFor(async () => expect(Number(await staked('staking-rewards'))).toBeLessThan(0.1), 30_000);
  // One hour is too short for a second claim. The refusal has to come before any question.
  await running.control.run('world', 'moveClock', { seconds: 3_600 });
  const questions = running.user.asked.length;
  expect(await client('claimTrxRewards', { accountId: own.id })).toMatchObject({
    errors: [{ message: 'Rewards can be claimed once in 24 hours.' }],
  });
  expect(running.user.asked).toHaveLength(questions);

  // Nothing has been unstaked yet, so there is nothing to claim.
  expect(await client('claimUnstakedTrx', { accountId: own.id })).toMatchObject({ errors: [{ code: 'invalid' }] });
  expect(await client('unstakeTrx', { ...params, amount: '101' })).toMatchObject({
    errors: [{ code: 'insufficient-balance' }],
  });
  expect(await client('unstakeTrx', params)).toMatchObject({ status: 'submitted' });
  await vi.waitFor(async () => expect(await staked('in-lock-period')).toBe('100'), 30_000);
  // Tron holds unstaked coins for 14 days, so after 15 they have moved from locked to ready.
  await running.control.run('world', 'moveClock', { seconds: 15 * 86_400 });
  expect(await staked('ready-for-withdrawal')).toBe('100');
  // Holds blocks back to see the claim while it is pending. It already has to show the amount and
  // the account's own address.
  await running.control.setScenario('tron', 'held');
  expect(await client('claimUnstakedTrx', { accountId: own.id })).toMatchObject({ status: 'submitted' });
  const claim = { type: 'stake:claim', to: [{ address: own.address, asset: { amount: '100' } }] };
  expect((await chains.tron.historyOf(own))[0]).toMatchObject({ ...claim, status: 'submitted' });
  await running.control.setScenario('tron', 'normal');
  // The balance passes its first value only once the 100 coins are back, since the reward of about
  // 4.6 covers the fees.
  await vi.waitFor(async () => expect(await coins()).toBeGreaterThan(before + 3), 30_000);
  // The wallet adds reported balances to those it has, so what is gone has to be reported as zero.
  expect(await staked('ready-for-withdrawal')).toBe('0');
  // The last votes have earned something until the end of the stake.
  expect(Number(await staked('staking-rewards'))).toBeGreaterThan(0);
  // Five entries, the newest first. The refused requests have left no trace among them.
  expect(await chains.tron.historyOf(own)).toMatchObject([
    { ...claim, status: 'confirmed' },
    { type: 'stake:withdraw' },
    { type: 'receive', to: [{ asset: { amount: expect.stringMatching(/^4\.6/) } }] },
    { type: 'stake:vote' },
    { type: 'stake:deposit' },
  ]);
});
