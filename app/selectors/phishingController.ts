import type { AddressScanResult, Scanned, UrlScanResult } from '@nembra/phishing-controller';
import type { RootState } from '~/store/types';

const selectPhishingController = (state: RootState) => state.engine.backgroundState.PhishingController;

/** The latest scan result of a site; undefined if it has not been scanned. */
export function selectUrlScanResult(
  state: RootState,
  { hostname }: { hostname: string | undefined },
): Scanned<UrlScanResult> | undefined {
  const cache = selectPhishingController(state)?.urlScanCache;
  return cache && hostname !== undefined && Object.hasOwn(cache, hostname) ? cache[hostname] : undefined;
}

/** Scan results by CAIP-10 id in lower case, which is the format of `scanAddress`. */
export const selectAddressScanResults = (state: RootState): Record<string, Scanned<AddressScanResult>> | undefined =>
  selectPhishingController(state)?.addressScanCache;
