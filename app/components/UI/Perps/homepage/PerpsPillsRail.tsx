/*
 * Fits a list of markets into the shared pill row, keyed by symbol, with the skeleton shown while
 * an empty list is loading.
 */
import type { PerpsMarketData } from '@nembra/perps-controller';
import { PerpsPillItem, PillScrollList, SectionPillsSkeleton } from '../home/pills';

/**
 * The wrapper is handed to the memoised pill unchanged, so a stable list spares it needless
 * renders.
 */
export type PillItem = { market: PerpsMarketData };

type PerpsPillsRailProps = {
  data: readonly PillItem[];
  isLoading: boolean;
  onPressMarket: (market: PerpsMarketData) => void;
};

/** A row of markets as pills. */
export const PerpsPillsRail = ({ data, isLoading, onPressMarket }: PerpsPillsRailProps) => (
  <PillScrollList
    data={data}
    isLoading={isLoading}
    Skeleton={SectionPillsSkeleton}
    keyExtractor={({ market }) => market.symbol}
    renderItem={(item) => <PerpsPillItem item={item} onNavigateToMarketDetails={onPressMarket} />}
    listTestId="homepage-perps-pills-list"
  />
);
