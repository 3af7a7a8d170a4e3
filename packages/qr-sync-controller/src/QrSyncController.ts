import { BaseController, type StateMetadata, withTimeLimit } from '@nembra/controller-host';
import { isValidMnemonic } from '@nembra/keyring-controller';
import type { KeyManagerLike } from '@nembra/mobile-wallet-protocol';
import { cleanLabel, isRecord, type Json, toErrorMessage } from '@nembra/primitives';
import {
  QrSyncActionTypes,
  QrSyncMessageVersion,
  QrSyncOperations,
  type QrSyncPhase,
  QrSyncPhases,
  type QrSyncProvisioningStatus,
  QrSyncProvisioningStatuses,
  QrSyncSecretTypes,
  QrSyncSurfaces,
  QrSyncSyncFlows,
  QrSyncTelemetrySources,
  type ReportQrSyncFailure,
} from './constants';
import { createQrSyncWalletClient, type QrSyncSession } from './createQrSyncWalletClient';
import {
  parseQrSyncConnectionRequest,
  parseQrSyncSyncReadyMessage,
  type QrSyncError,
  type QrSyncMetadataEntry,
  type QrSyncSecretImport,
} from './protocol';
import type {
  QrSyncControllerMessenger,
  QrSyncControllerMethods,
  QrSyncControllerState,
  QrSyncEnrichment,
} from './types';

export const QR_SYNC_CONTROLLER_NAME = 'QrSyncController';

/** How long to wait for the payload, which the source sends after its user has confirmed. */
const SYNC_READY_LIMIT_MS = 180_000;
const LONGEST_REASON = 200;
/** How long ending a session waits for a relay that does not answer. */
const FAREWELL_LIMIT_MS = 2_000;
const CALLED_OFF = 'The other device has called the sync off';
const NOT_STORED: QrSyncError = { code: 'IMPORT_FAILED', message: 'What has arrived could not be stored.' };
const NOT_WHOLE: QrSyncError = { code: 'IMPORT_INCOMPLETE', message: 'Some of the wallets could not be added.' };

export const defaultQrSyncControllerState: QrSyncControllerState = {
  phase: QrSyncPhases.IDLE,
  syncFlow: null,
  otp: null,
  connectionStatus: 'disconnected',
  provisioningMetadata: null,
  provisioningStatus: null,
  isImporting: false,
  error: null,
};

