import { getAllScopesFromCaip25CaveatValue, getPermittedEthChainIds, isWalletScope } from '@nembra/caip25';
import { type Hex, isHex, providerErrors, rpcErrors, safeToChecksumAddress, toHex } from '@nembra/primitives';
import { INTERNAL_ORIGINS } from '~/constants/origins';
import { EngineHolder } from '~/core/Engine/holder';
import { getCaip25Value, getPermittedAccounts } from '~/core/Permissions';
import { alerts, showAlert } from '~/util/alert';

export type ActiveCheck = {
  address?: unknown;
  chainId?: unknown;
  /** The channel of a remote connection. Its permission is stored under this id. */
  channelId?: string;
  hostname: string;
  isWalletConnect?: boolean;
  networkClientId?: string;
  /** Counts an alert that the site causes as a refusal, so that a site that repeats it is blocked. */
  noteRefusal?(): void;
};

/**
 * Throws unless the site may use the account and the network. A chain that the request names must be the site's
 * current one.
 */
export function checkActiveAccountAndChainId({
  address,
  chainId,
  channelId,
  hostname,
  networkClientId = '',
  noteRefusal,
}: ActiveCheck): void {
  const subject = channelId ?? hostname;
  if (address !== undefined && address !== null) checkAccount(subject, address);
  const configuration =
    EngineHolder.context.NetworkController.getNetworkConfigurationByNetworkClientId(networkClientId);
  if (chainId !== undefined && chainId !== null) {
    if (!configuration) throw rpcErrors.internal('Failed to get active chainId.');
    checkChain(configuration.chainId, chainId, noteRefusal);
  }
  if (configuration) checkPermittedChain(subject, configuration.chainId);
}

/** A site with permission for certain networks may use no other, even if its current network has changed. */
export function checkPermittedChain(subject: string, chainId: Hex): void {
  if (INTERNAL_ORIGINS.includes(subject)) return;
  const value = getCaip25Value(subject);
  const isBoundToChains = value && !getAllScopesFromCaip25CaveatValue(value).every(isWalletScope);
  if (isBoundToChains && !getPermittedEthChainIds(value).includes(chainId)) throw providerErrors.unauthorized();
}

function checkAccount(subject: string, address: unknown): void {
  const permitted = getPermittedAccounts(subject).map(safeToChecksumAddress);
  const account = safeToChecksumAddress(address);
  if (account && permitted.includes(account)) return;
  throw rpcErrors.invalidParams(
    permitted.length > 0
      ? 'Invalid parameters: must provide a permitted Ethereum address.'
      : 'Invalid parameters: must provide an Ethereum address.',
  );
}

function checkChain(activeChainId: Hex, chainId: unknown, noteRefusal?: () => void): void {
  const received = toHexChainId(chainId);
  if (received === activeChainId) return;
  // Only one alert is shown at a time: a page could cause them faster than the user can close them.
  if (received && !alerts.getShown()) {
    showAlert({ title: `Active chainId is ${activeChainId} but received ${received}` });
    noteRefusal?.();
  }
  throw rpcErrors.invalidParams('Invalid parameters: active chainId is different than the one provided.');
}

function toHexChainId(chainId: unknown): Hex | undefined {
  const isNumber = Number.isSafeInteger(chainId) || typeof chainId === 'bigint';
  const isText = typeof chainId === 'string' && chainId.length <= 66 && (isHex(chainId) || /^\d+$/.test(chainId));
  return isNumber || isText ? toHex(chainId as string) : undefined;
}
