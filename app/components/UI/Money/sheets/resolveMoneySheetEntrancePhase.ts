/** Whether the parts wait out of sight, stand at once where they belong, or move there. */
export function resolveMoneySheetEntrancePhase({
  reduceMotionState,
  isActive,
}: {
  /** Null until the phone has answered. */
  reduceMotionState: boolean | null;
  isActive: boolean;
}): 'hold' | 'settle' | 'play' {
  if (reduceMotionState === null) return 'hold';
  if (reduceMotionState) return 'settle';
  return isActive ? 'play' : 'hold';
}
