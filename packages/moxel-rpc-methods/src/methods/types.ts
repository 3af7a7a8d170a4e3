import type { Messenger } from '@nembra/controller-host';
import type { End, JsonRpcRequest, Next, PendingResponse } from '@nembra/json-rpc-engine';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { MoxelInterfaceControllerActions } from '@nembra/moxel-interface-controller';
import type { CronjobControllerActions, MoxelControllerActions, WebSocketServiceActions } from '@nembra/moxel-utils';
import type { PermissionControllerActions } from '@nembra/permission-controller';

export type MoxelMethodActions =
  | CronjobControllerActions
  | KeyringControllerActions
  | MoxelControllerActions
  | MoxelInterfaceControllerActions
  | PermissionControllerActions
  | WebSocketServiceActions;

/** Can call only the actions that the handler names. */
export type MethodMessenger = Pick<Messenger<string, MoxelMethodActions>, 'call'>;

/** The app's settings for its preinstalled Moxels. */
export type MoxelServices = {
  nodeUrl: string;
  pricesUrl: string;
  tokensUrl: string;
  currency: string;
  /** Increases whenever the wallet is locked. */
  lockCount: number;
};

/** Functions of the app that the controllers do not provide. */
export type MoxelMethodHooks = {
  /** Resolves when the wallet is unlocked; the signal ends the wait. */
  getUnlockPromise(shouldShowUnlockRequest: boolean, signal?: AbortSignal): Promise<void>;
  /** Reports an error, and returns the report's id. */
  trackError(error: Error): string | undefined;
  /** Whether the wallet is unlocked and in the foreground. */
  getIsActive(): boolean;
  getVersion(): string;
  /** Undefined for a Moxel that is not preinstalled. */
  getServices(): MoxelServices | undefined;
  getMessenger(capabilities: { actions?: readonly MoxelMethodActions['type'][] }): MethodMessenger;
};

export type MoxelMethodHandler = {
  implementation(
    request: JsonRpcRequest,
    response: PendingResponse,
    next: Next,
    end: End,
    hooks: MoxelMethodHooks,
    messenger: MethodMessenger,
  ): unknown;
  hookNames?: ReadonlySet<keyof MoxelMethodHooks>;
  actionNames: readonly MoxelMethodActions['type'][];
};
