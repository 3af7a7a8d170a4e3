import { openInBrowser } from '~/util/navigation/openInBrowser';

/** Opens a link that the programme has sent. Anything but a safe web page is none: false. */
export function openPartnerLink(url: string | null | undefined, params?: { fromBenefit?: boolean }): boolean {
  if (!url || !/^https:\/\//i.test(url.trim())) return false;
  openInBrowser(url.trim(), params);
  return true;
}
