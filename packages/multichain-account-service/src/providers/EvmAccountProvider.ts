import type { AccountId } from '@nembra/accounts-controller';
import { mapInTurns } from '@nembra/controller-host';
import { type HdKeyring, KeyringTypes } from '@nembra/keyring-controller';
import { EthAccountType, type Hex, type InternalAccount } from '@nembra/primitives';
import type { CreateAccountsRequest, FindActiveAddresses, MultichainAccountServiceMessenger } from '../types';
import { BaseAccountProvider } from './BaseAccountProvider';

export const EVM_ACCOUNT_PROVIDER_NAME = 'EVM';

const ETHEREUM: Hex = '0x1';
/** The number of consecutive unused addresses that ends a search, as BIP-44 recommends. */
const GAP_LIMIT = 20;
/** The number of parallel requests: the search is fast, but does not overload the node. */
const ADDRESSES_AT_A_TIME = 5;
/** A limit for the search, since a faulty node could report every address as used. */
const MAX_SEARCHED = 1_000;

/** Manages the accounts of HD keyrings. */
export class EvmAccountProvider extends BaseAccountProvider {
  readonly #findActive: FindActiveAddresses;

  constructor(messenger: MultichainAccountServiceMessenger, findActive: FindActiveAddresses = async () => []) {
    super(messenger);
    this.#findActive = findActive;
  }

  getName(): string {
    return EVM_ACCOUNT_PROVIDER_NAME;
  }

  isAccountCompatible({ type, metadata }: InternalAccount): boolean {
    return type === EthAccountType.Eoa && metadata.keyring.type === KeyringTypes.hd;
  }

  async ensureReady(): Promise<void> {}

  findLastUsedGroupIndex(entropySource: string): Promise<number | undefined> {
    return this.#findLast(entropySource, (addresses) =>
      Promise.all(addresses.map((address) => this.#isUsedOnEthereum(address))),
    );
  }

  findLastUsedElsewhere(entropySource: string): Promise<number | undefined> {
    return this.#findLast(entropySource, async (addresses) => {
      const active = await this.#findActive(addresses);
      return addresses.map((address) => active.includes(address));
    });
  }

  async #findLast(
    entropySource: string,
    areUsed: (addresses: string[]) => Promise<boolean[]>,
  ): Promise<number | undefined> {
    let lastUsed: number | undefined;
    for (let from = 0; from <= (lastUsed ?? -1) + GAP_LIMIT; from += ADDRESSES_AT_A_TIME) {
      if (from >= MAX_SEARCHED) throw new Error('The node takes every address for a used one');
      const uses = await areUsed(await this.#deriveAddresses(entropySource, from));
      const lastUsedHere = uses.lastIndexOf(true);
      if (lastUsedHere !== -1) lastUsed = from + lastUsedHere;
    }
    return lastUsed;
  }

  async deleteAccount(accountId: AccountId): Promise<void> {
    const { address, options } = this.requireAccount(accountId);
    await this.messenger.call('KeyringController:withKeyring', { id: options.entropy.id }, async ({ keyring }) => {
      await keyring.removeAccount?.(address);
    });
  }

  protected async createAddresses(request: CreateAccountsRequest): Promise<string[]> {
    const accounts = await this.messenger.call(
      'KeyringController:withKeyringV2',
      { id: request.entropySource },
      ({ keyring }) => keyring.createAccounts(request),
    );
    return (accounts as { address: string }[]).map(({ address }) => address);
  }

  async #deriveAddresses(entropySource: string, from: number): Promise<string[]> {
    const indices = Array.from({ length: ADDRESSES_AT_A_TIME }, (_, offset) => from + offset);
    const addresses = await this.messenger.call('KeyringController:withKeyring', { id: entropySource }, ({ keyring }) =>
      mapInTurns(indices, (index) => (keyring as HdKeyring).getAddressAt(index)),
    );
    return addresses as string[];
  }

  /** Whether the address has sent a transaction or has a balance. */
  async #isUsedOnEthereum(address: string): Promise<boolean> {
    const networkClientId = this.messenger.call('NetworkController:findNetworkClientIdByChainId', ETHEREUM);
    const { provider } = this.messenger.call('NetworkController:getNetworkClientById', networkClientId);
    const answers = await Promise.all(
      ['eth_getTransactionCount', 'eth_getBalance'].map((method) =>
        provider.request<Hex>({ method, params: [address, 'latest'] }),
      ),
    );
    return answers.some((answer) => BigInt(answer) > 0n);
  }
}
