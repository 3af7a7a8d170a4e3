import { MoxelCaveatType, WALLET_MOXEL_PERMISSION_KEY } from '@nembra/moxel-utils';
import { type PermissionSpecification, PermissionType, SubjectType } from '@nembra/permission-controller';
import { type CaveatRule, createGenericPermissionValidator, endowmentBuilders } from '../endowments';
import { restrictedMethods } from './implementations';
import type { MoxelPermissionsMessenger, RestrictedMethodName } from './types';

/** The restricted methods, each with its required caveats. */
const CAVEATS: Readonly<Record<RestrictedMethodName, readonly CaveatRule[]>> = {
  moxel_getBip32Entropy: [{ type: MoxelCaveatType.PermittedDerivationPaths }],
  moxel_getBip32PublicKey: [{ type: MoxelCaveatType.PermittedDerivationPaths }],
  moxel_getBip44Entropy: [{ type: MoxelCaveatType.PermittedCoinTypes }],
  moxel_getEntropy: [],
  moxel_manageAccounts: [],
  moxel_dialog: [],
  moxel_notify: [],
  moxel_manageState: [],
  moxel_getLocale: [],
  [WALLET_MOXEL_PERMISSION_KEY]: [{ type: MoxelCaveatType.MoxelIds }],
};

export const restrictedMethodNames = Object.keys(CAVEATS) as RestrictedMethodName[];

/** The permissions for Moxels, and the permission that others need to call them. */
export function getMoxelPermissionSpecifications(
  messenger: MoxelPermissionsMessenger,
  { getLocale }: { getLocale(moxelId: string): string },
): Record<string, PermissionSpecification> {
  const endowments = endowmentBuilders.map(({ targetName, specificationBuilder }) => [
    targetName,
    specificationBuilder(),
  ]);
  const methods = restrictedMethodNames.map((name) => [
    name,
    {
      permissionType: PermissionType.RestrictedMethod,
      targetName: name,
      allowedCaveats: CAVEATS[name].map(({ type }) => type),
      validator: createGenericPermissionValidator(CAVEATS[name]),
      ...(name !== WALLET_MOXEL_PERMISSION_KEY && { subjectTypes: [SubjectType.Moxel] }),
      methodImplementation: ({ params, context: { origin } }) =>
        restrictedMethods[name]({ origin, params, messenger, getLocale }),
    } satisfies PermissionSpecification,
  ]);
  return Object.fromEntries([...endowments, ...methods]);
}
