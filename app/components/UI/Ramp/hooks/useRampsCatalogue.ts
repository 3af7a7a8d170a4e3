/*
 * Reads the token and country records of the ramps controller from the store, and reshapes them
 * for screens. Choosing a token goes through the controller instead, and the new choice comes back
 * by way of the selector. Each result is memoized on its whole record, so it keeps its identity
 * until that record changes.
 */
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectCountries, selectTokens } from '~/selectors/rampsController';
import { parseUserFacingError } from '../parseUserFacingError';

/**
 * The controller is looked up at each call, not on import.
 */
const setSelectedToken = (assetId?: string) => EngineHolder.context.RampsController.setSelectedToken(assetId);

export function useRampsTokens() {
  const record = useSelector(selectTokens);
  return useMemo(
    () => ({
      tokens: record.data,
      selectedToken: record.selected,
      setSelectedToken,
      isLoading: record.isLoading,
      error: toUserText(record),
    }),
    [record],
  );
}

export function useRampsCountries() {
  const record = useSelector(selectCountries);
  return useMemo(() => ({ countries: record.data, isLoading: record.isLoading, error: toUserText(record) }), [record]);
}

/** The error text of a failed request; null if there was no error. */
export function toUserText(record: { error: string | null; errorKey?: string }): string | null {
  return record.error ? parseUserFacingError(record, strings('fiat_on_ramp.payment_error')) : null;
}
