import { QrSyncOperations, QrSyncProvisioningStatuses, QrSyncSurfaces } from '@nembra/qr-sync-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { reportQrSyncFailure } from './reportQrSyncFailure';

export const needsQrProvisioning = () =>
  EngineHolder.context.QrSyncController.state.provisioningStatus === QrSyncProvisioningStatuses.SECRETS_IMPORTED;

/** Names the accounts that a sync has imported, if that is still to be done. Never fails. */
export async function finishQrSync(source: string): Promise<void> {
  if (!needsQrProvisioning()) return;
  const { QrSyncController, QrSyncProvisioningService } = EngineHolder.context;
  const { syncFlow } = QrSyncController.state;
  try {
    await QrSyncProvisioningService.provisionFromMetadata();
  } catch (error) {
    reportQrSyncFailure(error, {
      surface: QrSyncSurfaces.IMPORT,
      operation: QrSyncOperations.PROVISION_FROM_METADATA,
      source,
      ...(syncFlow && { syncFlow }),
    });
  }
}
