import type { ComponentType } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { Table } from '~/util/tables';
import type { ProviderComponent } from '~/util/tables/Providers';

declare module '~/util/tables' {
  interface Hubs {
    main: MainTables;
  }
}

/** All of these run at the first unlock, so their modules have to be light. */
export type MainTables = {
  /** Around all signed-in screens, the first one outermost. */
  providers: Table<ProviderComponent>;
  /** Hooks that stay mounted whichever screen is open, also behind the lock screen. One that throws ends alone. */
  watchers: Table<() => void>;
  /** Drawn over all signed-in screens, the last one on top. */
  overlays: Table<ComponentType>;
  /** What opens over the home unasked, the most urgent first: one for each unlock, and never over another sheet. */
  homeSheets: Table<HomeSheet>;
};

export type HomeSheet = {
  /** Asked until a sheet has opened. */
  useIsDue(): boolean;
  /** It has been shown only once this is called. */
  open(navigate: NavigationReference['navigate']): void;
};
