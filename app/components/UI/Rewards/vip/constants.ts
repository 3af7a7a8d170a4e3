import { CHAIN_IDS } from '@nembra/primitives';

/** Where kUSD that is held counts for VIPs. */
export const VIP_KUSD_HOLDINGS_CHAIN_IDS = [CHAIN_IDS.MAINNET, CHAIN_IDS.TIVRA_MAINNET, CHAIN_IDS.MONAD] as const;
/** Where the money account keeps its own. */
export const MONEY_ACCOUNT_KUSD_CHAIN_ID = CHAIN_IDS.MONAD;
