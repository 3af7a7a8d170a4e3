import type { TokenFeature } from '@nembra/bridge-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import { findSymbol } from '../../chain/findSymbol';
import { puddle } from '../../chain/swapPlaces';
import { judgeAddress } from '../phishing';
import type { Ask } from './ask';

/** Security warnings about the bought token. */
export function findWarnings({ destAsset: { address, assetId } }: Ask): TokenFeature[] {
  if (address === ZERO_ADDRESS) return [];
  const verdict = judgeAddress(assetId);
  const isPuddle = address.toLowerCase() === puddle.address.toLowerCase();
  return [
    ...(verdict === 'Malicious'
      ? [{ feature_id: 'KNOWN_MALICIOUS', type: 'Malicious', description: 'This token is a known trap.' } as const]
      : []),
    ...(findSymbol(assetId)
      ? []
      : [{ feature_id: 'UNLISTED', type: 'Warning', description: 'This token is on no list.' } as const]),
    ...(isPuddle
      ? [{ feature_id: 'LOW_LIQUIDITY', type: 'Warning', description: 'There is little of this token.' } as const]
      : []),
  ];
}
