/*
 * Downloads a signed list of Moxels, stores it and answers whether a given Moxel is verified,
 * blocked or unknown. Updates run through requestUpdate, which lets callers share one download,
 * and a new list replaces the stored one only after its signature, shape and age have been
 * checked. Queries read the stored state and may ask for an update when a Moxel is missing. A
 * failed update leaves the old list in force and only sets a flag, so known blocks survive a lost
 * connection.
 */
import {
  BaseController,
  type ControllerGetStateAction,
  type ControllerStateChangeEvent,
  type FetchFunction,
  fetchAndRead,
  HttpError,
  isYoungerThan,
  type Messenger,
} from '@nembra/controller-host';
import {
  logError,
  type MoxelRegistryControllerActions,
  type MoxelRegistryControllerEvents,
  type MoxelRegistryControllerMethods,
  MoxelRegistryStatus,
  type RegistryMetadata,
  type RegistryQuery,
  type RegistryVerdict,
} from '@nembra/moxel-utils';
import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { utf8ToBytes } from '@noble/hashes/utils';
import { maxSatisfying, satisfies } from 'semver';
import * as v from 'valibot';
import { type RegistryDatabase, RegistryDatabaseSchema } from './schemas';

export type MoxelRegistryControllerState = {
  database: RegistryDatabase | null;
  /**
   * Belongs to the stored database and changes together with it; an equal signature in a download
   * means that the list is unchanged.
   */
  signature: string | null;
  /**
   * Time of the last successful update in milliseconds, even if it brought no new list; null
   * before the first.
   */
  lastUpdated: number | null;
  /**
   * Set by a failed update and cleared by the next successful one. While it is set the list does
   * not count as recent, so the next request fetches at once.
   */
  databaseUnavailable: boolean;
};

export type MoxelRegistryControllerMessenger = Messenger<
  'MoxelRegistryController',
  ControllerGetStateAction<'MoxelRegistryController', MoxelRegistryControllerState> | MoxelRegistryControllerActions,
  ControllerStateChangeEvent<'MoxelRegistryController', MoxelRegistryControllerState> | MoxelRegistryControllerEvents
>;

export type MoxelRegistryControllerOptions = {
  messenger: MoxelRegistryControllerMessenger;
  state?: Partial<MoxelRegistryControllerState>;
  /** The URLs of the database and of its signature. */
  url: { registry: string; signature: string };
  /** A compressed public key in hex. */
  publicKey: string;
  /**
   * Compared with the clientVersions of a verified version, which are looked up by this type.
   */
  clientConfig: { type: 'mobile'; version: string };
  /** Updates the registry when a Moxel is not on the list, since it may have been verified meanwhile. */
  refetchOnAllowlistMiss: boolean;
  fetchFunction?: FetchFunction;
};

/**
 * A list younger than five minutes is not fetched again, however often an update is requested. The
 * periodic update waits for an hour.
 */
const RECENT_MS = 5 * 60_000;
const DUE_MS = 60 * 60_000;

const kept = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true };
const metadata = {
  database: { ...kept, includeInStateLogs: false },
  signature: { ...kept, usedInUi: false },
  lastUpdated: kept,
  databaseUnavailable: kept,
};

