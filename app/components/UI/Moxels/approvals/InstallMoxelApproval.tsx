/*
 * Chooses the step of an install, update or connection request and sends the user's answer back
 * through the approval. The step is worked out on each render from the request's type and its
 * `requestState`, so a change of that state moves the open sheet on. The one thing remembered here
 * is that the user has agreed to the connection, which comes before the permissions in a first
 * install.
 */
import { BottomSheet } from '@nembra/design-system';
import {
  MOXEL_APPROVAL_CONNECT,
  MOXEL_APPROVAL_RESULT,
  MOXEL_APPROVAL_UPDATE,
  type MoxelApprovalData,
  type MoxelApprovalState,
} from '@nembra/moxel-utils';
import { useState } from 'react';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import { useCurrentApprovalRequest } from '~/screens/Confirmations';
import {
  InstallMoxelConnectionRequest,
  InstallMoxelError,
  InstallMoxelPermissionsRequest,
  InstallMoxelProgress,
  InstallMoxelSuccess,
} from './installSteps';

export const MoxelInstallState = {
  Confirm: 'Confirm',
  AcceptPermissions: 'AcceptPermissions',
  MoxelInstalled: 'MoxelInstalled',
  MoxelInstallError: 'MoxelInstallError',
} as const;
export type MoxelInstallState = (typeof MoxelInstallState)[keyof typeof MoxelInstallState];

/** Asks the user to approve the installation or update of a Moxel, and shows the result. */
export function InstallMoxelApproval() {
  const { approvalRequest, onReject } = useCurrentApprovalRequest();
  const [hasConnected, setHasConnected] = useState(false);
  if (!approvalRequest) return null;
  const data = approvalRequest.requestData as MoxelApprovalData;
  // A request without a state yet counts as loading.
  const state = (approvalRequest.requestState ?? { loading: true }) as MoxelApprovalState;
  const isConnectionOnly = approvalRequest.type === MOXEL_APPROVAL_CONNECT;
  const isResult = approvalRequest.type === MOXEL_APPROVAL_RESULT;
  const accept = (value?: object) => void Engine.acceptPendingApproval(approvalRequest.id, value);
  // A result can only be acknowledged, so closing it accepts. Closing any other step rejects the
  // request.
  const close = isResult ? () => accept() : onReject;

  return (
    <BottomSheet onClose={close} accessibilityLabel={strings('moxels.install_request')}>
      {drawStep()}
    </BottomSheet>
  );

  function drawStep() {
    // Has to come before the loading check: a connection request may carry no state and would
    // otherwise show progress.
    if (isConnectionOnly) {
      return <InstallMoxelConnectionRequest isInstalled data={data} onCancel={onReject} onConnect={() => accept()} />;
    }
    if (state.loading) return <InstallMoxelProgress data={data} isInstalling={isResult} />;
    if ('error' in state && state.error) {
      return <InstallMoxelError data={data} error={state.error} onClose={close} />;
    }
    // A result without an error is a success, and so is a state that has no permissions to ask
    // about.
    if (isResult || !('permissions' in state)) {
      const isUpdate = 'type' in state && state.type === MOXEL_APPROVAL_UPDATE;
      return <InstallMoxelSuccess data={data} isUpdate={isUpdate} onClose={close} />;
    }
    // Only an update carries `newVersion`.
    const update = 'newVersion' in state ? state : undefined;
    // A site that updates a Moxel is already connected.
    if (!hasConnected && !update) {
      return <InstallMoxelConnectionRequest data={data} onCancel={onReject} onConnect={() => setHasConnected(true)} />;
    }
    // For an update the user sees just the added permissions, but the approval returns the full
    // set. The requesting site is left out of the connections, because the step already names it.
    return (
      <InstallMoxelPermissionsRequest
        data={data}
        permissions={update?.newPermissions ?? state.permissions}
        connections={Object.keys(state.connections).filter((site) => site !== data.metadata.dappOrigin)}
        newVersion={update?.newVersion}
        onCancel={onReject}
        onApprove={() => accept({ ...data, permissions: state.permissions })}
      />
    );
  }
}
