import type { RootState } from '~/store/types';

const NONE: readonly string[] = Object.freeze([]);

export const selectDismissedBanners = ({ banners }: Partial<RootState>): readonly string[] =>
  banners?.dismissedBanners ?? NONE;
export const selectLastDismissedBrazeBanner = ({ banners }: Partial<RootState>): string | null =>
  banners?.lastDismissedBrazeBanner ?? null;
