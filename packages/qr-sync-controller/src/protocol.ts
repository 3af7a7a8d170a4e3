/*
 * Turns untrusted input, a scanned link or a "sync-ready" message, into typed values or a refusal.
 * A link is decoded to JSON and then checked as a session request, with errors thrown. A message
 * passes through envelope, deadline, size and entry checks, which return refusals instead of
 * throwing, and is then split into secrets and metadata. Both lists keep the position in the
 * message as index, which is how an imported secret finds its metadata again. The split decodes
 * the secrets without catching errors, so it must run after the checks.
 */
import { correctedNow } from '@nembra/controller-host';
import { isValidMnemonic } from '@nembra/keyring-controller';
import { isPublicKey, isRelayChannel, isSessionId, type SessionRequest } from '@nembra/mobile-wallet-protocol';
import { isRecord } from '@nembra/primitives';
import { secp256k1 } from '@noble/curves/secp256k1';
import { hexToBytes } from '@noble/hashes/utils';
import { base64 } from '@scure/base';
import {
  HIGHEST_GROUP_INDEX,
  LONGEST_NAME,
  MOST_ACCOUNTS,
  MWP_DEEPLINK_PREFIX,
  QrSyncActionTypes,
  QrSyncMessageVersion,
  QrSyncSecretTypes,
} from './constants';

/**
 * The code is SESSION_EXPIRED for a passed deadline and INVALID_PAYLOAD for the other refusals
 * here.
 */
export type QrSyncError = { code: string; message: string };

/**
 * The index counts from 0. Gaps are allowed, and the accounts in them are created too.
 */
export type QrSyncAccountGroup = { groupIndex: number; name: string; pinned?: boolean; hidden?: boolean };

/**
 * One phrase as it arrives, still encoded. Without groups it stands for its first account alone.
 */
export type QrSyncReadyMnemonicData = {
  type: typeof QrSyncSecretTypes.MNEMONIC;
  mnemonic: string;
  name?: string;
  groups?: QrSyncAccountGroup[];
  isPrimary?: boolean;
};

/**
 * Unlike a phrase, a key must have a name, which belongs to its only account.
 */
export type QrSyncReadyPrivateKeyData = {
  type: typeof QrSyncSecretTypes.PRIVATE_KEY;
  privateKey: string;
  name: string;
  pinned?: boolean;
  hidden?: boolean;
};

/**
 * The maximum length of an encoded secret. Checking the words of a much longer text would block the phone for minutes.
 */
const LONGEST_SECRET = 2_000;

type ImportEntry = QrSyncReadyMnemonicData | QrSyncReadyPrivateKeyData;

/** A received secret in plain text. It is kept in memory, and only until it is in the vault. */
export type QrSyncSecretImport = { index: number; type: string; value: string; isPrimary?: boolean };

/**
 * What may be stored about a phrase. The phrase itself must not be added here.
 */
export type QrSyncMnemonicMetadata = {
  index: number;
  type: typeof QrSyncSecretTypes.MNEMONIC;
  isPrimary: boolean;
  name?: string;
  groups?: QrSyncAccountGroup[];
  /** The phrase's keyring in the vault. */
  entropySource?: string;
};

/**
 * A flag is either true or absent, so false is never stored for a key.
 */
export type QrSyncPrivateKeyMetadata = {
  index: number;
  type: typeof QrSyncSecretTypes.PRIVATE_KEY;
  name: string;
  pinned?: true;
  hidden?: true;
  /** Set once the key is in the vault. */
  accountAddress?: string;
};

export type QrSyncMetadataEntry = QrSyncMnemonicMetadata | QrSyncPrivateKeyMetadata;
export type QrSyncProvisioningMetadata = { version: string; entries: QrSyncMetadataEntry[] };

type Received = { pendingSecretImports: QrSyncSecretImport[]; provisioningMetadata: QrSyncProvisioningMetadata };
type Refused = { valid: false; error: QrSyncError };

/** The unchecked JSON in the link of a scanned code. */
export function parseQrSyncScanPayloadJson(text: unknown): unknown {
  if (typeof text !== 'string' || text === '') throw new Error('QR sync scan payload must be a non-empty string.');
  if (!text.startsWith(MWP_DEEPLINK_PREFIX)) throw new Error('QR sync scan payload is not a valid MWP deeplink.');
  // Without a question mark, indexOf returns -1 and the whole text is read as the query. A bare
  // prefix then has no p and is refused below.
  const payload = new URLSearchParams(text.slice(text.indexOf('?') + 1)).get('p');
  if (!payload) throw new Error('QR sync deeplink is missing the p parameter.');
  try {
    // URLSearchParams has already undone one percent encoding. The second decoding changes nothing
    // in plain base64, which has no percent sign, and undoes a double encoding.
    return JSON.parse(new TextDecoder().decode(base64.decode(decodeURIComponent(payload))));
  } catch {
    throw new Error('Invalid session request payload.');
  }
}

