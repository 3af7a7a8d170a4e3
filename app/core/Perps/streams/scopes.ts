import { PROVIDER_CONFIG } from '@nembra/perps-controller';
import type { StreamPorts } from './types';

type Scope = { activeProvider?: string; isTestnet?: boolean; address?: string };

/** Names the exchange and network that a market's data belongs to. */
export const toMarketScope = ({ activeProvider = PROVIDER_CONFIG.DefaultProvider, isTestnet = false }: Scope): string =>
  `${activeProvider}|${isTestnet ? 'testnet' : 'mainnet'}`;

/** Names whose data it is as well. */
export const toAccountScope = ({ address, ...market }: Scope): string | undefined =>
  address && `${toMarketScope(market)}|${address.toLowerCase()}`;

type Ports = Pick<StreamPorts, 'getController' | 'getAddress'>;

export const getMarketScope = ({ getController }: Ports): string => toMarketScope(getController()?.state ?? {});
export const getAccountScope = ({ getController, getAddress }: Ports): string | undefined =>
  toAccountScope({ ...getController()?.state, address: getAddress() });
