/*
 * Fetches banners from the marketing service, keeps them in fast storage and tells the listeners.
 * A refresh posts the wanted placements with the current user id, merges the checked answer into
 * the cache and passes the merged list on. Looking up a banner reads only the cache, so it does
 * not wait for the network. The user id is held in memory alone, so it must be set again after
 * each start of the app before requests can carry it.
 */
import { fetchJson } from '@nembra/controller-host';
import * as v from 'valibot';
import { ALL_BRAZE_BANNER_PLACEMENT_IDS } from '~/constants/banners';
import { ReduxService } from '~/core/redux/ReduxService';
import { marketingSettings } from '~/platform/build-settings';
import { openFastStorage } from '~/platform/fast-storage';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { AppLogger } from '~/util/logger';
import { type BannerRecord, BannersSchema } from './bannerSchema';

const TIMEOUT_MS = 10_000;
const KEY = 'banners';

type Listener = (event: { banners: readonly BannerRecord[] }) => void;
const listeners = new Set<Listener>();
let userId: string | undefined;

const openCache = () => openFastStorage('marketing');

/** A build without the service's address and key has no banners. */
export const hasMarketing = (): boolean => Boolean(marketingSettings.url && marketingSettings.key);

/** Returns the latest banner for a placement. */
export async function getBannerForPlacement(placementId: string): Promise<BannerRecord | null> {
  return readCache().find((banner) => banner.placementId === placementId) ?? null;
}

/** Requests the banners of these placements again. They arrive with the event "bannerCardsUpdated". */
export function refreshBrazeBanners(placements: readonly string[] = ALL_BRAZE_BANNER_PLACEMENT_IDS): void {
  if (!hasMarketing() || !selectBasicFunctionalityEnabled(ReduxService.store.getState())) return;
  fetchBanners(placements).catch((error) => AppLogger.log('The banners could not be read', error));
}

/** Identifies the user to the marketing service. */
export function setBrazeUser(profileId: string): void {
  userId = profileId;
}

/**
 * If an id was set, this also makes a request under way outdated: fetchBanners then finds another
 * id than it started with and stores nothing.
 */
export function clearBrazeUser(): void {
  userId = undefined;
  openCache().remove(KEY);
}

export function addBannerListener(_event: 'bannerCardsUpdated', listener: Listener): { remove(): void } {
  // In a set, a listener that is added twice is called once, and the first remove ends it.
  listeners.add(listener);
  return { remove: () => void listeners.delete(listener) };
}

async function fetchBanners(placements: readonly string[]): Promise<void> {
  const asker = userId;
  const body = await fetchJson(`${marketingSettings.url}/v1/banners`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${marketingSettings.key}` },
    body: JSON.stringify({ placements, ...(asker && { userId: asker }) }),
    timeoutMs: TIMEOUT_MS,
  });
  // A body that does not fit throws here, before the cache is touched. refreshBrazeBanners logs
  // the error.
  const { banners } = v.parse(BannersSchema, body);
  // The user has changed meanwhile, so these banners were meant for somebody else.
  if (asker !== userId) return;
  // The answer replaces the requested placements entirely. With banners for A and B in the cache,
  // a request for B that returns none leaves only A.
  const others = readCache().filter(({ placementId }) => !placements.includes(placementId));
  const held = [...others, ...banners.filter(({ placementId }) => placements.includes(placementId))];
  openCache().set(KEY, JSON.stringify({ banners: held }));
  for (const listener of listeners) listener({ banners: held });
}

function readCache(): readonly BannerRecord[] {
  try {
    return v.parse(BannersSchema, JSON.parse(openCache().get(KEY) ?? '{"banners":[]}')).banners;
  } catch {
    // Unreadable or outdated content counts as an empty cache, and the next successful fetch
    // overwrites it.
    return [];
  }
}
