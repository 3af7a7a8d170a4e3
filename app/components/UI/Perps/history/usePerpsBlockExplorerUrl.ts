import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { getPerpsController } from '~/core/Perps';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';

function ask(address?: string): string | null {
  try {
    return getPerpsController()?.getBlockExplorerUrl(address) ?? null;
  } catch {
    return null;
  }
}

/** Links to the exchange's explorer pages for accounts. */
export function usePerpsBlockExplorerUrl(defaultAddress?: string) {
  const selected = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  return useMemo(
    () => ({
      baseExplorerUrl: ask(),
      getExplorerUrl(address?: string): string | null {
        const wanted = address ?? defaultAddress ?? selected;
        return wanted ? ask(wanted) : null;
      },
    }),
    [defaultAddress, selected],
  );
}
