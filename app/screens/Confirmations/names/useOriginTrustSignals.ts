import { RecommendedAction } from '@nembra/phishing-controller';
import { useSelector } from 'react-redux';
import { selectUrlScanResult } from '~/selectors/phishingController';
import type { RootState } from '~/store/types';
import { hostnameOf } from '~/util/networks';
import { withoutChannelPrefix } from '~/util/origins';
import { TrustSignalDisplayState } from './trustSignals';

const STATES: Partial<Record<RecommendedAction, TrustSignalDisplayState>> = {
  [RecommendedAction.Block]: TrustSignalDisplayState.Malicious,
  [RecommendedAction.Warn]: TrustSignalDisplayState.Warning,
  [RecommendedAction.Verified]: TrustSignalDisplayState.Verified,
};

/** The scan result of a site; "unknown" until it has been scanned. */
export function useOriginTrustSignals(origin: string | undefined): { state: TrustSignalDisplayState; label: null } {
  const hostname = hostnameOf(withoutChannelPrefix(origin ?? ''))?.toLowerCase();
  const action = useSelector(
    (state: RootState) => selectUrlScanResult(state, { hostname })?.scanResult.recommendedAction,
  );
  return { state: (action && STATES[action]) ?? TrustSignalDisplayState.Unknown, label: null };
}
