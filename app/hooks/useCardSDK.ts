import type { CardSDK } from '@nembra/card-controller';
import { getCardSDK } from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';

/** The way to apply for a card, the same for every screen. Nothing until the wallet runs. */
export function useCardSDK(): { sdk: CardSDK | undefined } {
  return { sdk: EngineHolder.isRunning ? getCardSDK() : undefined };
}
