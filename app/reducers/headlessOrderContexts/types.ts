/** The source of a purchase that was started without the buy screens. */
export type HeadlessOrderContext = {
  rampSurface: string;
  /** Empty if unknown. */
  region: string;
};

/** By order code; `createdAt` is in milliseconds since the epoch. */
export type HeadlessOrderContextsState = Readonly<Record<string, HeadlessOrderContext & { createdAt: number }>>;
