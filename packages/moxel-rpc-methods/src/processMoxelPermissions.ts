import type { RequestedPermissions } from '@nembra/permission-controller';
import { isObject, rpcErrors } from '@nembra/primitives';
import { caveatMappers, endowmentCaveatMappers } from './caveatMappers';
import { checkCaveatValue } from './checkCaveatValue';

const mappers = { ...endowmentCaveatMappers, ...caveatMappers };

/** The permissions that a manifest asks for, in the form in which they are granted. Fails for a malformed one. */
export function processMoxelPermissions(initialPermissions: Readonly<Record<string, unknown>>): RequestedPermissions {
  return Object.fromEntries(
    Object.entries(initialPermissions).map(([name, value]) => {
      if (!Object.hasOwn(mappers, name)) return [name, {}];
      // Of the entropy methods the value is a list.
      if (!isObject(value)) throw rpcErrors.invalidParams(`The permission "${name}" is malformed.`);
      const { caveats } = mappers[name as keyof typeof mappers]!(value);
      for (const caveat of caveats) checkCaveatValue(caveat, name);
      return [name, caveats.length > 0 ? { caveats } : {}];
    }),
  );
}
