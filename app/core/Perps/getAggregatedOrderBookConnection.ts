import { AggregatedOrderBookConnection } from '@nembra/perps-controller';
import { createMobileClientConfig } from './createMobileClientConfig';
import { getPerpsController } from './getPerpsAccount';

let connection: AggregatedOrderBookConnection | undefined;

/** The app's one connection for books in a grouping. */
export function getAggregatedOrderBookConnection(): AggregatedOrderBookConnection {
  connection ??= new AggregatedOrderBookConnection({
    apiUrls: createMobileClientConfig().hyperliquid.apiUrls,
    isTestnet: () => getPerpsController()?.state.isTestnet ?? false,
  });
  return connection;
}
