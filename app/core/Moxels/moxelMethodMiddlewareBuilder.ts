import { Messenger } from '@nembra/controller-host';
import type { Middleware } from '@nembra/json-rpc-engine';
import { createMoxelsMethodMiddleware, type MethodMessenger, type MoxelMethodActions } from '@nembra/moxel-rpc-methods';
import { SubjectType } from '@nembra/permission-controller';
import type { EngineMessenger } from '~/core/Engine/types';
import { waitForUnlock } from '~/core/RPCMethods';
import { appInfo } from '~/platform/app-info';
import { appState } from '~/platform/app-state';
import { captureException } from '~/util/errorReports';
import { getMoxelServices } from './getMoxelServices';

/** Handles the Moxel methods of one connection. */
export function moxelMethodMiddlewareBuilder(
  messenger: EngineMessenger,
  origin: string,
  subjectType: SubjectType,
): Middleware {
  return createMoxelsMethodMiddleware(subjectType === SubjectType.Moxel, {
    getUnlockPromise: (_shouldShowUnlockRequest, signal) => waitForUnlock(signal),
    getIsActive: () => appState.current() === 'active' && messenger.call('KeyringController:isUnlocked'),
    getVersion: () => appInfo.version,
    getServices: () => getMoxelServices(origin, messenger),
    trackError(error) {
      const reportId = crypto.randomUUID();
      captureException(error, { tags: { moxel: origin, reportId } });
      return reportId;
    },
    getMessenger({ actions = [] }): MethodMessenger {
      const child = new Messenger<string, MoxelMethodActions>({ namespace: origin, parent: messenger });
      messenger.delegate({ messenger: child, actions: actions as never });
      return child;
    },
  });
}
