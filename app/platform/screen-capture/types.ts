/** Several screens may forbid capture at once, each under its own name; it is allowed when the last has let go. */
export type ScreenCapture = {
  forbid(owner: string): Promise<void>;
  allow(owner: string): Promise<void>;
};
