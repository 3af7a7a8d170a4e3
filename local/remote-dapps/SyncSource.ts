import { isRecord, type Json } from '@nembra/primitives';
import { base64 } from '@scure/base';
import { toHex } from 'viem';
import { mnemonicToAccount } from 'viem/accounts';
import { testWallets } from '../wallets';
import { DappClient } from './DappClient';

export type SyncSourceMood =
  'normal' | 'cancels' | 'expired' | 'malformed' | 'silent' | 'sends-twice' | 'sends-early' | 'keys-first';

/** A public example key from many manuals. */
export const SYNCED_KEY = '0x4c0883a69102937d6231471b5dbb6204fe5129617082792ae468d01a3f362318';

const encode = (secret: string) => base64.encode(new TextEncoder().encode(secret));

/** Its wallets: two phrases, the first with a gap in its accounts, and a private key. */
export const SYNCED_ENTRIES = [
  {
    type: 'Mnemonic',
    mnemonic: encode(testWallets.manyAccounts.recoveryPhrase),
    name: 'Family',
    isPrimary: true,
    groups: [
      { groupIndex: 0, name: 'Account 2' },
      { groupIndex: 1, name: 'Savings', pinned: true },
      { groupIndex: 3, name: 'Account 1', hidden: true },
    ],
  },
  {
    type: 'Mnemonic',
    mnemonic: encode(testWallets.funded.recoveryPhrase),
    name: 'Work',
    groups: [{ groupIndex: 0, name: 'Expenses' }],
  },
  { type: 'PrivateKey', privateKey: encode(SYNCED_KEY), name: 'Old key', pinned: true },
] as const;

/** Private keys that its phrases also derive. */
const DERIVED_KEYS = [
  { phrase: testWallets.funded.recoveryPhrase, addressIndex: 0 },
  { phrase: testWallets.manyAccounts.recoveryPhrase, addressIndex: 3 },
].map(({ phrase, addressIndex }) => {
  const { privateKey } = mnemonicToAccount(phrase, { addressIndex }).getHdKey();
  return { type: 'PrivateKey', privateKey: encode(toHex(privateKey!)), name: 'Copied key' };
});

/** Another installation, which transfers its wallets to a phone. */
export class SyncSource {
  readonly link: string;
  /** The messages received from the phone. */
  readonly heard: { type: string; data?: unknown }[] = [];
  readonly #client: DappClient;
  readonly #mood: SyncSourceMood;

  private constructor(client: DappClient, mood: SyncSourceMood) {
    this.#client = client;
    this.#mood = mood;
    const payload = base64.encode(new TextEncoder().encode(JSON.stringify(client.request)));
    this.link = `nembra://connect/mwp?p=${encodeURIComponent(payload)}`;
    client.onMessage((message) => void this.#take(message));
  }

  static async create({ relayUrl, mood = 'normal' }: { relayUrl: string; mood?: SyncSourceMood }): Promise<SyncSource> {
    const lifeMs = mood === 'expired' ? -1000 : undefined;
    return new SyncSource(await DappClient.create({ relayUrl, mode: 'untrusted', mailbox: 'sync', lifeMs }), mood);
  }

  /** Enters the code that the phone shows. The phone gives up after three wrong ones. */
  async typeCode(code: string): Promise<boolean> {
    if (this.#mood === 'sends-early') await this.#sendWallets().catch(() => undefined);
    return this.#client.accept(code);
  }

  cancel(): Promise<void> {
    return this.send({ type: 'sync-cancel', version: '1.0.0' });
  }

  /** Closes its window. */
  leave(): Promise<void> {
    return this.#client.end();
  }

  send(message: Json): Promise<void> {
    return this.#client.send(message);
  }

  close(): Promise<void> {
    return this.#client.close();
  }

  async #take(message: Json): Promise<void> {
    if (!isRecord(message) || typeof message.type !== 'string') return;
    this.heard.push({ type: message.type, data: message.data });
    if (message.type !== 'sync-offer' || this.#mood === 'silent') return;
    if (this.#mood === 'cancels') return this.cancel();
    await this.#sendWallets();
    if (this.#mood === 'sends-twice') await this.#sendWallets();
  }

  #sendWallets(): Promise<void> {
    const entries = structuredClone(SYNCED_ENTRIES) as unknown as Record<string, Json>[];
    if (this.#mood === 'keys-first') entries.unshift(...DERIVED_KEYS);
    if (this.#mood === 'malformed') entries[1]!.mnemonic = encode('twelve words that are no phrase at all');
    const deadline = this.#client.now() + 60_000;
    return this.send({ type: 'sync-ready', version: '1.0.0', deadline, data: entries as Json });
  }
}
