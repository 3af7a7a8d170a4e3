/*
 * Turns each request into binary commands, sends them one after the other and decodes the answers.
 * Every command goes through `#send`, which frames it and checks the status word, so its callers
 * see only the data of a successful answer. Long requests are split by `#sendInChunks`, while
 * typed data becomes a series of commands of its own. There is no lock here: one method must
 * finish before the next starts, or the parts of two requests mix.
 */
import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils';
import { DisconnectedDevice, TransportStatusError } from '../errors';
import type { LedgerPublicKey, LedgerSignature, LedgerTransport, LedgerTypedData } from '../types';
import { getChunkSize } from './getChunkSize';
import { describeTypedData } from './typedDataCommands';

const DONE = 0x9000;
const MOST_BYTES = 255;

type Command = { cla?: number; ins: number; p1?: number; p2?: number; data?: Uint8Array };

/** The commands of a Ledger and its Ethereum app that the wallet uses. */
export class EthereumAppClient {
  constructor(private readonly transport: LedgerTransport) {}

  async getAppNameAndVersion(): Promise<{ appName: string; version: string }> {
    const answer = await this.#send({ cla: 0xb0, ins: 0x01 });
    // The answer holds a 1, the name's length, the name, the version's length and the version. An
    // 8-byte name and a 5-byte version give `nameEnd` 10 and `versionEnd` 16.
    const nameEnd = 2 + (answer[1] ?? 0);
    const versionEnd = nameEnd + 1 + (answer[nameEnd] ?? 0);
    if (answer[0] !== 1 || versionEnd > answer.length) throw unreadable();
    const read = (start: number, end: number) => new TextDecoder().decode(answer.subarray(start, end));
    return { appName: read(2, nameEnd), version: read(nameEnd + 1, versionEnd) };
  }

  async openApp(name: string): Promise<void> {
    await this.#send({ ins: 0xd8, data: new TextEncoder().encode(name) });
  }

  async closeApp(): Promise<void> {
    await this.#send({ cla: 0xb0, ins: 0xa7 });
  }

  /** With `display` the device shows the address for the user to compare. */
  async getAddress(path: string, display = false): Promise<LedgerPublicKey> {
    const answer = await this.#send({ ins: 0x02, p1: display ? 1 : 0, p2: 1, data: encodePath(path) });
    // Key and address each follow a length byte; the address is text without "0x", and 32 bytes of
    // chain code come after it. With a 65-byte key and 40 digits, `keyEnd` is 66 and `addressEnd`
    // 107, so at least 139 bytes are needed.
    const keyEnd = 1 + (answer[0] ?? 0);
    const addressEnd = keyEnd + 1 + (answer[keyEnd] ?? 0);
    const address = `0x${new TextDecoder().decode(answer.subarray(keyEnd + 1, addressEnd))}`;
    if (!/^0x[0-9a-f]{40}$/i.test(address) || answer.length < addressEnd + 32) throw unreadable();
    const chainCode = bytesToHex(answer.subarray(addressEnd, addressEnd + 32));
    return { publicKey: bytesToHex(answer.subarray(1, keyEnd)), address, chainCode };
  }

  signTransaction(path: string, transaction: Uint8Array): Promise<LedgerSignature> {
    const start = encodePath(path);
    const size = getChunkSize({ transaction, pathLength: start.length, most: MOST_BYTES });
    return this.#sendInChunks({ ins: 0x04, data: concatBytes(start, transaction), size });
  }

  signMessage(path: string, message: Uint8Array): Promise<LedgerSignature> {
    return this.#sendInChunks({ ins: 0x08, data: concatBytes(encodePath(path), toUint(message.length, 4), message) });
  }

  async signTypedData(path: string, typedData: LedgerTypedData): Promise<LedgerSignature> {
    // Spreading the generator builds the whole series first, so data that does not fit throws
    // before the device has received a command.
    for (const command of [...describeTypedData(typedData)]) await this.#send(command);
    return readSignature(await this.#send({ ins: 0x0c, p2: 1, data: encodePath(path) }));
  }

  signAuthorization(
    path: string,
    { chainId, contractAddress, nonce }: { chainId: number; contractAddress: string; nonce: number },
  ): Promise<LedgerSignature> {
    const fields = [Uint8Array.of(1), hexToBytes(contractAddress), toUint(chainId, 8), toUint(nonce, 8)];
    // Each field is written as tag, length and value, with its place in the list as the tag. With
    // a 20-byte address the record has 3 + 22 + 10 + 10 = 45 bytes, so the two length bytes before
    // it are `00 2d`.
    const record = concatBytes(...fields.map((field, tag) => Uint8Array.of(tag, field.length, ...field)));
    const data = concatBytes(encodePath(path), toUint(record.length, 2), record);
    return this.#sendInChunks({ ins: 0x34, data, first: 0x01, next: 0x00 });
  }

  async #sendInChunks({
    ins,
    data,
    size = MOST_BYTES,
    first = 0x00,
    next = 0x80,
  }: {
    ins: number;
    data: Uint8Array;
    size?: number;
    first?: number;
    next?: number;
  }): Promise<LedgerSignature> {
    let answer = new Uint8Array();
    for (let start = 0; start < data.length; start += size) {
      // Only the first chunk carries the path. The answers to earlier chunks are overwritten,
      // since the signature comes with the last one.
      answer = await this.#send({ ins, p1: start === 0 ? first : next, data: data.slice(start, start + size) });
    }
    return readSignature(answer);
  }

  async #send({ cla = 0xe0, ins, p1 = 0, p2 = 0, data = new Uint8Array() }: Command) {
    const answer = await this.transport.exchange(Uint8Array.of(cla, ins, p1, p2, data.length, ...data));
    if (answer.length < 2) throw new DisconnectedDevice();
    const status = answer.at(-2)! * 256 + answer.at(-1)!;
    if (status !== DONE) throw new TransportStatusError(status);
    return Uint8Array.from(answer.subarray(0, -2));
  }
}

function readSignature(answer: Uint8Array): LedgerSignature {
  if (answer.length !== 65) throw unreadable();
  return { v: answer[0]!, r: bytesToHex(answer.subarray(1, 33)), s: bytesToHex(answer.subarray(33)) };
}

/** The number of steps, then each step in four bytes. The first bit marks a hardened step. */
function encodePath(path: string): Uint8Array {
  const steps = path.replace(/^m\//, '').split('/');
  if (!steps.every((step) => /^\d{1,10}'?$/.test(step))) throw new Error('This is no path of a key');
  // The mark is added and not combined with `|`, which would give a negative number in JavaScript.
  // `m/44'/60'` becomes `02 8000002c 8000003c`.
  const numbers = steps.map((step) => Number.parseInt(step, 10) + (step.endsWith("'") ? 0x80000000 : 0));
  return concatBytes(Uint8Array.of(steps.length), ...numbers.map((number) => toUint(number, 4)));
}

/**
 * Big-endian, with zeros on the left: 300 in two bytes is `01 2c`. The value must fit, because
 * nothing is cut off.
 */
function toUint(value: number, size: number): Uint8Array {
  return hexToBytes(value.toString(16).padStart(size * 2, '0'));
}

function unreadable(): Error {
  return new Error('The Ledger gave an answer that cannot be read');
}
