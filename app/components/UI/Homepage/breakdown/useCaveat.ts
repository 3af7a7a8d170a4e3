/*
 * Chooses the one message that explains why the total may be wrong. The causes are tested in a
 * fixed order and the first match returns, so moving a check changes which message wins. Holdings
 * tell what is known of amounts and prices, the summary adds the state of the slices, and the
 * store supplies connectivity, settings and network names.
 */
import type { IconName } from '@nembra/design-system';
import { formatChainIdToCaip } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import type { Holdings } from '~/hooks/useHoldings';
import { strings } from '~/locales/i18n';
import { selectPricesUpdatedAt } from '~/selectors/assets/holdingsStatus';
import { selectIsOffline } from '~/selectors/connectivityController';
import {
  selectIsNetworkConnectionBannerVisible,
  selectNetworkConnectionBannerNetwork,
} from '~/selectors/networkConnectionBanner';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { describeTime } from '~/util/describeTime';
import { getSliceLabel } from './sliceLooks';
import type { BalanceSummary } from './summarizeSlices';

/**
 * Without canRetry the message is shown with no button.
 */
export type Caveat = { iconName: IconName; text: string; canRetry?: boolean };

/** The most serious reason why the total may be wrong, if there is one. */
export function useCaveat(holdings: Holdings, { shares, status }: BalanceSummary): Caveat | undefined {
  const { amounts, prices, silentChainIds, oldPricesFrom, lacksSomePrice, holdsUnpriced } = holdings;
  const isOffline = useSelector(selectIsOffline);
  // The time matters only while offline. Otherwise the selector returns a constant undefined, so
  // price updates cause no extra renders.
  const updatedAt = useSelector((state: RootState) => (isOffline ? selectPricesUpdatedAt(state) : undefined));
  const asksForPrices = useSelector(selectBasicFunctionalityEnabled);
  const networks = useSelector(selectNetworkConfigurationsByCaipChainId);
  const bannerChainId = useSelector(selectBannerChainId);
  const warn = (text: string): Caveat => ({ iconName: 'Danger', text, canRetry: true });

  // Tested before loading, so that a user without a connection gets an explanation even while
  // slices still load. An age is given only when the amounts are known.
  if (isOffline) {
    return { iconName: 'Offline', text: amounts === 'known' ? describeAge(updatedAt) : strings('homepage.offline') };
  }
  if (status === 'loading') return undefined;
  // The banner below the buttons already says it, and offers a solution.
  if (silentChainIds.length === 1 && silentChainIds[0] === bannerChainId) return undefined;
  if (amounts === 'unknown') return warn(strings('homepage.no_amounts'));
  // When the user has turned price requests off, missing prices are expected and a retry would not
  // help. That case falls through to the Info message below, after silent networks have been
  // reported.
  if (prices === 'unknown' && asksForPrices) return warn(strings('homepage.no_prices'));
  const [first] = silentChainIds;
  if (silentChainIds.length > 1) return warn(strings('homepage.networks_silent', { count: silentChainIds.length }));
  // Exactly one network is silent here, so it can be named. Its chain id serves as the name if it
  // has no configuration.
  if (first) return warn(strings('homepage.network_silent', { network: networks[first]?.name ?? first }));
  if (prices === 'unknown') return { iconName: 'Info', text: strings('homepage.prices_off') };
  if (oldPricesFrom !== undefined) {
    const when = describeTime(oldPricesFrom);
    if (asksForPrices) return warn(strings('homepage.prices_old', { when }));
    return { iconName: 'Info', text: strings('homepage.prices_off_old', { when }) };
  }
  // A slice that failed and a price that could not be fetched both make the total too low, so they
  // share one message.
  if (status === 'partial' || lacksSomePrice) return warn(strings('homepage.partial_total'));
  // Some assets never have a price, so there is nothing to try again.
  if (holdsUnpriced) return { iconName: 'Info', text: strings('homepage.partial_total') };
  // Last, because an old value is the mildest cause. Only the first old slice in display order is
  // named.
  const old = shares.find(({ isOld }) => isOld);
  return old && { iconName: 'Clock', text: strings('homepage.place_old', { place: getSliceLabel(old.key) }) };
}

/**
 * Undefined while the banner is hidden or has no network. The id is converted to CAIP form because
 * it is compared with the silent chain ids.
 */
function selectBannerChainId(state: RootState): string | undefined {
  const network = selectIsNetworkConnectionBannerVisible(state) && selectNetworkConnectionBannerNetwork(state);
  return network ? formatChainIdToCaip(network.chainId) : undefined;
}

/**
 * Without a recorded time, which includes 0, the text says that the values are old but not since
 * when.
 */
function describeAge(updatedAt: number | undefined): string {
  return updatedAt
    ? strings('homepage.offline_since', { when: describeTime(updatedAt) })
    : strings('homepage.offline_old');
}
