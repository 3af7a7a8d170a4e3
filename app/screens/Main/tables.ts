import type { ComponentType } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { Table } from '~/util/tables';
import type { ProviderComponent } from '~/util/tables/Providers';

declare module '~/util/tables' {
  interface Hubs {
    main: MainTables;
  }
}

/** All of these are loaded at the first unlock, so their modules must be small. */
export type MainTables = {
  /** Providers around all signed-in screens, the first one outermost. */
  providers: Table<ProviderComponent>;
  /** Hooks that stay mounted on every screen, including behind the lock screen. If one throws, only that one stops. */
  watchers: Table<() => void>;
  /** Drawn above all signed-in screens, the last one on top. */
  overlays: Table<ComponentType>;
  /**
   * Sheets that open by themselves over the home screen, the most urgent first: one after each unlock, never over
   * another sheet.
   */
  homeSheets: Table<HomeSheet>;
};

export type HomeSheet = {
  /** Called until one of the sheets has opened. */
  useIsDue(): boolean;
  /** The sheet counts as shown only after this call. */
  open(navigate: NavigationReference['navigate']): void;
};
