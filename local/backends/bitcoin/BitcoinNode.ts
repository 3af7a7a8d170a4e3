import { secp256k1 } from '@noble/curves/secp256k1';
import { address as addresses, payments, script as scripts, Transaction } from 'bitcoinjs-lib';

type Output = { value: bigint; script: Uint8Array };
type Entry = {
  transaction: Transaction;
  /** The outputs that the inputs spend; empty for minted money. */
  spent: Output[];
  fee: bigint;
  block?: { height: number; time: number };
};

/** Thrown when the node refuses a transaction. */
export class BitcoinRefusal extends Error {
  override readonly name = 'BitcoinRefusal';
}

/** The smallest standard output value, by the length of the output's script. */
const DUST = new Map([
  [22, 294n],
  [23, 540n],
  [25, 546n],
  [34, 330n],
]);
const OP_RETURN = 0x6a;

/** The network's unspent outputs, its blocks and its mempool. */
export class BitcoinNode {
  readonly #now: () => number;
  readonly entries = new Map<string, Entry>();
  /** The id of the transaction that spent each output. */
  readonly spending = new Map<string, string>();
  height = 900_000;

  constructor(now: () => number) {
    this.#now = now;
  }

  /** Mines a block with all transactions of the mempool. */
  advance(): void {
    const waiting = [...this.entries.values()].filter(({ block }) => !block);
    if (waiting.length === 0) return;
    this.height += 1;
    for (const entry of waiting) entry.block = { height: this.height, time: Math.floor(this.#now() / 1000) };
  }

  /** Creates money in a block of its own. Such a transaction can have any version, and inputs without a signature. */
  mint(address: string, value: bigint): void {
    const transaction = new Transaction();
    transaction.version = 4;
    this.height += 1;
    transaction.addInput(
      new Uint8Array(32),
      0xffffffff,
      0xffffffff,
      scripts.compile([scripts.number.encode(this.height)]),
    );
    transaction.addInput(new Uint8Array(32).fill(1), 0);
    transaction.setWitness(0, [new Uint8Array(32)]);
    transaction.addOutput(addresses.toOutputScript(address), value);
    const block = { height: this.height, time: Math.floor(this.#now() / 1000) };
    this.entries.set(transaction.getId(), { transaction, spent: [], fee: 0n, block });
  }

  submit(hex: string): string {
    const transaction = readTransaction(hex);
    const id = transaction.getId();
    if (this.entries.has(id)) throw new BitcoinRefusal('txn-already-known');
    const spent = transaction.ins.map(({ hash, index }) => {
      const name = `${toId(hash)}:${index}`;
      const output = this.entries.get(toId(hash))?.transaction.outs[index];
      if (!output || this.spending.has(name)) throw new BitcoinRefusal('bad-txns-inputs-missingorspent');
      return output;
    });
    const names = transaction.ins.map(({ hash, index }) => `${toId(hash)}:${index}`);
    if (new Set(names).size < names.length) throw new BitcoinRefusal('bad-txns-inputs-duplicate');
    for (const index of spent.keys()) checkSignature(transaction, index, spent[index]!);
    for (const { script, value } of transaction.outs) {
      if (script[0] !== OP_RETURN && value < (DUST.get(script.length) ?? 546n)) throw new BitcoinRefusal('dust');
    }
    const sum = (outputs: Output[]) => outputs.reduce((total, { value }) => total + value, 0n);
    const fee = sum(spent) - sum(transaction.outs);
    if (fee < 0n) throw new BitcoinRefusal('bad-txns-in-belowout');
    if (fee < BigInt(transaction.virtualSize())) throw new BitcoinRefusal('min relay fee not met');
    for (const name of names) this.spending.set(name, id);
    this.entries.set(id, { transaction, spent, fee });
    return id;
  }
}

export const toId = (hash: Uint8Array) => Buffer.from(hash).reverse().toString('hex');

export function readAddress(script: Uint8Array): string | undefined {
  try {
    return addresses.fromOutputScript(script);
  } catch {
    return undefined;
  }
}

function readTransaction(hex: string): Transaction {
  try {
    return Transaction.fromHex(hex);
  } catch {
    throw new BitcoinRefusal('TX decode failed');
  }
}

/** Checks signatures of the wallet's output type; no other type can be spent here. */
function checkSignature(transaction: Transaction, index: number, { script, value }: Output): void {
  const [signature, publicKey] = transaction.ins[index]!.witness;
  const refuse = () => new BitcoinRefusal('mandatory-script-verify-flag-failed');
  if (!signature || !publicKey) throw refuse();
  const { output, hash } = payments.p2wpkh({ pubkey: publicKey });
  if (!output || Buffer.compare(output, script) !== 0) throw refuse();
  const { signature: compact, hashType } = scripts.signature.decode(signature);
  const scriptCode = payments.p2pkh({ hash }).output!;
  const digest = transaction.hashForWitnessV0(index, scriptCode, value, hashType);
  if (!secp256k1.verify(compact, digest, publicKey, { lowS: true })) throw refuse();
}
