import {
  type Caip25Authorization,
  type Caip25CaveatValue,
  getAllScopesFromCaip25CaveatValue,
  getPermittedAccountsForScopes,
  KnownSessionProperties,
  readAccountId,
} from '@nembra/caip25';
import {
  areAddressesEqual,
  type CaipChainId,
  type InternalAccount,
  SolAccountType,
  SolScope,
  TrxAccountType,
  TrxScope,
} from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { sortMultichainAccountsByLastSelected } from '~/core/Permissions';

type WatchedKind = {
  /** The session property by which a dapp asks for these notifications. */
  property: string;
  /** Notifications name the first scope. */
  scopes: [CaipChainId, ...CaipChainId[]];
  accountType: string;
};

export const SOLANA: WatchedKind = {
  property: KnownSessionProperties.SolanaAccountChangedNotifications,
  scopes: [SolScope.Mainnet, SolScope.Devnet, SolScope.Testnet],
  accountType: SolAccountType.DataAccount,
};

export const TRON: WatchedKind = {
  property: KnownSessionProperties.TronAccountChangedNotifications,
  scopes: [TrxScope.Mainnet, TrxScope.Shasta, TrxScope.Nile],
  accountType: TrxAccountType.Eoa,
};

/** Notifies a session of the selected account on one kind of chain, if the session asked for it. */
export class AccountChangeNotifier {
  readonly #kind: WatchedKind;
  readonly #getSession: () => Caip25CaveatValue | undefined;
  readonly #notify: (addresses: string[], scope: CaipChainId) => void;
  #lastSelectedAddress: string | undefined;

  constructor(
    kind: WatchedKind,
    getSession: () => Caip25CaveatValue | undefined,
    notify: (addresses: string[], scope: CaipChainId) => void,
  ) {
    this.#kind = kind;
    this.#getSession = getSession;
    this.#notify = notify;
    this.#lastSelectedAddress = this.#findAccountOfSelectedGroup()?.address;
  }

  readonly handleScopeChanges = (value: Caip25Authorization, previous: Caip25Authorization | undefined): void => {
    if (!this.#isWanted(value) && !this.#isWanted(previous)) return;
    const address = this.#findFirstAddress(value);
    if (address !== this.#findFirstAddress(previous)) this.#tell(address);
  };

  readonly handleSelectedAccountChange = ({ address, type }: InternalAccount): void => {
    if (type !== this.#kind.accountType || areAddressesEqual(address, this.#lastSelectedAddress)) return;
    this.#lastSelectedAddress = address;
    const session = this.#getSession();
    if (session && this.#isWanted(session) && this.#listAddresses(session).includes(address)) this.#tell(address);
  };

  readonly handleSelectedAccountGroupChange = (): void => {
    const account = this.#findAccountOfSelectedGroup();
    if (account) this.handleSelectedAccountChange(account);
  };

  /** Called for a new connection. */
  notifyCurrentAccount(): void {
    const session = this.#getSession();
    if (!session || !this.#isWanted(session)) return;
    const scopes = getAllScopesFromCaip25CaveatValue(session);
    if (!this.#kind.scopes.some((scope) => scopes.includes(scope))) return;
    const selected = this.#findAccountOfSelectedGroup()?.address;
    // The site is only told of accounts that it may see, whatever is selected.
    const isPermitted = selected !== undefined && this.#listAddresses(session).includes(selected);
    const address = isPermitted ? selected : this.#findFirstAddress(session);
    if (address) this.#tell(address);
  }

  #findAccountOfSelectedGroup(): InternalAccount | undefined {
    const { AccountTreeController } = EngineHolder.context;
    return AccountTreeController.getAccountsFromSelectedAccountGroup().find(
      ({ type }) => type === this.#kind.accountType,
    );
  }

  #isWanted(value: Caip25Authorization | undefined): boolean {
    return Boolean(value?.sessionProperties[this.#kind.property]);
  }

  #listAddresses(value: Caip25Authorization): string[] {
    const accountIds = getPermittedAccountsForScopes(value, this.#kind.scopes);
    return sortMultichainAccountsByLastSelected(accountIds).flatMap((id) => readAccountId(id)?.address ?? []);
  }

  #findFirstAddress(value: Caip25Authorization | undefined): string {
    return (value && this.#listAddresses(value)[0]) ?? '';
  }

  #tell(address: string): void {
    this.#notify(address ? [address] : [], this.#kind.scopes[0]);
  }
}
