/*
 * Holds the interfaces that Moxels create, each under a random id, and offers them to other
 * controllers as messenger actions. New content is converted to elements, measured and validated,
 * then constructState builds the values of its inputs, and the complete record is written to the
 * state. Methods that take both a Moxel id and an interface id check the owner through
 * getInterface, while the others go by the interface id alone. Before a new interface is stored,
 * older ones of the same Moxel are deleted until count and size fit, except those of notifications
 * and waiting dialogs.
 */
import { BaseController } from '@nembra/controller-host';
import {
  type Component,
  getElementFromComponent,
  type InterfaceContext,
  type InterfaceState,
  validateElements,
} from '@nembra/moxel-content';
import type { MoxelElement } from '@nembra/moxel-sdk';
import { ContentType } from '@nembra/moxel-utils';
import { isCaipAccountId, isObject, parseCaipAccountId } from '@nembra/primitives';
import { constructState, type StateHooks } from './constructState';
import { INTERFACE_MESSAGES } from './messages';
import type {
  ListedNotification,
  MoxelInterface,
  MoxelInterfaceControllerMessenger,
  MoxelInterfaceControllerMethods,
  MoxelInterfaceControllerState,
} from './types';

/**
 * Compared with the UTF-8 length of content and context as JSON. Exactly this size is still
 * accepted.
 */
const MAX_CONTENT_BYTES = 10_000_000;
/** Without limits, a Moxel that keeps creating interfaces would fill the memory. Its oldest ones are deleted first. */
const MAX_INTERFACES_PER_MOXEL = 50;
/**
 * Twice the limit of one content, so a new interface of the largest size still fits beside another
 * one.
 */
const MAX_BYTES_PER_MOXEL = 2 * MAX_CONTENT_BYTES;

/**
 * A function, so that each caller gets its own object. It serves both the constructor and `clear`.
 */
export const getDefaultMoxelInterfaceControllerState = (): MoxelInterfaceControllerState => ({ interfaces: {} });

// Interfaces contain the user's input, so they are left out of logs. After a restart, only those of notifications are
// needed.
const metadata = {
  interfaces: {
    persist: true,
    toStored: keepNotifications,
    includeInStateLogs: false,
    includeInDebugSnapshot: false,
    usedInUi: true,
  },
};

