import { ApprovalType, type Json } from '@nembra/primitives';
import type { InitialConnections } from './types';

// The types of the approvals around an installation. `DIALOG_APPROVAL_TYPES` of the primitives are those of dialogs.
/** Somebody wants to call a Moxel that is installed already. Accepted with nothing, or rejected. */
export const MOXEL_APPROVAL_CONNECT = ApprovalType.MoxelConnect;
/** Answered with the request data and the permissions that were shown, or rejected. */
export const MOXEL_APPROVAL_INSTALL = ApprovalType.MoxelInstall;
/** Answered as an installation is. */
export const MOXEL_APPROVAL_UPDATE = ApprovalType.MoxelUpdate;
/** Tells how it ended. Nobody waits for its answer. */
export const MOXEL_APPROVAL_RESULT = ApprovalType.MoxelInstallResult;

export type MoxelApprovalData = {
  metadata: {
    /** The approval's. */
    id: string;
    /** The Moxel's id. */
    origin: string;
    /** Who asks. */
    dappOrigin: string;
  };
  moxelId: string;
};

type GrantedPermissions = Record<string, { caveats?: { type: string; value: Json }[] | null }>;

/** What the approval's state becomes, one after the other. */
export type MoxelApprovalState =
  | { loading: true }
  | { loading: false; connections: InitialConnections; permissions: GrantedPermissions }
  /**
   * Of an update: `permissions` are all that the Moxel holds after it, `newPermissions` those that it lacks now, and
   * `connections` only those that are new.
   */
  | {
      loading: false;
      connections: InitialConnections;
      permissions: GrantedPermissions;
      newPermissions: GrantedPermissions;
      newVersion: string;
    }
  /** The end. `type` is that of the consent. */
  | { loading: false; type: string; error?: string };

/**
 * A dialog's approval bears the interface's id, so that "MoxelInterfaceController:resolveInterface" finds it; its origin
 * is the Moxel's id. An alert is answered with null, a confirmation with a boolean, any other dialog with what the Moxel
 * resolves its interface with, or null when the person closes it.
 */
export type MoxelDialogData = { id: string };
