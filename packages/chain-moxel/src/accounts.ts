import type { KeyringAccount } from '@nembra/primitives';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils';
import { ask, getServices } from './ask';
import { changeState, readState } from './store';
import { say } from './texts';
import { type Chain, type ChainAccount, Refusal } from './types';

const MOST_ACCOUNTS_AT_ONCE = 100;
/** How many accounts of each phrase are searched for one that is missing in the state. */
const LONGEST_SEARCH = 50;

type CreationOptions = {
  type: string;
  entropySource: string;
  groupIndex?: number;
  range?: { from: number; to: number };
};

export async function createAccounts(chain: Chain, options: CreationOptions): Promise<ChainAccount[]> {
  const { type, entropySource, groupIndex = -1, range = { from: groupIndex, to: groupIndex } } = options;
  const count = range.to - range.from + 1;
  if (!(type.startsWith('bip44:') && type !== 'bip44:derive-path' && range.from >= 0 && count >= 1)) {
    throw new Error('This Moxel creates accounts from a recovery phrase only');
  }
  if (count > MOST_ACCOUNTS_AT_ONCE) throw new Error('Too many accounts at once');
  const groups = Array.from({ length: count }, (_, index) => range.from + index);
  const accounts = await Promise.all(groups.map((index) => deriveAccount(chain, entropySource, index)));
  if (type === 'bip44:discover' && !(await chain.isUsed(accounts[0]!.address))) return [];
  const { accounts: stored } = await readState();
  // A recovery phrase gets a new id each time it is imported.
  if (accounts.some((account) => stored[account.id]?.entropySource !== entropySource)) {
    await changeState((state) => {
      for (const account of accounts) state.accounts[account.id] = account;
    });
  }
  return accounts;
}

/** The account for one request. It can sign only until the wallet is locked. */
export async function getAccount(chain: Chain, id: string): Promise<ChainAccount> {
  const { lockCount } = await getServices();
  return { ...(await findAccount(chain, id)), lockCount };
}

/** Finds an account that the wallet knows, even if this Moxel's state was lost. */
async function findAccount(chain: Chain, id: string): Promise<ChainAccount> {
  const { accounts } = await readState();
  return Object.hasOwn(accounts, id) ? accounts[id]! : searchAccount(chain, id, await listSources());
}

const listSources = () => ask<{ id: string }[]>('moxel_listEntropySources');

async function searchAccount(chain: Chain, id: string, sources: { id: string }[]): Promise<ChainAccount> {
  for (let groupIndex = 0; groupIndex < LONGEST_SEARCH; groupIndex += 1) {
    for (const source of sources) {
      const account = await deriveAccount(chain, source.id, groupIndex);
      if (account.id !== id) continue;
      await changeState((state) => {
        state.accounts[id] = account;
      });
      return account;
    }
  }
  throw new Error(`Account '${id}' not found`);
}

export function toKeyringAccount(chain: Chain, account: ChainAccount): KeyringAccount {
  const { id, address, entropySource, groupIndex } = account;
  const derivationPath = chain.getPath(groupIndex).join('/');
  return {
    id,
    type: chain.accountType,
    address,
    scopes: [chain.scope],
    methods: Object.keys(chain.siteMethods),
    options: {
      entropySource,
      derivationPath,
      index: groupIndex,
      entropy: { type: 'mnemonic', id: entropySource, derivationPath, groupIndex },
    },
  };
}

/**
 * Calls `use` with the account's private key. Throws if the wallet was locked since the request began: an old approval
 * must not sign after the next unlock.
 */
export async function withKey<Result>(
  chain: Chain,
  { lockCount, ...account }: ChainAccount,
  use: (privateKey: Uint8Array) => Result | Promise<Result>,
): Promise<Result> {
  const sources = await listSources();
  // A phrase that was removed and imported again has a new id, which this Moxel may not know.
  const isThere = sources.some(({ id }) => id === account.entropySource);
  const { entropySource, groupIndex } = isThere ? account : await searchAccount(chain, account.id, sources);
  const node = await ask<{ privateKey: string }>('moxel_getBip32Entropy', {
    path: chain.getPath(groupIndex),
    curve: chain.curve,
    source: entropySource,
  });
  const key = hexToBytes(node.privateKey.slice(2));
  try {
    if ((await getServices()).lockCount !== lockCount) throw new Refusal('unavailable', say('locked'));
    return await use(key);
  } finally {
    key.fill(0);
  }
}

async function deriveAccount(chain: Chain, entropySource: string, groupIndex: number): Promise<ChainAccount> {
  const publicKey = await ask<string>('moxel_getBip32PublicKey', {
    path: chain.getPath(groupIndex),
    curve: chain.curve,
    source: entropySource,
  });
  const address = chain.toAddress(hexToBytes(publicKey.slice(2)));
  return { id: toAccountId(`${chain.scope}:${address}`), address, entropySource, groupIndex };
}

/** The id is derived from the address, so it is always the same. */
function toAccountId(account: string): string {
  const bytes = sha256(utf8ToBytes(account)).slice(0, 16);
  bytes[6] = (bytes[6]! & 0x0f) | 0x80;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  return bytesToHex(bytes).replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}
