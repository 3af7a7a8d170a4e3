export type ScreenOrientation = {
  lockToPortrait(): Promise<void>;
  /** Lets the screen rotate with the device. */
  unlock(): Promise<void>;
};
