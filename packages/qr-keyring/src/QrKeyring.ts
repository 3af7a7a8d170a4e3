/*
 * Holds the accounts of an air-gapped signer and exchanges QR codes with it through a bridge.
 * Pairing reads the device's public keys, from which pages and new accounts are derived without
 * another scan. Each signing method prepares the bytes for the device and computes the expected
 * hash itself; `#sign` then accepts an answer only if it recovers to the account's address. The
 * methods share the device, the accounts and the current page, of which only the first two are
 * serialized.
 */
import { createKeyringStateError, ErrorCode, QrScanRequestType } from '@nembra/hardware-wallet-sdk';
import {
  hashTypedMessage,
  type Keyring,
  KeyringTypes,
  type SignedTransaction,
  type TypedMessageToSign,
  type TypedMessageVersion,
  withDomainType,
} from '@nembra/keyring-controller';
import { type Hex, isSameHex, type Json } from '@nembra/primitives';
import { hexToBytes, utf8ToBytes } from '@noble/hashes/utils';
import type { TransactionSerializable } from 'viem';
import { hashMessage, keccak256, recoverAddress, serializeTransaction } from 'viem/utils';
import { deriveAccount } from './deriveAccount';
import { type QrDevice, type QrSignature, readDevice, readSignature, SignDataKind, writeSignRequest } from './records';
import type { QrDeviceMode, QrKeyringBridge, QrPageEntry, QrScanResult } from './types';

export const QR_KEYRING_TYPE = KeyringTypes.qr;

const PER_PAGE = 5;

type QrAccount = QrPageEntry & { path: string };
type StoredQrKeyring = { device?: QrDevice; accounts?: QrAccount[] };
/**
 * `data` goes to the device, while `hash` stays here to check the answer.
 */
type ToSign = { data: Uint8Array; kind: SignDataKind; chainId?: number; hash: Hex };

/**
 * Accounts whose keys never leave an air-gapped device. The device scans requests from the screen, and answers with
 * QR codes.
 */
export class QrKeyring implements Keyring {
  static readonly type = QR_KEYRING_TYPE;
  readonly type = QR_KEYRING_TYPE;

  readonly #bridge: QrKeyringBridge;
  readonly #createRequestId: () => string;
  #device: QrDevice | undefined;
  #accounts: QrAccount[] = [];
  #page = 0;

  constructor({ bridge, createRequestId }: { bridge: QrKeyringBridge; createRequestId: () => string }) {
    this.#bridge = bridge;
    this.#createRequestId = createRequestId;
  }

