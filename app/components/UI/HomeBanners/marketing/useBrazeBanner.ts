import { useCallback, useEffect, useRef, useState } from 'react';
import { useDispatch, useStore } from 'react-redux';
import { setLastDismissedBrazeBanner } from '~/actions/banners';
import { addBannerListener, type BannerRecord, getBannerForPlacement, refreshBrazeBanners } from '~/core/Marketing';
import { appState } from '~/platform/app-state';
import { selectLastDismissedBrazeBanner } from '~/selectors/banners';
import type { RootState } from '~/store/types';
import { logBrazeBannerDebug } from './logBrazeBannerDebug';
import { BANNER_PROPS, getRawStringProp } from './rawProps';

export const SKELETON_TIMEOUT_MS = 5_000;

export type BannerStatus = 'skeleton' | 'visible' | 'empty';
type Source = 'warm-cache' | 'event';
type Shown = { status: BannerStatus; banner?: BannerRecord };

/**
 * The banner for a placement, if there is one. A banner that arrives late is not shown, because it would push the home
 * down.
 */
export function useBrazeBanner(placementId: string): Shown & { dismiss: () => void } {
  const dispatch = useDispatch();
  const store = useStore<RootState>();
  const [shown, setShown] = useState<Shown>({ status: 'skeleton' });
  // Read once per mount: the stored value is cleared right away, and effects may run twice.
  const [visit] = useState(() => ({
    dismissedCampaign: selectLastDismissedBrazeBanner(store.getState()),
    hasDismissed: false,
    isStarting: true,
    trackingId: undefined as string | undefined,
  }));
  const current = useRef<BannerRecord>(undefined);

  useEffect(() => {
    if (visit.dismissedCampaign !== null) dispatch(setLastDismissedBrazeBanner(null));
    const log = (message: string, banner: BannerRecord | null, extra?: object) =>
      logBrazeBannerDebug(message, placementId, banner, extra);

    const consider = (banner: BannerRecord | null, source: Source) => {
      if (visit.hasDismissed) return;
      if (!banner) return log('No candidate banner available yet', banner);
      if (banner.isControl || banner.placementId !== placementId) {
        if (visit.trackingId) return log('Ignoring control or mismatched placement banner while visible', banner);
        log('Ignoring control or mismatched placement banner', banner);
        return setShown({ status: 'empty' });
      }
      if (!getRawStringProp(banner, BANNER_PROPS.BODY)) return log('Ignoring banner without body', banner);
      const campaign = getRawStringProp(banner, BANNER_PROPS.CAMPAIGN);
      if (campaign !== null && campaign === visit.dismissedCampaign) {
        return log('Ignoring previously dismissed banner', banner);
      }
      if (source === 'event' && !visit.trackingId && !visit.isStarting) {
        return log('Ignoring late initial banner after startup window', banner);
      }
      if (banner.trackingId === visit.trackingId) return log('Ignoring duplicate banner tracking ID', banner);
      log('Accepting banner for display', banner);
      visit.trackingId = banner.trackingId;
      current.current = banner;
      setShown({ status: 'visible', banner });
    };

    let isHere = true;
    getBannerForPlacement(placementId).then(
      (banner) => {
        if (!isHere) return;
        log('Warm-cache probe resolved', banner);
        consider(banner, 'warm-cache');
      },
      () => {},
    );
    const subscription = addBannerListener('bannerCardsUpdated', ({ banners }) => {
      if (visit.hasDismissed) return;
      const banner =
        banners.find((one) => one.placementId === placementId && getRawStringProp(one, BANNER_PROPS.BODY)) ?? null;
      log('bannerCardsUpdated received', banner, { bannerCount: banners.length, matched: banner !== null });
      if (banner) consider(banner, 'event');
    });
    const unsubscribe = appState.subscribe((phase) => {
      if (phase === 'active') refreshBrazeBanners([placementId]);
    });
    refreshBrazeBanners([placementId]);
    const timer = setTimeout(() => {
      visit.isStarting = false;
      if (!visit.hasDismissed) setShown((now) => (now.status === 'skeleton' ? { status: 'empty' } : now));
    }, SKELETON_TIMEOUT_MS);
    return () => {
      isHere = false;
      subscription.remove();
      unsubscribe();
      clearTimeout(timer);
    };
  }, [placementId, visit, dispatch]);

  const dismiss = useCallback(() => {
    visit.hasDismissed = true;
    const campaign = getRawStringProp(current.current, BANNER_PROPS.CAMPAIGN);
    dispatch(setLastDismissedBrazeBanner(campaign));
    setShown({ status: 'empty' });
  }, [visit, dispatch]);
  return { ...shown, dismiss };
}
