import type { RemoteTransport } from './transports';

export type OriginProvenance = {
  connectionId: string;
  transport: RemoteTransport;
  isVerified: boolean;
  /** The origin that the other side reports. */
  selfReported: string;
};

const records = new Map<string, OriginProvenance>();

/** Records the transport by which an origin came. An origin from another device is never verified. */
export function stampOriginProvenance(stamp: Omit<OriginProvenance, 'isVerified'>): OriginProvenance {
  const { connectionId, transport, selfReported } = stamp;
  const record = { connectionId, transport, isVerified: false, selfReported };
  records.set(connectionId, record);
  return record;
}

export const getOriginProvenance = (connectionId: string): OriginProvenance | undefined => records.get(connectionId);

export function removeOriginProvenance(connectionId: string): void {
  records.delete(connectionId);
}
