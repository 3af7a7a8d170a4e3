import { fetchJson } from '@nembra/controller-host';
import { LabelSchema, usableEntries } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import * as v from 'valibot';
import { type RefreshSignal, useFeedRefresh } from '~/components/UI/Trending';
import { HOUR } from '~/constants/time';
import { buildSettings } from '~/platform/build-settings';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { toSecurePageUrl } from '~/util/browser';
import { extractFullDisplayUrl, matchesSiteQuery, type SiteData } from './siteTexts';

const TIMEOUT_MS = 10_000;
const MOST_SITES = 200;
const AddressSchema = v.pipe(v.string(), v.maxLength(500));
const SiteSchema = v.object({
  id: v.pipe(v.string(), v.nonEmpty(), v.maxLength(100)),
  name: LabelSchema,
  url: v.pipe(
    AddressSchema,
    // Accept only web pages, and upgrade them to https.
    v.regex(/^https?:\/\//i),
    v.transform(toSecurePageUrl),
    v.string(),
  ),
  logoUrl: v.fallback(v.optional(v.pipe(AddressSchema, v.regex(/^https?:\/\//i))), undefined),
});
const AnswerSchema = v.object({ sites: usableEntries(SiteSchema) });

async function readSites({ signal }: { signal?: AbortSignal }): Promise<SiteData[]> {
  const answer = await fetchJson(buildSettings.sitesUrl, { signal, timeoutMs: TIMEOUT_MS });
  const { sites } = v.parse(AnswerSchema, answer);
  const byId = new Map(sites.slice(0, MOST_SITES).map((site) => [site.id, site]));
  return [...byId.values()].map((site) => ({ ...site, displayUrl: extractFullDisplayUrl(site.url) }));
}

const NONE: SiteData[] = [];

/** The recommended sites, filtered by a text. */
export function useSitesData(query = '') {
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const { data, isLoading, isError, refetch } = useQuery({
    queryKey: ['explore', 'sites'],
    queryFn: readSites,
    enabled: mayAsk,
    staleTime: HOUR,
    retry: 1,
  });
  const text = query.trim();
  const sites = useMemo(
    () => (text ? (data ?? NONE).filter((site) => matchesSiteQuery(site, text)) : (data ?? NONE)),
    [data, text],
  );
  return {
    data: mayAsk ? sites : NONE,
    isLoading,
    isError: isError && !data,
    refetch: () => refetch({ cancelRefetch: false }),
  };
}

export function useSitesFeed({ query, refresh }: { query?: string; refresh?: RefreshSignal } = {}) {
  const { data, isLoading, refetch } = useSitesData(query);
  useFeedRefresh(refresh, refetch);
  return { data, isLoading, refetch };
}
