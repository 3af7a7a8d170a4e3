export type ScreenOrientation = {
  /** Keeps the screen in portrait orientation. */
  lockToPortrait(): Promise<void>;
  /** Lets the screen rotate with the device. */
  unlock(): Promise<void>;
};
