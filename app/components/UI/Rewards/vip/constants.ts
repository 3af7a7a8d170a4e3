import { CHAIN_IDS } from '@nembra/primitives';

/** The chains on which held kUSD counts for VIPs. */
export const VIP_KUSD_HOLDINGS_CHAIN_IDS = [CHAIN_IDS.MAINNET, CHAIN_IDS.TIVRA_MAINNET, CHAIN_IDS.MONAD] as const;
/** The chain of the money account's kUSD. */
export const MONEY_ACCOUNT_KUSD_CHAIN_ID = CHAIN_IDS.MONAD;
