import { ENDOWMENT_GLOBALS, MoxelCaveatType, MoxelEndowments } from '@nembra/moxel-utils';
import {
  type Permission,
  type PermissionSpecification,
  PermissionType,
  SubjectType,
} from '@nembra/permission-controller';
import { rpcErrors } from '@nembra/primitives';

export type CaveatRule = { type: MoxelCaveatType; optional?: boolean };

/**
 * Returns a validator for permissions: every required caveat must occur once, optional ones at most once, and no
 * others.
 */
export function createGenericPermissionValidator(rules: readonly CaveatRule[]) {
  return ({ caveats, parentCapability }: Pick<Permission, 'caveats' | 'parentCapability'>): void => {
    const types = (caveats ?? []).map(({ type }) => type);
    const isComplete = rules.every(({ type, optional }) => optional || types.includes(type));
    const isKnown = types.every((type) => rules.some((rule) => rule.type === type));
    if (isComplete && isKnown && new Set(types).size === types.length) return;
    const expected = rules.map(({ type, optional }) => `"${type}"${optional ? ' (optional)' : ''}`).join(', ');
    throw rpcErrors.invalidParams(`The permission "${parentCapability}" takes these caveats, each once: ${expected}.`);
  };
}

export type EndowmentBuilder = Readonly<{
  targetName: MoxelEndowments;
  specificationBuilder(): PermissionSpecification;
}>;

const MAX_REQUEST_TIME: CaveatRule = { type: MoxelCaveatType.MaxRequestTime, optional: true };

function endowment(targetName: MoxelEndowments, rules: readonly CaveatRule[] = []): EndowmentBuilder {
  const allRules = [...rules, MAX_REQUEST_TIME];
  return Object.freeze({
    targetName,
    specificationBuilder: (): PermissionSpecification => ({
      permissionType: PermissionType.Endowment,
      targetName,
      allowedCaveats: allRules.map(({ type }) => type),
      endowmentGetter: () => ENDOWMENT_GLOBALS[targetName] ?? null,
      subjectTypes: [SubjectType.Moxel],
      validator: createGenericPermissionValidator(allRules),
    }),
  });
}

export const lifecycleHooksEndowmentBuilder = endowment(MoxelEndowments.LifecycleHooks);
export const homePageEndowmentBuilder = endowment(MoxelEndowments.HomePage);
export const settingsPageEndowmentBuilder = endowment(MoxelEndowments.SettingsPage);
export const assetsEndowmentBuilder = endowment(MoxelEndowments.Assets, [{ type: MoxelCaveatType.ChainIds }]);

export const endowmentBuilders: readonly EndowmentBuilder[] = [
  endowment(MoxelEndowments.NetworkAccess),
  endowment(MoxelEndowments.TransactionInsight, [{ type: MoxelCaveatType.TransactionOrigin, optional: true }]),
  endowment(MoxelEndowments.Cronjob, [{ type: MoxelCaveatType.MoxelCronjob, optional: true }]),
  endowment(MoxelEndowments.EthereumProvider),
  endowment(MoxelEndowments.Rpc, [{ type: MoxelCaveatType.RpcOrigin }]),
  endowment(MoxelEndowments.WebAssembly),
  endowment(MoxelEndowments.SignatureInsight, [{ type: MoxelCaveatType.SignatureOrigin, optional: true }]),
  endowment(MoxelEndowments.NameLookup, [
    { type: MoxelCaveatType.ChainIds, optional: true },
    { type: MoxelCaveatType.LookupMatchers, optional: true },
  ]),
  endowment(MoxelEndowments.Keyring, [{ type: MoxelCaveatType.KeyringOrigin }]),
  endowment(MoxelEndowments.Protocol, [{ type: MoxelCaveatType.ProtocolScopes }]),
  lifecycleHooksEndowmentBuilder,
  homePageEndowmentBuilder,
  settingsPageEndowmentBuilder,
  assetsEndowmentBuilder,
];
