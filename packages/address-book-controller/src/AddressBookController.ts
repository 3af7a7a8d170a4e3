import {
  type ActionsOf,
  BaseController,
  type ControllerGetStateAction,
  type ControllerStateChangeEvent,
  type EventsOf,
  type Messenger,
} from '@nembra/controller-host';

export type AddressBookEntry = {
  address: string;
  name: string;
  /** A hex chain id, or "*" for an entry that represents one of the wallet's own accounts. */
  chainId: string;
  memo: string;
  /** Whether the name is an ENS name. */
  isEns: boolean;
  addressType?: string;
  /** In milliseconds since the epoch, like `deletedAt`. */
  lastUpdatedAt?: number;
  deletedAt?: number;
};

/** By chain id, then by address. */
export type AddressBook = Record<string, Record<string, AddressBookEntry>>;
export type AddressBookControllerState = { addressBook: AddressBook };

export type AddressBookControllerActions =
  | ControllerGetStateAction<'AddressBookController', AddressBookControllerState>
  | ActionsOf<'AddressBookController', AddressBookController, 'list' | 'set' | 'delete'>;
export type AddressBookControllerEvents =
  | ControllerStateChangeEvent<'AddressBookController', AddressBookControllerState>
  | EventsOf<
      'AddressBookController',
      { contactUpdated: [contact: AddressBookEntry]; contactDeleted: [contact: AddressBookEntry] }
    >;
export type AddressBookControllerMessenger = Messenger<
  'AddressBookController',
  AddressBookControllerActions,
  AddressBookControllerEvents
>;

export const getDefaultAddressBookControllerState = (): AddressBookControllerState => ({ addressBook: {} });

// The user's contacts are private, so they are left out of logs and snapshots.
const metadata = {
  addressBook: { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true },
};

/** Keeps the user's contacts. */
export class AddressBookController extends BaseController<
  'AddressBookController',
  AddressBookControllerState,
  AddressBookControllerMessenger
> {
  constructor({
    messenger,
    state,
  }: {
    messenger: AddressBookControllerMessenger;
    state?: Partial<AddressBookControllerState>;
  }) {
    super({
      name: 'AddressBookController',
      metadata,
      messenger,
      state: { ...getDefaultAddressBookControllerState(), ...state },
    });
    messenger.registerMethodActionHandlers(this, ['list', 'set', 'delete']);
  }

  list(): AddressBookEntry[] {
    return Object.values(this.state.addressBook).flatMap((contacts) => Object.values(contacts));
  }

  /**
   * Adds the contact, or replaces the one with this address on this chain. `stored` has the fields of a contact synced
   * from another phone. Its time must stay, or this copy would replace a later change there.
   */
  set(address: string, name: string, chainId: string, memo = '', stored: Partial<AddressBookEntry> = {}): void {
    const previousTime = this.state.addressBook[chainId]?.[address]?.lastUpdatedAt ?? 0;
    const contact: AddressBookEntry = {
      address,
      name,
      chainId,
      memo,
      isEns: stored.isEns ?? /.\.eth$/i.test(name),
      ...(stored.addressType && { addressType: stored.addressType }),
      // If the clock was set back, the latest change must still have the latest time.
      lastUpdatedAt: stored.lastUpdatedAt ?? Math.max(Date.now(), previousTime + 1),
    };
    this.update(({ addressBook }) => {
      addressBook[chainId] ??= {};
      addressBook[chainId][address] = contact;
    });
    this.messenger.publish('AddressBookController:contactUpdated', contact);
  }

  /** Deletes all contacts without `contactDeleted` events, for example before another wallet is created. */
  clear(): void {
    this.update(() => getDefaultAddressBookControllerState());
  }

  delete(chainId: string, address: string): void {
    const contact = this.state.addressBook[chainId]?.[address];
    if (!contact) return;
    this.update(({ addressBook }) => {
      delete addressBook[chainId]?.[address];
      if (Object.keys(addressBook[chainId] ?? {}).length === 0) delete addressBook[chainId];
    });
    this.messenger.publish('AddressBookController:contactDeleted', contact);
  }
}
