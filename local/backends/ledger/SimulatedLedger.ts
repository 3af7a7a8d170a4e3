/*
 * Simulates a hardware wallet at the level of its byte protocol. `exchange` passes a command to
 * `#run`, which handles the lock and the app switching and leaves the rest to the Ethereum app,
 * and it turns the result or a thrown error into bytes with a status word. Long requests arrive in
 * chunks that `#collect` joins; a signing method answers with no data until its request is whole.
 * It then asks the owner through `#ask`, which may wait for `press`, and signs with a key derived
 * from the current phrase.
 */
import { HDKey } from '@scure/bip32';
import { mnemonicToSeedSync } from '@scure/bip39';
import {
  concat,
  type Hex,
  hexToBytes,
  hexToNumber,
  keccak256,
  parseSignature,
  parseTransaction,
  type TransactionSerializable,
  toBytes,
  toHex,
} from 'viem';
import { type PrivateKeyAccount, privateKeyToAccount } from 'viem/accounts';
import { ledgerPhrases } from './phrases';
import { seemsWhole } from './rlp';
import { TypedDataReader } from './TypedDataReader';

/** Settings of the simulated device and its owner. */
export type LedgerMood = {
  isLocked?: boolean;
  /** The app that is open at first; Ethereum by default. */
  app?: string;
  /**
   * Signing requests follow this setting, and `waits` holds them until `press` is called. Opening
   * an app heeds only `refuses`, and reading an address never asks.
   */
  owner?: 'approves' | 'refuses' | 'waits';
  signsBlindly?: boolean;
  phrase?: keyof typeof ledgerPhrases;
};

export const StatusWord = {
  done: 0x9000,
  locked: 0x5515,
  refused: 0x6985,
  dataRefused: 0x6a80,
  otherApp: 0x6511,
  unknownCommand: 0x6d00,
  unknownApp: 0x6807,
} as const;

const DASHBOARD = 'BOLOS';
const VERSIONS: Record<string, string> = { [DASHBOARD]: '2.4.2', Ethereum: '1.22.1', Bitcoin: '2.4.5' };

/**
 * Carries a status word out of any depth of the command handling to `exchange`, which turns it
 * into the answer.
 */
class Refusal extends Error {
  constructor(readonly status: number) {
    super(`The device answers ${status.toString(16)}`);
  }
}

type Command = { ins: number; p1: number; p2: number; data: Uint8Array };

/** A simulated Ledger that answers command bytes. It signs only data that it can decode. */
export class SimulatedLedger {
  readonly #getMood: () => LedgerMood;
  readonly #seeds = new Map<string, HDKey>();
  #lastMood: LedgerMood | undefined;
  #app = 'Ethereum';
  /**
   * Shared by the chunked commands: the first chunk of any of them drops what an earlier one left
   * behind.
   */
  #collected = new Uint8Array();
  #typedData = new TypedDataReader();
  #asked: { answer(isApproved: boolean): void } | undefined;
  #shown = '';

  constructor(getMood: () => LedgerMood = () => ({})) {
    this.#getMood = getMood;
  }

