import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** Nothing for a chain that the wallet has no network for. */
export function findNetworkClientId(chainId: string): string | undefined {
  const { NetworkController } = EngineHolder.context;
  try {
    return NetworkController.findNetworkClientIdByChainId(chainId as Hex);
  } catch {
    return undefined;
  }
}
