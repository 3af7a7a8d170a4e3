/*
 * Drives the local Tron network through the TronWeb client, from building and signing a
 * transaction to its balance and fee. One world serves the whole file, and each test opens new
 * accounts in it, so balances do not carry over between tests. Transactions are broadcast as
 * protobuf hex, which toSignedHex assembles from the signed JSON. Results that need a block are
 * polled, since the broadcast answers earlier.
 */
import { TronWeb, utils } from 'tronweb';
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

const dollar = foreignAssets.tronDollar.address;

/** Opens an account with the network's official client. */
async function openAccount(coins = '2000') {
  const { privateKey, address } = utils.accounts.generateAccount();
  await control.run('tron', 'fund', { address: address.base58, coins });
  // The client gets the last 64 hex digits, which are the 32 bytes of the key, with or without a
  // prefix.
  const client = new TronWeb({ fullHost: `${world.url}/tron`, privateKey: privateKey.slice(-64) });
  const send = async (transaction: object) => {
    const signed = await client.trx.sign(transaction as never);
    const hex = toSignedHex(signed as never);
    return client.trx.broadcastHex(hex);
  };
  return {
    client,
    address: address.base58,
    send,
    dollars: () => client.contract(ABI, dollar).balanceOf(address.base58).call(),
  };
}

it('moves coins, and refuses a repeated transaction', async () => {
  const [from, to] = [await openAccount(), utils.accounts.generateAccount().address.base58];
  // Amounts are in millionths of a coin, so this sends 5 coins. The sender ends with 2,000,000,000
  // - 5,000,000 - 1,000,000 - 100,000 = 1,993,900,000.
  const transaction = await from.client.transactionBuilder.sendTrx(to, 5_000_000, from.address);
  expect(await from.send(transaction)).toMatchObject({ result: true, txid: transaction.txID });
  expect(await from.send(transaction)).toMatchObject({ result: false, code: 'DUP_TRANSACTION_ERROR' });
  await expect.poll(() => from.client.trx.getUnconfirmedBalance(to)).toBe(5_000_000);
  // Creating the recipient's account costs one coin, and its bandwidth a tenth of one.
  expect(await from.client.trx.getUnconfirmedBalance(from.address)).toBe(1_993_900_000);
});

// Each case spoils one property of a transfer that would otherwise pass, so the code shows which
// check refused it. The amount of 3,000 coins exceeds the 2,000 that openAccount funds.
it.each([
  ['another signer', 'SIGERROR', { signer: 'another' }],
  ['more than there is', 'CONTRACT_VALIDATE_ERROR', { amount: 3_000_000_000 }],
  ['a block that never was', 'TAPOS_ERROR', { raw: { ref_block_hash: '0'.repeat(16) } }],
  ['a time gone by', 'TRANSACTION_EXPIRATION_ERROR', { raw: { expiration: 1_700_000_000_000 } }],
])('refuses %s', async (_what, code, wish: { signer?: string; amount?: number; raw?: object }) => {
  const [from, other] = [await openAccount(), await openAccount()];
  const built = await from.client.transactionBuilder.sendTrx(other.address, wish.amount ?? 1, from.address);
  // Changing the raw data makes the id and the hex stale. Both are computed again from the
  // protobuf message before signing, or the signature would cover the old content.
  Object.assign(built.raw_data, wish.raw);
  const message = utils.transaction.txJsonToPb(built);
  // The library returns the id with a leading 0x, which the transaction's own field does not have.
  built.txID = utils.transaction.txPbToTxID(message).slice(2);
  built.raw_data_hex = utils.transaction.txPbToRawDataHex(message);
  const key = (wish.signer ? other : from).client.defaultPrivateKey as string;
  // Signs with the low-level function, because the client's own `sign` rejects a key that does not
  // belong to the sender, and the case of another signer would never reach the network.
  const signed = utils.crypto.signTransaction(key, built);
  expect(await from.client.trx.broadcastHex(toSignedHex(signed))).toMatchObject({ result: false, code });
});

it('moves tokens, and charges the fee even when the energy runs out', async () => {
  const [from, to] = [await openAccount(), await openAccount()];
  const send = async (feeLimit: number) => {
    const parameters = [
      { type: 'address', value: to.address },
      { type: 'uint256', value: 7_000_000 },
    ];
    const { transaction } = await from.client.transactionBuilder.triggerSmartContract(
      dollar,
      'transfer(address,uint256)',
      { feeLimit, txLocal: true },
      parameters,
      from.address,
    );
    // The id comes back for the starved transfer too: running out of energy shows only in the
    // transaction info, not in the broadcast.
    return (await from.send(transaction)).txid;
  };
  const info = (id: string) => from.client.trx.getUnconfirmedTransactionInfo(id);
  const starved = await send(1_000_000);
  // The whole fee limit is charged although no tokens move. The recipient still has the
  // 500,000,000 units it began with, and only the second transfer raises that to 507,000,000.
  await expect.poll(() => info(starved)).toMatchObject({ fee: 1_000_000, receipt: { result: 'OUT_OF_ENERGY' } });
  expect(await to.dollars()).toBe(500_000_000n);
  const paid = await send(20_000_000);
  // The first transfer has used the daily free bandwidth.
  await expect.poll(() => info(paid)).toMatchObject({ fee: 6_428_500 + 345_000 });
  expect(await to.dollars()).toBe(507_000_000n);
});

const ABI = [
  {
    type: 'function',
    name: 'balanceOf',
    stateMutability: 'view',
    inputs: [{ name: 'owner', type: 'address' }],
    outputs: [{ name: '', type: 'uint256' }],
  },
] as const;

/**
 * Writes the protobuf form by hand: tag 0a for the raw data, tag 12 for the signature, each
 * followed by its length and bytes. Only the first signature is included.
 */
function toSignedHex({
  raw_data_hex: raw,
  signature: [signature = ''],
}: {
  raw_data_hex: string;
  signature: string[];
}) {
  const member = (field: string, hex: string) => {
    const size = hex.length / 2;
    // Lengths are varints with seven bits per byte, lowest first, and the high bit marks that
    // another byte follows. A size of 300 gives 172 and 2, so ac02. Two bytes reach up to 16,383.
    const length = size < 128 ? [size] : [(size & 127) | 128, size >> 7];
    return `${field}${Buffer.from(length).toString('hex')}${hex}`;
  };
  return `${member('0a', raw)}${member('12', signature)}`;
}
