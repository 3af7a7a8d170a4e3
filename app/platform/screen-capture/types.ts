/**
 * Several screens can forbid screenshots at once, each under its own name. They are allowed again when the last one
 * releases them.
 */
export type ScreenCapture = {
  forbid(owner: string): Promise<void>;
  allow(owner: string): Promise<void>;
};
