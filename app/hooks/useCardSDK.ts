import type { CardSDK } from '@nembra/card-controller';
import { getCardSDK } from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';

/** The shared client for card applications. Undefined until the Engine runs. */
export function useCardSDK(): { sdk: CardSDK | undefined } {
  return { sdk: EngineHolder.isRunning ? getCardSDK() : undefined };
}
