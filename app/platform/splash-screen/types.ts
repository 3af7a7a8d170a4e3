export type SplashScreen = {
  /** Uncovers the app: the phone draws its own screen over it from the tap on the icon until now. */
  hide(): Promise<void>;
};
