export type SplashScreen = {
  /** Hides the splash screen, which the phone shows from the tap on the app's icon until this call. */
  hide(): Promise<void>;
};
