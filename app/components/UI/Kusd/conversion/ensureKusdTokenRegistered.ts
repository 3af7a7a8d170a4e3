/*
 * Looks up the kUSD address of the given chain and adds that token through the tokens controller,
 * after checking the listed and hidden tokens of the selected account. A chain without a kUSD
 * address ends the call with nothing changed.
 */
import { type Hex, isSameHex } from '@nembra/primitives';
import { KUSD_TOKEN, KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectSelectedEvmAddress } from '~/selectors/kusd';

/** Adds kUSD to the selected account's tokens, unless the user has hidden it. */
export async function ensureKusdTokenRegistered({
  chainId,
  networkClientId,
}: {
  chainId: Hex;
  networkClientId: string;
}): Promise<void> {
  const address = KUSD_TOKEN_ADDRESS_BY_CHAIN[chainId];
  if (!address) return;
  const { TokensController } = EngineHolder.context;
  const { allIgnoredTokens, allTokens } = TokensController.state;
  const owner = selectSelectedEvmAddress(ReduxService.store.getState())?.toLowerCase() ?? '';
  const listed = allTokens[chainId]?.[owner]?.map((token) => token.address) ?? [];
  const hidden = allIgnoredTokens[chainId]?.[owner] ?? [];
  // Hidden tokens count as known, so a token the user has hidden is not added back. The comparison
  // is by hex value, not by exact text.
  if ([...listed, ...hidden].some((known) => isSameHex(known, address))) return;
  await TokensController.addTokens([{ ...KUSD_TOKEN, address }], networkClientId);
}
