/*
 * Derives the address of an owner's Safe wallet and prepares what the owner signs for it: the
 * deployment, transactions and fee permits. A transaction is hashed together with the wallet's
 * nonce, sealed with the wallet's domain, signed as a personal message and encoded as a call of
 * `execTransaction`. A permit is sealed and signed in the same way, after its hash was wrapped in
 * a Safe message. Nothing is sent from here; the chain is only read, for the nonce and for the
 * time of the newest block.
 */
import { type Hex, PERMIT2_ADDRESS } from '@nembra/primitives';
import {
  concat,
  encodeAbiParameters,
  encodeFunctionData,
  encodePacked,
  getContractAddress,
  hashTypedData,
  keccak256,
  parseAbi,
  size,
  zeroAddress,
} from 'viem';
import { ensureError } from '../errors';
import type { PredictSigner, PredictTypedData } from '../types/signer';
import { callPolygon, parseNumericRpcResult, readNewestBlock, toDollars } from './chain';
import { MATIC_CONTRACTS_V2, POLYGON_CHAIN_ID_HEX, POLYGON_MAINNET_CHAIN_ID } from './contracts';
import { getPolymarketPlatform, getReportTags } from './platform';
import { readSignature, signTypedData } from './signing';

export const SAFE_FACTORY_NAME = 'Polymarket Contract Proxy Factory';
export const SAFE_FACTORY_ADDRESS = '0xaacFeEa03eb1561C4e67d661e40682Bd20E3541b';
export const SAFE_MULTISEND_ADDRESS = '0xA238CBeb142c10Ef7Ad8442C6D1f9E89e07e7761';
/**
 * Each of these EIP-712 type hashes is the first word of the structure it belongs to. The contract
 * computes the same hashes again, so a changed value makes the signatures invalid.
 */
const DOMAIN_SEPARATOR_TYPEHASH = '0x47e79534a245952e8b16893a336b85a3d9ea9fa8c573f3d803afb92a79469218';
const SAFE_TX_TYPEHASH = '0xbb8310d486368db6bd6f849402fdd73ad53d316b5a4b2644ad6efe0f941286d8';
const SAFE_MSG_TYPEHASH = '0x60b3cbf8b4a223d68d641b3b6ddf9a298e7f33710cf3d3a9d1146b5a6150fbca';
/** The hash of the code with which the factory creates a wallet, including the master copy's address. */
const PROXY_INIT_CODE_HASH = '0x2bce2127ff07fb632d16c8347c4ebf501f4841168bed00d9e6ef715ddb6fcecf';

const PERMIT_LIFE_S = 3_600;
/** In the token's smallest unit: a hundred billion dollars. */
const LARGEST_TRANSFER = 10n ** 17n;

/**
 * The numbers are signed and encoded as they stand. A delegate call runs the target's code as the
 * wallet itself, with its storage and its balance.
 */
export enum OperationType {
  Call = 0,
  DelegateCall = 1,
}

/** `value` is in wei. */
export type SafeTransaction = { to: Hex; value: bigint | string; data: Hex; operation: OperationType };

/**
 * Whole numbers are decimal text here, because JSON cannot carry a bigint.
 */
export type Permit2FeeAuthorization = {
  type: 'safe-permit2';
  authorization: {
    permit: { permitted: { token: Hex; amount: string }; nonce: string; deadline: string };
    spender: Hex;
    signature: Hex;
  };
};

const SAFE_ABI = parseAbi([
  'function nonce() view returns (uint256)',
  'function execTransaction(address to, uint256 value, bytes data, uint8 operation, uint256 safeTxGas, uint256 baseGas, uint256 gasPrice, address gasToken, address refundReceiver, bytes signatures) payable returns (bool success)',
]);
const MULTISEND_ABI = parseAbi(['function multiSend(bytes transactions) payable']);
const FACTORY_ABI = parseAbi([
  'struct Sig { uint8 v; bytes32 r; bytes32 s; }',
  'function createProxy(address paymentToken, uint256 payment, address paymentReceiver, Sig createSig)',
]);

/** The address of the owner's Safe wallet, deployed or not. */
export function computeProxyAddress(owner: Hex): Hex {
  // The address is hashed as a full word of 32 bytes, not as 20 packed bytes; packing it would
  // lead to another wallet. Lower case makes the capitals of the given address irrelevant.
  const salt = keccak256(encodeAbiParameters([{ type: 'address' }], [owner.toLowerCase() as Hex]));
  return getContractAddress({
    opcode: 'CREATE2',
    from: SAFE_FACTORY_ADDRESS,
    salt,
    bytecodeHash: PROXY_INIT_CODE_HASH,
  });
}

