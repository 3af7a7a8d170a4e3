import { PERPS_CONSTANTS } from '../constants/perpsConfig';
import type { PerpsErrorOptions, PerpsPlatformDependencies } from '../types/platform';
import { ensureError } from '../utils/errors';

export type Reports = {
  log(message: string, data?: unknown): void;
  /** `method` names what failed. */
  error(error: unknown, method: string, data?: Record<string, unknown>): void;
};

/** Writes reports as one class of the provider makes them. */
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
