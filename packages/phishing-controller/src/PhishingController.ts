/*
 * Judges sites by a downloaded block list first and by verdicts of a remote service second, and
 * judges addresses and tokens by the service alone. Scans run through `#scan`, which takes fresh
 * verdicts from the state, asks for the rest and stores the answers with `#remember`. The block
 * list and the set of known addresses live in private fields outside the state. Failed requests
 * are logged and turned into `false`, `hasFailed` or a missing result instead of an exception.
 * `testOrigin` is synchronous, so it can only use the list already loaded and starts an update in
 * the background.
 */
import { BaseController, createProjectLogger, type FetchFunction, isYoungerThan } from '@nembra/controller-host';
import { type CaipAccountId, type CaipAssetType, KnownCaipNamespace } from '@nembra/primitives';
import { getEffectiveRecipient, TransactionStatus } from '@nembra/transaction-controller';
import { fetchPhishingList, fetchVerdicts, type ScanKind, type VerdictOf } from './api';
import { findLookalikes } from './findLookalikes';
import {
  type AddressMatch,
  type AddressScanResult,
  type PhishingControllerMessenger,
  type PhishingControllerMethods,
  type PhishingControllerState,
  RecommendedAction,
  type Scanned,
  type TokenScanResult,
  type UrlScanResult,
} from './types';

const log = createProjectLogger('phishing-controller');

