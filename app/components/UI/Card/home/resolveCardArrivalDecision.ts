import { CardType } from '@nembra/card-controller';

export type CardArrivalDecision = 'skip' | 'pending' | 'animate';

type Arrival = {
  flagEnabled: boolean;
  alreadySeen: boolean;
  fromCardOnboarding: boolean;
  /** Undefined or null while unknown. */
  cardType: CardType | null | undefined;
  reduceMotion: boolean | null;
};

/** Decides whether a card fades in: only a new virtual one does, and only once. */
export function resolveCardArrivalDecision({
  flagEnabled,
  alreadySeen,
  fromCardOnboarding,
  cardType,
  reduceMotion,
}: Arrival): CardArrivalDecision {
  if (!flagEnabled || alreadySeen || !fromCardOnboarding) return 'skip';
  if (!cardType) return 'pending';
  if (cardType !== CardType.VIRTUAL) return 'skip';
  if (reduceMotion === null) return 'pending';
  return reduceMotion ? 'skip' : 'animate';
}
