import { VORN_TOKEN_ABI, type VornPaymentAsset, type VornPublicConfig } from '@nembra/vorn-protocol';
import type { Address } from 'viem';
import { getAddress, keccak256, toHex } from 'viem/utils';
import { connectToChain } from '../../chain/connectToChain';
import { VORN_CHAIN_ID, vornTokens } from '../../chain/vornTokens';

export const NETWORK_PROFILE = 'optimism-local';
export const VORN_PRICE_USDT = '0.50';

const COLLECTOR = getAddress('0xc011ec7000000000000000000000000000000001');

/** The configuration, with what it says of the contracts read from the chain. */
export async function readPublicConfig(worldUrl: string, invitationRequired: boolean): Promise<VornPublicConfig> {
  const chain = connectToChain({ worldUrl, chainId: VORN_CHAIN_ID });
  const readAsset = async (assetId: string, { address }: { address: Address }, priceUsdtRaw: string) => {
    const token = { address, abi: VORN_TOKEN_ABI };
    const [code = '0x', symbol, decimals] = await Promise.all([
      chain.getCode({ address }),
      chain.readContract({ ...token, functionName: 'symbol' }),
      chain.readContract({ ...token, functionName: 'decimals' }),
    ]);
    const onChain = { symbol, tokenAddress: address, decimals, codeHash: keccak256(code) };
    return { assetId, ...onChain, priceUsdtRaw, collectionAddress: COLLECTOR };
  };
  const [vorn, usdt, wld, zelk] = await Promise.all([
    readAsset('VORN', vornTokens.vorn, VORN_PRICE_USDT),
    readAsset('USDT', vornTokens.usdt, '1000000'),
    readAsset('WLD', vornTokens.wld, '2500000'),
    readAsset('ZELK', vornTokens.zelk, '40000'),
  ]);
  const routeWith = (partner: VornPaymentAsset) => ({
    paymentMode: `WLD_${partner.assetId}`,
    paymentAssets: [wld, partner],
    paymentSplitBps: 7000,
    paymentQuoteVersion: 'local-1',
  });

  return {
    chainId: VORN_CHAIN_ID,
    chainHex: toHex(VORN_CHAIN_ID),
    network: 'optimism',
    networkProfile: NETWORK_PROFILE,
    environment: 'local',
    vornToken: vorn.tokenAddress,
    vornDecimals: vorn.decimals,
    vornCodeHash: vorn.codeHash,
    vornPriceUsdt: VORN_PRICE_USDT,
    usdtToken: usdt.tokenAddress,
    usdtDecimals: usdt.decimals,
    usdtCodeHash: usdt.codeHash,
    legacyStakingDisabled: true,
    ...routeWith(zelk),
    paymentRoutes: [routeWith(zelk), routeWith(vorn)],
    paymentModes: ['WLD_ZELK', 'WLD_VORN'],
    marketPrices: { VORN: VORN_PRICE_USDT },
    // This back end books no orders, claims or redemptions.
    settings: { ordersEnabled: false, claimsEnabled: false, redemptionsEnabled: false, invitationRequired },
    teamRules: { teamTiers: [] },
  };
}
