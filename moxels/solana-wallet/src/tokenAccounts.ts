import { toBatches } from '@nembra/primitives';
import { address, getAddressDecoder, getU64Decoder } from '@solana/kit';
import { type AccountInfo, CONFIRMED, type Rpc, type WithContext } from './rpc';

export const SYSTEM_PROGRAM = '11111111111111111111111111111111';
export const STAKE_PROGRAM = 'Stake11111111111111111111111111111111111111';
export const TOKEN_PROGRAM = address('TokenkegQfeZyiNwAJbNbGKPFXCWuBvf9Ss623VQ5DA');
export const TOKEN_2022_PROGRAM = address('TokenzQdBNbLqP5VEhdkAS6EPFLC1PHnBqCXEpPxuEb');
export const WRAPPED_COIN = 'So11111111111111111111111111111111111111112';
/** The size of a token account. The newer token program appends data to it. */
export const TOKEN_ACCOUNT_SIZE = 165;
const MINT_SIZE = 82;
/** The position of the byte with which the newer program marks the type of an account. */
const KIND_AT = TOKEN_ACCOUNT_SIZE;
const KIND_TOKEN_ACCOUNT = 2;

/**
 * The newer program appends extensions to an account, each with a header of four bytes. Some depend on the mint's
 * extensions.
 */
const PART_HEAD = 4;
/** By the type of the mint's extension: the size of the extension that it requires in token accounts. */
const ASKED_PARTS: Readonly<Record<number, number>> = { 1: 8, 9: 0, 14: 1, 26: 0 };

/** The size of a new token account. */
export function getHolderSize(mint: AccountInfo): number {
  if (mint?.owner !== TOKEN_2022_PROGRAM) return TOKEN_ACCOUNT_SIZE;
  const bytes = fromBase64(mint.data[0]);
  const view = new DataView(bytes.buffer);
  // The immutable-owner extension is always added.
  let size = KIND_AT + 1 + PART_HEAD;
  for (let place = KIND_AT + 1; place + PART_HEAD <= bytes.length; ) {
    const asked = ASKED_PARTS[view.getUint16(place, true)];
    if (asked !== undefined) size += PART_HEAD + asked;
    place += PART_HEAD + view.getUint16(place + 2, true);
  }
  return size;
}

export type TokenAccount = {
  mint: string;
  owner: string;
  amount: bigint;
  /** Another address that may spend from the account. */
  delegate?: string;
  /** The amount that the delegate may still spend. */
  delegated: bigint;
  closeAuthority?: string;
};

export const fromBase64 = (text: string) => Uint8Array.from(atob(text), (sign) => sign.charCodeAt(0));
export const toBase64 = (bytes: Uint8Array) => btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));

const readAddress = (bytes: Uint8Array, offset: number): string => getAddressDecoder().decode(bytes, offset);
const readOptional = (bytes: Uint8Array, offset: number) =>
  bytes[offset] === 0 ? undefined : readAddress(bytes, offset + 4);

export const isTokenProgram = (owner: string) => owner === TOKEN_PROGRAM || owner === TOKEN_2022_PROGRAM;

/** Undefined for an account that is not a token account. */
export function readTokenAccount(info: AccountInfo): TokenAccount | undefined {
  if (!info || !isTokenProgram(info.owner)) return undefined;
  const bytes = fromBase64(info.data[0]);
  if (bytes.length < TOKEN_ACCOUNT_SIZE) return undefined;
  if (bytes.length > TOKEN_ACCOUNT_SIZE && bytes[KIND_AT] !== KIND_TOKEN_ACCOUNT) return undefined;
  return {
    mint: readAddress(bytes, 0),
    owner: readAddress(bytes, 32),
    amount: getU64Decoder().decode(bytes, 64),
    delegate: readOptional(bytes, 72),
    delegated: getU64Decoder().decode(bytes, 121),
    closeAuthority: readOptional(bytes, 129),
  };
}

export function readMint(info: AccountInfo): { decimals: number; supply: bigint; program: string } | undefined {
  if (!info || !isTokenProgram(info.owner)) return undefined;
  const bytes = fromBase64(info.data[0]);
  if (bytes.length < MINT_SIZE) return undefined;
  return { supply: getU64Decoder().decode(bytes, 36), decimals: bytes[44]!, program: info.owner };
}

/** All token accounts of an address. */
export async function findTokenAccounts(rpc: Rpc, owner: string): Promise<(TokenAccount & { address: string })[]> {
  const lists = await Promise.all(
    [TOKEN_PROGRAM, TOKEN_2022_PROGRAM].map((programId) =>
      rpc<WithContext<{ pubkey: string; account: AccountInfo }[]>>(
        'getTokenAccountsByOwner',
        owner,
        { programId },
        { ...CONFIRMED, encoding: 'base64' },
      ),
    ),
  );
  return lists.flatMap(({ value }) =>
    value.flatMap(({ pubkey, account }) => {
      const read = readTokenAccount(account);
      return read ? { ...read, address: pubkey } : [];
    }),
  );
}

/** Nodes refuse requests for more accounts. Unwanted tokens alone can exceed this number. */
const MOST_ACCOUNTS_IN_ONE = 100;

export async function readAccounts(rpc: Rpc, addresses: readonly string[]): Promise<AccountInfo[]> {
  const options = { ...CONFIRMED, encoding: 'base64' };
  const ask = (some: string[]) => rpc<WithContext<AccountInfo[]>>('getMultipleAccounts', some, options);
  const answers = await Promise.all(toBatches(addresses, MOST_ACCOUNTS_IN_ONE).map(ask));
  return answers.flatMap(({ value }) => value);
}
