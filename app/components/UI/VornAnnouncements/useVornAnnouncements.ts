/*
 * Combines two queries, the announcements and the versions already seen, into one result with the
 * unseen ones singled out. The back end's base URL is part of the first key, so each back end has
 * its own cache entry.
 */
import { useQuery } from '@tanstack/react-query';
import { getVornApiBaseUrl } from '~/util/vorn';
import { getVornAnnouncements, readSeenVornAnnouncementVersions } from '~/util/vorn/announcements';

const FRESH_MS = 10 * 60_000;
/**
 * One shared array keeps the reference stable between renders.
 */
const NONE: never[] = [];

/** All announcements, and those that the user has not seen. */
export function useVornAnnouncements() {
  const { data, isError, isFetching, refetch } = useQuery({
    queryKey: ['vorn', 'announcements', getVornApiBaseUrl()],
    queryFn: getVornAnnouncements,
    staleTime: FRESH_MS,
  });
  const { data: seen } = useQuery({
    queryKey: ['vorn', 'seen-announcements'],
    queryFn: async () => [...(await readSeenVornAnnouncementVersions())],
  });
  // Nothing counts as unseen until both queries have data.
  const unseen = data && seen ? data.filter(({ version }) => !seen.includes(version)) : NONE;
  return { announcements: data, unseen, isError, isFetching, refetch };
}
