import type { ReactNode } from 'react';
import { useSelector } from 'react-redux';
import { PerpsConnectionProvider, PerpsStreamProvider } from '~/components/UI/Perps';
import { selectPerpsEnabledFlag } from '~/selectors/featureFlagController/perps';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { useIsEmptySection } from '../parts/ExploreSectionList';

/**
 * Keeps a connection to the exchange while sections of Explore are visible. Without one they show the last known data.
 */
export function PerpsSectionProvider({ children }: { children: ReactNode }) {
  const isOffered = useSelector(selectPerpsEnabledFlag);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  if (!isOffered || !mayAsk) return <NoSection />;
  return (
    <PerpsConnectionProvider suppressErrorView>
      <PerpsStreamProvider>{children}</PerpsStreamProvider>
    </PerpsConnectionProvider>
  );
}

function NoSection() {
  useIsEmptySection(true);
  return null;
}
