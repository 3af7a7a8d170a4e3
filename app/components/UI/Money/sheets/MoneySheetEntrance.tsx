import { useTimedValue } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { Animated } from 'react-native';
import {
  MONEY_SHEET_ENTRANCE_DURATION_MS,
  MONEY_SHEET_ENTRANCE_TRANSLATE_Y,
  type MoneySheetEntranceStep,
  moneySheetEntranceDelay,
} from './entrance';

type MoneySheetEntranceProps = {
  step: MoneySheetEntranceStep;
  phase: 'hold' | 'settle' | 'play';
  children: ReactNode;
};

/** Animates the parts of a sheet in, one after the other. */
export function MoneySheetEntrance({ step, phase, children }: MoneySheetEntranceProps) {
  const presence = useTimedValue(phase === 'hold' ? 0 : 1, {
    durationMs: phase === 'settle' ? 1 : MONEY_SHEET_ENTRANCE_DURATION_MS,
    delayMs: phase === 'settle' ? 0 : moneySheetEntranceDelay(step),
  });
  const translateY = presence.interpolate({
    inputRange: [0, 1],
    outputRange: [MONEY_SHEET_ENTRANCE_TRANSLATE_Y, 0],
  });
  return <Animated.View style={{ opacity: presence, transform: [{ translateY }] }}>{children}</Animated.View>;
}
