import {
  type Caip25Authorization,
  Caip25CaveatType,
  Caip25EndowmentPermissionName,
  EMPTY_AUTHORIZATION,
} from '@nembra/caip25';
import type { PermissionControllerState } from '@nembra/permission-controller';
import { createSelector } from 'reselect';

/** Creates a selector for the scopes that an origin may use, from the permission controller's state. */
export const getAuthorizedScopes = (origin: string) =>
  createSelector([({ subjects }: PermissionControllerState) => subjects], (subjects): Caip25Authorization => {
    const permissions = Object.hasOwn(subjects, origin) ? subjects[origin]?.permissions : undefined;
    const caveat = permissions?.[Caip25EndowmentPermissionName]?.caveats?.find(({ type }) => type === Caip25CaveatType);
    return (caveat?.value as Caip25Authorization | undefined) ?? EMPTY_AUTHORIZATION;
  });
