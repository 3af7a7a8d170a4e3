import type { RemoteTransport } from './transports';

export type OriginProvenance = {
  connectionId: string;
  transport: RemoteTransport;
  isVerified: boolean;
  /** The origin as the other side reports it. */
  selfReported: string;
};

const records = new Map<string, OriginProvenance>();

/** Notes by which way an origin came. None that comes from another device is verified. */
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
