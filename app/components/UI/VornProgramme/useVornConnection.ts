/*
 * Works out what keeps a wallet from using the programme, and offers one function that fixes it.
 * Network state comes from the store, session state from secure storage, and both are read again
 * when they change. Each call of `connect` deals with one obstacle, so a wallet without network
 * and session needs more than one call.
 */
import type { Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { connectVornNetwork } from '~/core/VornNetwork';
import { vornConfigQuery } from '~/hooks/useVornConfig';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectEVMEnabledNetworks } from '~/selectors/networkEnablementController';
import {
  getVornInviterPolicy,
  hasStoredVornSession,
  signInVornWalletAgain,
  signVornMessage,
  subscribeToVornSessions,
} from '~/util/vorn';

export type VornConnection = {
  /** What the wallet lacks to use the programme. "view": its network is added, but not enabled in the wallet. */
  missing?: 'network' | 'view' | 'session';
  isConnecting: boolean;
  /**
   * Concerns the last attempt for the current wallet, and is cleared when a new one starts.
   */
  hasFailed: boolean;
  /** Fixes what is missing. */
  connect(): Promise<void>;
};

// Two screens must not add the network, or sign in, for the same wallet at the same time.
const underWay = new Set<string>();

/** The wallet's access to the programme's chain, and its session with the back end. */
export function useVornConnection(config: VornPublicConfig, wallet: Hex): VornConnection {
  const queryClient = useQueryClient();
  const isConfigured = useSelector(selectEvmNetworkConfigurationsByChainId)[config.chainHex] !== undefined;
  const isEnabled = useSelector(selectEVMEnabledNetworks).includes(config.chainHex);
  const hasSession = useHasSession(wallet, config.chainId);
  const [attempt, setAttempt] = useState<{ wallet: Hex; isConnecting: boolean; hasFailed: boolean }>();
  // An attempt for another wallet must not show its progress or failure here.
  const current = attempt?.wallet === wallet ? attempt : undefined;
  // The order matters: the network comes before its view, and the session last. While the session
  // is still unknown, nothing is reported as missing, so no sign-in is offered too early.
  const missing = !isConfigured ? 'network' : !isEnabled ? 'view' : hasSession === false ? 'session' : undefined;

  const connectNetwork = async () => {
    // Reads the cache at the time of the call, so a configuration that was updated meanwhile is
    // seen.
    const readConfig = () => queryClient.getQueryData(vornConfigQuery().queryKey);
    await connectVornNetwork(config, { assertCurrent: () => undefined, readConfig });
  };
  const createSession = async () => {
    await signInVornWalletAgain({ wallet, policy: await getVornInviterPolicy(), signMessage: signVornMessage });
  };
  const connect = async () => {
    // The obstacle is part of the key, so a sign-in and a network change for the same wallet do
    // not block each other.
    const key = `${missing} ${wallet}`;
    if (!missing || underWay.has(key)) return;
    underWay.add(key);
    setAttempt({ wallet, isConnecting: true, hasFailed: false });
    let hasFailed = false;
    try {
      await (missing === 'session' ? createSession() : connectNetwork());
    } catch {
      // The error ends here, so `connect` does not reject for it; the screen learns of it through
      // `hasFailed`.
      hasFailed = true;
    }
    // Reached after success and failure alike. If the key stayed, later attempts for the same
    // wallet would return at once.
    underWay.delete(key);
    // If an attempt for another wallet has started in the meantime, its state is kept.
    setAttempt((latest) => (latest?.wallet === wallet ? { wallet, isConnecting: false, hasFailed } : latest));
  };

  const { isConnecting = false, hasFailed = false } = current ?? {};
  return { missing, isConnecting, hasFailed, connect };
}

/** Undefined until the secure storage has been read. */
function useHasSession(wallet: Hex, chainId: number): boolean | undefined {
  const [known, setKnown] = useState<{ wallet: Hex; hasSession: boolean }>();
  useEffect(() => {
    let isOver = false;
    const look = async () => {
      // A failed read counts as an existing session, so that a storage problem alone does not ask
      // the user to sign in.
      const hasSession = await hasStoredVornSession(wallet, chainId).catch(() => true);
      // A read can finish after the wallet has changed or the screen has gone; its result is then
      // dropped.
      if (!isOver) setKnown({ wallet, hasSession });
    };
    look();
    const unsubscribe = subscribeToVornSessions(look);
    return () => {
      isOver = true;
      unsubscribe();
    };
  }, [wallet, chainId]);
  // After a change of wallet, the old answer is ignored until the new read is done.
  return known?.wallet === wallet ? known.hasSession : undefined;
}