export async function getNonce({ safeAddress }: { safeAddress: Hex }): Promise<bigint> {
  const answer = await callPolygon(safeAddress, encodeFunctionData({ abi: SAFE_ABI, functionName: 'nonce' }));
  // The wallet is not deployed yet.
  return answer === '0x' ? 0n : parseNumericRpcResult(answer);
}

export type SafeTransactionToHash = {
  safeAddress: Hex;
  to: Hex;
  value: bigint;
  data: Hex;
  operation: OperationType;
  safeTxGas?: bigint;
  baseGas?: bigint;
  gasPrice?: bigint;
  gasToken?: Hex;
  refundReceiver?: Hex;
  nonce: bigint;
};

/**
 * Fields that are left out count as zero. Whoever sends the transaction has to pass the same
 * values to the contract, as they are all part of the hash.
 */
export function getTransactionHash({
  safeAddress,
  to,
  value,
  data,
  operation,
  safeTxGas = 0n,
  baseGas = 0n,
  gasPrice = 0n,
  gasToken = zeroAddress,
  refundReceiver = zeroAddress,
  nonce,
}: SafeTransactionToHash): Hex {
  // The eleven types have to stay parallel to the eleven values below. `data` is present only as
  // its hash, which is how EIP-712 encodes bytes of any length.
  const types = ['bytes32', 'address', 'uint256', 'bytes32', 'uint8', 'uint256', 'uint256', 'uint256'];
  const content = encodeAbiParameters(
    [...types, 'address', 'address', 'uint256'].map((type) => ({ type })),
    [
      SAFE_TX_TYPEHASH,
      to,
      value,
      keccak256(data),
      operation,
      safeTxGas,
      baseGas,
      gasPrice,
      gasToken,
      refundReceiver,
      nonce,
    ],
  );
  return sealForSafe(safeAddress, keccak256(content));
}

/**
 * Gives the EIP-712 digest of a transaction or a message. The domain contains the chain and the
 * wallet's address, so a signature for one Safe is not valid for another one of the same owner.
 */
function sealForSafe(safeAddress: Hex, contentHash: Hex): Hex {
  const domain = keccak256(
    encodeAbiParameters(
      [{ type: 'bytes32' }, { type: 'uint256' }, { type: 'address' }],
      [DOMAIN_SEPARATOR_TYPEHASH, BigInt(POLYGON_MAINNET_CHAIN_ID), safeAddress],
    ),
  );
  return keccak256(concat(['0x1901', domain, contentHash]));
}

/** Marks the signature as one of the prefixed message, not of the hash itself. */
export async function signTransactionHash(
  signer: PredictSigner,
  hash: Hex,
): Promise<{ r: string; s: string; v: string }> {
  const signature = readSignature(await signer.signPersonalMessage({ data: hash, from: signer.address }));
  // The last byte tells how to recover the signer, and signers write it as 0 or 1, or as 27 or 28.
  // Safe expects 4 more than 27 or 28 for a prefixed message: a signature that ends in 1b, which
  // is 27, gets 31. Without this the contract would recover a wrong address from the hash.
  const last = Number(`0x${signature.slice(-2)}`);
  const v = { 0: 31, 1: 32, 27: 31, 28: 32 }[last];
  if (v === undefined) throw new Error('Invalid signature');
  // Takes 64 hex digits, which are 32 bytes: `r` begins after the '0x' at 2, and `s` at 66.
  const read = (start: number) => BigInt(`0x${signature.slice(start, start + 64)}`).toString();
  return { r: read(2), s: read(66), v: String(v) };
}

/**
 * Packs the parts without padding into 65 bytes: 32 for `r`, 32 for `s` and one for `v`.
 */
async function signForSafe(signer: PredictSigner, hash: Hex): Promise<Hex> {
  const { r, s, v } = await signTransactionHash(signer, hash);
  return abiEncodePacked([
    { type: 'uint256', value: r },
    { type: 'uint256', value: s },
    { type: 'uint8', value: v },
  ]);
}

/**
 * Encodes a call of the wallet with its owner's signature; anyone can send it. Prepare one at a time: each uses the
 * next nonce.
 */
export async function getSafeTransactionCallData({
  signer,
  safeAddress,
  txn,
}: {
  signer: PredictSigner;
  safeAddress: Hex;
  txn: SafeTransaction;
}): Promise<Hex> {
  const { to, data, operation } = txn;
  const value = BigInt(txn.value);
  // The nonce comes from the chain, which knows nothing of calls that are signed but not executed.
  // If it is 5, two calls prepared in a row both sign 5, and the second fails once the first has
  // run.
  const nonce = await getNonce({ safeAddress });
  const signature = await signForSafe(signer, getTransactionHash({ safeAddress, to, value, data, operation, nonce }));
  // The three zero amounts and two zero addresses repeat the defaults of `getTransactionHash`.
  // Changing them in one place only would make the contract compute another hash and reject the
  // signature.
  return encodeFunctionData({
    abi: SAFE_ABI,
    functionName: 'execTransaction',
    args: [to, value, data, operation, 0n, 0n, 0n, zeroAddress, zeroAddress, signature],
  });
}

