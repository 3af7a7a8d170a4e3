import { Category, ErrorCode, HardwareWalletError, Severity } from '@nembra/hardware-wallet-sdk';
import { cleanLabel, type Hex } from '@nembra/primitives';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils';
import { decode, encode, Tagged } from 'cborg';
import { type PathStep, readPath, writePath } from './paths';
import type { QrDeviceMode, QrScanResult } from './types';

export const QrRecordType = {
  Key: 'crypto-hdkey',
  Account: 'crypto-account',
  SignRequest: 'eth-sign-request',
  Signature: 'eth-signature',
} as const;

const Tag = { Uuid: 37, Key: 303, Path: 304, FirstOutput: 400, LastOutput: 410 } as const;

export const SignDataKind = { LegacyTransaction: 1, TypedData: 2, Message: 3, TypedTransaction: 4 } as const;
export type SignDataKind = (typeof SignDataKind)[keyof typeof SignDataKind];

/** A public key of the device, from which account addresses are derived. */
export type DeviceKey = {
  /** The compressed key. */
  publicKey: string;
  chainCode?: string;
  /** The key's path, such as "44'/60'/0'". */
  path: string;
  /** The path of accounts below the key, such as "0/*". Empty when the key belongs to a single account. */
  childrenPath: string;
};

export type QrDevice = { mode: QrDeviceMode; name: string; fingerprint?: number; keys: DeviceKey[] };

type CborMap = Map<unknown, unknown>;

const LEGACY_NOTE = 'account.ledger_legacy';
const MOST_KEYS = 200;
const MOST_STEPS = 10;
const HIGHEST_INDEX = 2 ** 31 - 1;

/** Parses the record that a device shows for pairing. Throws for invalid data. */
export function readDevice({ type, cbor }: QrScanResult): QrDevice {
  const record = decodeRecord(cbor);
  if (type === QrRecordType.Key) return toDevice([record], undefined);
  if (type !== QrRecordType.Account) throw unreadable();
  const outputs = record.get(2);
  if (!Array.isArray(outputs) || outputs.length > MOST_KEYS) throw unreadable();
  return toDevice(outputs.map(unwrapKey), readFingerprint(record.get(1)));
}

export function writeSignRequest({
  requestId,
  data,
  kind,
  chainId,
  path,
  fingerprint,
  address,
}: {
  requestId: string;
  data: Uint8Array;
  kind: SignDataKind;
  chainId?: number;
  path: string;
  fingerprint?: number;
  address: Hex | string;
}): QrScanResult {
  const steps = readPath(path).flatMap(({ index, isHardened }) => [index, isHardened]);
  const origin = new Map<number, unknown>([[1, steps]]);
  if (fingerprint !== undefined) origin.set(2, fingerprint);
  const record = new Map<number, unknown>([
    [1, new Tagged(Tag.Uuid, hexToBytes(requestId.replaceAll('-', '')))],
    [2, data],
    [3, kind],
  ]);
  if (chainId !== undefined) record.set(4, chainId);
  record.set(5, new Tagged(Tag.Path, origin));
  record.set(6, hexToBytes(address.slice(2)));
  return { type: QrRecordType.SignRequest, cbor: bytesToHex(encode(record)) };
}

export type QrSignature = { requestId?: string; r: string; s: string };

/**
 * Parses a device's signature. Its v is left out, since devices write it in different forms; the parity is found by
 * recovering the address.
 */
export function readSignature({ type, cbor }: QrScanResult): QrSignature {
  if (type !== QrRecordType.Signature) throw unreadable();
  const record = decodeRecord(cbor);
  const [id, signature] = [record.get(1), record.get(2)];
  if (!(signature instanceof Uint8Array) || signature.length < 65 || signature.length > 80) throw unreadable();
  const bytes = id instanceof Tagged && id.tag === Tag.Uuid ? id.value : id;
  return {
    ...(bytes instanceof Uint8Array && bytes.length === 16 && { requestId: toUuid(bytes) }),
    r: bytesToHex(signature.subarray(0, 32)),
    s: bytesToHex(signature.subarray(32, 64)),
  };
}

