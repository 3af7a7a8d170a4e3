import { Mutex } from '@nembra/controller-host';
import type { SecretStore } from '~/core/RemoteConnections';
import type { ConnectionMetadata } from './connectPayload';

/** The stored data of a connection, apart from its session. */
export type ConnectionRecord = {
  id: string;
  metadata: ConnectionMetadata;
  connectedAt: number;
  expiresAt: number;
};

type Records = Record<string, ConnectionRecord>;

/** Stores the connections across restarts. The file is encrypted, because it shows what the user is connected to. */
export class ConnectionStore {
  readonly #name: string;
  readonly #open: () => Promise<SecretStore>;
  readonly #turns = new Mutex();

  constructor(name: string, open: () => Promise<SecretStore>) {
    this.#name = name;
    this.#open = open;
  }

  async list(): Promise<ConnectionRecord[]> {
    return Object.values(await this.#read());
  }

  async get(id: string): Promise<ConnectionRecord | undefined> {
    const records = await this.#read();
    return Object.hasOwn(records, id) ? records[id] : undefined;
  }

  set(record: ConnectionRecord): Promise<void> {
    return this.#change((records) => ({ ...records, [record.id]: record }));
  }

  delete(id: string): Promise<void> {
    return this.#change(({ [id]: _gone, ...others }) => others);
  }

  #change(change: (records: Records) => Records): Promise<void> {
    return this.#turns.run(async () => (await this.#open()).setItem(this.#name, change(await this.#read())));
  }

  async #read(): Promise<Records> {
    return (await (await this.#open()).getItem<Records>(this.#name)) ?? {};
  }
}
