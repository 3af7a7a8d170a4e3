import type { RequestedPermissions } from '@nembra/permission-controller';
import { isObject, rpcErrors } from '@nembra/primitives';
import { caveatMappers, endowmentCaveatMappers } from './caveatMappers';
import { checkCaveatValue } from './checkCaveatValue';

const mappers = { ...endowmentCaveatMappers, ...caveatMappers };

/** Converts the permissions in a manifest to the form in which they are granted. Throws for an invalid one. */
export function processMoxelPermissions(initialPermissions: Readonly<Record<string, unknown>>): RequestedPermissions {
  return Object.fromEntries(
    Object.entries(initialPermissions).map(([name, value]) => {
      if (!Object.hasOwn(mappers, name)) return [name, {}];
      // The value of an entropy method is a list.
      if (!isObject(value)) throw rpcErrors.invalidParams(`The permission "${name}" is malformed.`);
      const { caveats } = mappers[name as keyof typeof mappers]!(value);
      for (const caveat of caveats) checkCaveatValue(caveat, name);
      return [name, caveats.length > 0 ? { caveats } : {}];
    }),
  );
}
