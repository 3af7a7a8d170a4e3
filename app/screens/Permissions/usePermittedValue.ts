import type { Caip25CaveatValue } from '@nembra/caip25';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { getAuthorizedScopes } from '~/core/Permissions';
import type { RootState } from '~/store/types';

const NOBODY = { subjects: {} };

/** A site's present permissions; empty if it is not connected. */
export function usePermittedValue(origin: string): Caip25CaveatValue {
  const selectScopes = useMemo(() => getAuthorizedScopes(origin), [origin]);
  return useSelector((state: RootState) =>
    selectScopes(state.engine.backgroundState.PermissionController ?? NOBODY),
  ) as Caip25CaveatValue;
}
