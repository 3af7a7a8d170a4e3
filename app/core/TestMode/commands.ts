import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { PerpsE2EMockService } from './perps/PerpsE2EMockService';

/** The commands that a test can send to the running app. */
export const E2ECommandTypes = {
  exportState: 'export-state',
  pushPrice: 'push-price',
  forceLiquidation: 'force-liquidation',
  mockDeposit: 'mock-deposit',
  applyQrSyncSyncReady: 'apply-qr-sync-sync-ready',
} as const;

export type E2ECommand = { type: string; args: Record<string, unknown> };

/** Changes the state of the simulated exchange. Never fails. */
export function dispatchPerpsCommand({ type, args }: E2ECommand): void {
  const symbol = String(args.symbol ?? '');
  try {
    const service = PerpsE2EMockService.getInstance();
    if (type === E2ECommandTypes.pushPrice) service.mockPushPrice(symbol, String(args.price));
    if (type === E2ECommandTypes.forceLiquidation) service.mockForceLiquidation(symbol);
    if (type === E2ECommandTypes.mockDeposit) service.mockDepositUSD(args.amount as string | undefined);
  } catch {
    // The test will see that nothing has changed.
  }
}

/** Loads a recovery phrase as if another device had sent it. */
export function dispatchQrSyncCommand({ type, args }: E2ECommand): void {
  if (type !== E2ECommandTypes.applyQrSyncSyncReady) return;
  const { QrSyncController } = EngineHolder.context;
  const context = `E2E QR Sync command ${type}`;
  if (!QrSyncController) {
    AppLogger.error(new Error('QrSyncController unavailable'), context);
    return;
  }
  try {
    QrSyncController.applyTestSyncReadyPayload({
      mnemonic: readText(args.mnemonic) ?? '',
      isPrimary: args.isPrimary === undefined || Boolean(args.isPrimary),
      walletName: readText(args.walletName),
      accountName: readText(args.accountName),
    });
  } catch (error) {
    AppLogger.error(error, `${context} failed`);
  }
}

const readText = (value: unknown) => (typeof value === 'string' ? value : undefined);
