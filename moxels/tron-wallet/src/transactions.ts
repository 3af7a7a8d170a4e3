import type { SignedTransaction } from '@nembra/chain-moxel';
import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils';
import { fromAddress, toAddress } from './addresses';
import { type Message, readBytes, readMessage, readNumber, writeFields, writeMessage } from './protobuf';

/** The field numbers of a transaction's raw data. */
const RAW = {
  blockBytes: 1,
  blockHash: 4,
  expiration: 8,
  memo: 10,
  contract: 11,
  timestamp: 14,
  feeLimit: 18,
} as const;
const KNOWN_RAW: readonly number[] = Object.values(RAW);

/** The contract types that the wallet builds. */
export const CONTRACT = {
  transfer: 1,
  vote: 4,
  claimRewards: 13,
  call: 31,
  stake: 54,
  unstake: 55,
  claim: 56,
} as const;
const TYPE_NAMES = {
  [CONTRACT.transfer]: 'TransferContract',
  [CONTRACT.vote]: 'VoteWitnessContract',
  [CONTRACT.claimRewards]: 'WithdrawBalanceContract',
  [CONTRACT.call]: 'TriggerSmartContract',
  [CONTRACT.stake]: 'FreezeBalanceV2Contract',
  [CONTRACT.unstake]: 'UnfreezeBalanceV2Contract',
  [CONTRACT.claim]: 'WithdrawExpireUnfreezeContract',
};

/** The resource that staked coins give in addition to their votes. */
export const RESOURCE = { bandwidth: 0n, energy: 1n } as const;
export type Resource = keyof typeof RESOURCE;

const SIGNATURE_BYTES = 65;
/** The network adds this to the size of a signed transaction. */
const RESULT_BYTES = 64;
/** Long enough for a slow connection, and short enough to know soon that the transaction was never accepted. */
const LIFE_MS = 120_000;

export type Block = { id: string; timestamp: number };
export type Transfer = { kind: typeof CONTRACT.transfer; owner: string; to: string; amount: bigint };
export type Call = {
  kind: typeof CONTRACT.call;
  owner: string;
  contract: string;
  coins: bigint;
  data: Uint8Array;
  feeLimit: bigint;
};

export function writeTransfer({ owner, to, amount }: Omit<Transfer, 'kind'>, block: Block): string {
  const value = writeMessage({ 1: fromAddress(owner), 2: fromAddress(to), 3: amount });
  return write(CONTRACT.transfer, value, block);
}

export function writeCall({ owner, contract, coins, data, feeLimit }: Omit<Call, 'kind'>, block: Block): string {
  const value = writeMessage({ 1: fromAddress(owner), 2: fromAddress(contract), 3: coins, 4: data });
  return write(CONTRACT.call, value, block, feeLimit);
}

/** Stakes coins, or starts to unstake them. */
export function writeStake(
  kind: typeof CONTRACT.stake | typeof CONTRACT.unstake,
  { owner, amount, resource }: { owner: string; amount: bigint; resource: Resource },
  block: Block,
): string {
  return write(kind, writeMessage({ 1: fromAddress(owner), 2: amount, 3: RESOURCE[resource] }), block);
}

export type Vote = { witness: string; count: bigint };

/** The votes replace all earlier votes of the owner. */
export function writeVotes({ owner, votes }: { owner: string; votes: readonly Vote[] }, block: Block): string {
  const written = votes.map(({ witness, count }) => writeMessage({ 1: fromAddress(witness), 2: count }));
  const fields = new Map([
    [1, [fromAddress(owner)]],
    [2, written],
  ]);
  return write(CONTRACT.vote, writeFields(fields), block);
}

/** Claims unstaked coins or rewards. */
export function writeClaim(
  kind: typeof CONTRACT.claim | typeof CONTRACT.claimRewards,
  owner: string,
  block: Block,
): string {
  return write(kind, writeMessage({ 1: fromAddress(owner) }), block);
}

function write(kind: keyof typeof TYPE_NAMES, value: Uint8Array, block: Block, feeLimit?: bigint): string {
  const parameter = writeMessage({
    1: utf8ToBytes(`type.googleapis.com/protocol.${TYPE_NAMES[kind]}`),
    2: value,
  });
  const contract = writeMessage({ 1: BigInt(kind), 2: parameter });
  return bytesToHex(writeMessage({ ...toLifetime(block), [RAW.contract]: contract, [RAW.feeLimit]: feeLimit }));
}

function toLifetime({ id, timestamp }: Block) {
  return {
    [RAW.blockBytes]: hexToBytes(id.slice(12, 16)),
    [RAW.blockHash]: hexToBytes(id.slice(16, 32)),
    // It counts from the newest block, since the phone's clock may be wrong.
    [RAW.expiration]: BigInt(timestamp + LIFE_MS),
    // The network does not check this time. It distinguishes equal payments, which would otherwise be one transaction.
    [RAW.timestamp]: BigInt(Date.now()),
  };
}