// Visited sites and payment recipients are private, so they are neither stored nor logged.
const flags = { persist: false, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
const metadata = { urlScanCache: flags, addressScanCache: flags, tokenScanCache: flags };

export const getDefaultPhishingControllerState = (): PhishingControllerState => ({
  urlScanCache: {},
  addressScanCache: {},
  tokenScanCache: {},
});

/**
 * Once this old, the list is fetched again at the next request for it; until then it keeps being
 * used.
 */
const LIST_FRESH_MS = 60 * 60 * 1000;
/** A page can have its frames tested many times a second, also while the list cannot be loaded. */
const LIST_PAUSE_MS = 60 * 1000;
const VERDICT_FRESH_MS = 15 * 60 * 1000;
/**
 * Applies to each of the three caches separately.
 */
const MAX_CACHED = 250;

export type PhishingControllerOptions = {
  messenger: PhishingControllerMessenger;
  /**
   * Paths such as "/list" are appended directly, so it must not end in a slash.
   */
  baseUrl: string;
  /** If false, no requests are sent. */
  mayAskServices(): boolean;
  fetchFunction?: FetchFunction;
};

/** Detects fraudulent sites, addresses and tokens. Its data is not stored between starts. */
export class PhishingController
  extends BaseController<'PhishingController', PhishingControllerState, PhishingControllerMessenger>
  implements PhishingControllerMethods
{
  readonly #options: Omit<PhishingControllerOptions, 'messenger'>;
  // Not part of the state: a hundred thousand names would be copied into the store.
  #list = new Set<string>();
  /**
   * Set only after a successful fetch. Undefined means that the list is still the empty one from
   * the start.
   */
  #listFetchedAt: number | undefined;
  /**
   * Counts attempts, also failed ones. The 0 makes the first `testOrigin` start a load.
   */
  #listAskedAt = 0;
  /**
   * The load that is under way, if there is one; callers share it.
   */
  #listRequest: Promise<boolean> | undefined;
  /**
   * Built at the first check and kept until contacts or transactions change.
   */
  #knownAddresses: Set<string> | undefined;

  constructor({ messenger, ...options }: PhishingControllerOptions) {
    super({ name: 'PhishingController', metadata, messenger, state: getDefaultPhishingControllerState() });
    this.#options = options;
    messenger.registerMethodActionHandlers(this, [
      'maybeUpdateState',
      'testOrigin',
      'scanUrl',
      'bulkScanUrls',
      'bulkScanTokens',
      'scanAddress',
      'checkAddressPoisoning',
    ]);
    // Only drops the set. These events can come often, and reading all contacts and transactions
    // again can wait until an address is checked.
    const forgetKnownAddresses = () => {
      this.#knownAddresses = undefined;
    };
    messenger.subscribe('AddressBookController:stateChange', forgetKnownAddresses);
    messenger.subscribe('TransactionController:stateChange', forgetKnownAddresses);
  }

  async maybeUpdateState(): Promise<boolean> {
    // Comes before the question about services, so a fresh list still counts as current when
    // requests are switched off.
    if (this.#listFetchedAt !== undefined && isYoungerThan(LIST_FRESH_MS, this.#listFetchedAt)) return true;
    if (!this.#options.mayAskServices()) return false;
    // Set only when a request is allowed. Otherwise a test made while services are off would delay
    // the first load after they are switched on by up to a minute.
    this.#listAskedAt = Date.now();
    // Callers that come during a load get the same promise. It is cleared afterwards, or an old
    // result would be returned for good.
    this.#listRequest ??= this.#updateList().finally(() => {
      this.#listRequest = undefined;
    });
    return this.#listRequest;
  }

  testOrigin(origin: string): boolean {
    // The content of a Moxel may ask before any page was opened. Its links are tested again when they are pressed.
    if (!isYoungerThan(LIST_PAUSE_MS, this.#listAskedAt)) void this.maybeUpdateState();
    // Text that is not a web address gives an empty host name, which is never listed.
    return this.#isListed(readHostname(origin));
  }

  async scanUrl(url: string): Promise<UrlScanResult> {
    const results = await this.bulkScanUrls([url]);
    // `bulkScanUrls` returns an entry for each URL it is given, so this one exists.
    return results[url]!;
  }

  async bulkScanUrls(urls: string[]): Promise<Record<string, UrlScanResult>> {
    // Keeps each URL beside its host name, because the answer is keyed by the URLs as given while
    // scans go by host.
    const hostnames = new Map(urls.map((url) => [url, readHostname(url)]));
    const toResult = (recommendedAction: RecommendedAction, hostname: string) => ({ hostname, recommendedAction });
    // Two pages of one site lead to one question, and the empty name of an unreadable URL is left
    // out.
    const asked = [...new Set(hostnames.values())].filter(Boolean);
    // The list goes before the cache, so a site listed since its last scan is blocked although an
    // older verdict is still fresh. Listed hosts are not sent to the service.
    const listed = asked.filter((hostname) => this.#isListed(hostname));
    const blocked = new Map(listed.map((hostname) => [hostname, toResult(RecommendedAction.Block, hostname)]));
    if (blocked.size > 0) this.#remember('urlScanCache', blocked);
    const others = asked.filter((hostname) => !blocked.has(hostname));
    const { results, hasFailed } = await this.#scan('sites', 'urlScanCache', others, toResult);
    // The list wins over a scan result, and `None` fills the gaps. `hasFailed` is added only to
    // hosts without any result, so a cached verdict stays valid when the request for another host
    // fails.
    return Object.fromEntries(
      Array.from(hostnames, ([url, hostname]) => [
        url,
        blocked.get(hostname) ??
          results.get(hostname) ?? {
            ...toResult(RecommendedAction.None, hostname),
            ...(hasFailed && hostname !== '' && { hasFailed }),
          },
      ]),
    );
  }

  async bulkScanTokens(assetIds: CaipAssetType[]): Promise<Record<CaipAssetType, TokenScanResult>> {
    // Drops `hasFailed`, so a caller notices a failed scan only by the tokens that are missing.
    const { results } = await this.#scan('tokens', 'tokenScanCache', assetIds, (resultType) => ({ resultType }));
    return Object.fromEntries(results);
  }

  async scanAddress(accountId: CaipAccountId): Promise<AddressScanResult | undefined> {
    // The same id is sent, cached and looked up, so two spellings of one EVM address share an
    // entry.
    const id = toCacheId(accountId);
    const { results } = await this.#scan('addresses', 'addressScanCache', [id], (resultType) => ({ resultType }));
    return results.get(id);
  }

  checkAddressPoisoning(address: string): AddressMatch[] {
    this.#knownAddresses ??= this.#readKnownAddresses();
    return findLookalikes(address, this.#knownAddresses);
  }

  /** Deletes the wallet's scan results. The list of sites stays. */
  clearState(): void {
    // The function returns new empty caches instead of changing the present ones.
    this.update(getDefaultPhishingControllerState);
  }

  async #updateList(): Promise<boolean> {
    try {
      // The old list is replaced only once the new one has arrived. After a failure, both it and
      // its time stay as they were.
      this.#list = await fetchPhishingList(this.#options);
      this.#listFetchedAt = Date.now();
      return true;
    } catch (error) {
      log('The list of phishing sites could not be fetched', error);
      return false;
    }
  }

  /** Returns the results by id, from the cache or the service. */
  async #scan<Kind extends ScanKind, Result>(
    kind: Kind,
    cacheName: keyof PhishingControllerState,
    ids: string[],
    toResult: (verdict: VerdictOf<Kind>, id: string) => Result,
  ): Promise<{ results: Map<string, Result>; hasFailed?: true }> {
    const results = new Map<string, Result>();
    const readCache = () => this.state[cacheName] as Record<string, Scanned<Result>>;
    for (const id of ids) {
      // Looks at own keys only: a host called "constructor" would otherwise find the member that
      // every object inherits.
      const known = Object.hasOwn(readCache(), id) ? readCache()[id] : undefined;
      if (known && isYoungerThan(VERDICT_FRESH_MS, known.timestamp)) results.set(id, known.scanResult);
    }
    const unknown = ids.filter((id) => !results.has(id));
    // With services switched off, the caller gets what is cached, without `hasFailed`.
    if (unknown.length === 0 || !this.#options.mayAskServices()) return { results };
    try {
      const verdicts = await fetchVerdicts(this.#options, kind, unknown);
      const fresh = new Map(Array.from(verdicts, ([id, verdict]) => [id, toResult(verdict, id)]));
      // Only ids with a verdict are stored, so the others are asked about again in the next scan.
      this.#remember(cacheName, fresh);
      for (const [id, result] of fresh) results.set(id, result);
      // One id without a verdict marks the whole scan as failed, but the verdicts that did arrive
      // are still returned.
      return unknown.every((id) => verdicts.has(id)) ? { results } : { results, hasFailed: true };
    } catch (error) {
      log(`The scan of ${kind} failed`, error);
      return { results, hasFailed: true };
    }
  }

  #remember(cacheName: keyof PhishingControllerState, results: Map<string, unknown>): void {
    const timestamp = Date.now();
    // All entries of one answer share a timestamp and therefore expire together.
    const entries = Array.from(results, ([id, scanResult]) => [id, { scanResult, timestamp }] as const);
    // New results are added last, so that the oldest ones are dropped.
    const others = Object.entries(this.state[cacheName]).filter(([id]) => !results.has(id));
    // With 249 other entries and 3 new ones there are 252, so the first 2, the oldest, are cut
    // off.
    this.update((state) => {
      (state[cacheName] as Record<string, unknown>) = Object.fromEntries([...others, ...entries].slice(-MAX_CACHED));
    });
  }

  #isListed(hostname: string): boolean {
    // For "login.trap.example" this tries "login.trap.example" and "trap.example" but not
    // "example". An empty name has a single label and matches nothing.
    const labels = hostname.split('.');
    // Never match a whole top-level domain.
    return labels.some((_, index) => labels.length - index > 1 && this.#list.has(labels.slice(index).join('.')));
  }

  /** Contacts and earlier recipients. */
  #readKnownAddresses(): Set<string> {
    const { addressBook } = this.messenger.call('AddressBookController:getState');
    const { transactions } = this.messenger.call('TransactionController:getState');
    // The address book is grouped by chain. The groups are merged, so a contact counts whatever
    // chain it was saved for.
    const contacts = Object.values(addressBook).flatMap((entries) => Object.values(entries));
    const paid = transactions.filter(({ status }) => status === TransactionStatus.confirmed).map(getEffectiveRecipient);
    // Lower case lets the set merge spellings of one address, and `flatMap` drops transactions
    // without a recipient.
    return new Set(
      [...contacts.map(({ address }) => address), ...paid].flatMap((address) => address?.toLowerCase() ?? []),
    );
  }
}

/** In lower case on chains where case does not matter. */
const toCacheId = (accountId: CaipAccountId) =>
  accountId.startsWith(`${KnownCaipNamespace.Eip155}:`) ? accountId.toLowerCase() : accountId;

/** The host name of a URL in the list's format; empty for anything else. */
function readHostname(url: string): string {
  // `new URL` throws on text that it cannot parse, which counts as having no host name.
  try {
    const { protocol, hostname } = new URL(url);
    // A name with a trailing dot leads to the same site.
    return /^https?:$/.test(protocol) ? hostname.toLowerCase().replace(/\.$/, '') : '';
  } catch {
    return '';
  }
}
