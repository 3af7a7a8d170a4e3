import { INTERNAL_ORIGINS } from '~/constants/origins';
import { tellOfFailure } from '~/core/RemoteConnections';
import { startWalletConnect } from './channel';

export type WalletConnectLink = {
  handled?(): void;
  wcURL: string;
  origin: string;
  params: { channelId?: string; redirect?: string };
};

/** Handles a WalletConnect link or code. */
export async function connectWithWC({ handled, wcURL, origin, params }: WalletConnectLink): Promise<void> {
  handled?.();
  if (params.channelId && INTERNAL_ORIGINS.includes(params.channelId)) {
    throw new Error('External transactions cannot use internal origins');
  }
  const manager = await startWalletConnect().catch(() => undefined);
  if (manager) await manager.connect({ wcUri: wcURL, origin, redirectUrl: params.redirect || undefined });
  else tellOfFailure('timed_out');
}
