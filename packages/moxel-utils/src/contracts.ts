import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
} from '@nembra/controller-host';
import type { CaipChainId, Json } from '@nembra/primitives';
import type {
  AuxiliaryFileEncoding,
  BlockReason,
  MoxelJsonRpcRequest,
  MoxelRecord,
  MoxelRegistryStatus,
  MoxelRpcRequest,
  MoxelSummary,
  RequestedMoxels,
} from './types';

/*
 * The interfaces between the clients of the Moxel platform. Their packages import this file instead of each other,
 * which avoids circular imports.
 */

export type MoxelControllerState = {
  /** Whether basic functionality is on. */
  isReady: boolean;
  moxels: Record<string, MoxelRecord>;
  /** Encrypted state by Moxel id. */
  moxelStates: Record<string, string>;
  /** JSON strings by Moxel id. */
  unencryptedMoxelStates: Record<string, string>;
  /** What an unfinished update has to restore if it fails, by Moxel id. */
  rollbackSnapshots: Record<string, RollbackSnapshot>;
};

export type RollbackSnapshot = {
  record: MoxelRecord;
  state?: string;
  unencryptedState?: string;
  permissions: Record<string, { caveats: { type: string; value: unknown }[] | null }>;
  /** The origins that were connected. */
  connections: string[];
  newVersion: string;
};

export type MoxelControllerMethods = {
  /** Returns the handler's answer, after the checks for that handler. Starts the Moxel if needed. */
  handleRequest(request: MoxelRpcRequest): Promise<unknown>;
  getMoxel(moxelId: string): MoxelRecord | undefined;
  /** The Moxels that are enabled, not blocked and completely installed. */
  getRunnableMoxels(): MoxelRecord[];
  /** The Moxels that an origin is connected to, by id. */
  getPermittedMoxels(origin: string): Record<string, MoxelSummary>;
  /**
   * Null if nothing is stored. Encrypted state can only be read while unlocked: until then the promise stays pending.
   */
  getMoxelState(moxelId: string, encrypted: boolean): Promise<Json>;
  /** `isUrgent`: resolves only once the state is stored. */
  updateMoxelState(moxelId: string, state: Json, encrypted: boolean, isUrgent?: boolean): Promise<void>;
  clearMoxelState(moxelId: string, encrypted: boolean): Promise<void>;
  /** Null if the Moxel does not contain the file. */
  getMoxelFile(moxelId: string, path: string, encoding?: AuxiliaryFileEncoding): Promise<string | null>;
  isMinimumPlatformVersion(moxelId: string, version: string): boolean;
  setClientActive(isActive: boolean): void;
  /**
   * Installs missing Moxels after the user's approval, and connects the origin to each. `claim` receives the ids of the
   * approvals.
   */
  installMoxels(
    origin: string,
    requested: RequestedMoxels,
    claim?: (approvalId: string) => void,
  ): Promise<Record<string, MoxelSummary>>;
  removeMoxel(moxelId: string): Promise<void>;
  enableMoxel(moxelId: string): void;
  disableMoxel(moxelId: string): Promise<void>;
  /** Disconnects the origin from the Moxel. */
  disconnectOrigin(origin: string, moxelId: string): void;
  /** The Moxel's own icon, as SVG text. */
  getMoxelIcon(moxelId: string): Promise<string | undefined>;
};

export type MoxelControllerActions =
  | ControllerGetStateAction<'MoxelController', MoxelControllerState>
  | ActionsOf<'MoxelController', MoxelControllerMethods>;

export type MoxelControllerEvents =
  | ControllerStateChangeEvent<'MoxelController', MoxelControllerState>
  | EventsOf<
      'MoxelController',
      {
        moxelInstallStarted: [moxelId: string, origin: string, isUpdate: boolean, isPreinstalled: boolean];
        moxelInstallFailed: [
          moxelId: string,
          origin: string,
          isUpdate: boolean,
          message: string,
          isPreinstalled: boolean,
        ];
        moxelInstalled: [moxel: MoxelSummary, origin: string, isPreinstalled: boolean];
        moxelUpdated: [
          moxel: MoxelSummary,
          previousVersion: string,
          origin: string,
          isPreinstalled: boolean,
          /** Whether the wallet itself made the update. */
          ota: boolean,
        ];
        moxelRolledback: [moxel: MoxelSummary, undoneVersion: string];
        moxelBlocked: [moxelId: string, reason: BlockReason | undefined];
        moxelUnblocked: [moxelId: string];
        moxelEnabled: [moxel: MoxelSummary];
        moxelDisabled: [moxel: MoxelSummary];
        moxelTerminated: [moxel: MoxelSummary];
        moxelUninstalled: [moxel: MoxelSummary];
      }
    >;

export type MoxelError = { code: number; message: string; data?: Json };

/** Runs one sandbox for each started Moxel. Only the Moxel controller calls it. */
export type ExecutionServiceMethods = {
  /** Starts the sandbox and the code in it. `endowments` are the global names that the code can use. */
  executeMoxel(options: { moxelId: string; sourceCode: string; endowments: string[] }): Promise<unknown>;
  terminateMoxel(moxelId: string): Promise<void>;
  /** Returns the handler's answer, or throws its error. */
  handleMoxelRequest(moxelId: string, request: Omit<MoxelRpcRequest, 'moxelId'>): Promise<unknown>;
};
export type ExecutionServiceActions = ActionsOf<'ExecutionService', ExecutionServiceMethods>;
export type ExecutionServiceEvents = EventsOf<
  'ExecutionService',
  {
    unhandledError: [moxelId: string, error: MoxelError];
    /** The Moxel has sent a request to the wallet, and waits. */
    outboundRequest: [moxelId: string];
    outboundResponse: [moxelId: string];
  }
