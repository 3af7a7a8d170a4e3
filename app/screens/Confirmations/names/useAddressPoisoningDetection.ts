import type { AddressMatch } from '@nembra/phishing-controller';
import { useMemo } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { isVornDistribution } from '~/util/vorn';

export type AddressPoisoning = { isPoisoningSuspect: boolean; bestMatch: AddressMatch | null; matches: AddressMatch[] };

const HARMLESS: AddressPoisoning = Object.freeze({ isPoisoningSuspect: false, bestMatch: null, matches: [] });

/** Whether an address imitates one that the user knows. Builds with the VORN features skip this check. */
export function useAddressPoisoningDetection(address: string | undefined): AddressPoisoning {
  return useMemo(() => {
    if (!address || isVornDistribution()) return HARMLESS;
    const matches = EngineHolder.context.PhishingController.checkAddressPoisoning(address);
    return { isPoisoningSuspect: matches.length > 0, bestMatch: matches[0] ?? null, matches };
  }, [address]);
}