const shown = { persist: false, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
// Stored, so that a login after the app was killed can finish the names.
const kept = { ...shown, persist: true };
const metadata: StateMetadata<QrSyncControllerState> = {
  phase: { ...shown, includeInStateLogs: true },
  syncFlow: { ...kept, includeInStateLogs: true },
  otp: shown,
  connectionStatus: { ...shown, includeInStateLogs: true },
  provisioningMetadata: kept,
  provisioningStatus: { ...kept, includeInStateLogs: true },
  isImporting: { ...kept, includeInStateLogs: true },
  error: shown,
};

export type QrSyncControllerOptions = {
  messenger: QrSyncControllerMessenger;
  state?: Partial<QrSyncControllerState>;
  keyManager: KeyManagerLike;
  relayUrl: string;
  getIsOnboardingCompleted(): boolean;
  /** Resolves when this controller's state is stored. It never throws. */
  flushState(): Promise<void>;
  /** Resolves when the keys are stored. Only then does the source get the confirmation. */
  flushKeys(): Promise<void>;
  reportQrSyncFailure: ReportQrSyncFailure;
  /** Allows the test mode to load a payload. */
  hasTestOverrides?: boolean;
};

/**
 * Receives the wallets of another installation, one sync at a time. The secrets are kept in this object, outside its
 * state, and only until they are in the vault.
 */
export class QrSyncController
  extends BaseController<'QrSyncController', QrSyncControllerState, QrSyncControllerMessenger>
  implements QrSyncControllerMethods
{
  readonly #options: QrSyncControllerOptions;
  #session: QrSyncSession | undefined;
  /** Counts the scans, so that an older one that is still connecting can be recognised as outdated. */
  #scanCount = 0;
  #pendingSecretImports: QrSyncSecretImport[] = [];
  #offering: Promise<void> | undefined;
  #waiting: ReturnType<typeof setTimeout> | undefined;
  /** A new wallet is being created from the received secrets. */
  #isMakingWallet = false;
  #importing: Promise<number[]> | undefined;
  /** The result of a finished import, which is still to be sent to the source. */
  #outcome: { type: string; data?: QrSyncError } | undefined;
  #confirming: Promise<void> | undefined;

  constructor(options: QrSyncControllerOptions) {
    const { messenger, state } = options;
    // If a sync was interrupted before its secrets reached the vault, there is nothing left to finish.
    const isImported = state?.provisioningStatus === QrSyncProvisioningStatuses.SECRETS_IMPORTED;
    super({
      name: QR_SYNC_CONTROLLER_NAME,
      metadata,
      messenger,
      state: {
        ...defaultQrSyncControllerState,
        ...(isImported && state),
        isImporting: state?.isImporting === true,
      },
    });
    this.#options = options;
    messenger.registerMethodActionHandlers(this, [
      'importRemainingSecrets',
      'enrichProvisioningEntry',
      'markProvisioningFailed',
      'completeProvisioning',
    ]);
    messenger.subscribe('KeyringController:lock', async () => {
      // A running import stops before the next secret. A finished one keeps its names, which are still to be applied.
      await this.#importing?.catch(() => undefined);
      await this.#confirming;
      if (this.#session || this.#pendingSecretImports.length > 0) {
        await this.notifyPeerAndEndSession(QrSyncActionTypes.SYNC_CANCEL);
      }
    });
  }

  /** Starts a sync. Throws if the code is not a sync request; later failures are in the state. */
  async handleScannedQrPayload(text: string): Promise<void> {
    const { sessionRequest } = parseQrSyncConnectionRequest(text);
    const { getIsOnboardingCompleted, keyManager, relayUrl } = this.#options;
    this.#scanCount += 1;
    const scan = this.#scanCount;
    // A running import stores the place of each secret in the state. Wait for it, or the next sync's wallets would get
    // its names.
    await this.#importing?.catch(() => undefined);
    await this.#confirming;
    if (scan !== this.#scanCount) return;
    await this.#destroySession();
    if (scan !== this.#scanCount) return;
    this.#clearState();
    this.update((state) => {
      state.syncFlow = getIsOnboardingCompleted() ? QrSyncSyncFlows.EXISTING_USER : QrSyncSyncFlows.NEW_USER;
      state.phase = QrSyncPhases.INITIALIZING;
      state.connectionStatus = 'connecting';
    });
    try {
      const session = await createQrSyncWalletClient({ sessionId: sessionRequest.id, keyManager, relayUrl });
      if (scan !== this.#scanCount) return void (await session.end());
      this.#session = session;
      this.bindClientListeners();
      await session.client.connect({ sessionRequest });
      if (this.#session === session) await this.sendSyncOffer();
    } catch (error) {
      if (scan !== this.#scanCount) return;
      await this.notifyPeerAndEndSession(QrSyncActionTypes.SYNC_ERROR, toQrSyncError(error, 'CHANNEL_INIT_FAILED'));
    }
  }

  sendSyncOffer(): Promise<void> {
    this.#offering = this.#sendSyncOffer();
    return this.#offering;
  }

  async #sendSyncOffer(): Promise<void> {
    const session = this.#session;
    await session?.client.sendMessage({
      type: QrSyncActionTypes.SYNC_OFFER,
      version: QrSyncMessageVersion.V1,
      data: {
        ...(session && { sessionId: session.sessionId }),
        isOnboardingCompleted: this.#options.getIsOnboardingCompleted(),
      },
    });
    if (this.#session !== session) return;
    this.update((state) => {
      state.phase = QrSyncPhases.AWAITING_SYNC_READY;
      state.otp = null;
    });
    this.#waiting = setTimeout(() => {
      const error = { code: 'SYNC_READY_TIMEOUT', message: 'The other device has sent nothing.' };
      void this.notifyPeerAndEndSession(QrSyncActionTypes.SYNC_ERROR, error);
    }, SYNC_READY_LIMIT_MS);
  }

  /** The phrase that onboarding creates the new wallet from. It must never enter a state or a route. */
  getPrimaryMnemonic(): string | undefined {
    return this.#pendingSecretImports.find(isPrimary)?.value;
  }

  /** Call this before a new wallet is created from the received secrets. Throws if they are gone. */
  async acceptImport(): Promise<void> {
    const isReady = isQrSyncReadyForSecretImport(this.state) && this.#pendingSecretImports.length > 0;
    if (!isReady) throw new Error(CALLED_OFF);
    this.#isMakingWallet = true;
    await this.#noteImport();
  }

  /**
   * Stored before the first key: if the app is killed during the import, the user must be told that it is incomplete.
   */
  async #noteImport(): Promise<void> {
    if (this.state.isImporting) return;
    this.#setImporting(true);
    await this.#options.flushState();
  }

  #setImporting(isImporting: boolean): void {
    this.update((state) => {
      state.isImporting = isImporting;
    });
  }

  /** Call this after the user was told about an interrupted import, or when another wallet replaces this one. */
  forgetCutOffImport(): void {
    if (!this.#isMakingWallet && !this.#importing) this.#setImporting(false);
  }

  /** The received secrets, for the review list. The caller must not show or store their values. */
  getPendingSecretImports(): readonly QrSyncSecretImport[] {
    return this.#pendingSecretImports;
  }

  /**
   * Returns the indices of the refused phrases. A new wallet can still be deleted at this point, so its creator calls
   * `confirmImport` when it is final.
   */
  importRemainingSecrets(): Promise<number[]> {
    this.#importing ??= this.#importRemainingSecrets().finally(() => {
      this.#importing = undefined;
    });
    return this.#importing;
  }

  async #importRemainingSecrets(): Promise<number[]> {
    if (!isQrSyncReadyForSecretImport(this.state)) return [];
    // The secrets are deleted at once when a sync ends, and the phase changes after the other device was told.
    if (this.#pendingSecretImports.length === 0) throw new Error(CALLED_OFF);
    const isNewUser = this.state.syncFlow === QrSyncSyncFlows.NEW_USER;
    const secrets = this.#pendingSecretImports.filter((secret) => !(isNewUser && isPrimary(secret)));
    await this.#noteImport();
    const refused = await this.messenger.call('QrSyncProvisioningService:importSecretsToVault', secrets);
    this.#pendingSecretImports = [];
    this.update((state) => {
      state.provisioningStatus = QrSyncProvisioningStatuses.SECRETS_IMPORTED;
      const { provisioningMetadata } = state;
      if (!provisioningMetadata) return;
      provisioningMetadata.entries = provisioningMetadata.entries.filter(({ index }) => !refused.includes(index));
    });
    try {
      // Keep this order: if the app were killed between the two, wallets without their names would count as synced.
      await this.#options.flushState();
      await this.#options.flushKeys();
    } catch (error) {
      this.#outcome = { type: QrSyncActionTypes.SYNC_ERROR, data: NOT_STORED };
      await this.confirmImport();
      throw error;
    }
    this.#setImporting(false);
    this.#outcome =
      refused.length > 0
        ? { type: QrSyncActionTypes.SYNC_ERROR, data: NOT_WHOLE }
        : { type: QrSyncActionTypes.SYNC_COMPLETED };
    if (!isNewUser) await this.confirmImport();
    return refused;
  }

  /** Tells the source whether everything has arrived, after which its user may erase that device. It never throws. */
  confirmImport(): Promise<void> {
    this.#confirming ??= this.#confirmImport().finally(() => {
      this.#confirming = undefined;
    });
    return this.#confirming;
  }

  async #confirmImport(): Promise<void> {
    const outcome = this.#outcome;
    this.#outcome = undefined;
    this.#isMakingWallet = false;
    if (!outcome) return;
    try {
      await this.#tell(outcome);
      await this.#destroySession();
    } catch (error) {
      this.#options.reportQrSyncFailure(error, {
        surface: QrSyncSurfaces.IMPORT,
        operation: QrSyncOperations.IMPORT_REMAINING_SECRETS_FINALIZE,
        phase: this.state.phase,
        source: QrSyncTelemetrySources.CONTROLLER_IMPORT_REMAINING,
      });
    }
  }

  enrichProvisioningEntry(index: number, enrichment: QrSyncEnrichment): void {
    const { entry, position } = resolveQrSyncProvisioningEntryForEnrichment(this.state, index);
    const isPhrase = 'entropySource' in enrichment;
    if (isPhrase && entry.type !== QrSyncSecretTypes.MNEMONIC) {
      throw new Error(`QR sync metadata entry ${index} is not a mnemonic`);
    }
    if (!isPhrase && entry.type !== QrSyncSecretTypes.PRIVATE_KEY) {
      throw new Error(`QR sync metadata entry ${index} is not a private key`);
    }
    this.update(({ provisioningMetadata }) => {
      if (provisioningMetadata) provisioningMetadata.entries[position] = { ...entry, ...enrichment } as never;
    });
  }

  enrichPrimaryProvisioningEntry(entropySource: string): void {
    const primary = this.#pendingSecretImports.find(isPrimary);
    if (!primary || !isQrSyncReadyForSecretImport(this.state)) return;
    try {
      this.enrichProvisioningEntry(primary.index, { entropySource });
    } catch (error) {
      this.#options.reportQrSyncFailure(error, {
        surface: QrSyncSurfaces.IMPORT,
        operation: QrSyncOperations.ENRICH_PRIMARY_PROVISIONING_ENTRY,
        phase: this.state.phase,
        source: QrSyncTelemetrySources.CONTROLLER_ENRICH_PRIMARY,
      });
    }
  }

  /** Tells the source that the phone has cancelled or failed, and ends the session. */
  async notifyPeerAndEndSession(
    type: typeof QrSyncActionTypes.SYNC_CANCEL | typeof QrSyncActionTypes.SYNC_ERROR,
    error?: QrSyncError,
  ): Promise<void> {
    this.#scanCount += 1;
    const scan = this.#scanCount;
    // Delete the received secrets at once, even if notifying the source takes long.
    this.#pendingSecretImports = [];
    this.#outcome = undefined;
    this.#isMakingWallet = false;
    const isFailure = type === QrSyncActionTypes.SYNC_ERROR && error !== undefined;
    await this.#tell(
      isFailure ? { type: QrSyncActionTypes.SYNC_ERROR, data: error } : { type: QrSyncActionTypes.SYNC_CANCEL },
    );
    await this.#destroySession();
    // Another code was scanned meanwhile.
    if (scan !== this.#scanCount) return;
    const { phase, syncFlow } = this.state;
    if (!isFailure) return this.#clearState();
    this.#options.reportQrSyncFailure(new Error(error.message), {
      surface: QrSyncSurfaces.SESSION,
      operation: QrSyncOperations.TERMINATE_WITH_ERROR,
      errorCode: error.code,
      phase,
      source: QrSyncTelemetrySources.CONTROLLER,
      ...(syncFlow && { syncFlow }),
    });
    this.update((state) => ({
      ...defaultQrSyncControllerState,
      syncFlow: state.syncFlow,
      phase: QrSyncPhases.FAILED,
      error,
    }));
  }

  markProvisioningFailed(): void {
    this.#endProvisioning(QrSyncPhases.FAILED, QrSyncProvisioningStatuses.FAILED);
  }

  completeProvisioning(): void {
    this.#endProvisioning(QrSyncPhases.COMPLETED, QrSyncProvisioningStatuses.COMPLETED);
  }

  #endProvisioning(phase: QrSyncPhase, status: QrSyncProvisioningStatus): void {
    // Another sync may have started meanwhile.
    if (this.state.provisioningStatus !== QrSyncProvisioningStatuses.SECRETS_IMPORTED) return;
    this.update((state) => {
      state.phase = phase;
      state.provisioningStatus = status;
      state.provisioningMetadata = null;
    });
  }

  bindClientListeners(): void {
    const client = this.#session?.client;
    client?.on('display_otp', this.#showOtp);
    client?.on('connected', this.#noteConnected);
    client?.on('disconnected', this.#noteDisconnected);
    client?.on('message', this.#takeMessage);
    client?.on('error', this.#noteError);
  }

  unbindClientListeners(): void {
    const client = this.#session?.client;
    client?.off('display_otp', this.#showOtp);
    client?.off('connected', this.#noteConnected);
    client?.off('disconnected', this.#noteDisconnected);
    client?.off('message', this.#takeMessage);
    client?.off('error', this.#noteError);
  }

  /** Loads one recovery phrase as if a source had sent it, for tests. */
  applyTestSyncReadyPayload({
    mnemonic,
    isPrimary = true,
    walletName = 'Test wallet',
    accountName = 'Test account',
  }: {
    mnemonic: string;
    isPrimary?: boolean;
    walletName?: string;
    accountName?: string;
  }): void {
    if (!this.#options.hasTestOverrides) {
      throw new Error('QrSyncController.applyTestSyncReadyPayload is only available when HAS_TEST_OVERRIDES=true');
    }
    if (!isValidMnemonic(mnemonic)) throw new Error('The recovery phrase of the test is none');
    const { getIsOnboardingCompleted } = this.#options;
    this.#clearState();
    this.#pendingSecretImports = [{ index: 0, type: QrSyncSecretTypes.MNEMONIC, value: mnemonic, isPrimary }];
    this.update((state) => {
      state.syncFlow = getIsOnboardingCompleted() ? QrSyncSyncFlows.EXISTING_USER : QrSyncSyncFlows.NEW_USER;
      state.phase = QrSyncPhases.REVIEWING_IMPORT;
      state.provisioningStatus = QrSyncProvisioningStatuses.AWAITING_PASSWORD;
      state.provisioningMetadata = {
        version: QrSyncMessageVersion.V1,
        entries: [
          {
            index: 0,
            type: QrSyncSecretTypes.MNEMONIC,
            isPrimary,
            name: walletName,
            groups: [{ groupIndex: 0, name: accountName }],
          },
        ],
      };
    });
  }

  override destroy(): void {
    this.#pendingSecretImports = [];
    void this.#destroySession();
    super.destroy();
  }

  readonly #showOtp = (otp: string): void => {
    this.update((state) => {
      state.otp = otp;
      state.phase = QrSyncPhases.DISPLAYING_OTP;
    });
  };

  readonly #noteConnected = (): void => {
    this.update((state) => {
      state.connectionStatus = 'connected';
    });
  };

  readonly #noteDisconnected = (): void => {
    // Everything has arrived, so the source may disconnect while the user chooses a password.
    if (this.state.phase === QrSyncPhases.REVIEWING_IMPORT) {
      this.update((state) => {
        state.connectionStatus = 'disconnected';
      });
      return;
    }
    const error = { code: 'PEER_DISCONNECTED', message: 'The other device has ended the connection.' };
    void this.notifyPeerAndEndSession(QrSyncActionTypes.SYNC_ERROR, error);
  };

  readonly #noteError = (error: Error): void => {
    if (this.#isAccepted()) return;
    void this.notifyPeerAndEndSession(QrSyncActionTypes.SYNC_ERROR, toQrSyncError(error, 'CHANNEL_FAILED'));
  };

  readonly #takeMessage = async (message: Json): Promise<void> => {
    if (this.#isAccepted()) return;
    const type = isRecord(message) ? message.type : undefined;
    if (type === QrSyncActionTypes.SYNC_CANCEL || type === QrSyncActionTypes.SYNC_ERROR) {
      const given = isRecord(message) && isRecord(message.data) ? message.data.message : undefined;
      // The text is shown on the screen, and an untrusted device may have written it.
      const text = typeof given === 'string' ? cleanLabel(given, LONGEST_REASON) : '';
      return this.notifyPeerAndEndSession(QrSyncActionTypes.SYNC_ERROR, { code: 'PEER_CANCELLED', message: text });
    }
    // On a poor connection, the answer can arrive before the relay confirms the offer.
    const session = this.#session;
    await this.#offering?.catch(() => undefined);
    if (this.#session !== session) return;
    // Accept only one payload for each sync, and none before the user has confirmed the code.
    if (type !== QrSyncActionTypes.SYNC_READY || this.state.phase !== QrSyncPhases.AWAITING_SYNC_READY) return;
    clearTimeout(this.#waiting);
    const result = parseQrSyncSyncReadyMessage(message);
    const isNewUser = this.state.syncFlow === QrSyncSyncFlows.NEW_USER;
    const verdict =
      result.valid && isNewUser ? validateQrSyncSecretImportsForOnboarding(result.pendingSecretImports) : result;
    if (!result.valid || !verdict.valid) {
      return this.notifyPeerAndEndSession(
        QrSyncActionTypes.SYNC_ERROR,
        (verdict as Extract<typeof verdict, { valid: false }>).error,
      );
    }
    this.#pendingSecretImports = result.pendingSecretImports;
    this.update((state) => {
      state.provisioningMetadata = result.provisioningMetadata;
      state.provisioningStatus = QrSyncProvisioningStatuses.AWAITING_PASSWORD;
      state.phase = QrSyncPhases.REVIEWING_IMPORT;
      state.otp = null;
      state.error = null;
    });
  };

  /** Once the user has accepted the import here, the other side cannot cancel it. */
  #isAccepted(): boolean {
    return this.#isMakingWallet || Boolean(this.#importing ?? this.#outcome ?? this.#confirming);
  }

  /** If the message cannot be delivered, the other side runs into its time-out. */
  async #tell(message: { type: string; data?: QrSyncError }): Promise<void> {
    const delivery = this.#session?.client
      .sendMessage({ version: QrSyncMessageVersion.V1, ...message })
      .catch(() => undefined);
    if (delivery) await withTimeLimit(delivery, FAREWELL_LIMIT_MS, () => undefined);
  }

  async #destroySession(): Promise<void> {
    clearTimeout(this.#waiting);
    this.#offering = undefined;
    const session = this.#session;
    this.unbindClientListeners();
    this.#session = undefined;
    await session?.end();
    if (this.state.connectionStatus === 'disconnected') return;
    this.update((state) => {
      state.connectionStatus = 'disconnected';
    });
  }

  #clearState(): void {
    this.#pendingSecretImports = [];
    this.update(() => ({ ...defaultQrSyncControllerState }));
  }
}

/** Whether the received secrets are ready to be put into the vault. */
export function isQrSyncReadyForSecretImport({
  phase,
  provisioningStatus,
  provisioningMetadata,
}: QrSyncControllerState): boolean {
  return (
    phase === QrSyncPhases.REVIEWING_IMPORT &&
    provisioningStatus === QrSyncProvisioningStatuses.AWAITING_PASSWORD &&
    provisioningMetadata !== null
  );
}

/** A new wallet is created from one phrase, which the source has to mark as the primary one. */
export function validateQrSyncSecretImportsForOnboarding(
  secrets: readonly QrSyncSecretImport[],
): { valid: true } | { valid: false; error: QrSyncError } {
  if (secrets.filter(isPrimary).length === 1) return { valid: true };
  const message = 'QR sync payload for a new wallet must name its primary mnemonic.';
  return { valid: false, error: { code: 'INVALID_PAYLOAD', message } };
}

export function resolveQrSyncProvisioningEntryForEnrichment(
  state: QrSyncControllerState,
  index: number,
): { entry: QrSyncMetadataEntry; position: number } {
  if (!state.provisioningMetadata && state.phase === QrSyncPhases.REVIEWING_IMPORT) {
    throw new Error('QR sync enrichment requires provisioning metadata');
  }
  if (!isQrSyncReadyForSecretImport(state)) throw new Error('QR sync enrichment requires ready for secret import');
  const entries = state.provisioningMetadata?.entries ?? [];
  const position = entries.findIndex((entry) => entry.index === index);
  const entry = entries[position];
  if (!entry) throw new Error(`QR sync metadata has no entry at index ${index}`);
  return { entry, position };
}

/** Keeps the error's own code if it has one. */
export function toQrSyncError(error: unknown, fallbackCode: string): QrSyncError {
  const code = isRecord(error) && typeof error.code === 'string' ? error.code : fallbackCode;
  return { code, message: toErrorMessage(error) };
}

function isPrimary(secret: QrSyncSecretImport): boolean {
  return secret.type === QrSyncSecretTypes.MNEMONIC && secret.isPrimary === true;
}