function toDevice(records: CborMap[], masterFingerprint: number | undefined): QrDevice {
  const [first] = records;
  if (!first) throw unreadable();
  const keys = records.map(readKey);
  const origin = unwrap(first.get(6), Tag.Path);
  const fingerprint = masterFingerprint ?? readFingerprint(origin?.get(2));
  const mode = keys.length === 1 && keys[0]!.childrenPath.includes('*') ? 'hd' : 'account';
  const name = first.get(9);
  return {
    mode,
    name: typeof name === 'string' ? cleanLabel(name) : '',
    ...(fingerprint !== undefined && { fingerprint }),
    // With several keys, each one belongs to a single account.
    keys: mode === 'hd' ? keys : keys.map((key) => ({ ...key, childrenPath: key.childrenPath.replace('*', '0') })),
  };
}

function readKey(record: CborMap): DeviceKey {
  const [isMaster, isPrivate, publicKey, chainCode] = [1, 2, 3, 4].map((field) => record.get(field));
  // A private key is refused, since anyone could have photographed the code.
  if (isMaster === true || isPrivate === true) throw unreadable();
  const isCompressed = publicKey instanceof Uint8Array && publicKey.length === 33 && [2, 3].includes(publicKey[0]!);
  const steps = readSteps(unwrap(record.get(6), Tag.Path));
  if (!isCompressed || !steps?.length || steps.some(({ index }) => index === '*')) throw unreadable();
  const path = writePath(steps);
  if (!(chainCode instanceof Uint8Array) || chainCode.length !== 32) {
    return { publicKey: bytesToHex(publicKey), path, childrenPath: '' };
  }
  const children = readSteps(unwrap(record.get(7), Tag.Path));
  // Hardened keys can be derived only on the device.
  if (children?.some(({ isHardened }) => isHardened)) throw unreadable();
  const childrenPath = children ? writePath(children) : guessChildrenPath(steps.length, record.get(10));
  return { publicKey: bytesToHex(publicKey), chainCode: bytesToHex(chainCode), path, childrenPath };
}

function guessChildrenPath(depth: number, note: unknown): string {
  if (depth >= 5) return '';
  return depth === 4 || note === LEGACY_NOTE ? '*' : '0/*';
}

function readSteps(path: CborMap | undefined): PathStep[] | undefined {
  if (!path) return undefined;
  const pairs = path.get(1);
  if (!Array.isArray(pairs) || pairs.length % 2 || pairs.length > MOST_STEPS * 2) throw unreadable();
  return Array.from({ length: pairs.length / 2 }, (_, place) => {
    const [index, isHardened] = [pairs[place * 2], pairs[place * 2 + 1]];
    const isAny = Array.isArray(index) && index.length === 0;
    if (typeof isHardened !== 'boolean' || !(isAny || isIndex(index))) throw unreadable();
    return { index: isAny ? '*' : (index as number), isHardened };
  });
}

function unwrapKey(output: unknown): CborMap {
  let inner = output;
  while (inner instanceof Tagged && inner.tag >= Tag.FirstOutput) inner = inner.value;
  const key = unwrap(inner, Tag.Key);
  if (!key) throw unreadable();
  return key;
}

function unwrap(value: unknown, tag: number): CborMap | undefined {
  if (value === undefined) return undefined;
  const inner = value instanceof Tagged && value.tag === tag ? value.value : value;
  if (!(inner instanceof Map)) throw unreadable();
  return inner;
}

function decodeRecord(cbor: string): CborMap {
  const tags = [Tag.Uuid, Tag.Key, Tag.Path];
  for (let output: number = Tag.FirstOutput; output <= Tag.LastOutput; output += 1) tags.push(output as never);
  try {
    const record: unknown = decode(hexToBytes(cbor), {
      useMaps: true,
      rejectDuplicateMapKeys: true,
      tags: Tagged.preserve(...tags),
    });
    if (record instanceof Map) return record;
  } catch {
    // The original error is dropped, since it may contain the data.
  }
  throw unreadable();
}

function readFingerprint(value: unknown): number | undefined {
  return Number.isInteger(value) && (value as number) > 0 && (value as number) < 2 ** 32
    ? (value as number)
    : undefined;
}

function isIndex(value: unknown): boolean {
  return Number.isInteger(value) && (value as number) >= 0 && (value as number) <= HIGHEST_INDEX;
}

function toUuid(bytes: Uint8Array): string {
  return bytesToHex(bytes).replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
}

function unreadable(): HardwareWalletError {
  const message = 'The scanned code is not a record of this kind';
  const { QrScanFailed: code } = ErrorCode;
  return new HardwareWalletError(message, {
    code,
    severity: Severity.Warning,
    category: Category.Protocol,
    userMessage: message,
  });
}