  /** The text on its screen. */
  get screen(): string {
    if (this.#mood.isLocked) return 'Locked';
    return this.#asked ? this.#shown : this.#app === DASHBOARD ? 'Dashboard' : `${this.#app} is ready`;
  }

  /** Approves or refuses the shown request; false when there is none. */
  press(isApproved: boolean): boolean {
    // Cleared before the answer is given, so one request cannot be answered twice.
    const asked = this.#asked;
    this.#asked = undefined;
    asked?.answer(isApproved);
    return asked !== undefined;
  }

  /** Answers one command with data and a status word. `signal` aborts when the connection is lost. */
  async exchange(apdu: Uint8Array, signal?: AbortSignal): Promise<Uint8Array> {
    try {
      return Uint8Array.from([...(await this.#run(apdu, signal)), ...toBytes(StatusWord.done, { size: 2 })]);
    } catch (error) {
      // Unreadable data gets the same status word as refused data.
      return toBytes(error instanceof Refusal ? error.status : StatusWord.dataRefused, { size: 2 });
    }
  }

  get #mood(): LedgerMood {
    const mood = this.#getMood();
    // Compares identity, not content: while the same object comes back, the app that commands
    // opened stays open; a new object, even with equal settings, sets the app anew.
    if (mood !== this.#lastMood) {
      this.#lastMood = mood;
      this.#app = mood.app ?? 'Ethereum';
    }
    return mood;
  }

  async #run(apdu: Uint8Array, signal?: AbortSignal): Promise<Uint8Array> {
    const [cla = 0, ins = 0, p1 = 0, p2 = 0, length = 0] = apdu;
    const command = { ins, p1, p2, data: apdu.slice(5, 5 + length) };
    // Reading the mood also brings `#app` up to date, so this must come before the checks that
    // depend on the app.
    if (this.#mood.isLocked) throw new Refusal(StatusWord.locked);
    if (cla === 0xb0 && ins === 0x01) return this.#tellApp();
    if (cla === 0xb0 && ins === 0xa7) {
      this.#app = DASHBOARD;
      return new Uint8Array();
    }
    if (cla === 0xe0 && ins === 0xd8) return this.#openApp(new TextDecoder().decode(command.data));
    if (cla !== 0xe0 || this.#app !== 'Ethereum') throw new Refusal(StatusWord.otherApp);
    return this.#runEthereumCommand(command, signal);
  }

  #tellApp(): Uint8Array {
    // Each text is preceded by its length: `Ethereum` becomes 8 and then eight bytes. An app named
    // by the mood must be listed in `VERSIONS`, or this lookup fails and the command ends as
    // refused data.
    const text = (value: string) => [value.length, ...new TextEncoder().encode(value)];
    return Uint8Array.from([1, ...text(this.#app), ...text(VERSIONS[this.#app]!), 1, 0]);
  }

  #openApp(name: string): Uint8Array {
    // An app opens only from the dashboard, so a client must close the current one first.
    if (this.#app !== DASHBOARD) throw new Refusal(StatusWord.otherApp);
    if (!Object.hasOwn(VERSIONS, name)) throw new Refusal(StatusWord.unknownApp);
    if (this.#mood.owner === 'refuses') throw new Refusal(StatusWord.refused);
    this.#app = name;
    return new Uint8Array();
  }

  async #runEthereumCommand({ ins, p1, p2, data }: Command, signal?: AbortSignal): Promise<Uint8Array> {
    switch (ins) {
      case 0x02: {
        const key = this.#derive(readPath(data).path);
        const { address, publicKey } = toAccount(key);
        const name = new TextEncoder().encode(address.slice(2));
        // The public key is uncompressed and thus 65 bytes long. The address follows as 40
        // characters of text without `0x`, and the chain code only when `p2` is 1.
        const answer = [65, ...hexToBytes(publicKey), name.length, ...name, ...(p2 === 1 ? key.chainCode! : [])];
        return Uint8Array.from(answer);
      }
      case 0x06: {
        const version = VERSIONS.Ethereum!.split('.').map(Number);
        return Uint8Array.from([this.#signsBlindly ? 1 : 0, ...version]);
      }
      case 0x04:
        return this.#signTransaction(this.#collect(data, p1 === 0), signal);
      case 0x08:
        return this.#signMessage(this.#collect(data, p1 === 0), signal);
      // This command marks its first chunk with a `p1` of 1, while the two above use 0.
      case 0x34:
        return this.#signAuthorization(this.#collect(data, p1 === 1), signal);
      case 0x1a:
        // Definitions that come after values belong to a new message. The reset here also clears
        // the remains of a message that was never signed or could not be read.
        if (this.#typedData.hasValues) this.#typedData = new TypedDataReader();
        if (p2 === 0) this.#typedData.define(new TextDecoder().decode(data));
        else this.#typedData.addField(data);
        return new Uint8Array();
      case 0x1c:
        if (p2 === 0) this.#typedData.begin(new TextDecoder().decode(data));
        else if (p2 === 0x0f) this.#typedData.addList(data[0]!);
        else this.#typedData.addValue(data, p1 === 0);
        return new Uint8Array();
      case 0x0c:
        return this.#signTypedData(data, p2 === 0, signal);
      default:
        throw new Refusal(StatusWord.unknownCommand);
    }
  }

  get #signsBlindly(): boolean {
    return this.#mood.signsBlindly ?? true;
  }

  #collect(data: Uint8Array, isFirst: boolean): Uint8Array {
    this.#collected = Uint8Array.from([...(isFirst ? [] : this.#collected), ...data]);
    return this.#collected;
  }

  async #signTransaction(request: Uint8Array, signal?: AbortSignal): Promise<Uint8Array> {
    const { path, rest } = readPath(request);
    // An empty result still gets the status word for success, which tells the client to send the
    // next chunk.
    if (!seemsWhole(rest)) return new Uint8Array();
    const transaction = parseTransaction(toHex(rest)) as TransactionSerializable;
    // Contract data cannot be shown in words here, so it needs blind signing. The check precedes
    // `#ask`, so the owner never sees such a request.
    if (transaction.data && !this.#signsBlindly) throw new Refusal(StatusWord.dataRefused);
    await this.#ask(`Send ${transaction.value ?? 0n} wei to ${transaction.to ?? 'a new contract'}`, signal);
    const signed = parseTransaction(await this.#account(path).signTransaction(transaction));
    const { r, s, yParity } = signed;
    // Derives the parity from `v` when viem gives none: 38 yields (38 - 35) % 2 = 1, and the older
    // 27 and 28 yield 0 and 1.
    const parity = yParity ?? (signed.v! >= 35n ? Number((signed.v! - 35n) % 2n) : Number(signed.v! - 27n));
    if (transaction.type !== 'legacy') return join({ v: parity, r: r!, s: s! });
    // The protocol has one byte for this value, and four for the chain id.
    let chainId = BigInt(transaction.chainId ?? 0);
    // Drops low bytes until the id fits into four: 0x1122334455 becomes 0x11223344.
    while (chainId > 0xffffffffn) chainId >>= 8n;
    // Keeps the lowest byte only: chain 143 with parity 0 gives 286 + 35 = 321, sent as 65.
    return join({ v: Number((chainId * 2n + 35n + BigInt(parity)) & 0xffn), r: r!, s: s! });
  }

  async #signMessage(request: Uint8Array, signal?: AbortSignal): Promise<Uint8Array> {
    const { path, rest } = readPath(request);
    const length = hexToNumber(toHex(rest.subarray(0, 4)));
    // For a message of 300 bytes, a first chunk that holds 200 of them ends here, and the chunk
    // with the other 100 gets the signature.
    if (rest.length - 4 < length) return new Uint8Array();
    await this.#ask('Sign a message', signal);
    return join(parseSignature(await this.#account(path).signMessage({ message: { raw: rest.slice(4) } })));
  }

  async #signTypedData(request: Uint8Array, isHashed: boolean, signal?: AbortSignal): Promise<Uint8Array> {
    const { path, rest } = readPath(request);
    if (isHashed) {
      if (!this.#signsBlindly) throw new Refusal(StatusWord.dataRefused);
      await this.#ask('Sign hashed typed data', signal);
      // The client sends the two EIP-712 hashes ready-made; the prefix `0x1901` and one more hash
      // complete the digest.
      return join(parseSignature(await this.#account(path).sign({ hash: keccak256(concat(['0x1901', toHex(rest)])) })));
    }
    const typedData = this.#typedData.read();
    // Replaced before the owner is asked, so a refused message leaves nothing for the next one.
    this.#typedData = new TypedDataReader();
    await this.#ask(`Sign ${typedData.primaryType}`, signal);
    return join(parseSignature(await this.#account(path).signTypedData(typedData)));
  }

  async #signAuthorization(request: Uint8Array, signal?: AbortSignal): Promise<Uint8Array> {
    const { path, rest } = readPath(request);
    const fields = rest.subarray(2);
    if (fields.length < rest[0]! * 256 + rest[1]!) return new Uint8Array();
    const values = new Map<number, Hex>();
    // Each field is a tag, a length and the value: tag 1 with 20 bytes of address takes 22 bytes,
    // so the next field starts at 22.
    for (let place = 0; place < fields.length; place += 2 + fields[place + 1]!) {
      values.set(fields[place]!, toHex(fields.subarray(place + 2, place + 2 + fields[place + 1]!)));
    }
    const authorization = {
      contractAddress: values.get(1)!,
      chainId: hexToNumber(values.get(2)!),
      nonce: hexToNumber(values.get(3)!),
    };
    await this.#ask(`Let ${authorization.contractAddress} act for this account`, signal);
    const { r, s, yParity } = await this.#account(path).signAuthorization(authorization);
    return join({ v: yParity!, r, s });
  }

  async #ask(shown: string, signal?: AbortSignal): Promise<void> {
    const { owner = 'approves' } = this.#mood;
    if (owner === 'refuses') throw new Refusal(StatusWord.refused);
    if (owner === 'approves') return;
    // Refuses a request that is still open; otherwise its promise would never settle once `#asked`
    // is overwritten.
    this.press(false);
    this.#shown = shown;
    const isApproved = await new Promise<boolean>((answer) => {
      const asked = { answer };
      this.#asked = asked;
      signal?.addEventListener('abort', () => {
        // The comparison keeps a lost connection from refusing a newer request that has taken the
        // place of its own.
        if (this.#asked === asked) this.press(false);
      });
    });
    if (!isApproved) throw new Refusal(StatusWord.refused);
  }

  #account(path: string): PrivateKeyAccount {
    return toAccount(this.#derive(path));
  }

  #derive(path: string): HDKey {
    const phrase = ledgerPhrases[this.#mood.phrase ?? 'own'];
    // Turning a phrase into a seed is slow by design, so the root key is kept for each phrase.
    const root = this.#seeds.get(phrase) ?? HDKey.fromMasterSeed(mnemonicToSeedSync(phrase));
    this.#seeds.set(phrase, root);
    return root.derive(path);
  }
}

function toAccount(key: HDKey): PrivateKeyAccount {
  return privateKeyToAccount(toHex(key.privateKey!));
}

/** Reads a derivation path: a count, then four bytes for each level. */
function readPath(bytes: Uint8Array): { path: string; rest: Uint8Array } {
  const [count = 0] = bytes;
  // The offset matters because `bytes` may be a view into a larger buffer. A path shorter than its
  // count makes `getUint32` throw, which ends as refused data.
  const view = new DataView(bytes.buffer, bytes.byteOffset);
  const steps = Array.from({ length: count }, (_, step) => view.getUint32(1 + step * 4));
  const names = steps.map((step) => (step >= 0x80000000 ? `${step - 0x80000000}'` : `${step}`));
  return { path: ['m', ...names].join('/'), rest: bytes.slice(1 + count * 4) };
}

/**
 * `??` keeps a `v` of 0, which typed transactions use. Padding `r` and `s` to 32 bytes keeps the
 * answer at 65 bytes even if they begin with zeros.
 */
function join({ v, yParity, r, s }: { v?: number | bigint; yParity?: number; r: Hex; s: Hex }): Uint8Array {
  return concat([Uint8Array.of(Number(v ?? 27 + yParity!)), toBytes(r, { size: 32 }), toBytes(s, { size: 32 })]);
}
