import { BaseController } from '@nembra/controller-host';
import { type Hex, isSameAddress, readAmount, resemblesAddress } from '@nembra/primitives';
import { type MetadataAccess, readMetadata } from './readMetadata';
import type {
  ByAccountAndChain,
  FoundNft,
  Nft,
  NftContract,
  NftControllerMessenger,
  NftControllerState,
  NftIdentity,
  NftStandard,
} from './types';

// Owned NFTs are private, so they are left out of logs and snapshots.
const kept = { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
const metadata = { allNfts: kept, allNftContracts: kept, ignoredNfts: kept };

/** How many descriptions are fetched at the same time, each possibly from another host. */
const AT_ONCE = 5;
const LONGEST_POINTER = 2_000;
/** The limit for embedded media of all NFTs together, in characters. */
const MOST_INLINE_MEDIA = 8_000_000;
const MEDIA = ['image', 'imagePreview', 'imageOriginal', 'animation'] as const;
/** The fields with links that the app loads or the user can open. */
const LINKS = ['externalLink', ...MEDIA] as const;

export const getDefaultNftControllerState = (): NftControllerState => ({
  allNfts: {},
  allNftContracts: {},
  ignoredNfts: [],
});

/** Why an NFT cannot be added. Screens show their own text for each reason. */
export type NftErrorReason = 'address' | 'token-id' | 'no-nft' | 'not-owned' | 'unreachable';

export class NftError extends Error {
  override readonly name = 'NftError';

  constructor(readonly reason: NftErrorReason) {
    super(`The piece cannot be added: ${reason}`);
  }
}

export type NftControllerOptions = {
  messenger: NftControllerMessenger;
  state?: Partial<NftControllerState>;
  /** The initial preferences. Later changes come as events. */
  displayNftMedia?: boolean;
  isIpfsGatewayEnabled?: boolean;
  ipfsGateway?: string;
  /** The gateway for users who have not chosen one. */
  defaultIpfsGateway: string;
};

/** Keeps the NFTs that each account has or had, with their untrusted descriptions. */
export class NftController extends BaseController<'NftController', NftControllerState, NftControllerMessenger> {
  #access: MetadataAccess;
  readonly #defaultIpfsGateway: string;
  /** Changes when running requests become outdated, so that their results are ignored. */
  #run = 0;
  #lookCount = 0;
  /** The number of the latest ownership check with an answer, by account and NFT. */
  readonly #answeredLooks = new Map<string, number>();

  constructor({
    messenger,
    state,
    displayNftMedia = true,
    isIpfsGatewayEnabled = true,
    ipfsGateway = '',
    defaultIpfsGateway,
  }: NftControllerOptions) {
    super({ name: 'NftController', metadata, messenger, state: { ...getDefaultNftControllerState(), ...state } });
    this.#defaultIpfsGateway = defaultIpfsGateway;
    this.#access = this.#toAccess({ displayNftMedia, isIpfsGatewayEnabled, ipfsGateway });
    messenger.subscribe('PreferencesController:stateChange', (preferences) => {
      const { isMediaAllowed, ipfsGateway: gateway } = this.#access;
      this.#access = this.#toAccess(preferences);
      const isMore = (this.#access.isMediaAllowed && !isMediaAllowed) || (this.#access.ipfsGateway && !gateway);
      if (isMore) void this.#describeMissing();
    });
    messenger.subscribe('TransactionController:transactionConfirmed', ({ networkClientId, txParams }) => {
      // The transaction may have transferred NFTs, even as part of a larger call.
      void this.checkAndUpdateAllNftsOwnershipStatus(networkClientId, { userAddress: txParams.from }).catch(() => {});
    });
  }

  #toAccess(preferences: {
    displayNftMedia: boolean;
    isIpfsGatewayEnabled: boolean;
    ipfsGateway: string;
  }): MetadataAccess {
    const { displayNftMedia, isIpfsGatewayEnabled, ipfsGateway } = preferences;
    return {
      isMediaAllowed: displayNftMedia,
      ipfsGateway: isIpfsGatewayEnabled ? ipfsGateway || this.#defaultIpfsGateway : undefined,
    };
  }

  /** Adds an NFT manually, even one that was removed before. Throws an `NftError`. */
  async addNft(
    address: string,
    tokenId: string,
    networkClientId: string,
    { userAddress = this.#getSelectedAddress() }: { userAddress?: string } = {},
  ): Promise<void> {
    const run = this.#run;
    const found = await this.findOwnedNft(address, tokenId, networkClientId, { userAddress });
    this.#takesAnswer(userAddress, found, ++this.#lookCount);
    const details = await this.#describeAll([found]);
    if (run !== this.#run) return;
    this.#store(userAddress, details, { isByHand: true });
    await this.#nameContracts(details, userAddress);
  }

  /** Finds an NFT that the account owns by reading only the chain. Throws an `NftError`. */
  async findOwnedNft(
    address: string,
    tokenId: string,
    networkClientId: string,
    { userAddress = this.#getSelectedAddress() }: { userAddress?: string } = {},
  ): Promise<FoundNft> {
    const id = readAmount(tokenId.trim());
    if (!resemblesAddress(address)) throw new NftError('address');
    if (id === undefined || !/^\d+$/.test(tokenId.trim())) throw new NftError('token-id');
    const chainId = this.#getChainId(networkClientId);
    const identity: NftIdentity = { address: address.toLowerCase() as Hex, tokenId: id.toString(), chainId };
    if (!(await this.#seeNewestBlock(networkClientId))) throw new NftError('unreachable');
    const standard = await this.#readStandard(identity.address, networkClientId);
    const method = 'AssetsContractController:getNftHoldings';
    const [amount] = await this.messenger.call(method, userAddress, [{ ...identity, standard }], networkClientId);
    if (amount === undefined) throw new NftError('unreachable');
    if (amount === 0n) throw new NftError('not-owned');
    return { ...identity, standard, ...(standard === 'ERC1155' && { balance: amount.toString() }) };
  }

  async #readStandard(address: Hex, networkClientId: string): Promise<NftStandard> {
    const method = 'AssetsContractController:getTokenStandardAndDetails';
    const { standard } = await this.messenger
      .call(method, address, undefined, undefined, networkClientId)
      .catch(() => ({ standard: undefined }));
    if (standard === 'ERC721' || standard === 'ERC1155') return standard;
    throw new NftError('no-nft');
  }

  /** Adds the results of a search. NFTs that the user has removed are left out. */
  async addNfts(found: readonly FoundNft[], userAddress: string): Promise<void> {
    const run = this.#run;
    const wanted = found.filter((nft) => !this.#isIgnored(nft, userAddress));
    const chainIds = new Set(wanted.filter((nft) => !nft.metadata).map(({ chainId }) => chainId));
    await Promise.all([...chainIds].map((chainId) => this.#seeNewestBlock(this.#getClientId(chainId))));
    const details = await this.#describeAll(wanted);
    if (run !== this.#run) return;
    const doubted = details.filter((nft) => this.#isToldOtherwise(nft, userAddress));
    const withoutAmount = ({ isCurrentlyOwned, balance, ...nft }: Nft): Nft => nft;
    this.#store(
      userAddress,
      details.map((nft) => (doubted.includes(nft) ? withoutAmount(nft) : nft)),
    );
    await this.#nameContracts(details, userAddress);
    const lookAgain = async ([chainId, nfts]: [Hex, Nft[]]) =>
      this.#checkOwnership(nfts, userAddress, this.#getClientId(chainId));
    await Promise.allSettled([...groupByChain(doubted)].map(lookAgain));
  }

  /** An index can be behind the chain, and would restore NFTs that were transferred. */
  #isToldOtherwise(nft: Nft, userAddress: string): boolean {
    const listed = this.state.allNfts[userAddress.toLowerCase()]?.[nft.chainId]?.find((one) => isSameNft(one, nft));
    if (listed?.isCurrentlyOwned === undefined) return false;
    return listed.isCurrentlyOwned !== nft.isCurrentlyOwned || listed.balance !== nft.balance;
  }

  async #describeAll(found: readonly FoundNft[]): Promise<Nft[]> {
    return this.#dropTraps(await mapInGroups(found, (nft) => this.#describe(nft)));
  }

  /**
   * Removes links to known phishing sites. While media are not allowed, no links are shown, so there is nothing to
   * check.
   */
  async #dropTraps(nfts: Nft[]): Promise<Nft[]> {
    if (!this.#access.isMediaAllowed) return nfts;
    const links = nfts.flatMap((nft) => LINKS.flatMap((key) => (isWebLink(nft[key]) ? [nft[key]] : [])));
    if (links.length === 0) return nfts;
    const verdicts = await this.messenger.call('PhishingController:bulkScanUrls', [...new Set(links)]);
    const isTrap = (link: string | undefined) => isWebLink(link) && verdicts[link]?.recommendedAction === 'BLOCK';
    return nfts.map((nft) => {
      const traps = LINKS.filter((key) => isTrap(nft[key]));
      // Set the fields to undefined, so that the stored links are removed too.
      return traps.length === 0 ? nft : { ...nft, ...Object.fromEntries(traps.map((key) => [key, undefined])) };
    });
  }

  /**
   * Adds the metadata from the NFT's contract and the document that it links to. An NFT without metadata is still kept.
   */
  async #describe({ metadata: known, ...nft }: FoundNft): Promise<Nft> {
    const described: Nft = { ...nft, ...known, isCurrentlyOwned: true };
    if (known) return described;
    try {
      const action = `AssetsContractController:get${nft.standard}TokenURI` as const;
      const tokenURI = await this.messenger.call(action, nft.address, nft.tokenId, this.#getClientId(nft.chainId));
      // A URI that contains the whole description would be stored twice.
      const isPointer = tokenURI.length <= LONGEST_POINTER;
      const told = await readMetadata({ tokenURI, tokenId: nft.tokenId }, this.#access).catch(() => undefined);
      return { ...described, ...(isPointer && { tokenURI }), ...told };
    } catch {
      return described;
    }
  }

  #store(userAddress: string, nfts: readonly Nft[], { isByHand = false } = {}): void {
    const owner = userAddress.toLowerCase();
    const fresh = isByHand ? nfts : nfts.filter((nft) => !this.#isIgnored(nft, owner));
    if (fresh.length === 0) return;
    const known = this.state.allNfts[owner] ?? {};
    const byChain = groupByChain(this.#fitInlineMedia(fresh));
    const merged = Array.from(byChain, ([chainId, list]) => [chainId, merge(known[chainId] ?? [], list)] as const);
    this.update((state) => {
      state.allNfts[owner] = { ...known, ...Object.fromEntries(merged) };
      state.ignoredNfts = state.ignoredNfts.filter(
        (ignored) => ignored.owner !== owner || !fresh.some((nft) => isSameNft(ignored, nft)),
      );
    });
  }

  /**
   * Limits embedded media: anyone can send NFTs that contain whole pictures, and all of them are read from storage at
   * every start.
   */
  #fitInlineMedia(nfts: readonly Nft[]): Nft[] {
    const fresh = new Set(nfts.map(toKey));
    const listed = Object.values(this.state.allNfts).flatMap((chains) => Object.values(chains).flat());
    const others = listed.filter((nft) => !fresh.has(toKey(nft)));
    let room = MOST_INLINE_MEDIA - others.reduce((sum, nft) => sum + measureInlineMedia(nft), 0);
    return nfts.map((nft) => {
      const size = measureInlineMedia(nft);
      if (size > room)
        return {
          ...nft,
          ...Object.fromEntries(MEDIA.filter((key) => isInline(nft[key])).map((key) => [key, undefined])),
        };
      room -= size;
      return nft;
    });
  }

  async #nameContracts(nfts: readonly Nft[], userAddress: string): Promise<void> {
    const run = this.#run;
    const owner = userAddress.toLowerCase();
    const isKnown = ({ address, chainId }: NftIdentity) =>
      this.state.allNftContracts[owner]?.[chainId]?.some((contract) => contract.address === address);
    const unknown = new Map(
      nfts.filter((nft) => !isKnown(nft)).map((nft) => [`${nft.chainId}/${nft.address}`, nft] as const),
    );
    const contracts = await mapInGroups([...unknown.values()], async ({ address, chainId, collection }) => {
      const read = (what: 'Name' | 'Symbol') =>
        this.messenger
          .call(`AssetsContractController:getERC721Asset${what}`, address, this.#getClientId(chainId))
          .catch(() => undefined);
      const [name = collection?.name, symbol] = await Promise.all([read('Name'), read('Symbol')]);
      return { address, chainId, name, symbol, logo: collection?.image };
    });
    if (contracts.length === 0 || run !== this.#run) return;
    this.update((state) => {
      for (const { chainId, address, ...details } of contracts) {
        const list = openList(state.allNftContracts, owner, chainId);
        const known = Object.entries(details).filter(([, value]) => value !== undefined);
        const contract: NftContract = { address, ...Object.fromEntries(known) };
        if (!list.some((one) => one.address === address)) list.push(contract);
      }
    });
  }

  /** Removes an NFT from the account's list. Searches will not add it again. */
  removeAndIgnoreNft(
    address: string,
    tokenId: string,
    networkClientId: string,
    { userAddress = this.#getSelectedAddress() }: { userAddress?: string } = {},
  ): void {
    const chainId = this.#getChainId(networkClientId);
    const owner = userAddress.toLowerCase();
    const identity = { address: address.toLowerCase() as Hex, tokenId, chainId };
    this.update((state) => {
      const chains = state.allNfts[owner];
      if (chains?.[chainId]) chains[chainId] = chains[chainId].filter((nft) => !isSameNft(nft, identity));
      if (!this.#isIgnored(identity, owner)) state.ignoredNfts.push({ ...identity, owner });
    });
  }

  /**
   * Reads from the chain which of the listed NFTs the account still owns. Without an answer, an NFT keeps its status.
   */
  async checkAndUpdateAllNftsOwnershipStatus(
    networkClientId: string,
    { userAddress = this.#getSelectedAddress() }: { userAddress?: string } = {},
  ): Promise<void> {
    const nfts = this.state.allNfts[userAddress.toLowerCase()]?.[this.#getChainId(networkClientId)] ?? [];
    await this.#checkOwnership(nfts, userAddress, networkClientId);
  }

  /** The NFTs must be on one chain. */
  async #checkOwnership(nfts: readonly Nft[], userAddress: string, networkClientId: string): Promise<void> {
    if (nfts.length === 0) return;
    const chainId = this.#getChainId(networkClientId);
    const owner = userAddress.toLowerCase();
    const run = this.#run;
    await this.#seeNewestBlock(networkClientId);
    const look = ++this.#lookCount;
    const method = 'AssetsContractController:getNftHoldings';
    const amounts = await this.messenger.call(method, owner, nfts, networkClientId);
    if (run !== this.#run) return;
    const answers = nfts.map((nft, index) => [nft, amounts[index]] as const);
    const news = answers.filter(([nft, amount]) => amount !== undefined && this.#takesAnswer(owner, nft, look));
    const told = new Map(news.map(([nft, amount]) => [toKey(nft), amount]));
    const present = this.state.allNfts[owner]?.[chainId] ?? [];
    const updated = present.map((nft) => withAmount(nft, told.get(toKey(nft))));
    if (updated.every((nft, index) => nft === present[index])) return;
    this.update((state) => {
      state.allNfts[owner] = { ...this.state.allNfts[owner], [chainId]: updated };
    });
  }

  /** An answer that arrives after that of a later check would restore NFTs that were transferred, or hide new ones. */
  #takesAnswer(userAddress: string, nft: NftIdentity, look: number): boolean {
    const place = `${userAddress.toLowerCase()}/${toKey(nft)}`;
    if (look < (this.#answeredLooks.get(place) ?? 0)) return false;
    this.#answeredLooks.set(place, look);
    return true;
  }

  /** Runs after a change of the preferences that allows more requests. */
  async #describeMissing(): Promise<void> {
    const run = this.#run;
    const owner = this.#getSelectedAddress().toLowerCase();
    const listNfts = () => Object.values(this.state.allNfts[owner] ?? {}).flat();
    const isBare = ({ name, image }: Nft) => !name && !image;
    const described = await this.#describeAll(
      listNfts()
        .filter(isBare)
        .map(({ address, tokenId, chainId, standard, balance }) => ({
          ...{ address, tokenId, chainId, standard },
          ...(balance && { balance }),
        })),
    );
    // The links of these NFTs were not checked while media were off.
    const others = listNfts().filter((nft) => !isBare(nft));
    const judged = (await this.#dropTraps(others)).filter((nft, index) => nft !== others[index]);
    if (run !== this.#run) return;
    const listed = new Set(listNfts().map(toKey));
    // The ownership was not checked, so it must stay as it is.
    const changed = [...described, ...judged].map(({ isCurrentlyOwned, ...nft }) => nft);
    this.#store(
      owner,
      changed.filter((nft) => listed.has(toKey(nft))),
    );
  }

  #isIgnored(nft: NftIdentity, userAddress: string): boolean {
    const owner = userAddress.toLowerCase();
    return this.state.ignoredNfts.some((ignored) => ignored.owner === owner && isSameNft(ignored, nft));
  }

  #getSelectedAddress(): string {
    return this.messenger.call('AccountsController:getSelectedAccount').address;
  }

  #getChainId(networkClientId: string): Hex {
    return this.messenger.call('NetworkController:getNetworkClientById', networkClientId).configuration.chainId;
  }

  /** Without this, a new NFT could be checked against an older block that does not contain it. */
  async #seeNewestBlock(networkClientId: string): Promise<boolean> {
    const { blockTracker } = this.messenger.call('NetworkController:getNetworkClientById', networkClientId);
    return blockTracker.checkForLatestBlock().then(
      () => true,
      () => false,
    );
  }

  #getClientId(chainId: Hex): string {
    return this.messenger.call('NetworkController:findNetworkClientIdByChainId', chainId);
  }

  resetState(): void {
    this.#run++;
    this.update(() => getDefaultNftControllerState());
  }

  override destroy(): void {
    this.#run++;
    super.destroy();
  }
}

function openList<Item>(lists: ByAccountAndChain<Item>, owner: string, chainId: Hex): Item[] {
  const chains = lists[owner] ?? {};
  const list = chains[chainId] ?? [];
  chains[chainId] = list;
  lists[owner] = chains;
  // Immer returns a draft of the inserted list only when it is read again.
  return lists[owner][chainId]!;
}

const toKey = ({ address, tokenId, chainId }: NftIdentity): string => `${chainId}/${address.toLowerCase()}/${tokenId}`;

const isInline = (uri: string | undefined): uri is string => uri?.startsWith('data:') === true;

const measureInlineMedia = (nft: Nft): number =>
  MEDIA.reduce((sum, key) => sum + (isInline(nft[key]) ? nft[key].length : 0), 0);

function groupByChain(nfts: readonly Nft[]): Map<Hex, Nft[]> {
  const groups = new Map<Hex, Nft[]>();
  for (const nft of nfts) groups.set(nft.chainId, [...(groups.get(nft.chainId) ?? []), nft]);
  return groups;
}

/** Metadata that could not be read this time is kept from the earlier record. */
function merge(known: readonly Nft[], fresh: readonly Nft[]): Nft[] {
  const nfts = new Map(known.map((nft) => [toKey(nft), nft]));
  for (const nft of fresh) nfts.set(toKey(nft), { ...nfts.get(toKey(nft)), ...nft });
  return [...nfts.values()];
}

/** Returns the same object if nothing has changed, so that the grid does not draw it again. */
function withAmount(nft: Nft, amount: bigint | undefined): Nft {
  if (amount === undefined) return nft;
  const isCurrentlyOwned = amount > 0n;
  const balance = nft.standard === 'ERC1155' ? amount.toString() : nft.balance;
  if (nft.isCurrentlyOwned === isCurrentlyOwned && nft.balance === balance) return nft;
  return { ...nft, isCurrentlyOwned, ...(balance !== undefined && { balance }) };
}

const isWebLink = (link: string | undefined): link is string => link !== undefined && /^https?:/i.test(link);

async function mapInGroups<Item, Result>(
  items: readonly Item[],
  map: (item: Item) => Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = [];
  for (let start = 0; start < items.length; start += AT_ONCE) {
    results.push(...(await Promise.all(items.slice(start, start + AT_ONCE).map(map))));
  }
  return results;
}

const isSameNft = (one: NftIdentity, other: NftIdentity): boolean =>
  one.tokenId === other.tokenId && one.chainId === other.chainId && isSameAddress(one.address, other.address);
