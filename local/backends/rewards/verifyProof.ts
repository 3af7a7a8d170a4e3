/*
 * Proves that a caller controls a blockchain account and names that account in a uniform format.
 * The shape of the address selects the chain, and the chain selects the check. A Solana address is
 * itself the public key, so its check verifies directly; the Bitcoin and Tron checks recover a key
 * from the signature, derive an address and compare. An unknown shape gives 400, while a check
 * that fails or throws gives 401.
 */
import { ed25519 } from '@noble/curves/ed25519';
import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils';
import { base58, createBase58check } from '@scure/base';
import { getAddress, isAddress, keccak256, verifyMessage } from 'viem/utils';
import { RequestError } from '../../http';

/**
 * Holds no length byte, because the Bitcoin check adds it; TRON_PREFIX starts with its own leading
 * byte.
 */
const BITCOIN_PREFIX = 'Bitcoin Signed Message:\n';
const TRON_PREFIX = '\x19TRON Signed Message:\n';
const base58check = createBase58check(sha256);

/** Checks the signature of the programme's text and returns the account as a CAIP-10 id. */
export async function verifyProof(proof: { account: string; timestamp: number; signature: string }): Promise<string> {
  const { account, timestamp, signature } = proof;
  const text = `rewards,${account},${timestamp}`;
  const chain = findChain(account);
  const isTrue = await CHECKS[chain](text, signature as `0x${string}`, account).catch(() => false);
  if (!isTrue) throw new RequestError(401, 'The signature is not that of the account');
  return toAccountId(account);
}

/**
 * An EVM address gets its checksum spelling, so upper and lower case variants share one id. Other
 * addresses stay as given.
 */
export function toAccountId(address: string): string {
  const chain = findChain(address);
  return `${SCOPES[chain]}:${chain === 'evm' ? getAddress(address) : address}`;
}

const SCOPES = {
  evm: 'eip155:0',
  solana: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp',
  bitcoin: 'bip122:000000000019d6689c085ae165831e93',
  tron: 'tron:728126428',
} as const;
type Chain = keyof typeof SCOPES;
type Check = (text: string, signature: `0x${string}`, address: string) => Promise<boolean>;

const CHECKS: Record<Chain, Check> = {
  evm: (message, signature, address) => verifyMessage({ address: address as `0x${string}`, message, signature }),
  solana: async (text, signature, address) =>
    ed25519.verify(hexToBytes(signature.slice(2)), utf8ToBytes(text), base58.decode(address)),
  async bitcoin(text, signature, address) {
    const { NETWORK, p2wpkh } = await import('@scure/btc-signer');
    const [prefix, message] = [utf8ToBytes(BITCOIN_PREFIX), utf8ToBytes(text)];
    const body = concatBytes(Uint8Array.of(prefix.length), prefix, Uint8Array.of(message.length), message);
    const [kind, ...rest] = hexToBytes(signature.slice(2));
    // Header bytes come in groups of four, one for each address format, so only the remainder
    // matters: 39 gives 12 % 4 = 0, and 40 gives 1.
    const key = recover(sha256(sha256(body)), Uint8Array.from(rest), (kind! - 27) % 4, true);
    return p2wpkh(key, NETWORK).address === address;
  },
  async tron(text, signature, address) {
    const body = concatBytes(utf8ToBytes(`${TRON_PREFIX}${utf8ToBytes(text).length}`), utf8ToBytes(text));
    const bytes = hexToBytes(signature.slice(2));
    // Accepts a last byte of 0 or 1 as well as 27 or 28: both 28 % 27 and 1 % 27 give 1.
    const key = recover(hexToBytes(keccak256(body).slice(2)), bytes.slice(0, 64), bytes[64]! % 27, false);
    const hash = hexToBytes(keccak256(key.slice(1)).slice(2));
    return base58check.encode(concatBytes(Uint8Array.of(0x41), hash.slice(12))) === address;
  },
};

function recover(hash: Uint8Array, signature: Uint8Array, recovery: number, isCompressed: boolean): Uint8Array {
  const read = secp256k1.Signature.fromCompact(signature).addRecoveryBit(recovery);
  return read.recoverPublicKey(hash).toRawBytes(isCompressed);
}

/**
 * Tron has to be tested before Solana: its 34 base58 characters also fit the pattern for 32 to 44.
 */
function findChain(address: string): Chain {
  if (isAddress(address, { strict: false })) return 'evm';
  if (address.startsWith('bc1')) return 'bitcoin';
  if (/^T[1-9A-HJ-NP-Za-km-z]{33}$/.test(address)) return 'tron';
  if (/^[1-9A-HJ-NP-Za-km-z]{32,44}$/.test(address)) return 'solana';
  throw new RequestError(400, 'This kind of account takes no part');
}
