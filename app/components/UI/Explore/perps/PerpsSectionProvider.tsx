import type { ReactNode } from 'react';
import { PerpsConnectionProvider, PerpsStreamProvider } from '~/components/UI/Perps';

/** Holds a connection to the exchange while sections of Explore show. Without one they show what was known. */
export function PerpsSectionProvider({ children }: { children: ReactNode }) {
  return (
    <PerpsConnectionProvider suppressErrorView>
      <PerpsStreamProvider>{children}</PerpsStreamProvider>
    </PerpsConnectionProvider>
  );
}
