import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** Undefined for a chain that is not among the user's networks. */
export function findNetworkClientId(chainId: string): string | undefined {
  const { NetworkController } = EngineHolder.context;
  try {
    return NetworkController.findNetworkClientIdByChainId(chainId as Hex);
  } catch {
    return undefined;
  }
}
