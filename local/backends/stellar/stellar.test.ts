/*
 * Tests the Stellar backend over HTTP, against one local world that is started for the whole file.
 * Each test opens accounts with random keys, so tests don't disturb each other's balances. The
 * helpers returned with an account sign and submit its transactions, wait for them to close and
 * read its balances.
 */
import { Account, Asset, Keypair, Networks, Operation, TransactionBuilder, type xdr } from '@stellar/stellar-base';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { controlWorld, type LocalWorld, startLocalWorld } from '../..';
import { foreignAssets } from '../../chain/foreignAssets';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
beforeAll(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
});
afterAll(() => world.stop());

const { symbol, address: issuer } = foreignAssets.stellarDollar;
const dollar = new Asset(symbol, issuer);

const get = async (path: string) => (await fetch(`${world.url}/stellar${path}`)).json();

async function openAccount(coins = '100') {
  const keys = Keypair.random();
  const id = keys.publicKey();
  await control.run('stellar', 'fund', { address: id, coins });
  const send = async (operation: xdr.Operation, { signer = keys, ahead = 0n, maxTime = 0 } = {}) => {
    const { sequence } = await get(`/accounts/${id}`);
    // The builder adds 1 to this number. With `ahead` at 0 that gives the next valid number; with
    // 1 it skips one, which the node refuses.
    const account = new Account(id, String(BigInt(sequence) + ahead));
    const transaction = new TransactionBuilder(account, { fee: '100', networkPassphrase: Networks.PUBLIC })
      .addOperation(operation)
      .setTimebounds(0, maxTime)
      .build();
    transaction.sign(signer);
    const body = new URLSearchParams({ tx: transaction.toXDR() });
    return (await fetch(`${world.url}/stellar/transactions_async`, { method: 'POST', body })).json();
  };
  // Waits until the transaction is in a ledger; before that the answer is a 404 body without
  // `successful`. Failed operations also end the wait, but a refused transaction never appears and
  // lets the poll time out.
  const finish = async (operation: xdr.Operation) => {
    const { hash } = await send(operation);
    await expect.poll(() => get(`/transactions/${hash}`)).toHaveProperty('successful');
    return get(`/transactions/${hash}`);
  };
  const balances = async () =>
    (await get(`/accounts/${id}`)).balances.map(({ balance }: { balance: string }) => balance);
  return { id, keys, send, finish, balances };
}

const pay = (destination: string, asset: Asset, amount: string) => Operation.payment({ destination, asset, amount });

it('moves a token only between accounts with a trust line', async () => {
  const [from, to] = [await openAccount(), await openAccount()];
  await from.finish(Operation.changeTrust({ asset: dollar }));
  // This has to follow the trust line, because funding leaves out dollars for an account without
  // one.
  await control.run('stellar', 'fund', { address: from.id, coins: '0', dollars: '20' });
  expect(await from.finish(pay(to.id, dollar, '5'))).toMatchObject({ successful: false, fee_charged: '100' });
  await to.finish(Operation.changeTrust({ asset: dollar }));
  expect(await from.finish(pay(to.id, dollar, '5'))).toMatchObject({ successful: true });
  // Dollars: 20 - 5 = 15. Three transactions at 0.0000100 each, the failed one included, take
  // 0.0000300 from 100 coins. The receiver has paid for one.
  expect(await from.balances()).toEqual(['15.0000000', '99.9999700']);
  expect(await to.balances()).toEqual(['5.0000000', '99.9999900']);
});

it('keeps the reserve, and opens an account for at least that much', async () => {
  const from = await openAccount('10');
  const open = (startingBalance: string) =>
    Operation.createAccount({ destination: Keypair.random().publicKey(), startingBalance });
  // A new account needs at least 1 coin, so 0.9 is too little. The fee is still charged and leaves
  // 9.9999900.
  expect(await from.finish(open('0.9'))).toMatchObject({ successful: false });
  // After this fee 9.9999800 remain, and sending 8.9999999 would leave 0.9999801, less than the
  // reserve of 1.
  expect(await from.finish(open('8.9999999'))).toMatchObject({ successful: false });
  // The third fee leaves 9.9999700, so this amount leaves exactly the reserve.
  expect(await from.finish(open('8.9999700'))).toMatchObject({ successful: true });
  expect(await from.balances()).toEqual(['1.0000000']);
});

// Each row gives a fault, its numeric result code and the options for `send` that cause it.
it.each([
  ['another signer', -6, { signer: Keypair.random() }],
  ['a number that was passed over', -5, { ahead: 1n }],
  ['a time gone by', -3, { maxTime: 1_700_000_000 }],
])('refuses %s', async (_what, code, wish) => {
  const from = await openAccount();
  const { tx_status: status, error_result_xdr: result } = await from.send(pay(issuer, Asset.native(), '1'), wish);
  // The result code sits at byte 8, after the eight bytes of the fee.
  expect({ status, code: Buffer.from(result, 'base64').readInt32BE(8) }).toEqual({ status: 'ERROR', code });
});