  async serialize(): Promise<Json> {
    return {
      ...(this.#device && { device: this.#device }),
      accounts: this.#accounts.map((account) => ({ ...account })),
    };
  }

  /**
   * Missing data gives an unpaired key ring without accounts.
   */
  async deserialize(data: unknown): Promise<void> {
    const { device, accounts = [] } = (data ?? {}) as StoredQrKeyring;
    this.#device = device;
    this.#accounts = accounts.map((account) => ({ ...account }));
  }

  async getAccounts(): Promise<string[]> {
    return this.#accounts.map(({ address }) => address);
  }

  /**
   * Throws instead of returning undefined, so signing and removal stop before anything is scanned
   * or changed.
   */
  getAccount(address: string): QrAccount {
    const account = this.#accounts.find((held) => isSameHex(held.address, address));
    if (!account) throw new Error('The QR device has no account with this address in the wallet');
    return account;
  }

  /**
   * The device stays paired, even when its last account goes.
   */
  removeAccount(address: string): void {
    const removed = this.getAccount(address);
    this.#accounts = this.#accounts.filter((account) => account !== removed);
  }

  /** The name that the device has reported. */
  getName(): string {
    // `||` also replaces an empty name.
    return this.#device?.name || 'QR Hardware';
  }

  getMode(): QrDeviceMode {
    return this.#device?.mode ?? 'hd';
  }

  /** The first page of addresses. Without a paired device, it waits for the device's QR code. */
  async getFirstPage(): Promise<QrPageEntry[]> {
    this.#page = 0;
    return this.#listPage(await this.#pair());
  }

  async getNextPage(): Promise<QrPageEntry[]> {
    const device = await this.#pair();
    // An `account` device has a fixed list of keys. With 7 keys, page 0 can advance because 5 < 7,
    // but page 1 cannot because 10 >= 7, so it is listed again. In `hd` mode there is no last
    // page.
    const isLast = device.mode === 'account' && (this.#page + 1) * PER_PAGE >= device.keys.length;
    if (!isLast) this.#page += 1;
    return this.#listPage(device);
  }

  async getPreviousPage(): Promise<QrPageEntry[]> {
    this.#page = Math.max(0, this.#page - 1);
    return this.#listPage(await this.#pair());
  }

  /** Returns the address of an existing account instead of adding it twice. */
  async addAccountAt(index: number): Promise<string> {
    // Looked up before pairing, so an account that is already held needs no scan.
    const present = this.#accounts.find((account) => account.index === index);
    if (present) return present.address;
    const account = { index, ...deriveAccount(await this.#pair(), index) };
    this.#accounts = [...this.#accounts, account];
    return account.address;
  }

  /**
   * Another device has other keys, so neither the accounts nor the page position can outlive this
   * one.
   */
  forgetDevice(): void {
    this.#device = undefined;
    this.#accounts = [];
    this.#page = 0;
  }

  wipe(): void {
    this.forgetDevice();
  }

  /**
   * The effect on a waiting call depends on the bridge; the scanner bridge does nothing here
   * unless it was given a handler.
   */
  interrupt(): void {
    this.#bridge.rejectPendingScan();
  }

  async signTransaction(address: string, transaction: TransactionSerializable): Promise<SignedTransaction> {
    // An old signature must not become part of the data that is signed.
    const { r: _r, s: _s, v: _v, yParity: _yParity, ...unsigned } = transaction as SignedTransaction;
    const { chainId } = unsigned;
    // Refuses a chain id of 0 as well as a missing one.
    if (!chainId) throw new Error('A transaction without a chain id would be valid on every chain');
    // The device and the hash get the same serialization, so the address check covers exactly the
    // bytes that were sent.
    const message = serializeTransaction(unsigned as TransactionSerializable);
    // A typed transaction begins with its type's number, and a legacy one with an RLP list.
    const kind = message.startsWith('0x0') ? SignDataKind.TypedTransaction : SignDataKind.LegacyTransaction;
    const data = hexToBytes(message.slice(2));
    const { r, s, yParity } = await this.#sign(address, { data, kind, chainId, hash: keccak256(message) });
    // Uses the parity found by recovery, so `v` is 27 or 28 in whatever form the device returned
    // it.
    return { ...unsigned, r, s, v: BigInt(27 + yParity), yParity } as SignedTransaction;
  }

  signMessage(address: string, message: string): Promise<string> {
    return this.signPersonalMessage(address, message);
  }

  async signPersonalMessage(address: string, message: string): Promise<string> {
    // Only whole bytes count as hex: `0x6869` is signed as two bytes, but `0x686` as its five
    // characters.
    const isBytes = /^0x([0-9a-fA-F]{2})*$/.test(message);
    const data = isBytes ? hexToBytes(message.slice(2)) : utf8ToBytes(message);
    // The personal-message prefix enters only the hash; the request carries the bare bytes.
    const hash = hashMessage({ raw: data });
    return join(await this.#sign(address, { data, kind: SignDataKind.Message, hash }));
  }

  async signTypedData(
    address: string,
    message: TypedMessageToSign['data'],
    { version }: { version: TypedMessageVersion },
  ): Promise<string> {
    // The device supports only version 4, so version 3 is allowed only when both hashes are equal.
    const hash = version === 'V1' ? undefined : hashTypedMessage(message, 'V4');
    // Version 1 has no hash here, so it is refused too, before any scan.
    if (!hash || (version === 'V3' && hashTypedMessage(message, 'V3') !== hash)) {
      throw createKeyringStateError(ErrorCode.DeviceStateOnlyV4Supported);
    }
    const { types, domain = {}, primaryType, message: content } = message as TypedData;
    // Sends only the signed fields.
    const text = JSON.stringify({ types: withDomainType(types, domain), domain, primaryType, message: content });
    return join(await this.#sign(address, { data: utf8ToBytes(text), kind: SignDataKind.TypedData, hash }));
  }

  /**
   * Sends one request and returns only a signature that recovers to `address`. An unknown address
   * fails before a scan is requested.
   */
  async #sign(address: string, { data, kind, chainId, hash }: ToSign): Promise<CheckedSignature> {
    const { path } = this.getAccount(address);
    const { fingerprint } = this.#device ?? {};
    const requestId = this.#createRequestId();
    const payload = writeSignRequest({ requestId, data, kind, chainId, path, fingerprint, address });
    const readAnswer = async (result: QrScanResult): Promise<CheckedSignature> => {
      const answer = readSignature(result);
      // Catches an answer that belongs to another request, such as a code still shown from an
      // earlier one.
      if (answer.requestId !== requestId) throw createKeyringStateError(ErrorCode.QrScanFailed);
      const signature = await findSignature(answer, { address, hash });
      if (!signature) throw createKeyringStateError(ErrorCode.DeviceMismatch);
      return signature;
    };
    // Turns each failure into false, so a bridge can keep the scan open after a wrong code instead
    // of failing the request.
    const isRight = (result: QrScanResult) =>
      readAnswer(result).then(
        () => true,
        () => false,
      );
    const request = { type: QrScanRequestType.SIGN, request: { requestId, payload } };
    // Checks the result again, because a bridge may ignore `isRight`. This time the reason for a
    // failure is thrown.
    return readAnswer(await this.#bridge.requestScan(request, isRight));
  }

  async #pair(): Promise<QrDevice> {
    // Nothing is stored if the scan is rejected or its result cannot be read, so the next call
    // asks again.
    this.#device ??= readDevice(await this.#bridge.requestScan({ type: QrScanRequestType.PAIR }));
    return this.#device;
  }

  #listPage(device: QrDevice): QrPageEntry[] {
    const first = this.#page * PER_PAGE;
    // With 7 keys, page 1 runs from 5 to 7 and has two entries; an `hd` page has five.
    const last = device.mode === 'account' ? Math.min(device.keys.length, first + PER_PAGE) : first + PER_PAGE;
    return Array.from({ length: last - first }, (_, place) => {
      const index = first + place;
      return { address: deriveAccount(device, index).address, index };
    });
  }
}

type TypedData = {
  types: Parameters<typeof withDomainType>[0];
  domain?: Parameters<typeof withDomainType>[1];
  primaryType: string;
  message: unknown;
};

type CheckedSignature = { r: Hex; s: Hex; yParity: number };

/**
 * Devices return v in different forms, so the parity is found by recovering the address. If neither fits, another key
 * has signed.
 */
async function findSignature(
  answer: QrSignature,
  { address, hash }: { address: string; hash: Hex },
): Promise<CheckedSignature | undefined> {
  const [r, s] = [`0x${answer.r}`, `0x${answer.s}`] as const;
  for (const yParity of [0, 1]) {
    // A failed recovery counts as no match, so the other parity is still tried.
    const signer = await recoverAddress({ hash, signature: { r, s, yParity } }).catch(() => undefined);
    if (signer && isSameHex(signer, address)) return { r, s, yParity };
  }
  return undefined;
}

/**
 * Appends v as `1b` for parity 0 or `1c` for parity 1. Nothing is padded here, so r and s must
 * already have 64 digits each.
 */
function join({ r, s, yParity }: CheckedSignature): Hex {
  return `${r}${s.slice(2)}${(27 + yParity).toString(16)}`;
}
