import { DesignSystemProvider } from '@nembra/design-system';
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { Provider, useSelector } from 'react-redux';
import { useTexts } from '~/locales/useTexts';
import { selectAppTheme } from '~/selectors/user';
import type { AppStore } from '~/store/types';

/** All that screens stand on: the store, the server data, the theme and the user's language. The same for the app and for tests. */
export function AppProviders({ store, children }: { store: AppStore; children: ReactNode }) {
  const [queryClient] = useState(() => new QueryClient());
  return (
    <Provider store={store}>
      <QueryClientProvider client={queryClient}>
        <Appearance>{children}</Appearance>
      </QueryClientProvider>
    </Provider>
  );
}

function Appearance({ children }: { children: ReactNode }) {
  useTexts();
  return <DesignSystemProvider themeSetting={useSelector(selectAppTheme)}>{children}</DesignSystemProvider>;
}
