import { CardType } from '@nembra/card-controller';

export type CardArrivalDecision = 'skip' | 'pending' | 'animate';

type Arrival = {
  flagEnabled: boolean;
  alreadySeen: boolean;
  fromCardOnboarding: boolean;
  /** Nothing while it is not known. */
  cardType: CardType | null | undefined;
  reduceMotion: boolean | null;
};

/** Whether a card comes into sight by and by: a new virtual one does, once. */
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
