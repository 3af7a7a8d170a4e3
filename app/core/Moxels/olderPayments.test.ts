/*
 * Checks that the wallet can page back through long histories without losing or splitting a
 * payment. The setup pays the accounts on Solana, Bitcoin and Stellar 35 times with rising
 * amounts, so an amount tells a payment's place in the order, and gives strangers' tokens to
 * Solana and Tron. The first test reads through the wallet's history controller, the others ask a
 * Moxel for single pages. They share one running wallet, so a scenario set by one test has to be
 * back to normal before the next.
 */
import type { KeyringTransaction } from '@nembra/keyring-records';
import { Account, Asset, Keypair, Networks, Operation, TransactionBuilder } from '@stellar/stellar-base';
import { testWallets } from 'local-world';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startWalletMoxels } from '~/test/startWalletMoxels';

const CHAINS = ['solana', 'tron', 'bitcoin', 'stellar'] as const;
type Chain = (typeof CHAINS)[number];
/** Each payment has another amount, the newest one the highest. */
const AMOUNTS = Array.from({ length: 35 }, (_, index) => `${index + 1}`);

let running: Awaited<ReturnType<typeof startWalletMoxels>>;
beforeAll(async () => {
  running = await startWalletMoxels();
  const { run } = running.control;
  // The payments run one after another, because their order in time has to match the order of the
  // amounts. The tokens arrive just before payment 20, so 19 payments are older and 16 are newer.
  for (const coins of AMOUNTS) {
    // Half of the payments are older than the tokens of strangers.
    if (coins === '20') await run('solana', 'giveTokens', { address: testWallets.funded.solana, times: 50 });
    await run('solana', 'fund', { address: testWallets.funded.solana, coins, dollars: '0' });
    await run('bitcoin', 'fund', { address: testWallets.funded.bitcoin, coins });
    await payOnStellar(coins);
  }
  await run('tron', 'giveTokens', { address: testWallets.funded.tron, times: 50 });
  const { bringMoxelAccountsUpToDate } = await import('~/core/MoxelAccounts');
  // The accounts have to be in the wallet before findAccount can look them up by address.
  await running.wallet.Engine.context.MultichainAccountService.init();
  await bringMoxelAccountsUpToDate();
}, 240_000);
afterAll(() => running?.stop());

/** Makes payments to the wallet's account in one transaction. */
async function payOnStellar(...amounts: string[]): Promise<void> {
  const stellar = `${process.env.EXPO_PUBLIC_LOCAL_WORLD}/stellar`;
  const keys = Keypair.random();
  await running.control.run('stellar', 'fund', { address: keys.publicKey(), coins: '100', dollars: '0' });
  const { sequence } = await (await fetch(`${stellar}/accounts/${keys.publicKey()}`)).json();
  const options = { fee: '1000', networkPassphrase: Networks.PUBLIC };
  // A timeout of 0 means no time limit; the builder refuses to build when none is set. The built
  // transaction uses the sequence number that follows the one given here.
  const builder = new TransactionBuilder(new Account(keys.publicKey(), sequence), options).setTimeout(0);
  const to = { destination: testWallets.funded.stellar, asset: Asset.native() };
  for (const amount of amounts) builder.addOperation(Operation.payment({ ...to, amount }));
  const transaction = builder.build();
  transaction.sign(keys);
  await fetch(`${stellar}/transactions_async`, {
    method: 'POST',
    body: new URLSearchParams({ tx: transaction.toXDR() }),
  });
}

const findAccount = (chain: Chain) =>
  running.wallet.Engine.context.AccountsController.listMultichainAccounts().find(
    ({ address }) => address === testWallets.funded[chain],
  )!;
const amountOf = ({ to }: KeyringTransaction) => to[0]?.asset?.amount;

/**
 * An earlier page can be passed as the second argument, since its next is picked out and its data
 * ignored. Without next, reading starts at the newest payment.
 */
