import type { SignedTransaction } from '@nembra/chain-moxel';
import { isStellarAddress, toStellarAddress } from '@nembra/primitives';
import { ed25519 } from '@noble/curves/ed25519';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils';
import { base32nopad, base64 } from '@scure/base';
import type { Token } from './assets';
import { XdrReader, XdrWriter } from './Xdr';

const ENVELOPE = 2;
const KEY = 0;
const KEY_WITH_ID = 0x100;
const NETWORK = sha256(utf8ToBytes('Public Global Stellar Network ; September 2015'));
export const LONGEST_MEMO = 28;
export const HIGHEST_MEMO = 2n ** 64n - 1n;
/** The network distinguishes numeric memos from texts, and so do exchanges that search for one. */
export type Memo = string | bigint;

const OPERATION = { createAccount: 0, payment: 1, swapForExact: 2, changeTrust: 6, swapExact: 13 } as const;
/** Operations that transfer control of the account or its whole balance. */
const TAKES_OVER = [5, 8];

/** Amounts are in the smallest unit; an undefined asset is the coin. */
export type Operation =
  | { type: 'createAccount'; to: string; amount: bigint }
  | { type: 'payment'; to: string; token?: Token; amount: bigint }
  | { type: 'changeTrust'; token?: Token; limit: bigint }
  | { type: 'swap'; to: string; sent: { token?: Token; amount: bigint }; received: { token?: Token; amount: bigint } };

type Draft = {
  source: string;
  sequence: bigint;
  fee: bigint;
  /** In seconds. */
  validUntil: number;
  memo?: Memo;
  operation: Exclude<Operation, { type: 'swap' }>;
};

/** An unsigned transaction in Base64. */
export function writeTransaction({ source, sequence, fee, validUntil, memo, operation }: Draft): string {
  const xdr = new XdrWriter().number(ENVELOPE);
  writeKey(xdr, source).number(Number(fee)).long(sequence);
  xdr.number(1).long(0n).long(BigInt(validUntil));
  if (typeof memo === 'bigint') xdr.number(2).long(memo);
  else if (memo) xdr.number(1).sized(utf8ToBytes(memo));
  else xdr.number(0);
  // A single operation, on behalf of the paying account.
  xdr.number(1).number(0);
  switch (operation.type) {
    case 'createAccount':
      writeKey(xdr.number(OPERATION.createAccount), operation.to).long(operation.amount);
      break;
    case 'payment':
      writeAsset(writeKey(xdr.number(OPERATION.payment), operation.to), operation.token).long(operation.amount);
      break;
    case 'changeTrust':
      writeAsset(xdr.number(OPERATION.changeTrust), operation.token).long(operation.limit);
  }
  // Two empty fields: for later extensions, and for the signatures.
  return base64.encode(xdr.number(0).number(0).finish());
}

export function signTransaction(unsigned: string, privateKey: Uint8Array): SignedTransaction {
  const bytes = base64.decode(unsigned);
  const { sequence, validUntil } = readTransaction(unsigned);
  // The last four bytes are the number of signatures, which is 0.
  const body = bytes.slice(0, -4);
  const hash = sha256(concatBytes(NETWORK, body));
  const hint = ed25519.getPublicKey(privateKey).slice(-4);
  const signature = new XdrWriter().number(1).bytes(hint).sized(ed25519.sign(hash, privateKey)).finish();
  const text = base64.encode(concatBytes(body, signature));
  return { id: bytesToHex(hash), text, validUntil, uses: [toUse(sequence)] };
}

/** The account whose sequence number a signed or unsigned transaction uses. */
export function readSource(text: string): string {
  const xdr = new XdrReader(base64.decode(text));
  xdr.number();
  return readAccount(xdr);
}

/** After the envelope's type, the account, the fee, the sequence number and the start of the validity. */
const PLACE_OF_CONDITIONS = 4 + 36 + 4 + 8;

/** Extends the validity of a transaction. One that never expires stays unchanged. */
export function renewTransaction(unsigned: string, validUntil: number): string {
  const bytes = base64.decode(unsigned);
  const view = new DataView(bytes.buffer, bytes.byteOffset);
  if (view.getInt32(PLACE_OF_CONDITIONS) !== 1) return unsigned;
  view.setBigUint64(PLACE_OF_CONDITIONS + 4 + 8, BigInt(validUntil));
  return base64.encode(bytes);
}

/** An account's transactions have sequence numbers, and each can be used once. */
export const toUse = (sequence: bigint): string => `number ${sequence}`;
export const readUse = (use: string): bigint => BigInt(use.slice('number '.length));

