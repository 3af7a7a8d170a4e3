export type Minimizer = {
  /** Moves the app to the background, so that the user returns to the app that opened it. */
  goBack(): void;
};
