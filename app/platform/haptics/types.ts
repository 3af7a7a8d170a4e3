export type HapticFeel = 'selection' | 'light' | 'medium' | 'heavy' | 'success' | 'warning' | 'error';

export type Haptics = {
  /** Never fails: a phone without the hardware stays still. */
  play(feel: HapticFeel): void;
};
