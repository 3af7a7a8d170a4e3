export type Links = {
  /** Opens a URL outside the app. Throws a LinkError for one that could run script or read files, and when nothing can open it. */
  open(url: string): Promise<void>;
  /** The URL that started the app. */
  getInitialUrl(): Promise<string | undefined>;
  /** Called for each URL that arrives while the app runs. Returns the way to stop. */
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
