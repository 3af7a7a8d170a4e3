/** Contracts for permits, on the chain with id 1. Everyone can mint these tokens. */
export const permitContracts = {
  dollar: {
    address: '0xd011a20000000000000000000000000000d011a2',
    contract: 'permits/PermitToken',
    name: 'Permit Dollar',
    symbol: 'PUSD',
    decimals: 6,
  },
  ticket: {
    address: '0x71c4e7000000000000000000000000000071c4e7',
    contract: 'permits/PermitToken',
    name: 'Permit Ticket',
    symbol: 'PTICKET',
    decimals: 0,
  },
  /** A token whose `decimals` call fails. */
  mute: {
    address: '0x3073000000000000000000000000000000003073',
    contract: 'permits/MuteToken',
    name: 'Mute Coin',
    symbol: 'MUTE',
    decimals: 18,
  },
  /** The address of Permit2 on real networks. */
  sharedAllowances: '0x000000000022D473030F116dDEE9F6B43aC78BA3',
} as const;
