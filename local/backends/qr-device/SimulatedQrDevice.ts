import { type UniformResource, URDecoder, UREncoder } from '@nembra/uniform-resources';
import { HDKey } from '@scure/bip32';
import { mnemonicToSeedSync } from '@scure/bip39';
import { decode, encode, Tagged } from 'cborg';
import {
  bytesToHex,
  concatBytes,
  hexToBytes,
  numberToBytes,
  parseTransaction,
  type TransactionSerializable,
} from 'viem';
import { privateKeyToAccount } from 'viem/accounts';

export type QrDeviceMood = { mode?: 'hd' | 'account'; phrase?: keyof typeof qrDevicePhrases; signsOther?: boolean };

/** Phrases that the wallet never holds: signatures of their accounts can only come from the simulated device. */
export const qrDevicePhrases = {
  own: 'cool make better head metal mass program release furnace funny monster list',
  other: 'pistol hungry banner chronic bomb grow gain able change collect industry tackle',
} as const;

const NAME = 'Pocket Signer';
const FRAGMENT_LENGTH = 40;
const KEYS_OF_ACCOUNTS = 7;
const TAGS = Tagged.preserve(37, 304);
const STANDARD = "m/44'/60'/0'";

type Request = { id: Tagged; data: Uint8Array; kind: number; path: string; address: string; fingerprint: number };

/** A simulated offline device, which scans QR codes and shows its own. */
export class SimulatedQrDevice {
  readonly #getMood: () => QrDeviceMood;
  #decoder = new URDecoder({ maxLength: 1_000_000 });
  #request: Request | undefined;

  constructor(getMood: () => QrDeviceMood = () => ({})) {
    this.#getMood = getMood;
  }

  /** Scans one code. Returns true once the request is complete. */
  see(text: string): boolean {
    if (this.#decoder.isSuccess()) this.#decoder = new URDecoder({ maxLength: 1_000_000 });
    this.#decoder.receivePart(text);
    if (!this.#decoder.isSuccess()) return false;
    const { type, cbor } = this.#decoder.resultUR();
    if (type !== 'eth-sign-request') throw new Error(`The device cannot sign ${type}`);
    this.#request = readRequest(cbor);
    return true;
  }

  get isAsked(): boolean {
    return this.#request !== undefined;
  }

  get screen(): string {
    if (this.#request) return `Sign with ${this.#request.address}?`;
    return this.#decoder.getProgress() > 0 ? `${Math.ceil(this.#decoder.getProgress() * 100)}% read` : NAME;
  }

  /** The QR codes that export its accounts to a wallet. */
  showAccounts(): string[] {
    return this.#getMood().mode === 'account' ? show(this.#exportAccounts()) : show(this.#exportKey());
  }

  /** Signs the scanned request and returns the QR codes of the answer. */
  async sign(): Promise<string[]> {
    const request = this.#request;
    if (!request) throw new Error('The device has nothing to sign');
    const { id, path, address, fingerprint } = request;
    const node = this.#master.derive(path);
    const account = privateKeyToAccount(bytesToHex(node.privateKey!));
    const isOwn = account.address.toLowerCase() === address && fingerprint === this.#master.fingerprint;
    if (!isOwn && !this.#getMood().signsOther) throw new Error('The account belongs to another device');
    const signature = await sign(account, request);
    this.#request = undefined;
    return show({
      type: 'eth-signature',
      cbor: encode(
        new Map<number, unknown>([
          [1, id],
          [2, signature],
        ]),
      ),
    });
  }

  get #master(): HDKey {
    return HDKey.fromMasterSeed(mnemonicToSeedSync(qrDevicePhrases[this.#getMood().phrase ?? 'own']));
  }

  #exportKey(): UniformResource {
    const { publicKey, chainCode } = this.#master.derive(STANDARD);
    const key = new Map<number, unknown>([
      [3, publicKey],
      [4, chainCode],
      [6, this.#writeOrigin(STANDARD)],
      [9, NAME],
      [10, 'account.standard'],
    ]);
    return { type: 'crypto-hdkey', cbor: encode(key) };
  }

  #exportAccounts(): UniformResource {
    const keys = Array.from({ length: KEYS_OF_ACCOUNTS }, (_, index) => {
      const path = `m/44'/60'/${index}'/0/0`;
      const origin = this.#writeOrigin(path);
      const { publicKey } = this.#master.derive(path);
      return new Tagged(
        303,
        new Map<number, unknown>([
          [3, publicKey],
          [6, origin],
          [9, NAME],
          [10, 'account.ledger_live'],
        ]),
      );
    });
    return {
      type: 'crypto-account',
      cbor: encode(
        new Map<number, unknown>([
          [1, this.#master.fingerprint],
          [2, keys],
        ]),
      ),
    };
  }

  #writeOrigin(path: string): Tagged {
    const steps = path.split('/').slice(1);
    const pairs = steps.flatMap((step) => [Number.parseInt(step, 10), step.endsWith("'")]);
    return new Tagged(
      304,
      new Map<number, unknown>([
        [1, pairs],
        [2, this.#master.fingerprint],
        [3, steps.length],
      ]),
    );
  }
}

function readRequest(cbor: Uint8Array): Request {
  const record = decode(cbor, { useMaps: true, tags: TAGS }) as Map<number, unknown>;
  const origin = (record.get(5) as Tagged).value as Map<number, unknown>;
  const pairs = origin.get(1) as (number | boolean)[];
  const steps = pairs.flatMap((step, place) => (place % 2 ? [] : [`${step}${pairs[place + 1] ? "'" : ''}`]));
  return {
    id: record.get(1) as Tagged,
    data: record.get(2) as Uint8Array,
    kind: record.get(3) as number,
    path: ['m', ...steps].join('/'),
    address: bytesToHex(record.get(6) as Uint8Array),
    fingerprint: origin.get(2) as number,
  };
}

/** Signs the parsed request, not the received bytes: anything that the device misread gives a wrong signature. */
async function sign(account: ReturnType<typeof privateKeyToAccount>, { kind, data }: Request): Promise<Uint8Array> {
  if (kind === 3) return hexToBytes(await account.signMessage({ message: { raw: data } }));
  if (kind === 2) return hexToBytes(await account.signTypedData(JSON.parse(new TextDecoder().decode(data))));
  if (kind !== 1 && kind !== 4) throw new Error('The device does not know this kind of request');
  const transaction = parseTransaction(bytesToHex(data)) as TransactionSerializable;
  if ((transaction.type === 'legacy') !== (kind === 1))
    throw new Error('The transaction is not of the kind that it claims');
  const { r, s, v, yParity } = parseTransaction((await account.signTransaction(transaction)) as `0x02${string}`);
  // In a legacy transaction, v contains the chain id and can need more than a byte.
  return concatBytes([hexToBytes(r!), hexToBytes(s!), numberToBytes(kind === 1 ? v! : yParity!)]);
}

/**
 * Returns the codes that a camera sees of a running animation. Every third one is missed, and later codes, which
 * combine random parts, make up for it. So the animation runs until all parts could be read.
 */
function show(resource: UniformResource): string[] {
  const encoder = new UREncoder(resource, FRAGMENT_LENGTH);
  const reader = new URDecoder({ maxLength: 1_000_000 });
  const codes: string[] = [];
  for (let place = 0; place < encoder.fragmentCount * 6 || !reader.isSuccess(); place += 1) {
    const code = encoder.nextPart().toUpperCase();
    if (place % 3 === 1) continue;
    codes.push(code);
    reader.receivePart(code);
  }
  return codes;
}
