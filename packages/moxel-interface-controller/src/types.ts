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

/** One piece of a Moxel's screen, with what the person has filled in. */
export type MoxelInterface = {
  moxelId: string;
  content: MoxelElement;
  /** By the names of the inputs, and of the forms around them. */
  state: InterfaceState;
  /** What the Moxel wants to get back with each event of the person's. */
  context: InterfaceContext | null;
  contentType: ContentType;
  /** The person has seen it. */
  displayed: boolean;
};

export type MoxelInterfaceControllerState = { interfaces: Record<string, MoxelInterface> };

/** Where a Moxel is named, an interface of another one counts as unknown. */
export type MoxelInterfaceControllerMethods = {
  /** Gives the new interface's id. Fails for content that must not be drawn. */
  createInterface(
    moxelId: string,
    content: MoxelElement | Component,
    context?: InterfaceContext,
    contentType?: ContentType,
  ): string;
  getInterface(moxelId: string, id: string): MoxelInterface;
  /** Keeps what has been filled in under the same names, and the context when none is given. */
  updateInterface(moxelId: string, id: string, content: MoxelElement | Component, context?: InterfaceContext): void;
  /** Does nothing for one that is gone. */
  deleteInterface(id: string): void;
  setInterfaceDisplayed(moxelId: string, id: string): void;
  /** The person has filled something in. */
  updateInterfaceState(id: string, state: InterfaceState): void;
  /** Answers the dialog that shows the interface; its approval bears the interface's id. */
  resolveInterface(moxelId: string, id: string, value: unknown): Promise<void>;
};

export type MoxelInterfaceControllerActions =
  | ControllerGetStateAction<'MoxelInterfaceController', MoxelInterfaceControllerState>
  | ActionsOf<'MoxelInterfaceController', MoxelInterfaceControllerMethods>;
export type MoxelInterfaceControllerEvents = ControllerStateChangeEvent<
  'MoxelInterfaceController',
  MoxelInterfaceControllerState
>;

/** What is read of a notification: one of a Moxel may lead to an interface. */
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
