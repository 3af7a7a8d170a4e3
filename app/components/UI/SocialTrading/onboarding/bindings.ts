/*
 * Connects React props to the player's texts. The components render nothing: their effects write
 * through the handle, and run again when the handle arrives or a value changes, so it does not
 * matter which comes first.
 */
import { useEffect } from 'react';
import type { OnboardingPlayerHandle } from './OnboardingPlayer';
import { riveStepTextBinding, riveTraderBinding } from './steps';

type Player = { /** Undefined until the player is ready. */ riveRef: OnboardingPlayerHandle | null };
export type StepButtons = { primaryButton: string; secondaryButton: string };

export function RiveStepButtonsBinding({
  riveRef,
  slot,
  buttons: { primaryButton, secondaryButton },
}: Player & { slot: number; buttons: StepButtons }) {
  // The effect depends on the two strings and not on the buttons object, which the parent creates
  // anew in each render.
  useEffect(() => {
    riveRef?.setText(riveStepTextBinding(slot, 'primaryButton'), primaryButton);
    riveRef?.setText(riveStepTextBinding(slot, 'secondaryButton'), secondaryButton);
  }, [riveRef, slot, primaryButton, secondaryButton]);
  return null;
}

/** Shows a trader on a card. Without a name, the card keeps its default content. */
export function RiveTraderCardBinding({
  riveRef,
  rank,
  name,
  profitAmount = '',
}: Player & { rank: number; name?: string; profitAmount?: string }) {
  useEffect(() => {
    // A name that disappears later does not clear the card either; the last texts stay.
    if (!name) return;
    riveRef?.setText(riveTraderBinding(rank, 'name'), name);
    riveRef?.setText(riveTraderBinding(rank, 'profitAmount'), profitAmount);
  }, [riveRef, rank, name, profitAmount]);
  return null;
}