/**
 * Packs each call as one byte for the operation, 20 for the address, 32 for the value, 32 for the
 * length of the data, and the data. There is no separator, so the contract finds the next call by
 * that length. A call with empty data takes 85 bytes.
 */
export function encodeMultisend(txns: readonly SafeTransaction[]): Hex {
  const packed = txns.map(({ operation, to, value, data }) =>
    encodePacked(
      ['uint8', 'address', 'uint256', 'uint256', 'bytes'],
      [operation, to, BigInt(value), BigInt(size(data)), data],
    ),
  );
  return encodeFunctionData({ abi: MULTISEND_ABI, functionName: 'multiSend', args: [concat(packed)] });
}

/** Joins several calls into one transaction, in their order. */
export function joinSafeTransactions(txns: readonly SafeTransaction[]): SafeTransaction {
  const [first] = txns;
  if (!first) throw new Error('A wallet needs something to do');
  // A single call stays as it is and keeps its own operation and value.
  if (txns.length === 1) return first;
  // As a delegate call, the multisend code runs as the wallet, so the inner calls come from the
  // wallet and not from the multisend contract. Their values are paid from its balance, hence the
  // outer value of 0.
  return { to: SAFE_MULTISEND_ADDRESS, value: '0', data: encodeMultisend(txns), operation: OperationType.DelegateCall };
}

/**
 * The zero payment that is signed here is repeated in `getDeployProxyWalletTransaction`; the two
 * have to change together.
 */
export function getDeployProxyWalletTypedData(): PredictTypedData {
  return {
    domain: { name: SAFE_FACTORY_NAME, chainId: POLYGON_CHAIN_ID_HEX, verifyingContract: SAFE_FACTORY_ADDRESS },
    types: {
      EIP712Domain: [
        { name: 'name', type: 'string' },
        { name: 'chainId', type: 'uint256' },
        { name: 'verifyingContract', type: 'address' },
      ],
      CreateProxy: [
        { name: 'paymentToken', type: 'address' },
        { name: 'payment', type: 'uint256' },
        { name: 'paymentReceiver', type: 'address' },
      ],
    },
    primaryType: 'CreateProxy',
    message: { paymentToken: zeroAddress, payment: '0', paymentReceiver: zeroAddress },
  };
}

export type CreateProxy = {
  paymentToken: Hex;
  payment: bigint | string;
  paymentReceiver: Hex;
  createSig: { v: number; r: Hex; s: Hex };
};

export const encodeCreateProxy = ({ paymentToken, payment, paymentReceiver, createSig }: CreateProxy): Hex =>
  encodeFunctionData({
    abi: FACTORY_ABI,
    functionName: 'createProxy',
    args: [paymentToken, BigInt(payment), paymentReceiver, createSig],
  });

export async function getDeployProxyWalletTransaction({ signer }: { signer: PredictSigner }) {
  try {
    const signature = await signTypedData(signer, getDeployProxyWalletTypedData());
    // A final byte of 0 or 1 becomes 27 or 28. Unlike in `signTransactionHash`, nothing more is
    // added, since typed data is signed without the prefix of a message.
    const last = Number(`0x${signature.slice(-2)}`);
    const createSig = {
      v: last < 27 ? last + 27 : last,
      r: signature.slice(0, 66) as Hex,
      s: `0x${signature.slice(66, 130)}` as Hex,
    };
    const data = encodeCreateProxy({
      paymentToken: zeroAddress,
      payment: 0n,
      paymentReceiver: zeroAddress,
      createSig,
    });
    return { params: { to: SAFE_FACTORY_ADDRESS as Hex, data }, type: 'contractInteraction' as const };
  } catch (error) {
    // The original error goes to the report; the caller gets a new one that carries only its
    // message.
    getPolymarketPlatform().reportError(ensureError(error), {
      tags: getReportTags(),
      context: { name: 'safeUtils', data: { method: 'getDeployProxyWalletTransaction' } },
    });
    const reason = error instanceof Error ? error.message : 'Unknown error';
    throw new Error(`Failed to generate deploy proxy wallet transaction: ${reason}`);
  }
}

