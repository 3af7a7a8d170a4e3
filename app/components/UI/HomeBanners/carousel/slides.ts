import { fetchJson } from '@nembra/controller-host';
import { cleanLabel, detail, LabelSchema, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { getContentPreviewToken } from '~/actions/notificationServices';
import { goToBuy } from '~/components/UI/Ramp';
import { isAllowedBrazeDeeplink } from '~/core/Marketing';
import { strings, type TextKey } from '~/locales/i18n';
import { announcementsSettings } from '~/platform/build-settings';
import { RAMPS_BUY_CUF_SURFACE } from '~/util/ramps';

const TIMEOUT_MS = 10_000;
const LONGEST_DESCRIPTION = 160;

export type CarouselSlide = {
  id: string;
  /** A function, because the language can change while the slide is visible. */
  title: () => string;
  description: () => string;
  undismissable: boolean;
  navigation: { type: 'function'; navigate: () => void } | { type: 'url'; href: string };
  /** Starts at 1. */
  cardPlacement?: number | string;
  variableName?: string;
  /** Name in analytics events. */
  analyticsName?: string;
};

const text = (key: TextKey) => () => strings(key);

/** Slides built into the app. */
export const PREDEFINED_SLIDES: readonly CarouselSlide[] = [
  {
    id: 'fund',
    title: text('banner.fund.title'),
    description: text('banner.fund.subtitle'),
    undismissable: false,
    navigation: { type: 'function', navigate: () => void goToBuy(undefined, { surface: RAMPS_BUY_CUF_SURFACE.HOME }) },
  },
];

export const SPACE_ID = (): string | undefined => announcementsSettings.spaceId || undefined;
export const ACCESS_TOKEN = (): string | undefined => announcementsSettings.accessToken || undefined;

const SlideSchema = v.object({
  id: v.pipe(v.string(), v.nonEmpty(), v.maxLength(200)),
  title: LabelSchema,
  description: v.pipe(
    v.string(),
    v.transform((words) => cleanLabel(words, LONGEST_DESCRIPTION)),
  ),
  undismissable: v.fallback(v.boolean(), false),
  linkUrl: v.pipe(
    v.string(),
    v.check((link) => isAllowedBrazeDeeplink(link)),
  ),
  cardPlacement: detail(v.union([v.number(), v.string()])),
  variableName: detail(v.string()),
  priority: v.fallback(v.boolean(), false),
});
const SlidesSchema = v.object({ slides: usableEntries(SlideSchema) });

/** Slides published in the content service. With a preview token, unpublished ones are included. */
export async function fetchCarouselSlidesFromContentful(): Promise<{
  prioritySlides: CarouselSlide[];
  regularSlides: CarouselSlide[];
}> {
  const [space, token] = [SPACE_ID(), ACCESS_TOKEN()];
  if (!space || !token || !announcementsSettings.url) return { prioritySlides: [], regularSlides: [] };
  const preview = getContentPreviewToken();
  const query = preview ? `?preview=${encodeURIComponent(preview)}` : '';
  const body = await fetchJson(`${announcementsSettings.url}/spaces/${encodeURIComponent(space)}/slides${query}`, {
    headers: { Authorization: `Bearer ${token}` },
    timeoutMs: TIMEOUT_MS,
  });
  const { slides } = v.parse(SlidesSchema, body);
  const listed = (isPriority: boolean): CarouselSlide[] =>
    slides
      .filter(({ priority }) => priority === isPriority)
      .map(({ title, description, linkUrl, priority, ...slide }) => ({
        ...slide,
        title: () => title,
        description: () => description,
        analyticsName: slide.variableName,
        navigation: { type: 'url', href: linkUrl },
      }));
  return { prioritySlides: listed(true), regularSlides: listed(false) };
}
