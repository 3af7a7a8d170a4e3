import type { FilterOptionsParams, ListMarketsParams } from '@nembra/predict-controller';

export type PredictFeedFilter = {
  id: string;
  /** Names no text where it came from a remote flag. */
  titleKey?: string;
  label?: string;
  params: ListMarketsParams;
  /** Games that are played stand before those that are not. */
  showLiveFirst?: boolean;
  /** Leaves out what hardly anybody bets on. */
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
    /** Further filters, by the tags that the venue has at the time. */
    dynamic?: FilterOptionsParams;
  };
};

export type PredictFeedConfig = {
  id: string;
  titleKey: string;
  header: { showBackButton: boolean; showSearchButton: boolean };
  /** One tab needs no bar. */
  tabs: PredictFeedTab[];
};
