/** The values in the messages between the phones, and the controller's own states of a sync. */
export const QrSyncMessageVersion = { V1: '1.0.0' } as const;

export const QrSyncPhases = {
  IDLE: 'idle',
  INITIALIZING: 'initializing',
  DISPLAYING_OTP: 'displaying-otp',
  AWAITING_SYNC_READY: 'awaiting-sync-ready',
  REVIEWING_IMPORT: 'reviewing-import',
  COMPLETED: 'completed',
  FAILED: 'failed',
} as const;
export type QrSyncPhase = (typeof QrSyncPhases)[keyof typeof QrSyncPhases];

export const QrSyncSyncFlows = { NEW_USER: 'new_user', EXISTING_USER: 'existing_user' } as const;
export type QrSyncSyncFlow = (typeof QrSyncSyncFlows)[keyof typeof QrSyncSyncFlows];

/** These values are stored: a login that finds `secrets_imported` finishes the names. */
export const QrSyncProvisioningStatuses = {
  AWAITING_PASSWORD: 'awaiting_password',
  SECRETS_IMPORTED: 'secrets_imported',
  COMPLETED: 'completed',
  FAILED: 'failed',
} as const;
export type QrSyncProvisioningStatus = (typeof QrSyncProvisioningStatuses)[keyof typeof QrSyncProvisioningStatuses];

export const QrSyncActionTypes = {
  INIT_SYNC_SESSION: 'init-sync-session',
  OTP_DISPLAY_GRANT: 'otp-display-grant',
  SYNC_OFFER: 'sync-offer',
  SYNC_READY: 'sync-ready',
  SYNC_COMPLETED: 'sync-completed',
  SYNC_CANCEL: 'sync-cancel',
  SYNC_ERROR: 'sync-error',
} as const;

export const QrSyncSecretTypes = { MNEMONIC: 'Mnemonic', PRIVATE_KEY: 'PrivateKey' } as const;

/** Links of this protocol, and of apps that connect through the same relay, start with this. */
export const MWP_DEEPLINK_PREFIX = 'nembra://connect/mwp';

/** Every account up to the highest index is derived, so a very high index would block the phone. */
export const HIGHEST_GROUP_INDEX = 999;
/** For all wallets of one sync together. */
export const MOST_ACCOUNTS = 2_000;
export const LONGEST_NAME = 100;

export const QrSyncSurfaces = { IMPORT: 'import', SESSION: 'session' } as const;

export const QrSyncOperations = {
  IMPORT_REMAINING_SECRETS_FINALIZE: 'import_remaining_secrets_finalize',
  ENRICH_PRIMARY_PROVISIONING_ENTRY: 'enrich_primary_provisioning_entry',
  TERMINATE_WITH_ERROR: 'terminate_with_error',
  IMPORT_SECRETS_UNKNOWN_TYPE: 'import_secrets_unknown_type',
  USER_STORAGE_RECONCILIATION: 'user_storage_reconciliation',
  PROVISION_FROM_METADATA: 'provision_from_metadata',
} as const;

export const QrSyncTelemetrySources = {
  CONTROLLER: 'controller',
  CONTROLLER_IMPORT_REMAINING: 'controller_import_remaining',
  CONTROLLER_ENRICH_PRIMARY: 'controller_enrich_primary',
  PROVISIONING_IMPORT_SECRETS: 'provisioning_import_secrets',
  PROVISIONING_RECONCILE: 'provisioning_reconcile',
} as const;

/** Describes where a failure happened. It never contains a secret. */
export type QrSyncFailureContext = {
  surface: (typeof QrSyncSurfaces)[keyof typeof QrSyncSurfaces];
  operation: (typeof QrSyncOperations)[keyof typeof QrSyncOperations];
  source: string;
  phase?: QrSyncPhase;
  errorCode?: string;
  syncFlow?: QrSyncSyncFlow;
  extras?: Record<string, unknown>;
};

export type ReportQrSyncFailure = (error: unknown, context: QrSyncFailureContext) => void;
