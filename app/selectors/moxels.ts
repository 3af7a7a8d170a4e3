import type { MoxelInterface } from '@nembra/moxel-interface-controller';
import type { MoxelInsight } from '@nembra/moxel-services';
import {
  getCaveatValue,
  MoxelCaveatType,
  MoxelEndowments,
  type MoxelRecord,
  MoxelStatus,
  WALLET_MOXEL_PERMISSION_KEY,
} from '@nembra/moxel-utils';
import type { Permissions } from '@nembra/permission-controller';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';

const NONE: Record<string, MoxelRecord> = Object.freeze({});

export const selectMoxelControllerState = (state: RootState) => state.engine.backgroundState.MoxelController;

export const selectMoxels = (state: RootState) => selectMoxelControllerState(state)?.moxels ?? NONE;

export const selectMoxel = (state: RootState, moxelId: string): MoxelRecord | undefined => {
  const moxels = selectMoxels(state);
  return Object.hasOwn(moxels, moxelId) ? moxels[moxelId] : undefined;
};

/** The Moxels that are visible to the user. */
export const selectShownMoxels = createSelector([selectMoxels], (moxels) =>
  Object.values(moxels).filter(({ hidden, status }) => !hidden && status !== MoxelStatus.Installing),
);

export const selectMoxelInterface = (state: RootState, id: string | undefined): MoxelInterface | undefined => {
  const interfaces = state.engine.backgroundState.MoxelInterfaceController?.interfaces;
  return id && interfaces && Object.hasOwn(interfaces, id) ? interfaces[id] : undefined;
};

const NO_PERMISSIONS: Permissions = Object.freeze({});

export const selectMoxelPermissions = (state: RootState, moxelId: string): Permissions => {
  const subjects = state.engine.backgroundState.PermissionController?.subjects ?? {};
  return Object.hasOwn(subjects, moxelId) ? subjects[moxelId]!.permissions : NO_PERMISSIONS;
};

/** The Moxels that a site or another Moxel may call. */
export const selectCallableMoxelIds = createSelector([selectMoxelPermissions], (permissions) =>
  Object.keys(getCaveatValue<object>(permissions[WALLET_MOXEL_PERMISSION_KEY], MoxelCaveatType.MoxelIds) ?? {}),
);

/** The sites and Moxels that may call a Moxel. */
export const selectConnectedOrigins = createSelector(
  [
    (state: RootState) => state.engine.backgroundState.PermissionController?.subjects,
    (_state: RootState, moxelId: string) => moxelId,
  ],
  (subjects, moxelId) =>
    Object.values(subjects ?? {})
      .filter(({ permissions }) => {
        const moxelIds = getCaveatValue<object>(permissions[WALLET_MOXEL_PERMISSION_KEY], MoxelCaveatType.MoxelIds);
        return moxelIds !== null && Object.hasOwn(moxelIds, moxelId);
      })
      .map(({ origin }) => origin),
);

export const getEnabledMoxels = createSelector([selectMoxels], (moxels) =>
  Object.fromEntries(Object.entries(moxels).filter(([, { enabled }]) => enabled)),
);

/** Enabled Moxels that can resolve names, with the permission that lists the supported chains and domains. */
export const getNameLookupMoxels = createSelector(
  [getEnabledMoxels, (state: RootState) => state.engine.backgroundState.PermissionController?.subjects],
  (moxels, subjects) =>
    Object.values(moxels).flatMap(({ id }) => {
      const permission = subjects?.[id]?.permissions[MoxelEndowments.NameLookup];
      return permission ? [{ id, permission }] : [];
    }),
);

const NO_INSIGHTS: readonly MoxelInsight[] = Object.freeze([]);

/** The insights of Moxels on a transaction or signature request. */
export const selectMoxelInsights = createSelector(
  [
    (state: RootState) => state.engine.backgroundState.MoxelInsightsController?.insights,
    (_state: RootState, requestId: string | undefined) => requestId,
  ],
  (insights, requestId) => {
    const own = requestId && insights && Object.hasOwn(insights, requestId) ? insights[requestId] : undefined;
    return own ? Object.values(own) : NO_INSIGHTS;
  },
);
