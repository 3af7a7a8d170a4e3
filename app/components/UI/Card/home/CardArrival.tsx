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

/** The longest that a card stays out of sight while nobody knows whether it may move. */
export const CARD_ARRIVAL_PENDING_TIMEOUT_MS = 1500;
export const CARD_ARRIVAL_START_DELAY_MS = 60;
export const CARD_ARRIVAL_FADE_DURATION_MS = 800;

/** Lets a card that has just been made come into sight. Any other is there at once. */
export function CardArrival({ type, children }: { type: CardType; children: ReactNode }) {
  const { isNew = false } = useParams<{ isNew?: boolean }>();
  const dispatch = useDispatch();
  // What was seen before this card came, not what its coming has made of it.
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
