import { PERPS_CONSTANTS } from '../constants/perpsConfig';
import type { PerpsErrorOptions, PerpsPlatformDependencies } from '../types/platform';
import { ensureError } from '../utils/errors';

export type Reports = {
  log(message: string, data?: unknown): void;
  /** `method` names the operation that failed. */
  error(error: unknown, method: string, data?: Record<string, unknown>): void;
};

/** Creates the log and error reports for one class of the provider. */
export function createReports(
  name: string,
  { logger, debugLogger }: Pick<PerpsPlatformDependencies, 'logger' | 'debugLogger'>,
  isTestnet: () => boolean,
): Reports {
  return {
    log: (message, data) => debugLogger.log(message, data),
    error(error, method, data) {
      const options: PerpsErrorOptions = {
        tags: {
          feature: PERPS_CONSTANTS.FeatureName,
          provider: 'hyperliquid',
          network: isTestnet() ? 'testnet' : 'mainnet',
        },
        context: { name, data: { method, ...data } },
      };
      logger.error(ensureError(error, `${name}.${method}`), options);
    },
  };
}