export type ReadTransaction = {
  source: string;
  sequence: bigint;
  fee: bigint;
  validUntil?: number;
  memo?: string;
  operations: (Operation & { source: string })[];
  /** Set when an operation could not be read; `takesOver` if it could take the whole account. */
  unread?: { takesOver: boolean };
};

/** Throws for data that are not an unsigned transaction of this network. */
export function readTransaction(text: string): ReadTransaction {
  const xdr = new XdrReader(base64.decode(text));
  if (xdr.number() !== ENVELOPE) throw new Error('This is no transaction that the wallet signs');
  const source = readAccount(xdr);
  const [fee, sequence] = [BigInt(xdr.number() >>> 0), xdr.long()];
  const conditions = xdr.number();
  if (conditions > 1) throw new Error('The transaction has unknown conditions');
  const [, maxTime] = conditions === 1 ? [xdr.long(), xdr.long()] : [0n, 0n];
  const read = { source, fee, sequence, ...(maxTime > 0n && { validUntil: Number(maxTime) }), memo: readMemo(xdr) };
  const operations: ReadTransaction['operations'] = [];
  for (let left = xdr.number(); left > 0; left -= 1) {
    const own = xdr.has() ? readAccount(xdr) : source;
    const type = xdr.number();
    const operation = readOperation(xdr, type);
    // The end of an unknown operation is unknown, so the rest cannot be read either.
    if (!operation) return { ...read, operations, unread: { takesOver: TAKES_OVER.includes(type) } };
    operations.push({ ...operation, source: own });
  }
  if (xdr.number() !== 0 || xdr.number() !== 0 || !xdr.isAtEnd)
    throw new Error('The transaction has more than it should');
  return { ...read, operations };
}

function readOperation(xdr: XdrReader, type: number): Operation | undefined {
  switch (type) {
    case OPERATION.createAccount:
      return { type: 'createAccount', to: readKey(xdr), amount: xdr.long() };
    case OPERATION.payment:
      return { type: 'payment', to: readAccount(xdr), token: readAsset(xdr), amount: xdr.long() };
    case OPERATION.changeTrust:
      return { type: 'changeTrust', token: readAsset(xdr), limit: xdr.long() };
    case OPERATION.swapForExact:
    case OPERATION.swapExact: {
      const sent = { token: readAsset(xdr), amount: xdr.long() };
      const to = readAccount(xdr);
      const received = { token: readAsset(xdr), amount: xdr.long() };
      for (let steps = xdr.number(); steps > 0; steps -= 1) readAsset(xdr);
      return { type: 'swap', to, sent, received };
    }
    default:
      return undefined;
  }
}

function writeKey(xdr: XdrWriter, address: string): XdrWriter {
  if (!isStellarAddress(address)) throw new Error('This is no address of Stellar');
  return xdr.number(KEY).bytes(base32nopad.decode(address).slice(1, 33));
}

function writeAsset(xdr: XdrWriter, token: Token | undefined): XdrWriter {
  if (!token) return xdr.number(0);
  const isShort = token.code.length <= 4;
  const code = new Uint8Array(isShort ? 4 : 12);
  code.set(utf8ToBytes(token.code));
  return writeKey(xdr.number(isShort ? 1 : 2).bytes(code), token.issuer);
}

function readKey(xdr: XdrReader): string {
  if (xdr.number() !== KEY) throw new Error('This kind of key is unknown');
  return toStellarAddress(xdr.bytes(32));
}

/**
 * Refuses an address with a customer number: the payment would go to that customer, but the wallet would not show the
 * number.
 */
function readAccount(xdr: XdrReader): string {
  const kind = xdr.number();
  if (kind === KEY_WITH_ID) throw new Error('Accounts with numbers are not supported');
  if (kind !== KEY) throw new Error('This kind of account is unknown');
  return toStellarAddress(xdr.bytes(32));
}

function readAsset(xdr: XdrReader): Token | undefined {
  const kind = xdr.number();
  if (kind === 0) return undefined;
  if (kind > 2 || kind < 0) throw new Error('This kind of asset is unknown');
  const code = new TextDecoder().decode(xdr.bytes(kind === 1 ? 4 : 12)).replace(/\0+$/, '');
  if (!/^[a-z\d]+$/i.test(code)) throw new Error('The asset has no proper code');
  return { code, issuer: readKey(xdr) };
}

function readMemo(xdr: XdrReader): string | undefined {
  switch (xdr.number()) {
    case 0:
      return undefined;
    case 1:
      return new TextDecoder().decode(xdr.sized(LONGEST_MEMO));
    case 2:
      return String(BigInt.asUintN(64, xdr.long()));
    case 3:
    case 4:
      return bytesToHex(xdr.bytes(32));
    default:
      throw new Error('This kind of memo is unknown');
  }
}
