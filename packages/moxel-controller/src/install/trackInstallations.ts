/*
 * Subscribes to the controller's installation events and turns them into lifecycle hook calls and
 * analytics events. Installing and updating do both, while a start, a failure or an uninstall is
 * only reported. Hooks are started without being awaited, so neither a slow nor a rejected hook
 * holds back the report.
 */
import { HandlerType, logError } from '@nembra/moxel-utils';
import { toErrorMessage } from '@nembra/primitives';
import type { MoxelControllerMessenger } from '../types';

type Options = {
  messenger: MoxelControllerMessenger;
  clientConfig: { type: string; version: string };
  callLifecycleHook(moxelId: string, handler: HandlerType): Promise<void>;
};

/**
 * Calls a Moxel's lifecycle hooks, and reports installations to the analytics. Preinstalled Moxels are not reported.
 */
export function trackInstallations({ messenger, clientConfig, callLifecycleHook }: Options): void {
  const track = (name: string, moxelId: string, properties: Record<string, string | boolean>) => {
    // The category is looked up at the time of the event, and is null when the registry has no
    // metadata for the Moxel.
    const moxel_category = messenger.call('MoxelRegistryController:getMetadata', moxelId)?.category ?? null;
    messenger.call('AnalyticsController:trackEvent', {
      name,
      properties: { moxel_id: moxelId, ...properties, moxel_category },
      sensitiveProperties: {},
      saveDataRecording: false,
      hasProperties: true,
    });
  };
  // The rejection is handled here because the subscribers discard the promise; otherwise a failing
  // hook would surface as an unhandled rejection.
  const tell = (moxelId: string, handler: HandlerType) =>
    callLifecycleHook(moxelId, handler).catch((error) =>
      logError(`Error when calling \`${handler}\` lifecycle hook for moxel "${moxelId}": ${toErrorMessage(error)}`),
    );

  messenger.subscribe('MoxelController:moxelInstalled', ({ id, version }, origin, isPreinstalled) => {
    void tell(id, HandlerType.OnInstall);
    if (!isPreinstalled) track('Moxel Installed', id, { version, origin });
  });
  messenger.subscribe('MoxelController:moxelUpdated', ({ id, version }, oldVersion, origin, isPreinstalled, ota) => {
    void tell(id, HandlerType.OnUpdate);
    // The hook above runs for every update, but that of a preinstalled Moxel is reported only when
    // `ota` is set.
    if (isPreinstalled && !ota) return;
    const client = { client_version: clientConfig.version, client_type: clientConfig.type };
    track('Moxel Updated', id, { old_version: oldVersion, new_version: version, origin, ota, ...client });
  });
  messenger.subscribe('MoxelController:moxelInstallStarted', (id, origin, isUpdate, isPreinstalled) => {
    if (!isPreinstalled) track(isUpdate ? 'Moxel Update Started' : 'Moxel Install Started', id, { origin });
  });
  messenger.subscribe('MoxelController:moxelInstallFailed', (id, origin, isUpdate, message, isPreinstalled) => {
    // The event carries only a message, so its text decides between the two endings: a rejected
    // update becomes "Moxel Update Rejected".
    const end = message.includes('User rejected the request.') ? 'Rejected' : 'Failed';
    if (!isPreinstalled) track(`Moxel ${isUpdate ? 'Update' : 'Install'} ${end}`, id, { origin });
  });
  messenger.subscribe('MoxelController:moxelUninstalled', ({ id, version }) =>
    track('Moxel Uninstalled', id, { version }),
  );
}
