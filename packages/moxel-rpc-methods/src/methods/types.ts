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

/** Reaches what its handler names, and nothing else. */
export type MethodMessenger = Pick<Messenger<string, MoxelMethodActions>, 'call'>;

/** What the app tells a Moxel of its own. */
export type MoxelServices = {
  nodeUrl: string;
  pricesUrl: string;
  tokensUrl: string;
  currency: string;
  /** Grows whenever the wallet is locked. */
  lockCount: number;
};

/** What the app knows and the controllers do not. */
export type MoxelMethodHooks = {
  /** Settles when the wallet is open; the signal ends the wait. */
  getUnlockPromise(shouldShowUnlockRequest: boolean, signal?: AbortSignal): Promise<void>;
  /** Reports an error, and gives the report's id. */
  trackError(error: Error): string | undefined;
  /** The wallet is open and before the user. */
  getIsActive(): boolean;
  getVersion(): string;
  /** Nothing for a Moxel that is not the wallet's own. */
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
