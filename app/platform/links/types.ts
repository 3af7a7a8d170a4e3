export type Links = {
  /**
   * Opens a URL outside the app. Throws a LinkError if the URL could run a script or read files, or if no app can open
   * it.
   */
  open(url: string): Promise<void>;
  getInitialUrl(): Promise<string | undefined>;
  /** Called for each URL that arrives while the app runs. Returns a function that unsubscribes the listener. */
  subscribe(listener: (url: string) => void): () => void;
};

export type LinkErrorCode = 'refused' | 'failed';

export class LinkError extends Error {
  override readonly name = 'LinkError';

  constructor(
    message: string,
    readonly code: LinkErrorCode,
  ) {
    super(message);
  }
}