>;

export type RegistryQuery = { version: string; checksum: string; permissions?: Record<string, unknown> };
export type RegistryVerdict = { status: MoxelRegistryStatus; reason?: BlockReason };
export type RegistryMetadata = { name?: string; category?: string; summary?: string; website?: string };

export type MoxelRegistryControllerMethods = {
  /** With `isFresh`, the registry is not fetched again for an unknown Moxel. */
  get(moxels: Record<string, RegistryQuery>, isFresh?: boolean): Promise<Record<string, RegistryVerdict>>;
  getMetadata(moxelId: string): RegistryMetadata | undefined;
  /** The newest verified version in the range, or the range itself if there is none. */
  resolveVersion(moxelId: string, versionRange: string, isFresh?: boolean): Promise<string>;
  requestUpdate(): Promise<void>;
  requestPeriodicUpdate(): Promise<void>;
};
export type MoxelRegistryControllerActions = ActionsOf<'MoxelRegistryController', MoxelRegistryControllerMethods>;
export type MoxelRegistryControllerEvents = EventsOf<
  'MoxelRegistryController',
  { registryUpdated: [isChanged: boolean] }
>;

export type CronjobRequest = MoxelJsonRpcRequest;
export type BackgroundEvent = {
  id: string;
  moxelId: string;
  request: CronjobRequest;
  /** An ISO 8601 date or duration, or a job's cron expression. */
  schedule: string;
  /** True for a job of a permission. Other events run once. */
  recurring?: boolean;
  /** The next run. */
  date: string;
  scheduledAt: string;
};
export type CronjobControllerMethods = {
  /** Returns the new event's id. */
  schedule(event: { moxelId: string; schedule: string; request: CronjobRequest }): string;
  /** Throws if the Moxel has no such event. */
  cancel(moxelId: string, id: string): void;
  /** The events that the Moxel itself has scheduled. */
  get(moxelId: string): BackgroundEvent[];
};
export type CronjobControllerActions = ActionsOf<'CronjobController', CronjobControllerMethods>;

/** What an interface is shown for. */
export const ContentType = {
  Insight: 'Insight',
  Dialog: 'Dialog',
  Notification: 'Notification',
  HomePage: 'HomePage',
} as const;
export type ContentType = (typeof ContentType)[keyof typeof ContentType];

/** The part of the interface controller that the Moxel controller uses. */
export type MoxelInterfaceControllerMethods = {
  /** Checks and stores the content to draw, and returns its id. */
  createInterface(
    moxelId: string,
    content: unknown,
    context?: Record<string, Json>,
    contentType?: ContentType,
  ): string | Promise<string>;
  /** Throws if the Moxel has no such interface. */
  getInterface(moxelId: string, id: string): { context?: Record<string, Json> | null };
};
export type MoxelInterfaceControllerActions = ActionsOf<'MoxelInterfaceController', MoxelInterfaceControllerMethods>;

export type MoxelAccountServiceMethods = {
  /** Resolves when the Moxel can serve its accounts. Throws at once if it is absent, disabled or blocked. */
  ensureReady(moxelId: string): Promise<void>;
  /** The capabilities of a Moxel's keyring; undefined if it has none. */
  getCapabilities(moxelId: string): Promise<unknown>;
  /** Handles a Moxel's message about its accounts. */
  handleKeyringMoxelMessage(moxelId: string, message: MoxelJsonRpcRequest): Promise<Json>;
};
export type MoxelAccountServiceActions = ActionsOf<'MoxelAccountService', MoxelAccountServiceMethods>;

export type WebSocketConnection = { id: string; url: string; protocols: string[]; isOpen: boolean };
/** Connections of other Moxels are treated as unknown. */
export type WebSocketServiceMethods = {
  /** Returns the new connection's id once it is open. */
  open(moxelId: string, url: string, protocols?: string[]): Promise<string>;
  close(moxelId: string, id: string): void;
  /** A list contains bytes. */
  sendMessage(moxelId: string, id: string, message: string | number[]): Promise<void>;
  getAll(moxelId: string): WebSocketConnection[];
};
export type WebSocketServiceActions = ActionsOf<'WebSocketService', WebSocketServiceMethods>;

export type RoutedRequest = {
  /**
   * The wallet's own id for the request. Dialogs that a Moxel opens with this id in their context are closed with the
   * request.
   */
  key?: string;
  /** Called with the Moxel that serves the request: its dialogs are closed when the request ends. */
  claim?(moxelId: string): void;
  /** The accounts that the dapp is connected to, as CAIP-10 ids or plain addresses. */
  connectedAddresses: readonly string[];
  origin: string;
  originMetadata?: { transport: string; selfReportedOrigin: string } | null;
  scope: CaipChainId;
  request: { jsonrpc?: '2.0'; id?: string | number; method: string; params?: Json };
};
export type MultichainRoutingServiceMethods = {
  /** Passes a request for a non-EVM chain to the Moxel that serves it. */
  handleRequest(request: RoutedRequest): Promise<unknown>;
  isSupportedScope(scope: CaipChainId): boolean;
  /** The addresses that can be used on the chain. */
  getSupportedAccounts(scope: CaipChainId): string[];
  /** The methods that a dapp can call on the chain. */
  getSupportedMethods(scope: CaipChainId): string[];
};
export type MultichainRoutingServiceActions = ActionsOf<'MultichainRoutingService', MultichainRoutingServiceMethods>;
