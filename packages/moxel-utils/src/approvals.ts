import { ApprovalType, type Json } from '@nembra/primitives';
import type { InitialConnections } from './types';

// The approval types around an installation. Those of dialogs are in `DIALOG_APPROVAL_TYPES` of the primitives.
/** A site wants to call an installed Moxel. Accepted without a value, or rejected. */
export const MOXEL_APPROVAL_CONNECT = ApprovalType.MoxelConnect;
/** Accepted with the request data and the shown permissions, or rejected. */
export const MOXEL_APPROVAL_INSTALL = ApprovalType.MoxelInstall;
/** Answered like an installation. */
export const MOXEL_APPROVAL_UPDATE = ApprovalType.MoxelUpdate;
/** Shows the result. No caller waits for an answer. */
export const MOXEL_APPROVAL_RESULT = ApprovalType.MoxelInstallResult;

export type MoxelApprovalData = {
  metadata: {
    /** The approval's id. */
    id: string;
    /** The Moxel's id. */
    origin: string;
    /** The site that requests this. */
    dappOrigin: string;
  };
  moxelId: string;
};

type GrantedPermissions = Record<string, { caveats?: { type: string; value: Json }[] | null }>;

/** The successive values of the approval's request state. */
export type MoxelApprovalState =
  | { loading: true }
  | { loading: false; connections: InitialConnections; permissions: GrantedPermissions }
  /**
   * For an update: `permissions` are all that the Moxel has afterwards, `newPermissions` and `connections` only the new
   * ones.
   */
  | {
      loading: false;
      connections: InitialConnections;
      permissions: GrantedPermissions;
      newPermissions: GrantedPermissions;
      newVersion: string;
    }
  /** The end. `type` is that of the earlier consent. */
  | { loading: false; type: string; error?: string };

/**
 * A dialog's approval has the interface's id, so that "MoxelInterfaceController:resolveInterface" finds it, and the
 * Moxel's id as its origin. An alert is answered with null and a confirmation with a boolean. Any other dialog is
 * answered with the value that the Moxel resolves its interface with, or null if the user closes it.
 */
export type MoxelDialogData = { id: string };
