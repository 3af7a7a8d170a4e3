export type Minimizer = {
  /** Puts the app into the background, so that the user is back in the app that opened it. */
  goBack(): void;
};
