/*
 * Builds the strings that tell whether stream data still belongs to the current exchange, network
 * and account. The getters read the ports at each call, so a channel can keep one result and
 * compare it with a later one to notice a switch.
 */
import { PROVIDER_CONFIG } from '@nembra/perps-controller';
import type { StreamPorts } from './types';

type Scope = { activeProvider?: string; isTestnet?: boolean; address?: string };

/** Identifies the exchange and network of market data. */
export const toMarketScope = ({ activeProvider = PROVIDER_CONFIG.DefaultProvider, isTestnet = false }: Scope): string =>
  `${activeProvider}|${isTestnet ? 'testnet' : 'mainnet'}`;

/** Identifies the account, exchange and network of user data. */
export const toAccountScope = ({ address, ...market }: Scope): string | undefined =>
  address && `${toMarketScope(market)}|${address.toLowerCase()}`;

type Ports = Pick<StreamPorts, 'getController' | 'getAddress'>;

/**
 * Without a controller this is the default provider on mainnet.
 */
export const getMarketScope = ({ getController }: Ports): string => toMarketScope(getController()?.state ?? {});
/**
 * Undefined without an address. Case is ignored: `0xA` on mainnet gives `hyperliquid|mainnet|0xa`.
 */
export const getAccountScope = ({ getController, getAddress }: Ports): string | undefined =>
  toAccountScope({ ...getController()?.state, address: getAddress() });
