/** Whether the parts are hidden, shown without animation, or animated in. */
export function resolveMoneySheetEntrancePhase({
  reduceMotionState,
  isActive,
}: {
  /** Null until the reduced motion setting has been read. */
  reduceMotionState: boolean | null;
  isActive: boolean;
}): 'hold' | 'settle' | 'play' {
  if (reduceMotionState === null) return 'hold';
  if (reduceMotionState) return 'settle';
  return isActive ? 'play' : 'hold';
}