/** Keeps the signed list of verified and blocked Moxels, and checks Moxels against it. */
export class MoxelRegistryController
  extends BaseController<'MoxelRegistryController', MoxelRegistryControllerState, MoxelRegistryControllerMessenger>
  implements MoxelRegistryControllerMethods
{
  readonly #options: MoxelRegistryControllerOptions;
  /**
   * The running update, or undefined when there is none.
   */
  #update: Promise<void> | undefined;

  constructor(options: MoxelRegistryControllerOptions) {
    const { messenger, state } = options;
    super({
      name: 'MoxelRegistryController',
      metadata,
      messenger,
      state: { database: null, signature: null, lastUpdated: null, databaseUnavailable: false, ...state },
    });
    this.#options = options;
    messenger.registerMethodActionHandlers(this, [
      'get',
      'getMetadata',
      'resolveVersion',
      'requestUpdate',
      'requestPeriodicUpdate',
    ]);
  }

  /**
   * The Moxels are judged concurrently, and misses among them share one update. With isFresh the
   * update happens beforehand, and the flag is passed on so that a miss does not request another.
   */
  async get(moxels: Record<string, RegistryQuery>, isFresh = false): Promise<Record<string, RegistryVerdict>> {
    if (isFresh) await this.requestUpdate();
    const verdicts = Object.entries(moxels).map(
      async ([moxelId, query]) => [moxelId, await this.#getSingle(moxelId, query, isFresh)] as const,
    );
    return Object.fromEntries(await Promise.all(verdicts));
  }

  getMetadata(moxelId: string): RegistryMetadata | undefined {
    return this.#findEntry(moxelId)?.metadata;
  }

  async resolveVersion(moxelId: string, versionRange: string, isFresh = false): Promise<string> {
    if (!isFresh) await this.requestUpdate();
    // Candidates are the verified versions that suit this client and are not blocked, by id or by
    // checksum.
    const versions = Object.entries(this.#findEntry(moxelId)?.versions ?? {}).filter(
      ([version, { checksum, clientVersions }]) =>
        this.#isCompatible(clientVersions) && !this.#findBlock(moxelId, { version, checksum }),
    );
    // This runs after every login and mostly finds nothing, so the version library is loaded only when needed.
    if (versions.length === 0) return versionRange;
    // Picks the highest candidate in the range, or returns the range unchanged if none fits.
    // Prereleases are not included here, so "*" does not select 2.0.0-beta.1.
    return (
      maxSatisfying(
        versions.map(([version]) => version),
        versionRange,
      ) ?? versionRange
    );
  }

  requestUpdate(): Promise<void> {
    // Callers that arrive during an update get the same promise. It is cleared after success and
    // failure alike, otherwise no later update could start.
    this.#update ??= this.#fetchDatabase().finally(() => {
      this.#update = undefined;
    });
    return this.#update;
  }

  async requestPeriodicUpdate(): Promise<void> {
    if (!this.#isYoungerThan(DUE_MS)) await this.requestUpdate();
  }

  async #fetchDatabase(): Promise<void> {
    const { messenger } = this;
    if (this.#isYoungerThan(RECENT_MS)) {
      // Listeners are told even when nothing was fetched, with false for an unchanged list.
      messenger.publish('MoxelRegistryController:registryUpdated', false);
      return;
    }
    const { url, publicKey } = this.#options;
    try {
      // The list is kept as text because the signature covers its exact characters; parsing and
      // writing it again could change them.
      const [text, signatureText] = await Promise.all([this.#fetchText(url.registry), this.#fetchText(url.signature)]);
      const { signature } = v.parse(v.object({ signature: v.string() }), JSON.parse(signatureText));
      // With a known signature the downloaded text is neither checked nor stored, and only the
      // time and the flag are renewed.
      const isChanged = signature !== this.state.signature;
      const change: Partial<MoxelRegistryControllerState> = { lastUpdated: Date.now(), databaseUnavailable: false };
      if (isChanged) {
        // Verified before the text is parsed, over its SHA-256 hash. The signature may carry a
        // "0x" prefix, which is removed because the library expects bare hex.
        const isGenuine = secp256k1.verify(signature.replace(/^0x/, ''), sha256(utf8ToBytes(text)), publicKey);
        if (!isGenuine) throw new Error('The registry of Moxels bears a wrong signature.');
        const database = v.parse(RegistryDatabaseSchema, JSON.parse(text));
        // A missing date counts as 0, so once a dated list is stored, an undated one is refused.
        // Lists of the same date are accepted.
        const isOlder = (database.createdAt ?? 0) < (this.state.database?.createdAt ?? 0);
        if (isOlder) throw new Error('The registry of Moxels is older than the one that is known.');
        Object.assign(change, { database, signature });
      }
      // Everything is written in one step and only after all checks, so the stored signature and
      // database stay a pair.
      this.update((state) => ({ ...state, ...change }) as MoxelRegistryControllerState);
      messenger.publish('MoxelRegistryController:registryUpdated', isChanged);
    } catch (error) {
      logError('The registry of Moxels could not be fetched.', error);
      // Database, signature and time remain as they were. The error ends here, so callers of
      // requestUpdate learn of the failure from the state and not from a rejection.
      this.update((state) => {
        state.databaseUnavailable = true;
        return undefined;
      });
    }
  }

  #fetchText(url: string): Promise<string> {
    // Phones cache responses too, and ignore the `cache` option.
    const options = { fetchFunction: this.#options.fetchFunction, headers: { 'Cache-Control': 'no-cache' } };
    return fetchAndRead(url, options, (response) => {
      // An error page must not be taken for the list; the exception ends in the catch block of
      // #fetchDatabase.
      if (!response.ok) throw new HttpError(response.status, `The registry answered with status ${response.status}.`);
      return response.text();
    });
  }

  async #getSingle(moxelId: string, query: RegistryQuery, hasRefetched: boolean): Promise<RegistryVerdict> {
    // Blocks come first, so a Moxel that is both verified and blocked counts as blocked.
    const block = this.#findBlock(moxelId, query);
    if (block) return { status: MoxelRegistryStatus.Blocked, reason: block.reason };
    const versions = this.#findEntry(moxelId)?.versions ?? {};
    // The version comes from the query, so inherited names such as "constructor" must not be
    // found.
    const verified = Object.hasOwn(versions, query.version) ? versions[query.version] : undefined;
    if (verified?.checksum === query.checksum && this.#isCompatible(verified.clientVersions)) {
      return { status: MoxelRegistryStatus.Verified };
    }
    // Judges again from the start after the update, since the new list may verify the Moxel or
    // block it. Passing true limits this to one repetition.
    if (this.#options.refetchOnAllowlistMiss && !hasRefetched) {
      await this.requestUpdate();
      return this.#getSingle(moxelId, query, true);
    }
    const { Unavailable, Unverified } = MoxelRegistryStatus;
    // Unavailable means that the last update failed, so the absence from the list proves little.
    return { status: this.state.databaseUnavailable ? Unavailable : Unverified };
  }

  #findEntry(moxelId: string) {
    const { verifiedMoxels = {} } = this.state.database ?? {};
    return Object.hasOwn(verifiedMoxels, moxelId) ? verifiedMoxels[moxelId] : undefined;
  }

  /**
   * Finds the first matching block, or undefined without a database. An entry with an id needs a
   * version in its range, prereleases included: "^2.0.0" also covers 2.3.0-beta.1. An entry with a
   * checksum applies under every id.
   */
  #findBlock(moxelId: string, { version, checksum }: RegistryQuery) {
    return this.state.database?.blockedMoxels.find((block) =>
      'id' in block
        ? block.id === moxelId && satisfies(version, block.versionRange, { includePrerelease: true })
        : block.checksum === checksum,
    );
  }

  /**
   * No clientVersions, or none for this type of client, means no restriction. A range "^1.0.0"
   * excludes client 2.0.0.
   */
  #isCompatible(clientVersions: Record<string, string> | undefined): boolean {
    const { type, version } = this.#options.clientConfig;
    const range = clientVersions?.[type];
    return range === undefined || satisfies(version, range, { includePrerelease: true });
  }

  /**
   * False after a failed update and before the first successful one, whatever the limit, so both
   * cases lead to a fetch.
   */
  #isYoungerThan(limitMs: number): boolean {
    const { lastUpdated, databaseUnavailable } = this.state;
    return !databaseUnavailable && lastUpdated !== null && isYoungerThan(limitMs, lastUpdated);
  }
}
