/*
 * Keeps the accounts of a Ledger, reads their addresses and has the device sign for them. On the
 * Ledger Live path the device is asked for the address of every index; on another path one
 * extended key is read and the addresses are derived here. `addAccountAt` stores each address with
 * its full path in `accountDetails`, and signing starts from that path, not from the current
 * `hdPath`. Each signing method first checks that the device gives the same address at the path,
 * then sends the data through the bridge, and returns the signature only after recovering the
 * account's address from it.
 */
import { createKeyringStateError, ErrorCode } from '@nembra/hardware-wallet-sdk';
import {
  hashTypedMessage,
  type Keyring,
  KeyringTypes,
  type SignedTransaction,
  type TypedMessageToSign,
  type TypedMessageVersion,
  withDomainType,
} from '@nembra/keyring-controller';
import { type Hex, isHex, isSameHex, type Json } from '@nembra/primitives';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils';
import { HDKey } from '@scure/bip32';
import type { TransactionSerializable } from 'viem';
import { getAddress, hashAuthorization, hashMessage, keccak256, serializeTransaction } from 'viem/utils';
import { handleLedgerTransportError } from './errors';
import { getAccountPath, LEDGER_LIVE_PATH } from './paths';
import { parseRecoveryParameter, publicKeyToAddress, recoverSigner, toYParity } from './signatures';
import type { LedgerAccountDetail, LedgerBridge, LedgerPageEntry, LedgerSignature, LedgerTypedData } from './types';

/** The highest index up to which an account of an old record is searched. */
const MOST_SEARCHED = 1000;

type StoredKeyring = {
  hdPath?: string;
  accounts?: string[];
  deviceId?: string;
  accountDetails?: Record<string, LedgerAccountDetail>;
  implementFullBIP44?: boolean;
  /** Only in older records, which had no details. */
  accountIndexes?: Record<string, number>;
};

/**
 * A public key from which the addresses below its path are derived. The same device has other keys after its owner
 * enters a passphrase or another phrase, so every list and every new account first reads this key from the device.
 */
type ExtendedKey = { publicKey: string; chainCode: string; path: string; deviceId: string };

/** Accounts whose keys never leave a Ledger. A signature is accepted only if it belongs to the account. */
export class LedgerKeyring implements Keyring {
  static readonly type = KeyringTypes.ledger;
  readonly type = KeyringTypes.ledger;
  readonly bridge: LedgerBridge;
  readonly perPage = 5;

  deviceId = '';
  page = 0;
  /** The index at which `addAccounts` continues. */
  unlockedAccount = 0;
  accounts: string[] = [];
  /**
   * Looked up by checksummed address, so an address must pass through `checksum` first. Each entry
   * holds a full path, which lets the account sign after `hdPath` has changed.
   */
  accountDetails: Record<string, LedgerAccountDetail> = {};
  hdPath: string = LEDGER_LIVE_PATH;
  /**
   * Indices by checksummed address, noted while listing on a path other than Ledger Live's. They
   * count along the current `hdPath`, so `setHdPath` empties them.
   */
  paths: Record<string, number> = {};
  /** Part of the stored format. It stays false, since a full search would send every address to a block explorer. */
  implementFullBIP44 = false;
  #hdk: ExtendedKey | undefined;

  constructor({ bridge }: { bridge: LedgerBridge }) {
    if (!bridge) throw new Error('Bridge is a required dependency for the keyring');
    this.bridge = bridge;
  }

  /**
   * The extended key, `page`, `paths` and `unlockedAccount` are left out, so a keyring restored
   * from this starts locked and reads from the device again before it lists addresses.
   */
  async serialize(): Promise<Json> {
    const { hdPath, accounts, deviceId, accountDetails, implementFullBIP44 } = this;
    return { hdPath, accounts: [...accounts], deviceId, accountDetails: { ...accountDetails }, implementFullBIP44 };
  }

