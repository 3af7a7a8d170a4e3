/*
 * Builds a money account for each HD keyring's entropy source and stores the accounts in the
 * controller's state, keyed by account id. A start goes through the entropy sources in turn. It
 * reuses the account in the state if a money keyring still holds its address, and otherwise finds
 * or creates the keyring through the keyring controller. The new map is written in a single update
 * at the end, unless the state was cleared meanwhile. A shared promise keeps starts from
 * overlapping, and the lock guards the creation of keyrings.
 */
import { BaseController, createProjectLogger, Mutex } from '@nembra/controller-host';
import {
  getUUIDFromAddressOfNormalAccount,
  isKeyringNotFoundError,
  isMoneyKeyring,
  type Keyring,
  KeyringTypes,
  MONEY_DERIVATION_PATH,
  type MoneyKeyring,
} from '@nembra/keyring-controller';
import {
  EthAccountType,
  EthMethod,
  EthScope,
  type Hex,
  isSameAddress,
  KeyringAccountEntropyTypeOption,
} from '@nembra/primitives';
import type { MoneyAccount, MoneyAccountControllerMessenger, MoneyAccountControllerState } from './types';

export const controllerName = 'MoneyAccountController';

const log = createProjectLogger('money-account-controller');

const metadata = {
  moneyAccounts: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
};

export const getDefaultMoneyAccountControllerState = (): MoneyAccountControllerState => ({ moneyAccounts: {} });

type Options = { messenger: MoneyAccountControllerMessenger; state?: Partial<MoneyAccountControllerState> };

/** Keeps the money accounts, one for each recovery phrase. */
export class MoneyAccountController extends BaseController<
  typeof controllerName,
  MoneyAccountControllerState,
  MoneyAccountControllerMessenger
> {
  readonly #lock = new Mutex();
  #starting: Promise<void> | undefined;
  /** Counts the calls of `clearState`, after which a running start must not store anything. */
  #clearings = 0;

  constructor({ messenger, state }: Options) {
    // The given state is spread over the defaults, so a stored state without `moneyAccounts` still
    // begins with an empty map.
    const initial = { ...getDefaultMoneyAccountControllerState(), ...state };
    super({ name: controllerName, metadata, messenger, state: initial });
    messenger.registerMethodActionHandlers(this, ['init', 'clearState']);
  }

  /** Called by the unlock and by the feature flags; concurrent calls share one start. */
  init(): Promise<void> {
    // `??=` begins a start only if none is running. `finally` resets the field after success and
    // failure alike, so a later call runs again and does not receive an old rejection.
    this.#starting ??= this.#start().finally(() => {
      this.#starting = undefined;
    });
    return this.#starting;
  }

  clearState(): void {
    this.#clearings += 1;
    this.update(getDefaultMoneyAccountControllerState);
  }

  async #start(): Promise<void> {
    // Noted before the first await. If it is 0 here and `clearState` makes it 1 while a keyring is
    // loading, the comparison after the loop fails and the accounts found are dropped.
    const clearings = this.#clearings;
    const accounts: MoneyAccount[] = [];
    // The error is wrapped in an object so that even a thrown `undefined` counts as a failure.
    let failure: { error: unknown } | undefined;
    for (const id of this.#listEntropySources()) {
      try {
        // `??` skips the load for an account that is already listed, so a start that finds them
        // all never waits for the lock.
        accounts.push(this.#findListed(id) ?? (await this.#load(id)));
      } catch (error) {
        // The other phrases' accounts are still created, since they may hold money.
        failure ??= { error };
      }
    }
    if (clearings === this.#clearings) {
      // The map is built anew and not merged, so an account whose entropy source is no longer
      // listed drops out of the state.
      const moneyAccounts = Object.fromEntries(accounts.map((account) => [account.id, account]));
      this.update((state) => {
        state.moneyAccounts = moneyAccounts;
      });
    }
    // Thrown after the update, so the caller learns of the first failure while the accounts that
    // succeeded stay stored.
    if (failure) throw failure.error;
  }

  #getKeyrings() {
    return this.messenger.call('KeyringController:getState').keyrings;
  }

  #listEntropySources(): string[] {
    // The id of the HD keyring serves as the entropy source's id and ends up in
    // `options.entropy.id`, by which `#findListed` searches. Other keyring types give an empty
    // array, which the flattening removes.
    return this.#getKeyrings().flatMap(({ metadata: { id }, type }) => (type === KeyringTypes.hd ? [id] : []));
  }

  /** Nearly every start finds all accounts in the state, and does not need the vault. */
  #findListed(entropySource: string): MoneyAccount | undefined {
    const listed = Object.values(this.state.moneyAccounts).find(({ options }) => options.entropy.id === entropySource);
    // Being listed is not enough: a money keyring must hold the address now, or the account is
    // loaded again. With nothing listed the test fails for every address.
    const isHeld = this.#getKeyrings().some(
      ({ accounts, type }) =>
        type === KeyringTypes.money && accounts.some((address) => listed && isSameAddress(address, listed.address)),
    );
    return isHeld ? listed : undefined;
  }

  async #load(entropySource: string): Promise<MoneyAccount> {
    const address = await this.#withKeyring(entropySource, async (keyring) => (await keyring.getAccounts())[0]);
    if (!address) throw new Error('The money keyring has no account');
    return toMoneyAccount(address as Hex, entropySource);
  }

  /** Finds or adds the keyring under one lock, since two concurrent callers would add two. */
  #withKeyring<Result>(entropySource: string, operation: (keyring: Keyring) => Promise<Result>): Promise<Result> {
    const run = ({ keyring }: { keyring: Keyring }) => operation(keyring);
    return this.#lock.run(async () => {
      const filter = (keyring: Keyring) =>
        isMoneyKeyring(keyring) && (keyring as MoneyKeyring).entropySource === entropySource;
      try {
        return (await this.messenger.call('KeyringController:withKeyring', { filter }, run)) as Result;
      } catch (error) {
        // Only a missing keyring may lead to a new one. After any other error, including one from
        // `operation`, the keyring may well exist, and adding one could give the phrase a second.
        if (!isKeyringNotFoundError(error)) throw error;
      }
      log(`Money keyring (entropy:${entropySource}) not found, creating one...`);
      const { id } = await this.messenger.call('KeyringController:addNewKeyring', KeyringTypes.money, {
        entropySource,
      });
      return (await this.messenger.call('KeyringController:withKeyring', { id }, run)) as Result;
    });
  }
}

/**
 * The id is derived from the address, so the same address gets the same key in the state at every
 * start.
 */
function toMoneyAccount(address: Hex, entropySource: string): MoneyAccount {
  return {
    id: getUUIDFromAddressOfNormalAccount(address),
    address,
    type: EthAccountType.Eoa,
    scopes: [EthScope.Eoa],
    methods: [
      EthMethod.PersonalSign,
      EthMethod.Sign,
      EthMethod.SignTransaction,
      EthMethod.SignTypedDataV1,
      EthMethod.SignTypedDataV3,
      EthMethod.SignTypedDataV4,
    ],
    options: {
      entropy: {
        type: KeyringAccountEntropyTypeOption.Mnemonic,
        id: entropySource,
        derivationPath: MONEY_DERIVATION_PATH,
        groupIndex: 0,
      },
    },
  };
}
