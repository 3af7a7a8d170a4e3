/*
 * Holds one secret with its type and time, and converts it to and from JSON bytes. fromRawMetadata
 * reads them through parse, checks the fields and calls the constructor, and toBytes writes them.
 * The JSON has just data, type and timestamp; the other fields come from the caller's origin and
 * are not written.
 */
import { base64 } from '@scure/base';
import { EncAccountDataType, type FetchedSecret, SecretType } from './types';

type Origin = Pick<FetchedSecret, 'dataType' | 'itemId' | 'createdAt' | 'storageVersion'>;
type Fields = Origin & { data: Uint8Array; type: SecretType; timestamp: number };

const PRIVATE_KEY_BYTES = 32;

/** One secret of the backup. Its time determines the order in which a wallet is restored. */
export class SecretMetadata implements FetchedSecret {
  readonly data: Uint8Array;
  readonly type: SecretType;
  readonly timestamp: number;
  readonly dataType?: EncAccountDataType;
  readonly itemId?: string;
  readonly createdAt?: string;
  readonly storageVersion?: string;

  constructor(data: Uint8Array, { dataType, timestamp = Date.now(), ...origin }: Partial<Fields> = {}) {
    this.data = data;
    this.dataType = dataType;
    this.timestamp = timestamp;
    this.type = origin.type ?? typeOf(data, dataType);
    this.itemId = origin.itemId;
    this.createdAt = origin.createdAt;
    this.storageVersion = origin.storageVersion;
  }

  static fromRawMetadata(bytes: Uint8Array, origin: Origin): SecretMetadata {
    const { data, type, timestamp } = parse(bytes);
    // isSafeInteger also rejects numeric strings, fractions and a missing time.
    const isWhole = typeof data === 'string' && isSecretType(type) && Number.isSafeInteger(timestamp);
    if (!isWhole) throw new Error('An item of the backup is no secret');
    return new SecretMetadata(base64.decode(data), { ...origin, type, timestamp: Number(timestamp) });
  }

  static compare(a: SecretMetadata, b: SecretMetadata, order: 'asc' | 'desc' = 'asc'): number {
    // Times 100 and 300 give -200 in ascending order, so the older secret comes first.
    return (a.timestamp - b.timestamp) * (order === 'asc' ? 1 : -1);
  }

  static matchesType(record: SecretMetadata, type: SecretType): boolean {
    return record.type === type;
  }

  toBytes(): Uint8Array {
    const { data, type, timestamp } = this;
    return new TextEncoder().encode(JSON.stringify({ data: base64.encode(data), type, timestamp }));
  }
}

/**
 * A given dataType outweighs the length. Without one, 24 bytes (twelve words) give Mnemonic and 32
 * give PrivateKey.
 */
function typeOf(data: Uint8Array, dataType: EncAccountDataType | undefined): SecretType {
  // A phrase never has the length of a key: it has two bytes for each word, and a multiple of three words.
  const isKey = dataType ? dataType === EncAccountDataType.ImportedPrivateKey : data.length === PRIVATE_KEY_BYTES;
  return isKey ? SecretType.PrivateKey : SecretType.Mnemonic;
}

function isSecretType(type: unknown): type is SecretType {
  return Object.values<unknown>(SecretType).includes(type);
}

// The parser's own error would quote the secret.
function parse(bytes: Uint8Array): Record<string, unknown> {
  try {
    // Object() turns a bare null into an empty object, which fromRawMetadata can destructure and
    // then reject.
    return Object(JSON.parse(new TextDecoder().decode(bytes)));
  } catch {
    // No fields means that unreadable JSON fails the same check, with its fixed message.
    return {};
  }
}
