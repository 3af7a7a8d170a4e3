import { cleanLabel } from '@nembra/primitives';
import { getHostFromUrl } from '~/util/urls';
import type { RemoteClaim } from './tables';

const LONGEST_NAME = 60;

/** What a remote app is called everywhere: the host that it claims, or its name where it claims none. */
export function describeClaim({ name, url }: RemoteClaim): string {
  const host = /^https?:\/\//i.test(url ?? '') ? getHostFromUrl(url) : undefined;
  return host || cleanLabel(name ?? '', LONGEST_NAME);
}