async function readPage(chain: Chain, { next, limit = 10 }: { next?: string | null; limit?: number } = {}) {
  const { keyring } = running.open(`npm:@nembra/${chain}-wallet-moxel`);
  const params = { id: findAccount(chain).id, pagination: { limit, next: next ?? null } };
  return keyring<{ data: KeyringTransaction[]; next: string | null }>('listAccountTransactions', params);
}

it.each(CHAINS)('lists all payments to an imported account on %s', async (chain) => {
  const { MultichainTransactionsController: history } = running.wallet.Engine.context;
  const { id } = findAccount(chain);
  const list = () => Object.values(history.state.nonEvmTransactions[id] ?? {}).flatMap((entry) => entry.transactions);
  // Proves that the older pages are needed: otherwise the loop below could pass without loading
  // anything.
  expect(list().length).toBeLessThan(35);
  let pages = 0;
  for (; history.state.knownHistories[id]?.next; pages += 1) {
    // Ends the test if next never becomes empty, instead of loading forever.
    expect(pages).toBeLessThan(8);
    await history.loadOlderTransactions(id);
  }
  // A transaction without a recipient counts as a gift too, because the missing type is negated.
  const isGift = ({ to }: KeyringTransaction) => !to[0]?.asset?.type.includes('/slip44:');
  const coins = list().filter((transaction) => !isGift(transaction));
  if (chain !== 'tron') expect(coins.slice(0, 35).map(amountOf)).toEqual([...AMOUNTS].reverse());
  // Counts distinct ids, so a transaction that was loaded twice cannot make up for a missing one.
  const gifts = new Set(list().flatMap((transaction) => (isGift(transaction) ? transaction.id : [])));
  if (chain === 'solana' || chain === 'tron') expect(gifts.size).toBeGreaterThanOrEqual(50);
});

it('leaves out no payment on Solana whose details the node did not give', async () => {
  const { data } = await readPage('solana');
  // The fifth entry is the payment of 31. The page has to stop before it, at 32, and the next page
  // has to fail until the node answers again.
  await running.control.setScenario('solana', 'down', { only: data[4]!.id });
  const first = await readPage('solana');
  expect(first.data.map(amountOf)).toEqual(['35', '34', '33', '32']);
  await expect(readPage('solana', first)).rejects.toThrow();
  await running.control.setScenario('solana', 'normal');
  expect((await readPage('solana', first)).data.map(amountOf)[0]).toBe('31');
});

it('hides no payment on Bitcoin behind a page of unconfirmed ones', async () => {
  await running.control.setScenario('bitcoin', 'held');
  const { client } = running.open('npm:@nembra/bitcoin-wallet-moxel');
  const order = { toAddress: testWallets.new.bitcoin, assetId: 'bip122:000000000019d6689c085ae165831e93/slip44:0' };
  for (let count = 0; count < 11; count += 1) {
    const params = { ...order, fromAccountId: findAccount('bitcoin').id, amount: '0.01' };
    expect(await client('confirmSend', params)).toMatchObject({ status: 'submitted' });
  }
  const first = await readPage('bitcoin');
  // The page holds 12 entries despite its limit of 10: all 11 unconfirmed payments and one
  // confirmed payment, from which the next page can go on.
  expect(first.data.map(amountOf)).toEqual([...Array(11).fill('0.01'), '35']);
  expect((await readPage('bitcoin', first)).data.map(amountOf)[0]).toBe('34');
  await running.control.setScenario('bitcoin', 'normal');
});

it('keeps all payments of one transaction on Stellar on one page', async () => {
  await payOnStellar('1', '2', '3');
  // With a limit of 1, a page that counted payments instead of transactions would show one amount.
  // The transaction may not be in a ledger yet, hence the polling.
  const read = async () => (await readPage('stellar', { limit: 1 })).data[0]!.to.map(({ asset }) => asset?.amount);
  await vi.waitFor(async () => expect((await read()).sort()).toEqual(['1', '2', '3']), 30_000);
});