/** Stores the interfaces that Moxels show, and the user's input in them. */
export class MoxelInterfaceController
  extends BaseController<'MoxelInterfaceController', MoxelInterfaceControllerState, MoxelInterfaceControllerMessenger>
  implements MoxelInterfaceControllerMethods
{
  /** In bytes, for the interfaces created since the start. */
  readonly #sizes = new Map<string, number>();

  /**
   * Interfaces in a restored state have no entry in `#sizes` and count as 0 bytes until they are
   * updated.
   */
  constructor({
    messenger,
    state,
  }: {
    messenger: MoxelInterfaceControllerMessenger;
    state?: Partial<MoxelInterfaceControllerState>;
  }) {
    super({
      name: 'MoxelInterfaceController',
      metadata,
      messenger,
      state: { ...getDefaultMoxelInterfaceControllerState(), ...state },
    });
    // These names become the controller's actions and must match its methods. `clear` is not among
    // them, so it is called on the instance.
    messenger.registerMethodActionHandlers(this, [
      'createInterface',
      'getInterface',
      'updateInterface',
      'deleteInterface',
      'setInterfaceDisplayed',
      'updateInterfaceState',
      'resolveInterface',
    ]);
    messenger.subscribe('NotificationServicesController:notificationsListUpdated', (notifications) =>
      this.#onNotificationsListUpdated(notifications),
    );
  }

  /**
   * Validation and constructState can both throw. They run before room is made, so refused content
   * neither deletes older interfaces nor leaves a new one behind.
   */
  createInterface(
    moxelId: string,
    content: MoxelElement | Component,
    context?: InterfaceContext,
    contentType: ContentType = ContentType.Dialog,
  ): string {
    const element = toElement(content);
    const size = this.#validateContent(moxelId, element, context);
    const id = crypto.randomUUID();
    const created: MoxelInterface = {
      moxelId,
      content: element,
      state: constructState(undefined, element, this.#getStateHooks(moxelId)),
      context: context ?? null,
      contentType,
      displayed: false,
    };
    // Has to come before the new interface is stored, which would otherwise be counted twice and
    // could itself be deleted.
    this.#makeRoom(moxelId, size);
    this.#sizes.set(id, size);
    this.#replace(id, created);
    return id;
  }

  getInterface(moxelId: string, id: string): MoxelInterface {
    // The own-property check keeps ids such as "constructor" from finding something inherited.
    const found = Object.hasOwn(this.state.interfaces, id) ? this.state.interfaces[id] : undefined;
    // An unknown id gives undefined here, which differs from every Moxel id. Unknown and foreign
    // interfaces therefore fail with the same message.
    if (found?.moxelId !== moxelId) throw new Error(INTERFACE_MESSAGES.notFound(id));
    return found;
  }

  /**
   * The owner is checked before the content is looked at. The new size counts when the Moxel next
   * creates an interface.
   */
  updateInterface(moxelId: string, id: string, content: MoxelElement | Component, context?: InterfaceContext): void {
    const previous = this.getInterface(moxelId, id);
    const element = toElement(content);
    this.#sizes.set(id, this.#validateContent(moxelId, element, context));
    const state = constructState(previous.state, element, this.#getStateHooks(moxelId));
    // The spread keeps the owner, the content type and the displayed flag.
    this.#replace(id, { ...previous, content: element, state, context: context ?? previous.context });
  }

  /**
   * Does not check the owner, so callers must know that the id is theirs to delete. `#makeRoom`
   * relies on it too.
   */
  deleteInterface(id: string): void {
    this.#sizes.delete(id);
    this.update(({ interfaces }) => {
      delete interfaces[id];
    });
  }

  setInterfaceDisplayed(moxelId: string, id: string): void {
    this.#replace(id, { ...this.getInterface(moxelId, id), displayed: true });
  }

  /**
   * Replaces the whole state without merging: passing only `a` drops the value of `b`. The owner
   * is not checked.
   */
  updateInterfaceState(id: string, state: InterfaceState): void {
    const found = this.state.interfaces[id];
    // A field's last change can arrive after its interface was deleted.
    if (found) this.#replace(id, { ...found, state });
  }

  async resolveInterface(moxelId: string, id: string, value: unknown): Promise<void> {
    // Called only for its error when the interface is unknown or has another owner.
    this.getInterface(moxelId, id);
    if (!this.#isAsking(moxelId, id)) throw new Error(INTERFACE_MESSAGES.noDialog(id));
    await this.messenger.call('ApprovalController:acceptRequest', id, value);
  }

  /** Deletes all interfaces, for example before another wallet is created. */
  clear(): void {
    this.#sizes.clear();
    this.update(() => getDefaultMoxelInterfaceControllerState());
  }

  /**
   * Entries keep the order in which they were created, because the random ids are not integer-like
   * keys and an update leaves a key in its place. The list therefore starts with the oldest, by
   * creation and not by last use.
   */
  #makeRoom(moxelId: string, size: number): void {
    const passing = Object.entries(this.state.interfaces).flatMap(([id, { moxelId: owner, contentType }]) =>
      owner === moxelId && contentType !== ContentType.Notification && !this.#isAsking(moxelId, id) ? [id] : [],
    );
    let total = passing.reduce((sum, id) => sum + (this.#sizes.get(id) ?? 0), size);
    // The new interface is not in the list, so at 50 one must go to end at 50 again. With sizes of
    // 9 MB each, two old ones and the new one make 27 MB, and deleting one leaves 18 MB. The
    // length check ends the loop when nothing is left to delete.
    while (passing.length >= MAX_INTERFACES_PER_MOXEL || (passing.length > 0 && total > MAX_BYTES_PER_MOXEL)) {
      const oldest = passing.shift()!;
      // Must be read before deleteInterface, which removes the size.
      total -= this.#sizes.get(oldest) ?? 0;
      this.deleteInterface(oldest);
    }
  }

  /** Whether a dialog with this interface is waiting for the user. */
  #isAsking(moxelId: string, id: string): boolean {
    // An approval has the id of the interface it shows, so one id serves for both lookups.
    return this.messenger.call('ApprovalController:hasRequest', { id, origin: moxelId });
  }

  /**
   * Writes the complete record, so callers spread the previous one to keep its other fields.
   */
  #replace(id: string, next: MoxelInterface): void {
    this.update(({ interfaces }) => {
      interfaces[id] = next as never;
    });
  }

  /** Returns the content's size in bytes. */
  #validateContent(moxelId: string, element: MoxelElement, context: InterfaceContext = {}): number {
    // Measured before validation, so content that is too large is not examined any further. Bytes
    // differ from characters: 'é' counts as two.
    const bytes = new TextEncoder().encode(JSON.stringify([element, context])).length;
    if (bytes > MAX_CONTENT_BYTES) throw new Error(INTERFACE_MESSAGES.tooLarge);
    validateElements(element, {
      isOnPhishingList: (url) => this.messenger.call('PhishingController:testOrigin', url),
      getMoxel: (id) => this.messenger.call('MoxelController:getMoxel', id),
      getAccountByAddress: (accountId) => this.#getAccountByAddress(accountId),
      hasPermission: (name) => this.messenger.call('PermissionController:hasPermission', moxelId, name),
    });
    return bytes;
  }

  /**
   * The hooks ask the other controllers only when they are called, so content without selectors
   * causes no such requests.
   */
  #getStateHooks(moxelId: string): StateHooks {
    return {
      getAssetsState: () => this.messenger.call('MultichainAssetsController:getState'),
      getAccountByAddress: (address) => this.#getAccountByAddress(address),
      getSelectedAccount: () => this.messenger.call('AccountsController:getSelectedMultichainAccount'),
      listAccounts: (chainIds) => {
        if (!chainIds?.length) return this.messenger.call('AccountsController:listMultichainAccounts');
        // An account on two of the requested chains is listed once for each. The Set drops repeats
        // of the same object and keeps the order.
        const listed = chainIds.flatMap((id) => this.messenger.call('AccountsController:listMultichainAccounts', id));
        return [...new Set(listed)];
      },
      moxelOwnsAccount: ({ metadata }) => metadata.moxel?.id === moxelId,
    };
  }

  #getAccountByAddress(address: string) {
    // For 'eip155:1:0xabc' this looks up '0xabc'. A plain address is used as it is.
    const own = isCaipAccountId(address) ? parseCaipAccountId(address).address : address;
    return this.messenger.call('AccountsController:getAccountByAddress', own);
  }

  /** The interface of a deleted notification can never be opened again. */
  #onNotificationsListUpdated(notifications: readonly ListedNotification[]): void {
    // Other notifications add undefined to the set, which matches no id. An empty list removes the
    // interfaces of all notifications.
    const kept = new Set(notifications.map(readInterfaceId));
    this.update(({ interfaces }) => {
      for (const [id, { contentType }] of Object.entries(interfaces)) {
        if (contentType === ContentType.Notification && !kept.has(id)) delete interfaces[id];
      }
    });
  }
}

/**
 * Elements are recognized by their `props`. Anything else is converted, so the rest of the class
 * handles elements only.
 */
function toElement(content: MoxelElement | Component): MoxelElement {
  return 'props' in content ? content : getElementFromComponent(content);
}

function readInterfaceId({ type, data }: ListedNotification): unknown {
  if (type !== 'moxel' || !isObject(data) || !isObject(data.detailedView)) return undefined;
  return data.detailedView.interfaceId;
}

/**
 * `metadata` above refers to this while the module loads, which works because function
 * declarations are hoisted.
 */
function keepNotifications(interfaces: MoxelInterfaceControllerState['interfaces']) {
  const kept = Object.entries(interfaces).filter(([, { contentType }]) => contentType === ContentType.Notification);
  return Object.fromEntries(kept);
}
