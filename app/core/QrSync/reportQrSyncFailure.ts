import type { ReportQrSyncFailure } from '@nembra/qr-sync-controller';
import { AppLogger } from '~/util/logger';

/** Reports a failed sync and where it happened. Neither ever contains a secret. */
export const reportQrSyncFailure: ReportQrSyncFailure = (error, { surface, operation, source, ...details }) =>
  AppLogger.error(error, {
    tags: { feature: 'qr-sync', surface, operation, source },
    context: { name: 'qr_sync', data: details },
  });