/** Renews a transaction for a later block. */
export function renewTransaction(unsigned: string, block: Block): string {
  const raw = readMessage(hexToBytes(unsigned));
  for (const [field, value] of Object.entries(toLifetime(block))) raw.set(Number(field), [value]);
  return bytesToHex(writeFields(raw));
}

/** Sets the highest cost of the transaction's energy. */
export function limitFee(unsigned: string, feeLimit: bigint): string {
  const raw = readMessage(hexToBytes(unsigned));
  raw.set(RAW.feeLimit, [feeLimit]);
  return bytesToHex(writeFields(raw));
}

export const readExpiration = (unsigned: string): number =>
  Number(readNumber(readMessage(hexToBytes(unsigned)), RAW.expiration));

/** The size of the transaction once it is signed. */
export function countBytes(unsigned: string): number {
  const raw = hexToBytes(unsigned);
  return wrap(raw, new Uint8Array(SIGNATURE_BYTES)).length + RESULT_BYTES;
}
/** The size of a signed transaction. */
export const countSignedBytes = (text: string): number => text.length / 2 + RESULT_BYTES;

const wrap = (raw: Uint8Array, signature: Uint8Array) => writeMessage({ 1: raw, 2: signature });

export function signTransaction(unsigned: string, privateKey: Uint8Array): SignedTransaction {
  const raw = hexToBytes(unsigned);
  const id = sha256(raw);
  const text = bytesToHex(wrap(raw, signHash(id, privateKey)));
  return { id: bytesToHex(id), text, validUntil: readExpiration(unsigned) };
}

/** The network's signature format: r, s, and the value for recovering the signer. */
export function signHash(hash: Uint8Array, privateKey: Uint8Array): Uint8Array {
  const signature = secp256k1.sign(hash, privateKey, { lowS: true });
  return concatBytes(signature.toCompactRawBytes(), Uint8Array.of(27 + signature.recovery));
}

/** The id of a signed transaction. */
export const getId = (text: string): string => bytesToHex(sha256(readBytes(readMessage(hexToBytes(text)), 1)));

const APPROVE = '095ea7b3';

const readSigned = (text: string) => readRawData(bytesToHex(readBytes(readMessage(hexToBytes(text)), 1)));

export const readFeeLimit = (text: string): bigint => readSigned(text).feeLimit;

/** Whether a signed transaction is a token approval. */
export function isPermission(text: string): boolean {
  const { contract, feeLimit } = readSigned(text);
  return contract.kind === CONTRACT.call && bytesToHex(readCall(contract, feeLimit).data).startsWith(APPROVE);
}

export const getSignature = (text: string): string => text.slice(-2 * SIGNATURE_BYTES);

export type Contract = { kind: number; value: Message };
export type ReadTransaction = {
  contract: Contract;
  memo: Uint8Array;
  feeLimit: bigint;
  /** Whether the transaction has fields that the wallet does not know. */
  hasMore: boolean;
};

/** Throws unless the network would read the data as exactly one contract. */
export function readRawData(unsigned: string): ReadTransaction {
  const raw = readMessage(hexToBytes(unsigned));
  const contract = readMessage(readBytes(raw, RAW.contract));
  const parameter = readMessage(readBytes(contract, 2));
  return {
    // The network uses only 32 bits of this number too.
    contract: {
      kind: Number(BigInt.asIntN(32, readNumber(contract, 1))),
      value: readMessage(readBytes(parameter, 2)),
    },
    memo: readBytes(raw, RAW.memo),
    feeLimit: readNumber(raw, RAW.feeLimit),
    hasMore: [...raw.keys()].some((field) => !KNOWN_RAW.includes(field)) || contract.size > 2,
  };
}

export const readTransfer = ({ value }: Contract): Transfer => ({
  kind: CONTRACT.transfer,
  owner: toAddress(readBytes(value, 1)),
  to: toAddress(readBytes(value, 2)),
  amount: readNumber(value, 3),
});

/** The amount of a contract that stakes or unstakes coins. */
export const readStakedAmount = ({ value }: Contract): bigint => readNumber(value, 2);

export const readCall = ({ value }: Contract, feeLimit: bigint): Call & { tokens: bigint } => ({
  kind: CONTRACT.call,
  owner: toAddress(readBytes(value, 1)),
  contract: toAddress(readBytes(value, 2)),
  coins: readNumber(value, 3),
  data: readBytes(value, 4),
  // An older type of token that the wallet does not show.
  tokens: readNumber(value, 5),
  feeLimit,
});
