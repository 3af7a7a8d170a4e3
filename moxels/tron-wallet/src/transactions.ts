import type { SignedTransaction } from '@nembra/chain-moxel';
import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils';
import { fromAddress, toAddress } from './addresses';
import { type Message, readBytes, readMessage, readNumber, writeFields, writeMessage } from './protobuf';

/** Fields of a transaction's raw data. */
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

/** The kinds of contracts that the wallet builds. */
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

/** What staked coins give beside their votes. */
export const RESOURCE = { bandwidth: 0n, energy: 1n } as const;
export type Resource = keyof typeof RESOURCE;

const SIGNATURE_BYTES = 65;
/** What the network counts beside the bytes of a signed transaction. */
const RESULT_BYTES = 64;
/** Long enough for a slow line, and short enough to know soon that it never got there. */
const LIFE_MS = 120_000;

export type Block = { id: string; number: number; timestamp: number };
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

/** Binds coins, or begins to set them free. */
export function writeStake(
  kind: typeof CONTRACT.stake | typeof CONTRACT.unstake,
  { owner, amount, resource }: { owner: string; amount: bigint; resource: Resource },
  block: Block,
): string {
  return write(kind, writeMessage({ 1: fromAddress(owner), 2: amount, 3: RESOURCE[resource] }), block);
}

export type Vote = { witness: string; count: bigint };

/** These take the place of all votes that the owner gave before. */
export function writeVotes({ owner, votes }: { owner: string; votes: readonly Vote[] }, block: Block): string {
  const written = votes.map(({ witness, count }) => writeMessage({ 1: fromAddress(witness), 2: count }));
  const fields = new Map([
    [1, [fromAddress(owner)]],
    [2, written],
  ]);
  return write(CONTRACT.vote, writeFields(fields), block);
}

/** Takes what is free, or what the votes have earned. */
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

function toLifetime({ id, timestamp }: Block, turn = 0) {
  // The network counts from its newest block; the phone's clock may be wrong.
  return {
    [RAW.blockBytes]: hexToBytes(id.slice(12, 16)),
    [RAW.blockHash]: hexToBytes(id.slice(16, 32)),
    [RAW.expiration]: BigInt(timestamp + LIFE_MS),
    [RAW.timestamp]: BigInt(timestamp + turn),
  };
}

/**
 * The same transaction, to be sent after another block. Two phones with one phrase that pay the same after one block write
 * one transaction, which the network takes once. `turn` tells apart what one phone itself sends after a block.
 */
export function renewTransaction(unsigned: string, block: Block, turn = 0): string {
  const raw = readMessage(hexToBytes(unsigned));
  for (const [field, value] of Object.entries(toLifetime(block, turn))) raw.set(Number(field), [value]);
  return bytesToHex(writeFields(raw));
}

/** The same transaction, which may take no more energy than this costs. */
export function limitFee(unsigned: string, feeLimit: bigint): string {
  const raw = readMessage(hexToBytes(unsigned));
  raw.set(RAW.feeLimit, [feeLimit]);
  return bytesToHex(writeFields(raw));
}

export const readExpiration = (unsigned: string): number =>
  Number(readNumber(readMessage(hexToBytes(unsigned)), RAW.expiration));

/** What a transaction weighs once it is signed. */
export function countBytes(unsigned: string): number {
  const raw = hexToBytes(unsigned);
  return wrap(raw, new Uint8Array(SIGNATURE_BYTES)).length + RESULT_BYTES;
}
/** The same for one that is signed already. */
export const countSignedBytes = (text: string): number => text.length / 2 + RESULT_BYTES;

const wrap = (raw: Uint8Array, signature: Uint8Array) => writeMessage({ 1: raw, 2: signature });

export function signTransaction(unsigned: string, privateKey: Uint8Array): SignedTransaction {
  const raw = hexToBytes(unsigned);
  const id = sha256(raw);
  const text = bytesToHex(wrap(raw, signHash(id, privateKey)));
  return { id: bytesToHex(id), text, validUntil: readExpiration(unsigned) };
}

/** In the network's form: r, s, and by what the signer is recovered. */
export function signHash(hash: Uint8Array, privateKey: Uint8Array): Uint8Array {
  const signature = secp256k1.sign(hash, privateKey, { lowS: true });
  return concatBytes(signature.toCompactRawBytes(), Uint8Array.of(27 + signature.recovery));
}

/** Of a signed transaction. */
export const getId = (text: string): string => bytesToHex(sha256(readBytes(readMessage(hexToBytes(text)), 1)));

const APPROVE = '095ea7b3';

const readSigned = (text: string) => readRawData(bytesToHex(readBytes(readMessage(hexToBytes(text)), 1)));

export const readFeeLimit = (text: string): bigint => readSigned(text).feeLimit;

/** Whether a signed transaction lets somebody take tokens. */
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
  /** It has parts that the wallet doesn't know. */
  hasMore: boolean;
};

/** Fails for what the network would not read as exactly one contract. */
export function readRawData(unsigned: string): ReadTransaction {
  const raw = readMessage(hexToBytes(unsigned));
  const contract = readMessage(readBytes(raw, RAW.contract));
  const parameter = readMessage(readBytes(contract, 2));
  return {
    // Of this number, too, the network keeps 32 bits.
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

/** Of a contract that binds coins or sets them free. */
export const readStakedAmount = ({ value }: Contract): bigint => readNumber(value, 2);

export const readCall = ({ value }: Contract, feeLimit: bigint): Call & { tokens: bigint } => ({
  kind: CONTRACT.call,
  owner: toAddress(readBytes(value, 1)),
  contract: toAddress(readBytes(value, 2)),
  coins: readNumber(value, 3),
  data: readBytes(value, 4),
  // An older kind of token, which the wallet doesn't show.
  tokens: readNumber(value, 5),
  feeLimit,
});
