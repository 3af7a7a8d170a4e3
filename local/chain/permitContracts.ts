/** On the chain with id 1. Anybody may mint the tokens. */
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
  /** Asked for its decimals, it fails. */
  mute: {
    address: '0x3073000000000000000000000000000000003073',
    contract: 'permits/MuteToken',
    name: 'Mute Coin',
    symbol: 'MUTE',
    decimals: 18,
  },
  /** Where real networks have their Permit2. */
  sharedAllowances: '0x000000000022D473030F116dDEE9F6B43aC78BA3',
} as const;
