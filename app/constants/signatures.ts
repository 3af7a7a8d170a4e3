/** Primary types of typed data that offer something for sale. */
export const PrimaryTypeOrder = { Order: 'Order', OrderComponents: 'OrderComponents' } as const;

/** Primary types of typed data that permit a spender to take tokens. */
export const PrimaryTypePermit = {
  Permit: 'Permit',
  PermitBatch: 'PermitBatch',
  PermitBatchTransferFrom: 'PermitBatchTransferFrom',
  PermitSingle: 'PermitSingle',
  PermitTransferFrom: 'PermitTransferFrom',
} as const;

export const PrimaryType = { ...PrimaryTypeOrder, ...PrimaryTypePermit } as const;

export const PRIMARY_TYPES_ORDER: readonly string[] = Object.values(PrimaryTypeOrder);
export const PRIMARY_TYPES_PERMIT: readonly string[] = Object.values(PrimaryTypePermit);
export const PRIMARY_TYPES: readonly string[] = Object.values(PrimaryType);
