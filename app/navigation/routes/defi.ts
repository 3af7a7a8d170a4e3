import type { DeFiProtocolGroup } from '@nembra/defi-positions-controller';
import type { AreaRoutes } from './AreaRoutes';

const names = {
  DEFI_PROTOCOL_POSITION_DETAILS: 'DeFiProtocolPositionDetails',
  WALLET: {
    DEFI_FULL_VIEW: 'WalletDeFiFullView',
  },
} as const;

type Params = {
  /** The two versions of the service have different formats. Only the second has amounts in the user's currency. */
  DeFiProtocolPositionDetails: { protocolPositionGroup: DeFiProtocolGroup } | { protocolAggregate: DeFiProtocolGroup };
};

export const defiRouteNames: AreaRoutes<typeof names, Params> = { names };
