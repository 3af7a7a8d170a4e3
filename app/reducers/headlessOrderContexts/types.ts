/** Where a purchase was started that needed none of the buy screens. */
export type HeadlessOrderContext = {
  rampSurface: string;
  /** Empty when it is not known. */
  region: string;
};

/** By order code; `createdAt` is in milliseconds since the epoch. */
export type HeadlessOrderContextsState = Readonly<Record<string, HeadlessOrderContext & { createdAt: number }>>;
