/*
 * Builds the public configuration from fixed local settings and from token facts read off the
 * running chain. Each token's symbol, decimals and code hash are fetched first, then merged with
 * prices and collection addresses into payment assets, which are paired into routes. The reads run
 * together, and one failure rejects the whole configuration.
 */
import { VORN_TOKEN_ABI, type VornPaymentAsset, type VornPublicConfig } from '@nembra/vorn-protocol';
import { keccak256, toHex } from 'viem/utils';
import { connectToChain } from '../../chain/connectToChain';
import { VORN_CHAIN_ID, VORN_PRICE_USDT, vornPlaces, vornTokens } from '../../chain/vornTokens';
import { TEAM_TIERS } from './earning/teamTiers';
import { PAYMENT_QUOTE_VERSION, PAYMENT_SPLIT_BPS, paymentAssets } from './paymentAssets';
import { MIN_ORDER_USDT, POINT_DECIMALS } from './programme/terms';

export const NETWORK_PROFILE = 'optimism-local';

/** The configuration. Its facts about contracts are read from the chain. */
export async function readPublicConfig(worldUrl: string, invitationRequired: boolean): Promise<VornPublicConfig> {
  const chain = connectToChain({ worldUrl, chainId: VORN_CHAIN_ID });
  const readToken = async (name: keyof typeof vornTokens) => {
    const { address } = vornTokens[name];
    const token = { address, abi: VORN_TOKEN_ABI };
    // getCode gives undefined for an address without code, hence the default. The two contract
    // reads reject for such an address, so no configuration with a hash of empty code is returned.
    const [code = '0x', symbol, decimals] = await Promise.all([
      chain.getCode({ address }),
      chain.readContract({ ...token, functionName: 'symbol' }),
      chain.readContract({ ...token, functionName: 'decimals' }),
    ]);
    return { symbol, tokenAddress: address, decimals, codeHash: keccak256(code) };
  };
  const [vorn, usdt, wld, zelk] = await Promise.all([
    readToken('vorn'),
    readToken('usdt'),
    readToken('wld'),
    readToken('zelk'),
  ]);
  // The names are assigned by position, so paymentAssets must list WLD, ZELK and VORN in this
  // order. The cast hides a change of order from the compiler, and the routes below would then
  // pair the wrong assets.
  const [wldAsset, zelkAsset, vornAsset] = paymentAssets.map(({ id, price, collectionAddress }): VornPaymentAsset => {
    const onChain = { WLD: wld, ZELK: zelk, VORN: vorn }[id];
    // The price of VORN is a decimal text in whole USDT.
    return {
      assetId: id,
      ...onChain,
      priceUsdtRaw: id === 'VORN' ? VORN_PRICE_USDT : String(price),
      collectionAddress,
    };
  }) as [VornPaymentAsset, VornPaymentAsset, VornPaymentAsset];
  // The mode is derived from the partner's id, giving WLD_ZELK or WLD_VORN. The literal
  // paymentModes list below must match these names.
  const routeWith = (partner: VornPaymentAsset) => ({
    paymentMode: `WLD_${partner.assetId}`,
    paymentAssets: [wldAsset, partner],
    paymentSplitBps: PAYMENT_SPLIT_BPS,
    paymentQuoteVersion: PAYMENT_QUOTE_VERSION,
  });

  // The ZELK route appears twice: its fields are spread into the top level, and it is also the
  // first entry of paymentRoutes.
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
    usdtCollectionAddress: vornPlaces.collector,
    stakingAddress: vornPlaces.staking,
    legacyStakingDisabled: false,
    exchangeAddress: vornPlaces.exchange,
    ...routeWith(zelkAsset),
    paymentRoutes: [routeWith(zelkAsset), routeWith(vornAsset)],
    paymentModes: ['WLD_ZELK', 'WLD_VORN'],
    marketPrices: { VORN: VORN_PRICE_USDT },
    settings: {
      ordersEnabled: true,
      claimsEnabled: true,
      redemptionsEnabled: true,
      invitationRequired,
      limits: { minOrderUsdt: MIN_ORDER_USDT },
    },
    teamRules: { teamTiers: TEAM_TIERS },
    pointDecimals: POINT_DECIMALS,
  };
}
