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
  /** A hex chain id, or "*" for an entry that stands for one of the wallet's own accounts. */
  chainId: string;
  memo: string;
  /** The name is an ENS name. */
  isEns: boolean;
  addressType?: string;
  /** Milliseconds since the epoch, as is `deletedAt`. */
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

// Whom somebody pays is nobody else's business: not in a log, not in a snapshot.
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

  /** Adds the contact, or replaces the one with this address on this chain. */
  set(address: string, name: string, chainId: string, memo = ''): void {
    const contact = { address, name, chainId, memo, isEns: /.\.eth$/i.test(name), lastUpdatedAt: Date.now() };
    this.update(({ addressBook }) => {
      addressBook[chainId] ??= {};
      addressBook[chainId][address] = contact;
    });
    this.messenger.publish('AddressBookController:contactUpdated', contact);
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