/** Whether an unknown value is a sync request that has not expired. */
export function isQrSyncSessionRequest(value: unknown): value is SessionRequest {
  // A request that expires exactly now is still accepted, whereas a message whose deadline is now
  // is refused. NaN fails the comparison.
  return (
    isRecord(value) &&
    isSessionId(value.id) &&
    isPublicKey(value.publicKeyB64) &&
    isRelayChannel(value.channel) &&
    value.mode === 'untrusted' &&
    typeof value.expiresAt === 'number' &&
    value.expiresAt >= correctedNow()
  );
}

export function parseQrSyncConnectionRequest(text: unknown): { sessionRequest: SessionRequest } {
  const sessionRequest = parseQrSyncScanPayloadJson(text);
  // A wrong shape and an expired request give the same message, as the guard returns only a
  // boolean.
  if (!isQrSyncSessionRequest(sessionRequest)) throw new Error('The code asks for no sync, or no longer.');
  return { sessionRequest };
}

export function isQrSyncAccountGroup(value: unknown): value is QrSyncAccountGroup {
  if (!isRecord(value)) return false;
  const { groupIndex } = value;
  return (
    Number.isInteger(groupIndex) &&
    Number(groupIndex) >= 0 &&
    Number(groupIndex) <= HIGHEST_GROUP_INDEX &&
    isName(value.name) &&
    isOptionalFlag(value.pinned) &&
    isOptionalFlag(value.hidden)
  );
}

/**
 * The decoded phrase is thrown away here. What counts is that decoding worked, so
 * toControllerState can decode it again without a catch. The limit on groups leaves room for one
 * per index, 0 to 999.
 */
export function isQrSyncReadyMnemonicData(value: unknown): value is QrSyncReadyMnemonicData {
  return (
    isRecord(value) &&
    value.type === QrSyncSecretTypes.MNEMONIC &&
    readSecret(value.mnemonic, isValidMnemonic) !== undefined &&
    (value.name === undefined || isName(value.name)) &&
    (value.groups === undefined ||
      (Array.isArray(value.groups) &&
        value.groups.length <= HIGHEST_GROUP_INDEX + 1 &&
        value.groups.every(isQrSyncAccountGroup))) &&
    isOptionalFlag(value.isPrimary)
  );
}

/**
 * The key is test-decoded as in the check for phrases, and the text "true" is no flag.
 */
export function isQrSyncReadyPrivateKeyData(value: unknown): value is QrSyncReadyPrivateKeyData {
  return (
    isRecord(value) &&
    value.type === QrSyncSecretTypes.PRIVATE_KEY &&
    readSecret(value.privateKey, isPrivateKey) !== undefined &&
    isName(value.name) &&
    isOptionalFlag(value.pinned) &&
    isOptionalFlag(value.hidden)
  );
}

/** Checks the body of a "sync-ready" message. */
export function validateSyncReadyMessage(
  message: Record<string, unknown>,
  now = correctedNow(),
): { valid: true; entries: ImportEntry[] } | Refused {
  const { deadline, data } = message;
  // NaN needs its own check: it has the type number, and as deadline <= now is false for it, it
  // would pass as not expired.
  if (typeof deadline !== 'number' || Number.isNaN(deadline)) {
    return refuse('QR sync payload deadline is not a valid number.');
  }
  if (deadline <= now) return refuse('QR sync payload deadline has expired.', 'SESSION_EXPIRED');
  if (!Array.isArray(data)) return refuse('QR sync message payload is malformed.');
  if (data.length === 0) return refuse('QR sync payload must include at least one secret import.');
  // Check the length before the entries: decoding a million keys would take minutes.
  if (data.length > MOST_ACCOUNTS) return refuse('QR sync message payload is malformed.');
  // This must come before the next two checks, which read fields of the entries and would throw on
  // null.
  if (!data.every((entry) => isQrSyncReadyMnemonicData(entry) || isQrSyncReadyPrivateKeyData(entry))) {
    return refuse('QR sync payload contains a malformed import entry.');
  }
  // No primary phrase at all is fine.
  if (data.filter((entry) => entry.type === QrSyncSecretTypes.MNEMONIC && entry.isPrimary === true).length > 1) {
    return refuse('QR sync payload may include at most one primary mnemonic.');
  }
  // The length alone says little, as one entry can stand for 1,000 accounts. Two phrases up to
  // index 999 make exactly 2,000 and pass, and one more key is refused.
  if (countAccounts(data) > MOST_ACCOUNTS) return refuse('QR sync message payload is malformed.');
  return { valid: true, entries: data };
}