  async deserialize(data: unknown): Promise<void> {
    const stored = (data ?? {}) as StoredKeyring;
    // The order matters: `#migrate` builds paths from `hdPath`, and the accounts are then filtered
    // by the details.
    this.hdPath = stored.hdPath ?? LEDGER_LIVE_PATH;
    this.deviceId = stored.deviceId ?? '';
    this.accountDetails = { ...(stored.accountDetails ?? this.#migrate(stored)) };
    this.implementFullBIP44 = stored.implementFullBIP44 ?? false;
    // An account without details has no path to sign with, so it is dropped here instead of
    // failing at its first signature.
    this.accounts = (stored.accounts ?? []).filter((address) => Object.hasOwn(this.accountDetails, checksum(address)));
  }

  async getAccounts(): Promise<string[]> {
    return [...this.accounts];
  }

  isUnlocked(): boolean {
    // On the Ledger Live path this stays false while accounts are listed and added, since
    // `#getAddress` does not keep a key there.
    return this.#hdk !== undefined;
  }

  setDeviceId(deviceId: string): void {
    // The held key needs no reset: `unlock` compares its device id with this one and reads a new
    // key if they differ.
    this.deviceId = deviceId;
  }

  /** Sets the base path for listing and adding accounts. Existing accounts keep their own paths. */
  setHdPath(hdPath: string): void {
    if (hdPath === this.hdPath) return;
    this.hdPath = hdPath;
    this.page = 0;
    this.paths = {};
  }

  /**
   * Returns the address at the path. Without an argument, a held key can answer from memory; with
   * a path the device is asked in every case, which `unlockAccountByAddress` relies on. Passing
   * false for `updateHdk` leaves the held key alone, so checking one account does not replace the
   * key used for listing.
   */
  async unlock(hdPath?: string, updateHdk = true): Promise<Hex> {
    const path = hdPath ?? this.hdPath;
    const held = this.#hdk;
    // The key must be of the same path and device: otherwise the derived addresses would be of accounts that this
    // device cannot sign for.
    if (hdPath === undefined && held?.path === path && held.deviceId === this.deviceId) {
      return publicKeyToAddress(held.publicKey);
    }
    // Read before the wait, so the key is stored with the device id it was requested for, even if
    // `setDeviceId` runs in the meantime.
    const { deviceId } = this;
    const answer = await this.bridge
      .getPublicKey({ hdPath: path })
      .catch((error) => handleLedgerTransportError(error, 'Ledger: Unknown error while unlocking account'));
    const { publicKey, chainCode } = answer;
    // Without a chain code no child keys can be derived, so such an answer gives an address but is
    // not kept.
    if (updateHdk && chainCode) this.#hdk = { publicKey, chainCode, path, deviceId };
    return withPrefix(answer.address);
  }

  /**
   * Returns only the addresses that are new to the list. With `unlockedAccount` at 2 and a count
   * of 3, the indices are 2, 3 and 4. `unlockedAccount` is not moved here, so a caller sets it
   * before asking for later accounts.
   */
  async addAccounts(count: number): Promise<string[]> {
    const added: string[] = [];
    for (let index = this.unlockedAccount; index < this.unlockedAccount + count; index++) {
      const isKnown = new Set(this.accounts);
      const address = await this.addAccountAt(index);
      if (!isKnown.has(address)) added.push(address);
    }
    return added;
  }

  /** Returns the account's address, even if it was already added. */
  async addAccountAt(index: number): Promise<Hex> {
    const hdPath = getAccountPath(this.hdPath, index);
    this.#hdk = undefined;
    const address = checksum(await this.#getAddress(index));
    this.accountDetails = { ...this.accountDetails, [address]: { bip44: this.#isOnLivePath, hdPath } };
    if (!this.accounts.includes(address)) this.accounts = [...this.accounts, address];
    // The next call of `getNextPage` starts at the first page again.
    this.page = 0;
    return address;
  }

  removeAccount(address: string): void {
    // The comparison ignores letter case, while the details are removed by their checksummed key.
    // An unknown address throws before either is changed, so the list and the details stay in
    // step.
    const kept = this.accounts.filter((account) => account.toLowerCase() !== address.toLowerCase());
    if (kept.length === this.accounts.length) throw new Error(`Address ${address} not found in this keyring`);
    const { [checksum(address)]: _removed, ...accountDetails } = this.accountDetails;
    this.accounts = kept;
    this.accountDetails = accountDetails;
  }

  getFirstPage(): Promise<LedgerPageEntry[]> {
    this.page = 0;
    this.#hdk = undefined;
    return this.#getPage(1);
  }

  getNextPage(): Promise<LedgerPageEntry[]> {
    return this.#getPage(1);
  }

  getPreviousPage(): Promise<LedgerPageEntry[]> {
    return this.#getPage(-1);
  }

  /** Removes all data of the device, with its accounts. */
  forgetDevice(): void {
    this.deviceId = '';
    this.accounts = [];
    this.accountDetails = {};
    this.paths = {};
    this.page = 0;
    this.unlockedAccount = 0;
    this.#hdk = undefined;
  }

  wipe(): void {
    this.forgetDevice();
  }

  interrupt(): void {
    this.bridge.interrupt();
  }

  /** Returns the account's path after checking that the connected device has the account. */
  async unlockAccountByAddress(address: string): Promise<string> {
    const key = checksum(address);
    const detail = Object.hasOwn(this.accountDetails, key) ? this.accountDetails[key] : undefined;
    if (!detail) throw new Error(`Ledger: Account for address '${key}' not found`);
    const unlocked = await this.unlock(detail.hdPath, false);
    // The path alone proves nothing, as another device or passphrase has a different address at
    // the same path.
    if (unlocked.toLowerCase() !== key.toLowerCase()) {
      throw new Error(`Ledger: Account ${address} does not belong to the connected device`);
    }
    return detail.hdPath;
  }

  async signTransaction(address: string, transaction: TransactionSerializable): Promise<SignedTransaction> {
    // An old signature must not become part of the data that is signed.
    const { r: _r, s: _s, v: _v, yParity: _yParity, ...unsigned } = transaction as SignedTransaction;
    if (!unsigned.chainId) throw new Error('A transaction without a chain id would be valid on every chain');
    const message = serializeTransaction(unsigned as TransactionSerializable);
    const hdPath = await this.#findPath(address, 'Ledger: hdPath is empty while signing transaction');
    const signature = await this.bridge
      .deviceSignTransaction({ tx: message.slice(2), hdPath })
      .catch((error) => handleLedgerTransportError(error, 'Ledger: Unknown error while signing transaction'));
    // The device returns only one byte of v, which is too little for most chains. Only one parity recovers the
    // account's address.
    const hash = keccak256(message);
    // Tries both parities on the hash of the bytes that the device received. If parity 1 fits, the
    // result has `yParity` 1 and `v` 28. If neither fits, the signature is of another key or other
    // data.
    const yParity = [0, 1].find((parity) => isSame(recoverSigner(hash, signature, parity), address));
    if (yParity === undefined) throw new Error('Ledger: The transaction signature is not valid');
    const { r, s } = signature;
    return { ...unsigned, r: `0x${r}`, s: `0x${s}`, v: BigInt(27 + yParity), yParity } as SignedTransaction;
  }

  signMessage(address: string, data: string): Promise<string> {
    return this.signPersonalMessage(address, data);
  }

  async signPersonalMessage(address: string, data: string): Promise<string> {
    const unknown = 'Ledger: Unknown error while signing message';
    // Whole bytes in hex are signed as bytes, anything else as text. `0xab` is one byte, but
    // `0xabc` has an odd number of digits and is signed as its five characters. The hash below is
    // taken of the same bytes, so the check covers what the device was sent.
    const isBytes = /^0x([0-9a-fA-F]{2})*$/.test(data);
    const message = isBytes ? data.slice(2) : bytesToHex(utf8ToBytes(data));
    const hdPath = await this.#findPath(address, unknown);
    const signature = await this.bridge
      .deviceSignMessage({ hdPath, message })
      .catch((error) => handleLedgerTransportError(error, unknown));
    return joinChecked(signature, hashMessage({ raw: `0x${message}` }), address);
  }

  async signTypedData(
    address: string,
    data: TypedMessageToSign['data'],
    options?: { version: TypedMessageVersion },
  ): Promise<string> {
    // A call without options names no version and is refused too.
    if (options?.version !== 'V4') throw createKeyringStateError(ErrorCode.DeviceStateOnlyV4Supported);
    const unknown = 'Ledger: Unknown error while signing message';
    // Hashed from the data as given, not from the reduced copy that the device gets. If the two
    // differed in meaning, the recovered signer would not match and `joinChecked` would throw.
    const hash = hashTypedMessage(data, 'V4');
    const hdPath = await this.#findPath(address, unknown);
    const signature = await this.bridge
      .deviceSignTypedData({ hdPath, message: sanitize(data as LedgerTypedData) })
      .catch((error) => handleLedgerTransportError(error, unknown));
    return joinChecked(signature, hash, address);
  }

  async signEip7702Authorization(
    address: string,
    [chainId, contractAddress, nonce]: [chainId: number, contractAddress: Hex, nonce: number],
  ): Promise<string> {
    const hdPath = await this.#findPath(address, 'Ledger: Missing hdPath while signing EIP-7702 authorization');
    const signature = await this.bridge
      .deviceSignDelegationAuthorization({ hdPath, chainId, contractAddress: contractAddress.slice(2), nonce })
      .catch((error) => handleLedgerTransportError(error, 'Ledger: Error while signing EIP-7702 authorization'));
    const yParity = toYParity(parseRecoveryParameter(signature.v));
    if (!isSame(recoverSigner(hashAuthorization({ chainId, contractAddress, nonce }), signature, yParity), address)) {
      throw new Error('Ledger: The EIP-7702 authorization signature does not match the right address');
    }
    // The signature ends with the bare parity, not with the parity plus 27 that `joinChecked`
    // appends for messages.
    return join(signature, yParity);
  }

  get #isOnLivePath(): boolean {
    return this.hdPath === LEDGER_LIVE_PATH;
  }

  async #findPath(address: string, orElse: string): Promise<string> {
    // An unknown address or a wrong device throws here, before anything is sent for signing.
    // `orElse` is the message for an account whose stored path is empty.
    const hdPath = await this.unlockAccountByAddress(address);
    if (!hdPath) throw new Error(orElse);
    return hdPath;
  }

  async #getPage(step: 1 | -1): Promise<LedgerPageEntry[]> {
    // The step is applied before reading, so page 0 leads to page 1, and going back from page 1
    // stays there. Going back from page 3 gives page 2, whose first index is (2 - 1) * 5 = 5, so
    // indices 5 to 9 are listed.
    this.page = Math.max(1, this.page + step);
    const first = (this.page - 1) * this.perPage;
    const entries: LedgerPageEntry[] = [];
    for (let index = first; index < first + this.perPage; index++) {
      const address = await this.#getAddress(index);
      entries.push({ address, balance: null, index });
      if (!this.#isOnLivePath) this.paths = { ...this.paths, [checksum(address)]: index };
    }
    return entries;
  }

  /** Addresses of the Ledger Live path have hardened indices, which only the device can derive. */
  async #getAddress(index: number): Promise<Hex> {
    if (this.#isOnLivePath) return this.unlock(getAccountPath(this.hdPath, index), false);
    // Asks the device only if no fitting key is held, so once the first address of a page has
    // brought the key, the other four are derived without a request.
    await this.unlock();
    return this.#deriveAddress(index);
  }

  #deriveAddress(index: number): Hex {
    if (!this.#hdk) throw new Error('Unknown address');
    const { publicKey, chainCode } = this.#hdk;
    const key = new HDKey({ publicKey: compress(publicKey), chainCode: hexToBytes(chainCode) });
    return publicKeyToAddress(key.deriveChild(index).publicKey!);
  }

  #migrate({ accounts = [], accountIndexes = {} }: StoredKeyring): Record<string, LedgerAccountDetail> {
    if (this.#isOnLivePath) {
      return Object.fromEntries(
        Object.entries(accountIndexes).map(([address, index]) => [
          address,
          { bip44: true, hdPath: getAccountPath(this.hdPath, index) },
        ]),
      );
    }
    const details: Record<string, LedgerAccountDetail> = {};
    for (const account of accounts) {
      // `??` keeps a stored index of 0, which `||` would treat as missing.
      const index = accountIndexes[account] ?? this.#findIndex(checksum(account));
      // An account without a known path cannot sign. The user can add it again from the device's list.
      if (index !== undefined) {
        details[checksum(account)] = { bip44: false, hdPath: getAccountPath(this.hdPath, index) };
      }
    }
    return details;
  }

  /** Records are also read while no device is connected; without the device's key, nothing can be searched. */
  #findIndex(address: string): number | undefined {
    if (Object.hasOwn(this.paths, address)) return this.paths[address];
    if (!this.#hdk) return undefined;
    // Stops at the first match or after index 999. Each step derives a key, so an address of
    // another device costs the full 1000 derivations.
    for (let index = 0; index < MOST_SEARCHED; index++) if (this.#deriveAddress(index) === address) return index;
    return undefined;
  }
}

/** Keeps only the signed fields. */
function sanitize({ types, domain, primaryType, message }: LedgerTypedData): LedgerTypedData {
  const { name, chainId, version, verifyingContract, salt } = domain ?? {};
  const plainSalt = salt instanceof Uint8Array ? `0x${bytesToHex(salt)}` : salt;
  const known = Object.entries({ name, chainId, version, verifyingContract, salt: plainSalt });
  // Removes only null and undefined. A chain id of 0 or an empty name is a value of its own and
  // stays in the domain.
  const given = Object.fromEntries(known.filter(([, value]) => value !== undefined && value !== null));
  return { domain: given, types: withDomainType(types, domain ?? {}), primaryType: String(primaryType), message };
}

function joinChecked(signature: LedgerSignature, hash: Hex, address: string): Hex {
  const yParity = toYParity(parseRecoveryParameter(signature.v));
  if (!isSame(recoverSigner(hash, signature, yParity), address)) {
    throw new Error('Ledger: The signature doesnt match the right address');
  }
  return join(signature, 27 + yParity);
}

/**
 * `r` and `s` must come without a prefix and with 64 digits each, as only the last byte is padded
 * here: 0 becomes `00` and 27 becomes `1b`.
 */
function join({ r, s }: LedgerSignature, last: number): Hex {
  return `0x${r}${s}${last.toString(16).padStart(2, '0')}`;
}

function isSame(signer: Hex | undefined, address: string): boolean {
  return signer !== undefined && isSameHex(signer, address);
}

function withPrefix(address: string): Hex {
  return isHex(address) ? address : `0x${address}`;
}

function checksum(address: string): Hex {
  return getAddress(withPrefix(address));
}

function compress(publicKey: string): Uint8Array {
  const bytes = hexToBytes(publicKey);
  // A key of 33 bytes is already compressed. The long form has 65: a marker, 32 bytes of x and 32
  // of y. The short form keeps x and puts the parity of y in front, so a last byte of 7 is odd and
  // gives 2 + 1 = 3.
  if (bytes.length === 33) return bytes;
  return Uint8Array.from([2 + (bytes[64]! & 1), ...bytes.subarray(1, 33)]);
}
