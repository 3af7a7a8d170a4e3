import type { FilterOptionsParams, ListMarketsParams } from '@nembra/predict-controller';

export type PredictFeedFilter = {
  id: string;
  /** The key of a text, which may not exist if the key comes from a remote flag. */
  titleKey?: string;
  label?: string;
  params: ListMarketsParams;
  /** Shows live games before the others. */
  showLiveFirst?: boolean;
  /** Leaves out markets with little volume. */
  filterByVolume?: boolean;
  isDynamic?: boolean;
};

export type PredictFeedTab = {
  id: string;
  titleKey: string;
  label?: string;
  defaultFilterId?: string;
  filters: {
    static: PredictFeedFilter[];
    /** Adds filters for the venue's current tags. */
    dynamic?: FilterOptionsParams;
  };
};

export type PredictFeedConfig = {
  id: string;
  titleKey: string;
  header: { showBackButton: boolean; showSearchButton: boolean };
  /** The tab bar is hidden if there is only one. */
  tabs: PredictFeedTab[];
};