/** Lets `spender` collect a fee from the wallet, once and within an hour. */
export async function createPermit2FeeAuthorization({
  safeAddress,
  signer,
  amount,
  spender,
  tokenAddress = MATIC_CONTRACTS_V2.collateral,
}: {
  safeAddress: Hex;
  signer: PredictSigner;
  amount: bigint;
  spender: Hex;
  tokenAddress?: Hex;
}): Promise<Permit2FeeAuthorization> {
  const nonce = drawPermitNonce();
  // Permit2 compares the deadline with the time of the block, so it is counted from the chain's
  // clock and not from the device's.
  const deadline = BigInt((await readNewestBlock()).timestamp + PERMIT_LIFE_S);
  const permitHash = hashTypedData({
    domain: { name: 'Permit2', chainId: POLYGON_MAINNET_CHAIN_ID, verifyingContract: PERMIT2_ADDRESS },
    types: {
      PermitTransferFrom: [
        { name: 'permitted', type: 'TokenPermissions' },
        { name: 'spender', type: 'address' },
        { name: 'nonce', type: 'uint256' },
        { name: 'deadline', type: 'uint256' },
      ],
      TokenPermissions: [
        { name: 'token', type: 'address' },
        { name: 'amount', type: 'uint256' },
      ],
    },
    primaryType: 'PermitTransferFrom',
    message: { permitted: { token: tokenAddress, amount }, spender, nonce, deadline },
  });
  // A contract has no key, so the owner signs for the wallet, and Permit2 asks the wallet whether
  // the signature is valid. The wallet checks it against a Safe message, which is why the permit's
  // hash is hashed again and sealed with the wallet's domain.
  const message = encodeAbiParameters(
    [{ type: 'bytes32' }, { type: 'bytes32' }],
    [SAFE_MSG_TYPEHASH, keccak256(permitHash)],
  );
  const signature = await signForSafe(signer, sealForSafe(safeAddress, keccak256(message)));
  const permitted = { token: tokenAddress, amount: String(amount) };
  const permit = { permitted, nonce: String(nonce), deadline: String(deadline) };
  return { type: 'safe-permit2', authorization: { permit, spender, signature } };
}

/** Permit2 accepts nonces in any order, each once. */
function drawPermitNonce(): bigint {
  // Joins eight random words of 32 bits into one number of 256 bits. Each step moves the sum up by
  // 32 bits and adds the next word: 1 followed by 2 gives 4294967298.
  return crypto.getRandomValues(new Uint32Array(8)).reduce((sum, word) => (sum << 32n) + BigInt(word), 0n);
}

/** The amount of an ERC-20 transfer, in the token's smallest unit. */
export function getSafeTransferAmountRaw(callData: string): bigint {
  if (!callData.startsWith('0xa9059cbb')) throw new Error('Not an ERC20 transfer call');
  if (callData.length < 138) {
    throw new Error(`Invalid calldata length: expected at least 138 characters, got ${callData.length}`);
  }
  // After '0x' and the 8 digits of the selector, the recipient fills 64 digits, so the amount lies
  // from 74 to 138. Anything behind it is ignored.
  const digits = callData.slice(74, 138);
  if (!/^[\da-f]{64}$/i.test(digits)) throw new Error('Invalid encoded amount in calldata');
  const amount = BigInt(`0x${digits}`);
  if (amount > LARGEST_TRANSFER) throw new Error(`Decoded token amount is invalid or too large: ${amount}`);
  return amount;
}

/** The amount of an ERC-20 transfer, in dollars. */
export const getSafeTransferAmount = (callData: string): number => toDollars(getSafeTransferAmountRaw(callData));

/**
 * Arrays may have one dimension only, and their entries need a fixed size: `bytes32[]` passes,
 * `string[]` and `uint[][]` do not.
 */
const PACKED_TYPES = /^(bytes\d*|string|address|u?int\d*|(u?int\d*|bytes\d+|address)\[\d*\])$/;

/**
 * Accepts whole numbers as decimal text too, which is how `signForSafe` passes them. A bare `uint`
 * or `int` gets its full width, so `uint[2]` becomes `uint256[2]` while `uint8` stays. An
 * unsupported type throws before anything is encoded.
 */
export function abiEncodePacked(values: readonly { type: string; value: unknown }[]): Hex {
  const unsupported = values.find(({ type }) => !PACKED_TYPES.test(type));
  if (unsupported) throw new Error(`unsupported type ${unsupported.type}`);
  const types = values.map(({ type }) => type.replace(/^(u?int)(?=$|\[)/, '$1256'));
  return encodePacked(
    types,
    values.map(({ value }, index) => (types[index]?.includes('int') ? toWhole(value) : value)),
  );
}

/**
 * Converts arrays entry by entry. BigInt throws on fractions and on text that is not a number.
 */
const toWhole = (value: unknown): unknown =>
  Array.isArray(value) ? value.map(toWhole) : BigInt(value as string | number | bigint);
