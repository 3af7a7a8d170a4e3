/*
 * Checks the decision for an arriving card, one changed condition at a time.
 */
import { CardType } from '@nembra/card-controller';
import { expect, it } from 'vitest';
import { resolveCardArrivalDecision } from './resolveCardArrivalDecision';

/**
 * With these values the card animates, so each case below states only what differs.
 */
const arrival = {
  flagEnabled: true,
  alreadySeen: false,
  fromCardOnboarding: true,
  cardType: CardType.VIRTUAL as CardType | null,
  reduceMotion: false as boolean | null,
};

// The physical card with an unknown motion setting proves the order: the type is judged first,
// giving skip instead of pending.
it.each([
  [{}, 'animate'],
  [{ alreadySeen: true }, 'skip'],
  [{ fromCardOnboarding: false }, 'skip'],
  [{ cardType: null }, 'pending'],
  [{ cardType: CardType.PHYSICAL, reduceMotion: null }, 'skip'],
  [{ reduceMotion: null }, 'pending'],
  [{ reduceMotion: true }, 'skip'],
])('decides for %j: %s', (change, decision) =>
  expect(resolveCardArrivalDecision({ ...arrival, ...change })).toBe(decision),
);
