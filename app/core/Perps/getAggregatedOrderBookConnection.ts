/*
 * Creates one order book connection on the first call and returns that same object afterwards.
 */
import { AggregatedOrderBookConnection } from '@nembra/perps-controller';
import { createMobileClientConfig } from './createMobileClientConfig';
import { getPerpsController } from './getPerpsAccount';

let connection: AggregatedOrderBookConnection | undefined;

/** The app's shared connection for grouped order books. */
export function getAggregatedOrderBookConnection(): AggregatedOrderBookConnection {
  connection ??= new AggregatedOrderBookConnection({
    apiUrls: createMobileClientConfig().hyperliquid.apiUrls,
    // A function, because the network can change during the connection's life; without a
    // controller it means mainnet.
    isTestnet: () => getPerpsController()?.state.isTestnet ?? false,
  });
  return connection;
}
