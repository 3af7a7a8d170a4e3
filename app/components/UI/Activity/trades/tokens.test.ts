import type { BridgeHistoryItem } from '@nembra/bridge-status-controller';
import { SolScope, ZERO_ADDRESS } from '@nembra/primitives';
import { foreignAssets, stablecoins } from 'local-world/addresses';
import { expect, it } from 'vitest';
import { getDestinationTokenFromHistoryItem, getSourceTokenFromHistoryItem } from './tokens';

const SOLANA = 1_151_111_081_099_710;
const { sol, solanaDollar } = foreignAssets;

it.each([
  { chainId: SOLANA, address: ZERO_ADDRESS, token: { address: sol.assetId, chainId: SolScope.Mainnet } },
  { chainId: SOLANA, address: solanaDollar.address, token: { address: solanaDollar.assetId } },
  { chainId: 1, address: stablecoins.usdc.address, token: { address: stablecoins.usdc.address, chainId: '0x1' } },
])('repeats a trade of $address on $chainId with the token whose balance the wallet knows', (row) => {
  const { chainId, address, token } = row;
  const asset = { address, symbol: 'ANY', decimals: 6 };
  const quote = { srcChainId: chainId, srcAsset: asset, destChainId: chainId, destAsset: asset };
  const trade = { quote } as BridgeHistoryItem;
  expect(getSourceTokenFromHistoryItem(trade).token).toMatchObject(token);
  expect(getDestinationTokenFromHistoryItem(trade).token).toMatchObject(token);
});