/** Checks a whole message, and returns what the controller stores of it. */
export function parseQrSyncSyncReadyMessage(
  message: unknown,
  now = correctedNow(),
): ({ valid: true } & Received) | Refused {
  // The version must be equal, so 1.0.1 is refused as well.
  if (!isRecord(message) || typeof message.type !== 'string' || message.version !== QrSyncMessageVersion.V1) {
    return refuse('QR sync message does not match the expected envelope structure.');
  }
  if (message.type !== QrSyncActionTypes.SYNC_READY) {
    return refuse(`Expected QR sync message type "${QrSyncActionTypes.SYNC_READY}".`);
  }
  // Passes the time on, so that a caller's fixed time also decides about the deadline.
  const result = validateSyncReadyMessage(message, now);
  return result.valid ? { valid: true, ...toControllerState(result.entries, message.version) } : result;
}

/** Separates the secrets from everything that may be shown and stored. */
export function toControllerState(entries: ImportEntry[], version: string): Received {
  // The index is the position in the whole message, counted over phrases and keys together.
  // Filtering before this step would break the link to the metadata.
  const pendingSecretImports = entries.map((entry, index): QrSyncSecretImport => {
    const { type } = entry;
    return entry.type === QrSyncSecretTypes.MNEMONIC
      ? { index, type, value: decodeSecret(entry.mnemonic), isPrimary: entry.isPrimary === true }
      : { index, type, value: decodeSecret(entry.privateKey) };
  });
  // Fields are copied by name, so neither a secret nor an unknown field can slip into the stored
  // part. A new field has to be added here to be kept.
  const metadata = entries.map((entry, index): QrSyncMetadataEntry => {
    if (entry.type === QrSyncSecretTypes.MNEMONIC) {
      const { type, name, groups, isPrimary } = entry;
      return {
        index,
        type,
        isPrimary: isPrimary === true,
        ...(name !== undefined && { name: cutName(name) }),
        ...(groups && { groups: groups.map(toOwnGroup) }),
      };
    }
    const { type, name, pinned, hidden } = entry;
    return { index, type, name: cutName(name), ...(pinned && { pinned }), ...(hidden && { hidden }) };
  });
  return { pendingSecretImports, provisioningMetadata: { version, entries: metadata } };
}

/**
 * Keeps false as well as true, and drops fields it does not know, also a secret placed inside a
 * group.
 */
const toOwnGroup = ({ groupIndex, name, pinned, hidden }: QrSyncAccountGroup): QrSyncAccountGroup => ({
  groupIndex,
  name: cutName(name),
  ...(pinned !== undefined && { pinned }),
  ...(hidden !== undefined && { hidden }),
});

/** Cut by code points, so that no character is split. */
const cutName = (name: string): string => [...name.slice(0, 2 * LONGEST_NAME)].slice(0, LONGEST_NAME).join('');

/** The number of accounts to create, including those between the listed ones. */
function countAccounts(entries: ImportEntry[]): number {
  // Groups at 0 and 4 count as 1 + 4 = 5 accounts. The 0 in Math.max covers a phrase without
  // groups and a key, which count as 1; without it the maximum would be -Infinity.
  return entries.reduce((count, entry) => {
    const groups = entry.type === QrSyncSecretTypes.MNEMONIC ? (entry.groups ?? []) : [];
    return count + 1 + Math.max(0, ...groups.map(({ groupIndex }) => groupIndex));
  }, 0);
}

/** A secret is sent as the base64 of its UTF-8 text. */
function decodeSecret(encoded: string): string {
  // Line breaks and repeated spaces between words become one space, so the same phrase always
  // gives the same text. Broken base64 throws.
  return new TextDecoder().decode(base64.decode(encoded)).trim().replace(/\s+/g, ' ');
}

/**
 * Returns undefined for anything unusable, and does not throw on broken base64. The length is
 * checked first, so a huge text is never decoded.
 */
function readSecret(encoded: unknown, isValid: (secret: string) => boolean): string | undefined {
  if (typeof encoded !== 'string' || encoded === '' || encoded.length > LONGEST_SECRET) return undefined;
  try {
    const secret = decodeSecret(encoded);
    return isValid(secret) ? secret : undefined;
  } catch {
    return undefined;
  }
}

function isPrivateKey(text: string): boolean {
  // The pattern goes first, because hexToBytes throws on other text and takes no 0x. The curve
  // then refuses numbers that are no key, such as zero.
  return /^(0x)?[\da-f]{64}$/i.test(text) && secp256k1.utils.isValidPrivateKey(hexToBytes(text.replace(/^0x/i, '')));
}

/**
 * An invisible name passes here and is left out when the names are applied.
 */
const isName = (value: unknown): value is string => typeof value === 'string' && value !== '';
/**
 * Only a missing flag is optional; null is refused.
 */
const isOptionalFlag = (value: unknown) => value === undefined || typeof value === 'boolean';
const refuse = (message: string, code = 'INVALID_PAYLOAD'): Refused => ({ valid: false, error: { code, message } });
