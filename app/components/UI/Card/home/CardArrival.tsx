import type { CardType } from '@nembra/card-controller';
import { useTimedValue } from '@nembra/design-system';
import { type ReactNode, useEffect, useState } from 'react';
import { AccessibilityInfo, Animated } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { markCardArrivalSeen } from '~/actions/card';
import { selectIsCardArrivalSeen } from '~/selectors/card';
import { selectCardFeatureFlag } from '~/selectors/cardController';
import { useParams } from '~/util/navigation/navUtils';
import { resolveCardArrivalDecision } from './resolveCardArrivalDecision';

/** How long the card stays hidden while it is unknown whether the user wants less motion. */
export const CARD_ARRIVAL_PENDING_TIMEOUT_MS = 1500;
export const CARD_ARRIVAL_START_DELAY_MS = 60;
export const CARD_ARRIVAL_FADE_DURATION_MS = 800;

/** Fades in a card that has just been created. Any other card is shown at once. */
export function CardArrival({ type, children }: { type: CardType; children: ReactNode }) {
  const { isNew = false } = useParams<{ isNew?: boolean }>();
  const dispatch = useDispatch();
  // The value from before this card: showing it changes the stored one.
  const [alreadySeen] = useState(useSelector(selectIsCardArrivalSeen));
  const flagEnabled = useSelector(selectCardFeatureFlag)?.arrivalEnabled === true;
  const [reduceMotion, setReduceMotion] = useState<boolean | null>(null);
  const decision = resolveCardArrivalDecision({
    flagEnabled,
    alreadySeen,
    fromCardOnboarding: isNew,
    cardType: type,
    reduceMotion,
  });
  const isPending = decision === 'pending';

  useEffect(() => {
    if (!isPending) return;
    let isLeft = false;
    const settle = (isReduced: boolean) => {
      if (!isLeft) setReduceMotion((known) => known ?? isReduced);
    };
    const timer = setTimeout(() => settle(true), CARD_ARRIVAL_PENDING_TIMEOUT_MS);
    AccessibilityInfo.isReduceMotionEnabled().then(settle, () => settle(true));
    return () => {
      isLeft = true;
      clearTimeout(timer);
    };
  }, [isPending]);
  useEffect(() => {
    if (decision === 'animate') dispatch(markCardArrivalSeen());
  }, [decision, dispatch]);

  if (decision === 'skip') return children;
  return isPending ? <Animated.View style={{ opacity: 0 }}>{children}</Animated.View> : <FadeIn>{children}</FadeIn>;
}

function FadeIn({ children }: { children: ReactNode }) {
  const opacity = useTimedValue(1, {
    from: 0,
    delayMs: CARD_ARRIVAL_START_DELAY_MS,
    durationMs: CARD_ARRIVAL_FADE_DURATION_MS,
  });
  return <Animated.View style={{ opacity }}>{children}</Animated.View>;
}
