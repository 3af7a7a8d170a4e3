export type ScreenOrientation = {
  /** Holds the screen upright. */
  lockToPortrait(): Promise<void>;
  /** Lets it follow the device. */
  unlock(): Promise<void>;
};
