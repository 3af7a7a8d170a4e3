import { Mutex } from '@nembra/controller-host';
import {
  isRejectedSession,
  VornApiError,
  type VornReferralProfile,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import { secureStorage } from '~/platform/secure-storage';
import { getVornApiBaseUrl } from './distribution';
import { refreshVornWalletSession } from './referrals';

/**
 * One item holds all wallets' sessions: the secure storage cannot list its keys, and erasing the wallet must remove all
 * of them.
 */
const STORAGE_KEY = 'vorn-sessions';
/** A token that expires sooner is renewed first, since it could expire during the request. */
const RENEWAL_MARGIN_MS = 30_000;

/** A wallet without a session is still registered, but has to sign in again. */
type Stored = { session?: VornWalletSession; profile: VornReferralProfile; issuedAt: number };
type StoredByKey = Record<string, Stored | undefined>;

const renewals = new Map<string, Promise<VornWalletSession>>();
const listeners = new Set<() => void>();
let erasures = 0;
const turns = new Mutex();

/** Stores a session, which makes the wallet count as registered. Check its binding first. */
export function storeVornSession(session: VornWalletSession, profile: VornReferralProfile): Promise<void> {
  const key = keyOf(session.wallet, session.chainId);
  return change((all) => ({ ...all, [key]: { session, profile, issuedAt: Date.now() } }));
}

export async function getStoredVornReferralProfile(
  wallet: string,
  chainId: number,
): Promise<VornReferralProfile | undefined> {
  return (await read(keyOf(wallet, chainId)))?.profile;
}

/** Whether the wallet can send requests to the back end without signing in first. */
export async function hasStoredVornSession(wallet: string, chainId: number): Promise<boolean> {
  return (await read(keyOf(wallet, chainId)))?.session !== undefined;
}

/** Removes a wallet that is no longer registered. */
export function forgetVornWallet(wallet: string, chainId: number): Promise<void> {
  return change(({ [keyOf(wallet, chainId)]: _forgotten, ...others }) => others);
}

/** Erases the tokens of all wallets except these. The others stay registered, and would have to sign in again. */
export function endOtherVornSessions(wallets: readonly string[]): Promise<void> {
  const kept = wallets.map((wallet) => wallet.toLowerCase());
  return change((all) => {
    const ended = Object.entries(all).flatMap(([key, stored]) =>
      stored?.session && !kept.some((wallet) => key.endsWith(` ${wallet}`))
        ? [[key, { profile: stored.profile, issuedAt: 0 }]]
        : [],
    );
    return ended.length > 0 ? { ...all, ...Object.fromEntries(ended) } : all;
  });
}

/**
 * Runs an operation with the wallet's session, which is renewed if necessary. Tries once more if the back end rejects
 * the token. Rejects with status 401 if the wallet has to sign in again.
 */
export async function withRestoredVornSession<Result>(
  wallet: string,
  chainId: number,
  operation: (session: VornWalletSession) => Promise<Result>,
): Promise<Result> {
  const key = keyOf(wallet, chainId);
  const { session: stored, issuedAt } = await requireStored(key);
  const isExpired = Date.now() >= issuedAt + stored.expiresIn * 1000 - RENEWAL_MARGIN_MS;
  const session = isExpired ? await renew(key, stored) : stored;
  try {
    return await operation(session);
  } catch (error) {
    if (!isRejectedSession(error)) throw error;
    return operation(await renew(key, session));
  }
}

export function clearVornSessions(): Promise<void> {
  erasures++;
  return inTurn(() => secureStorage.remove(STORAGE_KEY));
}

/** Returns a check that throws if the wallet was erased in the meantime. Use it after waiting for the back end. */
export function watchForErasure(): () => void {
  const before = erasures;
  return () => {
    if (erasures !== before) throw new VornApiError('The wallet was erased during the VORN sign-in');
  };
}

/** Calls the listener when a session is stored, renewed or removed. Returns a function that unsubscribes it. */
export function subscribeToVornSessions(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

// Share a renewal in progress: a refresh token works only once, and a second renewal would end the session.
function renew(key: string, spent: VornWalletSession): Promise<VornWalletSession> {
  const renewal = renewals.get(key) ?? renewStored(key, spent).finally(() => renewals.delete(key));
  renewals.set(key, renewal);
  return renewal;
}

async function renewStored(key: string, spent: VornWalletSession): Promise<VornWalletSession> {
  const { session: current, profile } = await requireStored(key);
  if (current.accessToken !== spent.accessToken) return current;
  // Replace the session only if it is unchanged: during the request, the wallet may have been erased or have signed in
  // again.
  const replaceBy = (next: Stored) =>
    change((all) => (all[key]?.session?.refreshToken === current.refreshToken ? { ...all, [key]: next } : all));
  try {
    const session = await refreshVornWalletSession(current);
    await replaceBy({ session, profile, issuedAt: Date.now() });
    return session;
  } catch (error) {
    if (isRejectedSession(error)) await replaceBy({ profile, issuedAt: 0 });
    throw error;
  }
}

async function requireStored(key: string): Promise<Required<Stored>> {
  const { session, ...stored } = (await read(key)) ?? {};
  if (!session) throw new VornApiError('VORN sign-in is required', undefined, 401);
  return { session, ...stored } as Required<Stored>;
}

async function read(key: string): Promise<Stored | undefined> {
  const stored = (await turns.run(readAll))[key];
  return stored?.profile && stored;
}

async function readAll(): Promise<StoredByKey> {
  const text = await secureStorage.read(STORAGE_KEY);
  try {
    return { ...JSON.parse(text ?? '{}') };
  } catch {
    // Ignore damaged data, since the user can sign in again. The parser's error must not be thrown: it would quote the
    // tokens.
    return {};
  }
}

function change(apply: (all: StoredByKey) => StoredByKey): Promise<void> {
  return inTurn(async () => {
    const all = await readAll();
    const changed = apply(all);
    if (changed !== all) await secureStorage.write(STORAGE_KEY, JSON.stringify(changed));
  });
}

async function inTurn(write: () => Promise<void>): Promise<void> {
  await turns.run(write);
  for (const listener of listeners) listener();
}

const keyOf = (wallet: string, chainId: number) => `${getVornApiBaseUrl()} ${chainId} ${wallet.toLowerCase()}`;
