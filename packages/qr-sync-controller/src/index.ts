/** Receives the wallets of another phone after a scan of its QR code. */

export {
  MWP_DEEPLINK_PREFIX,
  QrSyncActionTypes,
  type QrSyncFailureContext,
  QrSyncMessageVersion,
  QrSyncOperations,
  type QrSyncPhase,
  QrSyncPhases,
  QrSyncProvisioningStatuses,
  QrSyncSecretTypes,
  QrSyncSurfaces,
  type QrSyncSyncFlow,
  QrSyncSyncFlows,
  QrSyncTelemetrySources,
  type ReportQrSyncFailure,
} from './constants';
export {
  parseQrSyncConnectionRequest,
  parseQrSyncScanPayloadJson,
  type QrSyncError,
  type QrSyncSecretImport,
} from './protocol';
export {
  defaultQrSyncControllerState,
  isQrSyncReadyForSecretImport,
  QR_SYNC_CONTROLLER_NAME,
  QrSyncController,
} from './QrSyncController';
export { QrSyncProvisioningService } from './QrSyncProvisioningService';
export type * from './types';
