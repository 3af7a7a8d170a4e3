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
 * What the clients of the platform ask of each other. Their packages know this file and not one another, so that none of
 * them stands in a circle.
 */

export type MoxelControllerState = {
  /** Basic functionality is on. */
  isReady: boolean;
  moxels: Record<string, MoxelRecord>;
  /** Encrypted, by Moxel id. */
  moxelStates: Record<string, string>;
  /** JSON texts, by Moxel id. */
  unencryptedMoxelStates: Record<string, string>;
  /** What an update that has not come to its end would have to bring back, by Moxel id. */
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
  /** Gives the handler's answer, after the checks that belong to the handler. Starts the Moxel if need be. */
  handleRequest(request: MoxelRpcRequest): Promise<unknown>;
  getMoxel(moxelId: string): MoxelRecord | undefined;
  /** The enabled ones that are not blocked and have been installed wholly. */
  getRunnableMoxels(): MoxelRecord[];
  /** Those that an origin is connected to, by id. */
  getPermittedMoxels(origin: string): Record<string, MoxelSummary>;
  /** Null when nothing is stored. While the wallet is locked the encrypted state keeps its reader waiting. */
  getMoxelState(moxelId: string, encrypted: boolean): Promise<Json>;
  /** `isUrgent`: resolves once the state is on the disk. */
  updateMoxelState(moxelId: string, state: Json, encrypted: boolean, isUrgent?: boolean): Promise<void>;
  clearMoxelState(moxelId: string, encrypted: boolean): Promise<void>;
  /** Null for a file that the Moxel does not carry. */
  getMoxelFile(moxelId: string, path: string, encoding?: AuxiliaryFileEncoding): Promise<string | null>;
  isMinimumPlatformVersion(moxelId: string, version: string): boolean;
  setClientActive(isActive: boolean): void;
  /** Installs what is missing, after the user's approval, and connects the origin to each. */
  /** `claim` hears under which ids the user is asked. */
  installMoxels(
    origin: string,
    requested: RequestedMoxels,
    claim?: (approvalId: string) => void,
  ): Promise<Record<string, MoxelSummary>>;
  removeMoxel(moxelId: string): Promise<void>;
  enableMoxel(moxelId: string): void;
  disableMoxel(moxelId: string): Promise<void>;
  /** Takes the Moxel out of what the origin may call. */
  disconnectOrigin(origin: string, moxelId: string): void;
  /** The picture that the Moxel brings, as SVG text. */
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
          /** Updated by the wallet itself. */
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

/** Runs one sandbox for each started Moxel. Its only caller is the Moxel controller. */
export type ExecutionServiceMethods = {
  /** Starts the sandbox, and the code in it. `endowments` are the global names that the code gets. */
  executeMoxel(options: { moxelId: string; sourceCode: string; endowments: string[] }): Promise<unknown>;
  terminateMoxel(moxelId: string): Promise<void>;
  /** The handler's own answer, or its error. */
  handleMoxelRequest(moxelId: string, request: Omit<MoxelRpcRequest, 'moxelId'>): Promise<unknown>;
};
export type ExecutionServiceActions = ActionsOf<'ExecutionService', ExecutionServiceMethods>;
export type ExecutionServiceEvents = EventsOf<
  'ExecutionService',
  {
    unhandledError: [moxelId: string, error: MoxelError];
    /** The Moxel has asked the wallet for something, and waits. */
    outboundRequest: [moxelId: string];
    outboundResponse: [moxelId: string];
  }
>;

export type RegistryQuery = { version: string; checksum: string; permissions?: Record<string, unknown> };
export type RegistryVerdict = { status: MoxelRegistryStatus; reason?: BlockReason };
export type RegistryMetadata = { name?: string; category?: string; summary?: string; website?: string };

export type MoxelRegistryControllerMethods = {
  /** With `isFresh` the registry is not fetched again for a Moxel that it does not know. */
  get(moxels: Record<string, RegistryQuery>, isFresh?: boolean): Promise<Record<string, RegistryVerdict>>;
  getMetadata(moxelId: string): RegistryMetadata | undefined;
  /** The newest verified version within the range, or the range itself when there is none. */
  resolveVersion(moxelId: string, versionRange: string, isFresh?: boolean): Promise<string>;
  requestUpdate(): Promise<void>;
  requestPeriodicUpdate(): Promise<void>;
};
export type MoxelRegistryControllerActions = ActionsOf<'MoxelRegistryController', MoxelRegistryControllerMethods>;

export type CronjobRequest = MoxelJsonRpcRequest;
export type BackgroundEvent = {
  id: string;
  moxelId: string;
  request: CronjobRequest;
  /** An ISO 8601 date or duration, or a job's cron expression. */
  schedule: string;
  /** Of a permission's job. The others run once. */
  recurring?: boolean;
  /** When it runs next. */
  date: string;
  scheduledAt: string;
};
export type CronjobControllerMethods = {
  /** Gives the new event's id. */
  schedule(event: { moxelId: string; schedule: string; request: CronjobRequest }): string;
  /** Fails for an event that the Moxel does not have. */
  cancel(moxelId: string, id: string): void;
  /** The events that the Moxel has scheduled itself. */
  get(moxelId: string): BackgroundEvent[];
};
export type CronjobControllerActions = ActionsOf<'CronjobController', CronjobControllerMethods>;

/** What an interface belongs to. */
export const ContentType = {
  Insight: 'Insight',
  Dialog: 'Dialog',
  Notification: 'Notification',
  HomePage: 'HomePage',
} as const;
export type ContentType = (typeof ContentType)[keyof typeof ContentType];

/** What the controller asks of the interfaces; they have more to offer. */
export type MoxelInterfaceControllerMethods = {
  /** Checks and stores something to draw, and gives its id. */
  createInterface(
    moxelId: string,
    content: unknown,
    context?: Record<string, Json>,
    contentType?: ContentType,
  ): string | Promise<string>;
  /** Fails for an interface that the Moxel does not have. */
  getInterface(moxelId: string, id: string): { context?: Record<string, Json> | null };
};
export type MoxelInterfaceControllerActions = ActionsOf<'MoxelInterfaceController', MoxelInterfaceControllerMethods>;

export type MoxelAccountServiceMethods = {
  /** Resolves when the Moxel can serve its accounts. Fails at once for one that is absent, disabled or blocked. */
  ensureReady(moxelId: string): Promise<void>;
  /** What the keyring of a Moxel can do; nothing without one. */
  getCapabilities(moxelId: string): Promise<unknown>;
  /** What a Moxel tells of its accounts. */
  handleKeyringMoxelMessage(moxelId: string, message: MoxelJsonRpcRequest): Promise<Json>;
};
export type MoxelAccountServiceActions = ActionsOf<'MoxelAccountService', MoxelAccountServiceMethods>;

export type WebSocketConnection = { id: string; url: string; protocols: string[]; isOpen: boolean };
/** A connection of another Moxel counts as unknown. */
export type WebSocketServiceMethods = {
  /** Gives the new connection's id once it is open. */
  open(moxelId: string, url: string, protocols?: string[]): Promise<string>;
  close(moxelId: string, id: string): void;
  /** A list holds bytes. */
  sendMessage(moxelId: string, id: string, message: string | number[]): Promise<void>;
  getAll(moxelId: string): WebSocketConnection[];
};
export type WebSocketServiceActions = ActionsOf<'WebSocketService', WebSocketServiceMethods>;

export type RoutedRequest = {
  /** The wallet's own id for it. A Moxel that names it in its question's context has the question closed with the request. */
  key?: string;
  /** Hears which Moxel serves the request: what that Moxel asks the user meanwhile is closed with the request. */
  claim?(moxelId: string): void;
  /** The accounts that the dapp is connected to: CAIP-10 ids, or plain addresses. */
  connectedAddresses: readonly string[];
  origin: string;
  originMetadata?: { transport: string; selfReportedOrigin: string } | null;
  scope: CaipChainId;
  request: { jsonrpc?: '2.0'; id?: string | number; method: string; params?: Json };
};
export type MultichainRoutingServiceMethods = {
  /** Leads a request for a chain other than Ethereum's to the Moxel that serves it. */
  handleRequest(request: RoutedRequest): Promise<unknown>;
  isSupportedScope(scope: CaipChainId): boolean;
  /** The addresses that can be used there. */
  getSupportedAccounts(scope: CaipChainId): string[];
  /** What a dapp may call there. */
  getSupportedMethods(scope: CaipChainId): string[];
};
export type MultichainRoutingServiceActions = ActionsOf<'MultichainRoutingService', MultichainRoutingServiceMethods>;
