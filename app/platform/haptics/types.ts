export type HapticFeel = 'selection' | 'light' | 'medium' | 'heavy' | 'success' | 'warning' | 'error';

export type Haptics = {
  /** Never throws. On a phone without the hardware it does nothing. */
  play(feel: HapticFeel): void;
};
