import { openInBrowser } from '~/util/navigation/openInBrowser';

/** Opens a link from the programme. Returns false for anything but an HTTPS page. */
export function openPartnerLink(url: string | null | undefined, params?: { fromBenefit?: boolean }): boolean {
  if (!url || !/^https:\/\//i.test(url.trim())) return false;
  openInBrowser(url.trim(), params);
  return true;
}
