import { ed25519 } from '@noble/curves/ed25519';
import {
  type Address,
  address,
  getBase58Decoder,
  getCompiledTransactionMessageDecoder,
  getCompiledTransactionMessageEncoder,
  getTransactionDecoder,
  getTransactionEncoder,
  type SignatureBytes,
  type Transaction,
} from '@solana/kit';
import { CONFIRMED, type Rpc, type WithContext } from './rpc';
import {
  fromBase64,
  readAccounts,
  STAKE_PROGRAM,
  SYSTEM_PROGRAM,
  TOKEN_2022_PROGRAM,
  TOKEN_PROGRAM,
  toBase64,
} from './tokenAccounts';

/** Transactions are Base64, with a place for each signature. */
export const decodeTransaction = (text: string): Transaction => getTransactionDecoder().decode(fromBase64(text));
export const encodeTransaction = (transaction: Transaction) =>
  toBase64(new Uint8Array(getTransactionEncoder().encode(transaction)));
export const decodeMessage = ({ messageBytes }: Pick<Transaction, 'messageBytes'>) =>
  getCompiledTransactionMessageDecoder().decode(messageBytes);

export const getSigners = (transaction: Transaction) => Object.keys(transaction.signatures);
export const encodeBase58 = (bytes: Uint8Array) => getBase58Decoder().decode(bytes);

/** Adds the account's signature to the transaction. */
export function signTransaction(text: string, privateKey: Uint8Array): { text: string; id: string } {
  const transaction = decodeTransaction(text);
  const own = encodeBase58(ed25519.getPublicKey(privateKey));
  if (!Object.hasOwn(transaction.signatures, own)) throw new Error('This account is not asked to sign');
  const signature = ed25519.sign(Uint8Array.from(transaction.messageBytes), privateKey) as SignatureBytes;
  const signatures = { ...transaction.signatures, [address(own)]: signature };
  const first = (Object.values(signatures)[0] as SignatureBytes | null) ?? signature;
  return { text: encodeTransaction({ ...transaction, signatures }), id: encodeBase58(first) };
}

export type Lifetime = { blockhash: string; lastValidBlockHeight: number };

export const fetchLifetime = async (rpc: Rpc) =>
  (await rpc<WithContext<Lifetime>>('getLatestBlockhash', CONFIRMED)).value;

const ADVANCE_NONCE = 4;

type Step = { program: Address | undefined; accounts: (Address | undefined)[]; data: ArrayLike<number> };

/** The instructions of a transaction. The newest message version stores them in two lists. */
function listSteps(transaction: Transaction): Step[] {
  const message = decodeMessage(transaction);
  const find = (index: number) => message.staticAccounts[index];
  if ('instructionHeaders' in message) {
    return message.instructionHeaders.map(({ programAccountIndex }, position) => {
      const { instructionAccountIndices: accounts = [], instructionData: data = [] } =
        message.instructionPayloads[position] ?? {};
      return { program: find(programAccountIndex), accounts: accounts.map(find), data };
    });
  }
  return message.instructions.map(({ programAddressIndex, accountIndices = [], data = [] }) => ({
    program: find(programAddressIndex),
    accounts: accountIndices.map(find),
    data,
  }));
}

/** Whether the transaction never expires: it then begins by using a stored nonce. */
export function isLasting(transaction: Transaction): boolean {
  const [first] = listSteps(transaction);
  return first?.data[0] === ADVANCE_NONCE && first.program === SYSTEM_PROGRAM;
}

/** Whether the transaction's lifetime cannot be renewed: others sign it too, or it has a stored nonce. */
export const isFinished = (transaction: Transaction): boolean =>
  getSigners(transaction).length !== 1 || isLasting(transaction);

/** Renews the transaction's lifetime. A finished one stays unchanged. */
export function renewTransaction(text: string, { blockhash }: Lifetime): string {
  const transaction = decodeTransaction(text);
  if (isFinished(transaction)) return text;
  return encodeTransaction({ ...transaction, messageBytes: withBlockhash(transaction, blockhash) });
}

function withBlockhash(transaction: Transaction, blockhash: string): Transaction['messageBytes'] {
  const message = { ...decodeMessage(transaction), lifetimeToken: blockhash };
  return getCompiledTransactionMessageEncoder().encode(message as never) as Transaction['messageBytes'];
}

export async function fetchFee(rpc: Rpc, text: string): Promise<bigint> {
  const transaction = decodeTransaction(text);
  const ask = async (bytes: Transaction['messageBytes']) => {
    const message = toBase64(new Uint8Array(bytes));
    return (await rpc<WithContext<number | null>>('getFeeForMessage', message, CONFIRMED)).value;
  };
  // A node that no longer knows the blockhash returns no fee, even if the transaction has a priority fee.
  const fee =
    (await ask(transaction.messageBytes)) ??
    (await ask(withBlockhash(transaction, (await fetchLifetime(rpc)).blockhash)));
  return BigInt(fee ?? BASE_FEE * getSigners(transaction).length);
}

export const BASE_FEE = 5000;
const TABLE_HEADER = 56;

/** Every account that the transaction names, including those in lookup tables, and which of them it may change. */
export async function listAccounts(
  rpc: Rpc,
  transaction: Transaction,
): Promise<{ addresses: Address[]; writable: Set<string> }> {
  const message = decodeMessage(transaction);
  const { staticAccounts, header } = message;
  const { numSignerAccounts: signers, numReadonlySignerAccounts, numReadonlyNonSignerAccounts } = header;
  const writable = new Set<string>([
    ...staticAccounts.slice(0, signers - numReadonlySignerAccounts),
    ...staticAccounts.slice(signers, staticAccounts.length - numReadonlyNonSignerAccounts),
  ]);
  const lookups = ('addressTableLookups' in message && message.addressTableLookups) || [];
  const tables = await readAccounts(
    rpc,
    lookups.map(({ lookupTableAddress }) => lookupTableAddress),
  );
  const found = lookups.flatMap(({ writableIndexes, readonlyIndexes }, position) => {
    const table = tables[position];
    if (!table) throw new Error('The transaction names a table that does not exist');
    const bytes = fromBase64(table.data[0]);
    const read = (index: number) => {
      const start = TABLE_HEADER + 32 * index;
      if (bytes.length < start + 32) throw new Error('The transaction names an account that is not in its table');
      return address(encodeBase58(bytes.slice(start, start + 32)));
    };
    const changeable = writableIndexes.map(read);
    for (const one of changeable) writable.add(one);
    return [...changeable, ...readonlyIndexes.map(read)];
  });
  return { addresses: [...staticAccounts, ...found], writable };
}

/** Programs whose instructions do exactly what they say, also outside of a simulation. */
const KNOWN_PROGRAMS: readonly string[] = [
  SYSTEM_PROGRAM,
  STAKE_PROGRAM,
  TOKEN_PROGRAM,
  TOKEN_2022_PROGRAM,
  'ATokenGPvbdGVxr1b2hvZbsiqW5xWH25efTNsLJA8knL',
  'ComputeBudget111111111111111111111111111111',
  'MemoSq4gqABAXKb96qnH8TysNcWxMyWCqXgDLGmfcHr',
  'Memo1UhkJRfHyvLMcVucJwxXeuD728EqVDDwQDxFMNo',
];

/** Whether the transaction passes the account's signature to an unknown program, which may use it for anything. */
export function lendsSignature(transaction: Transaction, own: string): boolean {
  return listSteps(transaction).some(
    ({ program, accounts }) => !KNOWN_PROGRAMS.includes(program ?? '') && accounts.some((account) => account === own),
  );
}
