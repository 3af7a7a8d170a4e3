import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type { ApprovalControllerActions } from '@nembra/approval-controller';
import type { MultichainAssetsControllerState } from '@nembra/asset-shells';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  Messenger,
} from '@nembra/controller-host';
import type { Component, InterfaceContext, InterfaceState } from '@nembra/moxel-content';
import type { MoxelElement } from '@nembra/moxel-sdk';
import type { ContentType, MoxelControllerActions } from '@nembra/moxel-utils';
import type { PermissionControllerActions } from '@nembra/permission-controller';
import type { PhishingControllerActions } from '@nembra/phishing-controller';

/** An interface that a Moxel shows, with the user's input. */
export type MoxelInterface = {
  moxelId: string;
  content: MoxelElement;
  /** By the names of the inputs and their forms. */
  state: InterfaceState;
  /** The Moxel gets this back with each event. */
  context: InterfaceContext | null;
  contentType: ContentType;
  /** Whether the user has seen it. */
  displayed: boolean;
};

export type MoxelInterfaceControllerState = { interfaces: Record<string, MoxelInterface> };

/** Methods with a `moxelId` treat the interfaces of other Moxels as unknown. */
export type MoxelInterfaceControllerMethods = {
  /** Returns the new interface's id. Throws for invalid content. */
  createInterface(
    moxelId: string,
    content: MoxelElement | Component,
    context?: InterfaceContext,
    contentType?: ContentType,
  ): string;
  getInterface(moxelId: string, id: string): MoxelInterface;
  /** Keeps the input of fields with unchanged names. The context also stays if none is given. */
  updateInterface(moxelId: string, id: string, content: MoxelElement | Component, context?: InterfaceContext): void;
  /** Does nothing if the interface is already deleted. */
  deleteInterface(id: string): void;
  setInterfaceDisplayed(moxelId: string, id: string): void;
  /** Stores the user's input. */
  updateInterfaceState(id: string, state: InterfaceState): void;
  /** Answers the dialog that shows the interface. Its approval has the interface's id. */
  resolveInterface(moxelId: string, id: string, value: unknown): Promise<void>;
};

export type MoxelInterfaceControllerActions =
  | ControllerGetStateAction<'MoxelInterfaceController', MoxelInterfaceControllerState>
  | ActionsOf<'MoxelInterfaceController', MoxelInterfaceControllerMethods>;
export type MoxelInterfaceControllerEvents = ControllerStateChangeEvent<
  'MoxelInterfaceController',
  MoxelInterfaceControllerState
>;

/** The part of a notification that is read here. A Moxel's notification can have an interface. */
export type ListedNotification = { type: string; data?: unknown };

export type MoxelInterfaceControllerMessenger = Messenger<
  'MoxelInterfaceController',
  | MoxelInterfaceControllerActions
  | AccountsControllerActions
  | ApprovalControllerActions
  | PermissionControllerActions
  | PhishingControllerActions
  | ControllerGetStateAction<'MultichainAssetsController', MultichainAssetsControllerState>
  | MoxelControllerActions,
  | MoxelInterfaceControllerEvents
  | EventsOf<'NotificationServicesController', { notificationsListUpdated: [notifications: ListedNotification[]] }>
>;
